import { type KeyboardEvent, useId, useRef, useState } from 'react'
import { decimalComma, normKey } from '@/core/format'
import { useDebounced } from '@/core/useDebounced'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { useTtnNames } from '@/stock/parcelData'
import { useSellable } from '@/stock/sellableData'
import { Button } from '@/ui_kit/Button'
import { isUnreadable } from '@/ui_kit/NumberFields'
import { Popover } from '@/ui_kit/Popover'
import {
  catalogueOptions,
  type ManualOrderLine,
  type OrderItemOption,
  orderLine,
  stockOptions,
  suggestItems,
} from '../manualOrder'
import type { ManualProductRecord } from '../manualProduct'

const STOCK_ROWS = 30

function useItemSuggestions(products: readonly ManualProductRecord[], text: string, shopId: number | undefined) {
  const names = useTtnNames().data?.items ?? {}
  const asked = useDebounced(text.trim(), 250)
  const { data, error, isLoading } = useSellable(asked, STOCK_ROWS, { shopId })
  const stock = error ? [] : (data?.items ?? [])
  return {
    suggestions: suggestItems(text, catalogueOptions(products, names), stockOptions(stock, names)),
    /** The stock's rows are still those of an earlier text. */
    isStockStale: isLoading || asked !== text.trim(),
  }
}

/** While the stock is asked, it may still find the goods whose whole article this is. */
function isPartOfArticle(text: string, { sku }: OrderItemOption) {
  const [typed, article] = [normKey(text), normKey(sku)]
  return article !== typed && article.includes(typed)
}

interface Props {
  products: readonly ManualProductRecord[]
  /** Who sells them. */
  shopId: number | undefined
  /** What is searched or picked, and not added yet. */
  text: string
  onText: (text: string) => void
  onAdd: (line: ManualOrderLine) => void
}

/** Finds goods and makes a line of them. */
export function ItemAdder({ products, shopId, text, onText, onAdd }: Props) {
  const id = useId()
  const row = useRef<HTMLDivElement>(null)
  const search = useRef<HTMLInputElement>(null)
  const [chosen, setChosen] = useState<OrderItemOption | null>(null)
  const [price, setPrice] = useState('')
  const [qty, setQty] = useState('1')
  const [isOpen, setOpen] = useState(false)
  /** By the arrow keys: the goods, not their position, where a late answer puts others. */
  const [reached, setReached] = useState<string>()
  const { suggestions, isStockStale } = useItemSuggestions(products, text, shopId)
  const marked = reached === undefined ? 0 : suggestions.findIndex(({ key }) => key === reached)
  const isListed = isOpen && suggestions.length > 0

  function handleType(typed: string) {
    onText(typed)
    setChosen(null)
    setReached(undefined)
    setOpen(true)
  }
  function handleChoose(option: OrderItemOption) {
    if (option.key !== chosen?.key) setPrice(decimalComma(option.catalogPrice))
    setChosen(option)
    onText(option.label)
    setReached(undefined)
    setOpen(false)
  }
  function handleAdd() {
    if (!chosen || isUnreadable(price)) return
    onAdd(orderLine(chosen, price, qty))
    setChosen(null)
    onText('')
    setPrice('')
    setQty('1')
    // The next goods are typed at once: they must not end up in the quantity.
    if (!NO_AUTO_KEYBOARD) search.current?.focus()
    setOpen(false)
  }
  /** Enter goes one step on here; it never sends the order. */
  function handleKey(event: KeyboardEvent) {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (step && isListed) {
      event.preventDefault()
      setReached(suggestions.at((marked + step) % suggestions.length)?.key)
    }
    if (event.key !== 'Enter') return
    event.preventDefault()
    const option = isListed && suggestions[marked]
    if (!option) handleAdd()
    else if (!isStockStale || (!option.stock_sku && !isPartOfArticle(text, option))) handleChoose(option)
  }

  return (
    <div className="kx-field">
      <label className="lg-label lg-label--soft" htmlFor={id}>
        Додати товар
      </label>
      <div className="mo-adder" ref={row}>
        <input
          id={id}
          ref={search}
          className="lg-input"
          placeholder="Пошук товару або артикулу…"
          autoComplete="off"
          role="combobox"
          aria-expanded={isListed}
          aria-controls={`${id}-list`}
          aria-activedescendant={isListed ? `${id}-${marked}` : undefined}
          value={text}
          onChange={({ target }) => handleType(target.value)}
          onFocus={() => setOpen(true)}
          onClick={({ currentTarget }) => {
            setOpen(true)
            // Whoever comes back has picked the wrong goods: what he types takes the place of their name.
            if (chosen) currentTarget.select()
          }}
          onBlur={() => setOpen(false)}
          onKeyDown={handleKey}
        />
        <input
          className="lg-input"
          inputMode="decimal"
          placeholder="Ціна"
          aria-label="Ціна"
          aria-invalid={isUnreadable(price)}
          value={price}
          onChange={({ target }) => setPrice(target.value)}
          onKeyDown={handleKey}
        />
        <input
          className="lg-input"
          type="number"
          min={1}
          aria-label="Кількість"
          value={qty}
          onChange={({ target }) => setQty(target.value)}
          onKeyDown={handleKey}
        />
        <Button size="lg" disabled={!chosen || isUnreadable(price)} onClick={handleAdd}>
          Додати
        </Button>
      </div>
      {isListed && (
        <Popover
          id={`${id}-list`}
          role="listbox"
          label="Товари"
          className="mo-suggestions"
          anchor={row}
          matchWidth
          maxHeight={280}
          takesFocus={false}
          onClose={() => setOpen(false)}
        >
          {suggestions.map((option, place) => (
            <Suggestion
              key={option.key}
              id={`${id}-${place}`}
              option={option}
              isMarked={place === marked}
              onChoose={() => handleChoose(option)}
            />
          ))}
        </Popover>
      )}
    </div>
  )
}

const keepInSight = (row: HTMLElement | null) => row?.scrollIntoView({ block: 'nearest' })

interface SuggestionProps {
  id: string
  option: OrderItemOption
  isMarked: boolean
  onChoose: () => void
}
const Suggestion = ({ id, option, isMarked, onChoose }: SuggestionProps) => (
  <button
    type="button"
    id={id}
    ref={isMarked ? keepInSight : undefined}
    role="option"
    tabIndex={-1}
    aria-selected={isMarked}
    // The field keeps the focus: losing it would close the list under the press.
    onMouseDown={(event) => event.preventDefault()}
    onClick={onChoose}
  >
    {option.label}{' '}
    <small>
      {option.sku && `· ${option.sku}`}
      {option.stock_sku && ' · Склад'} · {option.qtyAvail === null ? 'під замовлення' : `залишок ${option.qtyAvail}`}
    </small>
  </button>
)
