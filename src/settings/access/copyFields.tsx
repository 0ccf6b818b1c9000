/*
 * Two copy fields sharing one 1.6-second copied time; just the integrator's sets its own label.
 */
import { CopyField } from '@/ui_kit/CopyField'

interface Props {
  value: string
  label?: string
}
const COPIED_MS = 1_600

export const IntegratorField = (props: Props) => <CopyField {...props} copiedLabel="Готово" copiedMs={COPIED_MS} />
export const AssistantField = (props: Props) => <CopyField {...props} copiedMs={COPIED_MS} />
