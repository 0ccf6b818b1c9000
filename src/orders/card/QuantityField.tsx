import { Minus, Plus } from 'lucide-react'
import { useState } from 'react'
import { asQuantity, MOST_QUANTITY } from './quantities'

interface Props {
  value: number
  isBusy: boolean
  onChange: (quantity: number) => void
}
export function QuantityField({ value, isBusy, onChange }: Props) {
  // What is no whole number stays as it was typed until the field is left: emptied for the next figure, or with a comma.
  const [typed, setTyped] = useState<string | null>(null)
  return (
    <div className="oitems-edit">
      <button type="button" aria-label="Менше" disabled={isBusy || value <= 1} onClick={() => onChange(value - 1)}>
        <Minus size={13} aria-hidden="true" />
      </button>
      <input
        inputMode="numeric"
        autoComplete="off"
        aria-label="Кількість"
        disabled={isBusy}
        value={typed ?? value}
        onChange={({ target }) => {
          setTyped(/^\d+$/.test(target.value) ? null : target.value)
          onChange(asQuantity(target.value))
        }}
        onBlur={() => setTyped(null)}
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
