import { type ComponentProps, useState } from 'react'
import { parsePieces } from '@/core/wholePieces'

interface Props extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: number
  /** Gets 0 for a text that is no whole number. */
  onChange: (pieces: number) => void
}
/** The figure between «−» and «+». Emptied, it means as many as before. */
export function PiecesInput({ value, onChange, ...attributes }: Props) {
  const [typed, setTyped] = useState<{ text: string; before: number } | null>(null)
  return (
    <input
      inputMode="numeric"
      autoComplete="off"
      aria-label="Кількість"
      aria-invalid={value === 0}
      {...attributes}
      value={typed?.text ?? value}
      onChange={({ target }) => {
        const text = target.value
        const before = typed?.before ?? value
        setTyped({ text, before })
        onChange(text.trim() ? (parsePieces(text) ?? 0) : before)
      }}
      onBlur={() => setTyped(null)}
    />
  )
}
