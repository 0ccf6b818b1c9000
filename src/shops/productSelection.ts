import type { Loadable } from '@/core/loadable'

interface Props {
  open: boolean
  onClose: () => void
  initialShopId?: number
}
/** Choosing which products of a shop we keep the stock of; `null` while that is not built. */
export const productSelection: Loadable<Props> | null = null
