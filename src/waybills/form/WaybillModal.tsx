import { Dialog, type DialogProps } from '@/ui_kit/Dialog'

/** The frame of a carrier's form, above the order card. */
export const WaybillModal = (props: DialogProps) => <Dialog maxWidth={500} zIndex={1400} accent="none" {...props} />
