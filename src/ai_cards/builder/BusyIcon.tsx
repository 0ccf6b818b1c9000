import { LoaderCircle, type LucideIcon } from 'lucide-react'

/** A control's icon, which gives way to a turning one while its work runs. */
export const BusyIcon = ({ icon: Icon, isBusy }: { icon: LucideIcon; isBusy?: boolean }) =>
  isBusy ? <LoaderCircle size={15} className="kx-spin" aria-hidden /> : <Icon size={15} aria-hidden />
