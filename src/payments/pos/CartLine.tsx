import { Minus, Plus, X } from 'lucide-react'
import { useEffect, useId, useRef } from 'react'
import { formatUah } from '@/core/format'
import { shownSku } from '@/stock/stock'
import { IconButton } from '@/ui_kit/IconButton'
import { PiecesInput } from '@/ui_kit/PiecesInput'
import { hasPrice, isShort, type PosCartLine, priceOf, typedPrice } from './cart'

/** Only where the list scrolls by itself: a phone's page stays where its camera is. */
function showInList(row: HTMLElement) {
  const { scrollHeight = 0, clientHeight = 0 } = row.parentElement ?? {}
  if (scrollHeight > clientHeight + 1) row.scrollIntoView({ block: 'nearest' })
}

interface Props {
  line: PosCartLine
  /** A new object each time that the goods are added. */
  added?: object
  onChange: (change: Partial<PosCartLine>) => void
  onRemove: () => void
}
export function CartLine({ line, added, onChange, onRemove }: Props) {
  const { name, sku, stock, qty, price, noPrice } = line
  const row = useRef<HTMLLIElement>(null)
  const nameId = useId()
  useEffect(() => {
    if (added && row.current) showInList(row.current)
  }, [added])
  return (
    <li ref={row} className="pos-line">
      <div>
        <p id={nameId}>{name}</p>
        <small>
          {shownSku(sku)}
          {typeof stock === 'number' && <span data-short={isShort(line) || undefined}> · на складі {stock}</span>}
        </small>
        {noPrice && !hasPrice(line) && <small data-missing>На площадці ціни немає — впишіть ціну</small>}
      </div>
      <IconButton icon={X} title="Прибрати" aria-describedby={nameId} onClick={onRemove} />
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset draws its own frame */}
      <div className="pos-line-sums" role="group" aria-labelledby={nameId}>
        <span className="pos-stepper">
          <button type="button" aria-label="Менше" onClick={() => onChange({ qty: Math.max(1, qty - 1) })}>
            <Minus size={14} />
          </button>
          <PiecesInput value={qty} onChange={(pieces) => onChange({ qty: pieces })} />
          <button type="button" aria-label="Більше" onClick={() => onChange({ qty: qty + 1 })}>
            <Plus size={14} />
          </button>
        </span>
        ×
        <input
          className="kx-input"
          aria-label="Ціна"
          aria-invalid={!hasPrice(line)}
          inputMode="decimal"
          placeholder="ціна"
          // biome-ignore lint/a11y/noAutofocus: nothing can be sold until it is typed
          autoFocus={noPrice && !price}
          value={price}
          onChange={({ target }) => onChange({ price: typedPrice(target.value) })}
        />
        ₴<b>{formatUah(priceOf(line) * qty, { digits: 'exact' })}</b>
      </div>
    </li>
  )
}
