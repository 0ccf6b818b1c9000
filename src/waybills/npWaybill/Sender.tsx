import { type ApiError, errorText } from '@/core/api'
import { sendEvent } from '@/core/events'
import { canDo } from '@/core/rights'
import { Field } from '@/ui_kit/Field'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { isSenderReady, type NpCabinetAddress, type NpSenderPointOption, type NpSenderSettings } from '../npSender'

interface NoticeProps {
  shopId: number
  settings: NpSenderSettings | undefined
  error: ApiError | undefined
  retry: () => void
}
/** Why no waybill can be made yet: the ФОП has no sender, or nobody knows. */
export function SenderNotice({ shopId, settings, error, retry }: NoticeProps) {
  if (isSenderReady(settings)) return null
  if (error && !settings)
    return (
      <ReadProblem className="wb-problem" onRetry={retry}>
        Не вдалося прочитати налаштування відправника. {errorText(error)}
      </ReadProblem>
    )
  return (
    <div className="wb-warning" data-late={!settings || undefined}>
      <b>⚠ Спочатку налаштуй відправника</b>
      <p>
        Відкрий ФОП у налаштуваннях → картка «Нова Пошта» → «Відправник, місто, відділення».{' '}
        {canDo('settings') && (
          <button type="button" className="wb-link" onClick={() => sendEvent('open-shops', { shopId, focus: 'np' })}>
            Відкрити
          </button>
        )}
      </p>
    </div>
  )
}

interface AddressProps {
  points: readonly NpSenderPointOption[]
  extras: readonly NpCabinetAddress[]
  value: string
  onChange: (ref: string) => void
}
export function SenderAddress({ points, extras, value, onChange }: AddressProps) {
  if (points.length + extras.length < 2) return null
  return (
    <Field label="Звідки відправляємо">
      {(control) => (
        <select {...control} className="lg-input" value={value} onChange={({ target }) => onChange(target.value)}>
          {points.map((point) => (
            <option key={point.value} value={point.value}>
              {point.label}
            </option>
          ))}
          {extras.length > 0 && (
            <optgroup label="Адреси з кабінету Нової Пошти">
              {extras.map(({ Ref, Description }) => (
                <option key={Ref} value={Ref}>
                  {Description || Ref}
                </option>
              ))}
            </optgroup>
          )}
        </select>
      )}
    </Field>
  )
}
