import { createPortal } from 'react-dom'
import { formatMessageTime } from '@/core/time'
import { useOfflineState } from '../offlineState'

export function OfflineBanner() {
  const { down, at } = useOfflineState()
  if (!down) return null
  return createPortal(
    <div className="ph-offline" role="status">
      Немає звʼязку{at !== null && ` · дані на ${formatMessageTime(new Date(at).toISOString())}`}
    </div>,
    document.body,
  )
}
