import { type ComponentProps, useState } from 'react'
import { parsePieces } from '@/core/wholePieces'

interface Props extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: number
  /** Gets 0 for a text that is no whole number. */
  onChange: (pieces: number) => void
}
/** The figure between «−» and «+». */
export function PiecesInput({ value, onChange, ...attributes }: Props) {
  const [typed, setTyped] = useState<string | null>(null)
  return (
    <input
      inputMode="numeric"
      autoComplete="off"
      aria-label="Кількість"
      aria-invalid={value === 0}
      {...attributes}
      value={typed ?? value}
      onChange={({ target }) => {
        setTyped(target.value)
        if (target.value.trim()) onChange(parsePieces(target.value) ?? 0)
      }}
      onBlur={() => setTyped(null)}
    />
  )
}
