import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'

const productSelectionModal = loadable(() => import('./ProductSelectionModal'))

interface Props {
  open: boolean
  onClose: () => void
  /** None: all shops. */
  shopId?: number
}
/** The choice of tracked products; its code loads when it first opens. */
export const ProductSelectionModalHost = ({ open, onClose, shopId }: Props) =>
  open && <LazyPart part={productSelectionModal} initialShopId={shopId} onClose={onClose} />
