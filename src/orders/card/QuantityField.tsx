import { Minus, Plus } from 'lucide-react'
import { useState } from 'react'
import { asQuantity, MOST_QUANTITY } from './quantities'

interface Props {
  value: number
  isBusy: boolean
  onChange: (quantity: number) => void
}
export function QuantityField({ value, isBusy, onChange }: Props) {
  // An emptied field stays empty while the next figure is typed.
  const [isEmpty, setEmpty] = useState(false)
  return (
    <div className="oitems-edit">
      <button type="button" aria-label="Менше" disabled={isBusy || value <= 1} onClick={() => onChange(value - 1)}>
        <Minus size={13} aria-hidden="true" />
      </button>
      <input
        type="number"
        className="kx-no-spin"
        aria-label="Кількість"
        min={1}
        max={MOST_QUANTITY}
        disabled={isBusy}
        value={isEmpty ? '' : value}
        onChange={({ target }) => {
          setEmpty(target.value === '')
          onChange(asQuantity(target.value))
        }}
        onBlur={() => setEmpty(false)}
      />
      <button
        type="button"
        aria-label="Більше"
        disabled={isBusy || value >= MOST_QUANTITY}
        onClick={() => onChange(value + 1)}
      >
        <Plus size={13} aria-hidden="true" />
      </button>
    </div>
  )
}
