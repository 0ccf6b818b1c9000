import { decimalComma, parseAmount } from '@/core/format'
import { TextField } from '@/ui_kit/Field'

interface Props {
  label: string
  value: string
  setValue: (text: string) => void
  /** What the arrow keys add or take. */
  step?: number
}
export const RzdNumberField = ({ label, value, setValue, step = 1 }: Props) => (
  <TextField
    inputMode="decimal"
    label={label}
    value={value}
    onChange={setValue}
    onKeyDown={(event) => {
      const way = { ArrowUp: 1, ArrowDown: -1 }[event.key]
      if (!way) return
      event.preventDefault()
      const next = (parseAmount(value) ?? 0) + way * step
      setValue(decimalComma(Math.max(0, Number(next.toFixed(2)))))
    }}
  />
)
