import { type ReactNode, useId, useState } from 'react'
import { useChoices } from '@/core/api/useChoices'
import { TAB, useUnsaved } from '@/core/unsaved'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { LGToggle } from '@/ui_kit/LGToggle'
import { Loaded } from '@/ui_kit/Loaded'
import { saveExpirySettings, type useExpirySettings } from '../batchData'
import { type ExpirySettings, USUAL_EXPIRY_ALERT_DAYS } from '../stock'
import { onlyDigits, parseWhole } from '../typed'

const HINT = (
  <p className="kx-hint">
    Для косметики, їжі, хімії: дата на кожній партії, продаємо спершу ту, що спливає раніше, і попереджаємо заздалегідь.
  </p>
)

interface Props {
  sku: string
  read: ReturnType<typeof useExpirySettings>
  /** Shown while dates are kept. */
  children: (settings: ExpirySettings) => ReactNode
}

export function ExpirySettingsBlock({ sku, read, children }: Props) {
  const switchId = useId()
  const { shown, choose, error } = useChoices({ otherwise: 'помилка' })
  const keyOf = (field: keyof ExpirySettings) => `${field}:${sku}`
  const save = <F extends keyof ExpirySettings>(field: F, value: ExpirySettings[F]) =>
    choose(keyOf(field), value, (last) => saveExpirySettings(sku, { [field]: last }))
  return (
    <section className="stk-box stk-stack">
      <Loaded
        read={read}
        // As high as the block is for most goods, so that the buttons below it stay where they are.
        loading={
          <>
            <b className="stk-heading">Облік термінів придатності</b>
            {HINT}
          </>
        }
      >
        {(stored) => {
          const settings = { ...stored, track_expiry: shown(keyOf('track_expiry'), stored.track_expiry) }
          return (
            <>
              <div className="stk-row">
                <label className="stk-heading stk-grow" htmlFor={switchId}>
                  Облік термінів придатності
                </label>
                <LGToggle id={switchId} on={settings.track_expiry} onChange={(isOn) => save('track_expiry', isOn)} />
              </div>
              <ErrorNote error={error} />
              {settings.track_expiry ? (
                <>
                  <div className="stk-row" data-wraps>
                    <DaysField
                      key={`life ${settings.shelf_life_days}`}
                      label="Типовий термін"
                      days={settings.shelf_life_days}
                      onSave={(days) => save('shelf_life_days', days)}
                    />
                    <DaysField
                      key={`alert ${settings.expiry_alert_days}`}
                      label="Попереджати за"
                      days={settings.expiry_alert_days ?? USUAL_EXPIRY_ALERT_DAYS}
                      onSave={(days) => save('expiry_alert_days', days)}
                    />
                    дн
                  </div>
                  {children(settings)}
                </>
              ) : (
                HINT
              )}
            </>
          )
        }}
      </Loaded>
    </section>
  )
}

interface DaysProps {
  label: string
  days: number | null
  onSave: (days: number | null) => void
}
/** For these days only: others need another `key`. */
function DaysField({ label, days, onSave }: DaysProps) {
  const [text, setText] = useState(String(days ?? ''))
  const typed = parseWhole(text) || null
  useUnsaved(typed !== days, TAB)
  return (
    <label className="stk-row">
      <span className="batch-days-name">{label}</span>
      <input
        className="kx-input batch-days"
        inputMode="numeric"
        data-kept
        placeholder="днів"
        value={text}
        onChange={({ target }) => setText(onlyDigits(target.value))}
        onBlur={() => {
          // Else walking through the fields would undo what a colleague has just set.
          if (typed !== days) onSave(typed)
        }}
      />
    </label>
  )
}
