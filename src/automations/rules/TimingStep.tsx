/*
 * Sets when a rule acts: the delay after the event, whether the order must still be in the same
 * status, and the working hours it waits for. A custom delay is stored as a plain number of hours,
 * and the unit and count on screen are worked out from it. The one piece of local state remembers
 * the unit while the number field is empty. Everything else is read from the rule and sent back as
 * partial fields.
 */
import { useState } from 'react'
import { keysOf } from '@/core/collections'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { LGToggle } from '@/ui_kit/LGToggle'
import { NumberInput } from '../parts/pieces'
import { eventLabel, RULE_DELAYS, STILL_EVENTS, TO_BUYER, WORK_HOURS, waitsForDay } from '../rule'
import type { StepProps } from './edits'

/**
 * The 'custom' choice is appended here with its own label. Picking it keeps an earlier delay_hours
 * or starts from 48; picking another delay leaves the number in place for a return.
 */
const DELAYS = [
  ...keysOf(RULE_DELAYS).map((key) => [key, RULE_DELAYS[key].label] as const),
  ['custom', 'Своя'] as const,
]
/**
 * The keys are hours per unit, so they multiply straight into delay_hours.
 */
const UNITS = [
  ['1', 'годин'],
  ['24', 'днів'],
] as const

export function TimingStep({ rule, onChange }: StepProps) {
  const { delay, delay_hours, event, still = false, work_hours = false } = rule
  // Defaults for display only: they enter the rule once an hour is picked.
  const [from, to] = [rule.work_from ?? WORK_HOURS.from, rule.work_to ?? WORK_HOURS.to]
  /** An emptied field keeps its unit: "5" typed into "2 днів" means days. */
  const [emptiedUnit, setEmptiedUnit] = useState(1)
  // Whole days are shown as days: 48 gives unit 24 and count 2, while 36 does not divide by 24 and
  // stays 36 hours. With no number stored there is nothing to derive from, so the remembered unit
  // is used.
  const unit = delay_hours ? (delay_hours % 24 === 0 ? 24 : 1) : emptiedUnit
  const count = delay_hours ? delay_hours / unit : null
  // Serves both as visible text and as the switch's accessible label.
  const stillText = `Лише якщо замовлення досі «${eventLabel(event)}» — завис у статусі`
  return (
    <>
      <div className="auto-line">
        <GlassSeg
          size="sm"
          ariaLabel="Коли саме"
          options={DELAYS}
          value={delay}
          onChange={(key) => onChange({ delay: key, ...(key === 'custom' && { delay_hours: delay_hours || 48 }) })}
        />
      </div>
      {delay === 'custom' && (
        <div className="auto-line">
          <NumberInput
            label="Скільки"
            before="Через"
            value={count}
            onChange={(digits) => {
              // Must be saved with each keystroke, since once the field is emptied delay_hours is
              // null and the unit can no longer be worked out.
              setEmptiedUnit(unit)
              // With days chosen, "5" becomes 5 × 24 = 120. An emptied field or a zero gives 0,
              // which is stored as null. Switching the unit keeps the count, so 3 hours become 3
              // days, or 72; an empty count is taken as 1.
              onChange({ delay_hours: Number(digits) * unit || null })
            }}
          />
          <GlassSeg<string>
            size="sm"
            options={UNITS}
            value={String(unit)}
            onChange={(hours) => onChange({ delay_hours: (count ?? 1) * Number(hours) })}
          />
          <span className="kx-hint">від 1 години до 30 днів</span>
        </div>
      )}
      {STILL_EVENTS.includes(event) && delay !== 'now' && (
        <div className="auto-line">
          <LGToggle on={still} ariaLabel={stillText} onChange={(isOn) => onChange({ still: isOn })} />
          {stillText}
        </div>
      )}
      <div className="auto-line">
        <LGToggle
          on={work_hours}
          ariaLabel="Лише в робочі години"
          onChange={(isOn) => onChange({ work_hours: isOn })}
        />
        Лише з
        <HourChoice
          label="З якої години"
          first={0}
          last={23}
          value={from}
          disabled={!work_hours}
          onChange={(hour) => onChange({ work_from: hour, work_to: Math.max(hour + 1, to) })}
        />
        до
        <HourChoice
          label="До якої години"
          first={from + 1}
          last={24}
          value={to}
          disabled={!work_hours}
          onChange={(hour) => onChange({ work_to: hour })}
        />
        <span className="kx-hint">за Києвом — поза цим часом дія чекає</span>
      </div>
      {!work_hours && waitsForDay(rule) && rule.actions.some(({ type }) => TO_BUYER.includes(type)) && (
        <p className="kx-hint">Покупцям уночі не пишемо: повідомлення піде з 9:00 до 20:00.</p>
      )}
    </>
  )
}

/**
 * Both ends are inclusive. The closing hour starts at from + 1, and a later opening hour pushes it
 * along: with 9 to 18, choosing 20 as the start gives 20 to 21. The window therefore keeps at
 * least one hour and does not cross midnight.
 */
interface HourProps {
  label: string
  first: number
  last: number
  value: number
  disabled: boolean
  onChange: (hour: number) => void
}
/**
 * The rest object carries value and disabled straight to the select.
 */
function HourChoice({ label, first, last, onChange, ...select }: HourProps) {
  // One entry per hour with both ends counted: 10 to 24 gives 24 - 10 + 1 = 15 options.
  const hours = Array.from({ length: last - first + 1 }, (_, step) => first + step)
  return (
    <select
      {...select}
      className="kx-input"
      aria-label={label}
      onChange={({ target }) => onChange(Number(target.value))}
    >
      {hours.map((hour) => (
        <option key={hour} value={hour}>
          {hour}:00
        </option>
      ))}
    </select>
  )
}
