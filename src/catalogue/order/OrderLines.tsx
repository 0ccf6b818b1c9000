/*
 * Lists the goods of an order that is being put together, with quantity, price, a stock note and a
 * price mark for a line that has them. The list belongs to the parent: removing a line passes a
 * filtered copy to `onChange` and changes nothing here.
 */
import { X } from 'lucide-react'
import { atFirstClick } from '@/core/doublePress'
import { formatUah } from '@/core/format'
import { IconButton } from '@/ui_kit/IconButton'
import { type ManualOrderLine, priceMark, shortOf } from '../manualOrder'

interface Props {
  lines: readonly ManualOrderLine[]
  onChange: (lines: readonly ManualOrderLine[]) => void
}

export function OrderLines({ lines, onChange }: Props) {
  // An order without lines draws nothing, not even an empty labelled list.
  if (lines.length === 0) return null
  return (
    <ul className="mo-lines" aria-label="Товари замовлення">
      {lines.map((line, place) => {
        const mark = priceMark(line)
        // Null means no stock note; zero is still shown, hence the strict check against null
        // below.
        const left = shortOf(line, lines)
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same goods may stand twice, and a line keeps no state
          <li key={place}>
            <span>{line.label}</span>
            <b>
              {line.qty} × {formatUah(line.price, { digits: 'rate' })}
            </b>
            {left !== null && <small data-lower>на складі {left}</small>}
            {mark && <small data-lower={mark.isLower || undefined}>{mark.text}</small>}
            <IconButton
              icon={X}
              title={`Прибрати ${line.label}`}
              onClick={atFirstClick(() => onChange(lines.filter((other) => other !== line)))}
            />
          </li>
        )
      })}
    </ul>
  )
}
