/*
 * Changes the stock of one material by a delivery, a write-off or a count. The parent owns the
 * typed texts and books the movement, while the panel holds only the mode and turns the texts into
 * a movement when the button is pressed. The fields are emptied after a booking and kept after a
 * failure.
 */
import { useState } from 'react'
import { parseAmount } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { AmountField } from '@/ui_kit/NumberFields'
import { SegField } from '@/ui_kit/SegField'
import { isBlank } from '../figures'
import type { MaterialMovement } from '../records'

const MODES = [
  ['delivery', 'Привіз'],
  ['writeOff', 'Списання'],
  ['count', 'Інвентаризація'],
] as const
type Mode = (typeof MODES)[number][0]

/**
 * A count sets the balance itself; the other modes send a change whose sign comes from the mode
 * and not from the typing. A write-off of 5 or of -5 gives -5, and a delivery of either gives 5. A
 * blank price leaves `unit_cost` out altogether, which differs from sending 0.
 */
function movementOf(mode: Mode, quantity: string, price: string): MaterialMovement | null {
  const qty = parseAmount(quantity)
  if (qty === null) return null
  if (mode === 'count') return { source: 'adjust', set_qty: qty }
  if (mode === 'writeOff') return { source: 'adjust', delta: -Math.abs(qty) }
  return { source: 'purchase', delta: Math.abs(qty), ...(!isBlank(price) && { unit_cost: parseAmount(price) }) }
}

/**
 * Serves as the cleared state and, through `typeof`, as the shape of the typed texts.
 */
export const NO_MOVEMENT = { quantity: '', price: '' }

interface Props {
  unit: string
  isBusy: boolean
  typed: typeof NO_MOVEMENT
  onType: (typed: typeof NO_MOVEMENT) => void
  /** Hears `null` while no quantity is typed; answers true once the movement is booked. */
  onMove: (movement: MaterialMovement | null) => Promise<unknown>
}
export function MovementPanel({ unit, isBusy, typed: { quantity, price }, onType, onMove }: Props) {
  // A price typed for a delivery survives a change of mode in the parent's state, but movementOf
  // ignores it in the other modes.
  const [mode, setMode] = useState<Mode>('delivery')

  async function apply() {
    // Compared with true itself, since `onMove` may resolve to anything: any other answer leaves
    // the texts for another try.
    if ((await onMove(movementOf(mode, quantity, price))) !== true) return
    onType(NO_MOVEMENT)
  }
  return (
    // Enter would otherwise save the material around the panel, or book a delivery that has no price yet.
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of its fields
    <section className="prod-box" onKeyDown={enterGoesOn}>
      <SegField label="Рух залишку" options={MODES} value={mode} onChange={setMode} />
      <div className="prod-fields">
        <AmountField
          placeholder="0"
          label={mode === 'count' ? 'Новий залишок' : 'Кількість'}
          value={quantity}
          onChange={(quantity) => onType({ quantity, price })}
        />
        {mode === 'delivery' && (
          <AmountField
            placeholder="0"
            label={`Ціна / ${unit}, ₴`}
            value={price}
            onChange={(price) => onType({ quantity, price })}
          />
        )}
        <Button size="lg" kind="primary" isBusy={isBusy} busyLabel="…" onClick={apply}>
          Застосувати
        </Button>
      </div>
      {mode === 'delivery' && <p className="prod-quiet">Ціна привозу перерахує середньозважену собівартість.</p>}
    </section>
  )
}
