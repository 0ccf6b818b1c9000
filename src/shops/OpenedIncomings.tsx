import type { EventDialogProps } from '@/core/shell'
import BankIncomingDialog from './BankIncomingDialog'

export default function OpenedIncomings({ detail, onClose }: EventDialogProps<'open-incomings'>) {
  return <BankIncomingDialog {...detail} onClose={onClose} />
}
