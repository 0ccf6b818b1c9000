import type { EventDialogProps } from '@/core/shell'
import AiDescriptionDialog from './cards/AiDescriptionDialog'

/** Opened by the assistant, which wants the card's description written anew. */
export default function ProductContentDialog({ detail, onClose }: EventDialogProps<'open-product-content'>) {
  return <AiDescriptionDialog key={detail.product_id} ai card={detail} onClose={onClose} />
}
