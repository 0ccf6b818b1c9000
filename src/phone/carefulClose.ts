import { isLossAccepted } from '@/ui_kit/isLossAccepted'

interface FormState {
  /** Something is typed or scanned that closing would lose. */
  isDirty: boolean
  /** Its write is on its way, and only the form would tell how it went. */
  isBusy: boolean
}

/** A form's answer to the cross, a drag, Back and a finger that slips onto the backdrop. */
export function carefulClose(onClose: () => void, { isDirty, isBusy }: FormState) {
  return () => {
    if (!isBusy && (!isDirty || isLossAccepted())) onClose()
  }
}
