import { closeLayers, isLayerOpen } from './layers'
import { useModalHistory } from './useModalHistory'

/** For what covers a phone's screen without being a dialog: Back first takes what lies over it. */
export const useCoverHistory = (isActive: boolean, close: () => void) =>
  useModalHistory(isActive, () => {
    if (!isLayerOpen()) return close()
    closeLayers()
    return false
  })
