import { useState } from 'react'
import { type ApiError, errorText } from '@/core/api/failures'
import { canDo } from '@/core/rights'
import { Field } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { SenderSettingsLink } from '../form/SenderSettingsLink'
import { isSenderReady, type NpCabinetAddress, type NpSenderPointOption, type NpSenderSettings } from '../npSender'
import { SenderPointOptions } from '../SenderPointOptions'

interface NoticeProps {
  shopId: number
  settings: NpSenderSettings | undefined
  error: ApiError | undefined
  retry: () => void
}
/** Why no waybill can be made yet: the ФОП has no sender, or nobody knows. */
export function SenderNotice({ shopId, settings, error, retry }: NoticeProps) {
  const [isOpen, setOpen] = useState(false)
  if (isSenderReady(settings) && !isOpen) return null
  if (error && !settings)
    return (
      <ReadProblem tone="negative" onRetry={retry}>
        Не вдалося прочитати налаштування відправника. {errorText(error)}
      </ReadProblem>
    )
  return (
    <Note tone="warning" className={settings ? undefined : 'wb-late'}>
      <b>⚠ Спочатку налаштуй відправника</b>
      <p>
        {canDo('settings') ? (
          <SenderSettingsLink shopId={shopId} isOpen={isOpen} setOpen={setOpen} />
        ) : (
          'Відправника обирає той, хто має право змінювати налаштування: ФОП → картка «Нова Пошта».'
        )}
      </p>
    </Note>
  )
}

interface AddressProps {
  points: readonly NpSenderPointOption[]
  extras: readonly NpCabinetAddress[]
  value: string
  onChange: (ref: string) => void
}
export const SenderAddress = ({ points, extras, value, onChange }: AddressProps) => (
  <Field label="Звідки відправляємо">
    {(control) => (
      <select {...control} className="lg-input" value={value} onChange={({ target }) => onChange(target.value)}>
        <SenderPointOptions points={points} extras={extras} />
      </select>
    )}
  </Field>
)
