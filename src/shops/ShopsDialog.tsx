import type { EventDialogProps } from '@/core/shell'
import { ShopsScreen } from './ShopsScreen'

/** The shops over whatever page is open. */
export default function ShopsDialog({ detail, onClose }: EventDialogProps<'open-shops'>) {
  return <ShopsScreen openTarget={detail} onClose={onClose} />
}
