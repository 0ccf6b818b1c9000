import { type KeyboardEvent, useId, useRef, useState } from 'react'
import { normKey } from '@/core/format'
import { useShops } from '@/core/shop'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { isUnreadable } from '@/ui_kit/NumberFields'
import { Popover } from '@/ui_kit/Popover'
import { strayCodes } from '@/ui_kit/strayCodes'
import { typeInto } from '@/ui_kit/useCaughtCodes'
import type { ManualOrderLine, Offer, OrderItemOption } from '../manualOrder'
import { ownerMarks } from '../manualProduct'
import { NO_SUCH_GOODS, useItemSuggestions } from '../useItemSuggestions'
import { usePickedItem } from '../usePickedItem'

/** While the stock is asked, it may still find the goods whose whole article this is. */
function isPartOfArticle(text: string, { sku }: OrderItemOption) {
  const [typed, article] = [normKey(text), normKey(sku)]
  return article !== typed && article.includes(typed)
}

interface Props {
  offer: Offer
  /** Who sells. */
  shopId: number | undefined
  /** What is searched or picked, and not added yet. */
  text: string
  onText: (text: string) => void
  onAdd: (line: ManualOrderLine) => void
  onScan: (code: string) => void
}

/** Finds goods and makes a line of them. */
export function ItemAdder({ offer, shopId, text, onText, onAdd, onScan }: Props) {
  const id = useId()
  const row = useRef<HTMLDivElement>(null)
  const search = useRef<HTMLInputElement>(null)
  const picked = usePickedItem({ shopId, offer, onText, onAdd })
  const { chosen, price, qty, qtyProblem, canAdd } = picked
  const [isOpen, setOpen] = useState(false)
  const [hearCode] = useState(strayCodes)
  /** By the arrow keys: the goods, not their position, where a late answer puts others. */
  const [reached, setReached] = useState<string>()
  const { suggestions, isStockStale, isNothingFound } = useItemSuggestions(offer, text, shopId)
  const ownerOf = ownerMarks(suggestions, useShops().shops)
  // Between the products of two ФОПи Enter doesn't choose by itself.
  const first = suggestions[0] && ownerOf(suggestions[0]) ? -1 : 0
  const marked = reached === undefined ? first : suggestions.findIndex(({ key }) => key === reached)
  const isListed = isOpen && suggestions.length > 0

  function handleType(typed: string) {
    onText(typed)
    picked.forget()
    setReached(undefined)
    setOpen(true)
  }
  function handleChoose(option: OrderItemOption) {
    picked.choose(option)
    setReached(undefined)
    setOpen(false)
  }
  function handleAdd() {
    if (!canAdd) return
    picked.add()
    // The next goods are typed at once: they must not end up in the quantity.
    if (!NO_AUTO_KEYBOARD) search.current?.focus()
    setOpen(false)
  }
  /** Enter goes one step on here; it never sends the order. */
  function handleKey(event: KeyboardEvent<HTMLInputElement>) {
    const scanned = hearCode(event.nativeEvent, event.currentTarget.value)
    if (scanned) {
      event.preventDefault()
      typeInto(event.currentTarget, scanned.before)
      setOpen(false)
      return onScan(scanned.code)
    }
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
          aria-activedescendant={isListed && marked >= 0 ? `${id}-${marked}` : undefined}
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
          onChange={({ target }) => picked.setPrice(target.value)}
          onKeyDown={handleKey}
        />
        <input
          className="lg-input"
          inputMode="decimal"
          aria-label="Кількість"
          aria-invalid={qtyProblem !== null}
          value={qty}
          onChange={({ target }) => picked.setQty(target.value)}
          onKeyDown={handleKey}
        />
        <Button size="lg" disabled={!canAdd} onClick={handleAdd}>
          Додати
        </Button>
      </div>
      <ErrorNote isStill error={qtyProblem} />
      {isNothingFound && !chosen && (
        <p className="kx-hint" role="status">
          {NO_SUCH_GOODS}
        </p>
      )}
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
              owner={ownerOf(option)}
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
  /** Whose product it is, beside another ФОП's. */
  owner: string | undefined
  isMarked: boolean
  onChoose: () => void
}
const Suggestion = ({ id, option, owner, isMarked, onChoose }: SuggestionProps) => (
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
      {owner && ` · ${owner}`}
    </small>
  </button>
)
