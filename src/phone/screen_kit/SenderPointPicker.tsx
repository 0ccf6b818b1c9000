/*
 * Offers the sending points in a native select and reports the ref of the chosen one. The value
 * belongs to the parent: a change gives a haptic tick and goes up, and the select shows it once it
 * comes back as value.
 */
import type { NpCabinetAddress, NpSenderPointOption } from '@/waybills/npSender'
import { SenderPointOptions } from '@/waybills/SenderPointOptions'
import { haptic } from '../native'

interface Props {
  points: readonly NpSenderPointOption[]
  extras?: readonly NpCabinetAddress[]
  value: string
  onChange: (ref: string) => void
}

export function SenderPointPicker({ points, extras = [], value, onChange }: Props) {
  function handleChange(ref: string) {
    haptic()
    onChange(ref)
  }
  return (
    <label className="pw-field">
      <span>Звідки відправляємо</span>
      <select className="ph-input" value={value} onChange={({ target }) => handleChange(target.value)}>
        <SenderPointOptions points={points} extras={extras} />
      </select>
    </label>
  )
}
