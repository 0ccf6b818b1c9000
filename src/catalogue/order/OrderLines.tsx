import { type ManualOrderLine, priceMark } from '../manualOrder'

interface Props {
  lines: readonly ManualOrderLine[]
  onChange: (lines: readonly ManualOrderLine[]) => void
}

export function OrderLines({ lines, onChange }: Props) {
  if (lines.length === 0) return null
  return (
    <ul className="mo-lines" aria-label="Товари замовлення">
      {lines.map((line, place) => {
        const mark = priceMark(line)
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same goods may stand twice, and a line keeps no state
          <li key={place}>
            <span className="kx-two-lines" title={line.label}>
              {line.label}
            </span>
            <b>
              {line.qty} × {line.price} ₴
            </b>
            {mark && <small data-lower={mark.isLower || undefined}>{mark.text}</small>}
            <button
              type="button"
              className="kx-icon-btn"
              aria-label={`Прибрати ${line.label}`}
              onClick={() => onChange(lines.filter((other) => other !== line))}
            >
              ✕
            </button>
          </li>
        )
      })}
    </ul>
  )
}
