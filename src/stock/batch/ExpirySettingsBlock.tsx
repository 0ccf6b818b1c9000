import { type ReactNode, useId } from 'react'
import { useLiveSave } from '@/core/api/useLiveSave'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { LGToggle } from '@/ui_kit/LGToggle'
import { Loaded } from '@/ui_kit/Loaded'
import { saveExpirySettings, type useExpirySettings } from '../batchData'
import { type ExpirySettings, USUAL_EXPIRY_ALERT_DAYS } from '../stock'
import { onlyDigits, parseWhole } from '../typed'

interface Props {
  sku: string
  read: ReturnType<typeof useExpirySettings>
  /** Shown while dates are kept. */
  children: (settings: ExpirySettings) => ReactNode
}

export function ExpirySettingsBlock({ sku, read, children }: Props) {
  const switchId = useId()
  const { run, error } = useLiveSave('помилка')
  const save = (change: Partial<ExpirySettings>) => run(() => saveExpirySettings(sku, change))
  return (
    <section className="stk-box stk-stack">
      <Loaded read={read}>
        {(settings) => (
          <>
            <div className="stk-row">
              <label className="stk-heading stk-grow" htmlFor={switchId}>
                Облік термінів придатності
              </label>
              <LGToggle id={switchId} on={settings.track_expiry} onChange={(track_expiry) => save({ track_expiry })} />
            </div>
            <ErrorNote error={error} />
            {settings.track_expiry ? (
              <>
                <div className="stk-row" data-wraps>
                  <DaysField
                    label="Типовий термін"
                    days={settings.shelf_life_days}
                    onSave={(shelf_life_days) => save({ shelf_life_days })}
                  />
                  <DaysField
                    label="Попереджати за"
                    days={settings.expiry_alert_days ?? USUAL_EXPIRY_ALERT_DAYS}
                    onSave={(expiry_alert_days) => save({ expiry_alert_days })}
                  />
                  дн
                </div>
                {children(settings)}
              </>
            ) : (
              <p className="kx-hint">
                Для косметики, їжі, хімії: дата на кожній партії, продаємо спершу ту, що спливає раніше, і попереджаємо
                заздалегідь.
              </p>
            )}
          </>
        )}
      </Loaded>
    </section>
  )
}

interface DaysProps {
  label: string
  days: number | null
  onSave: (days: number | null) => void
}
const DaysField = ({ label, days, onSave }: DaysProps) => (
  <label className="stk-row">
    {label}
    <input
      key={days}
      className="kx-input batch-days"
      inputMode="numeric"
      data-kept
      placeholder="днів"
      defaultValue={days ?? ''}
      onChange={({ target }) => {
        target.value = onlyDigits(target.value)
      }}
      onBlur={({ target }) => onSave(parseWhole(target.value) || null)}
      onKeyDown={(event) => {
        if (event.key !== 'Enter') return
        event.preventDefault() // it would add the batch
        event.currentTarget.blur()
      }}
    />
  </label>
)
