import { Minus, Plane, Plus } from 'lucide-react'
import { type MouseEvent, type RefObject, useEffect, useRef, useState } from 'react'
import { useChosen } from '@/core/api/useChoices'
import { canDo, NO_RIGHT_TEXT } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { IconButton } from '@/ui_kit/IconButton'
import { InlineInput, useInlineEdit } from '@/ui_kit/InlineInput'
import { Popover } from '@/ui_kit/Popover'
import { listedQty } from '../stock'
import { qtyTone } from '../stockList'
import { parseWhole } from '../typed'
import { qtyKey, type RowActions } from './useRowActions'

interface Props {
  sku: string
  /** Null: nobody counts these goods. */
  value: number | null
  /** Those that the seller has himself: these are counted and typed here. */
  own: number | null
  planeCount: number
  /** Sold, and still on the shelf. */
  toSend: number
  /** Its quantity follows from its parts. */
  isKit: boolean
  /** Whether the counts that are typed are those of whole shelves. */
  counting: Readonly<RowActions['counting']>
  /** `seen` stood there when the field was opened. */
  onSet: (qty: number, seen: number | null) => void
  /** So many lie there, with those that are sold. */
  onSetShelf: (count: number, seen: number | null) => void
  onMinus: () => void
  onPlus: () => void
  onPlane: () => void
}
const UNTRACKED_HINT =
  'На маркетплейсі «в наявності» без кількості — склад їх не веде. Клікніть і вкажіть кількість, щоб вести облік'

const KIT_HINT = 'Комплект: його залишок рахується зі складових'

export function StockQtyStepper({
  sku,
  value: stored,
  own: storedOwn,
  planeCount,
  toSend,
  isKit,
  counting,
  onSet,
  onSetShelf,
  onMinus,
  onPlus,
  onPlane,
}: Props) {
  const own = useChosen(qtyKey(sku), storedOwn)
  const listed = listedQty(stored, storedOwn)
  const value = own !== null && listed > 0 ? Math.max(0, own) + listed : own
  const edit = useInlineEdit()
  const mayChange = canDo('stock_edit')
  const field = useRef<HTMLInputElement>(null)
  // The first count is of what lies there.
  const isShelf = toSend > 0 && (own === null || counting.isWholeShelf)
  const there = own === null ? null : Math.max(0, own + toSend)
  function handleTyped(text: string, opened: string) {
    const [qty, seen] = [parseWhole(text), parseWhole(opened)]
    if (qty === null) return
    if (isShelf) onSetShelf(qty, seen === null ? null : seen - toSend)
    else if (qty !== own) onSet(qty, seen)
  }
  const qtyHint = isKit ? KIT_HINT : mayChange ? (value === null ? UNTRACKED_HINT : 'Змінити залишок') : NO_RIGHT_TEXT
  return (
    <div className="stock-stepper">
      <IconButton
        icon={Minus}
        className="kx-step-btn"
        title="Списати −1 шт зі складу (брак / зразок / помилка обліку)"
        aria-label="Списати 1"
        disabled={!mayChange || (own ?? 0) <= 0}
        onClick={onMinus}
      />
      {edit.isEditing ? (
        <InlineInput
          ref={field}
          className="kx-input stock-qty"
          aria-label={listed > 0 ? 'Своїх, шт' : 'Залишок, шт'}
          placeholder="шт"
          inputMode="numeric"
          initial={String((isShelf ? there : own) ?? '')}
          onSave={handleTyped}
          onClose={edit.close}
        />
      ) : (
        <button
          ref={edit.opener}
          type="button"
          className="stock-qty stk-toned"
          data-tone={qtyTone(value)}
          disabled={!mayChange || isKit}
          title={qtyHint}
          onClick={edit.open}
        >
          {value ?? 'є'}
          {value === null && <small>без к-сті</small>}
          {listed > 0 && <small>своїх {own}</small>}
        </button>
      )}
      <IconButton
        icon={Plus}
        className="kx-step-btn"
        title={isKit ? KIT_HINT : 'Прихід нової партії (кількість + собівартість + дата)'}
        disabled={!mayChange || isKit}
        onClick={onPlus}
      />
      {edit.isEditing && toSend > 0 && (
        <ShelfNote
          field={field}
          there={there}
          toSend={toSend}
          isUsual={isShelf}
          onShelf={(count) => {
            onSetShelf(count, own)
            edit.close()
          }}
          onFree={(qty) => {
            onSet(qty, own)
            edit.close()
          }}
        />
      )}
      {planeCount > 0 ? (
        <button
          type="button"
          className="kx-pill"
          data-tone="info"
          title={`${planeCount} шт в дорозі — клікни щоб керувати`}
          aria-label="В дорозі"
          onClick={onPlane}
        >
          <Plane size={12} aria-hidden="true" /> {planeCount}
        </button>
      ) : (
        <IconButton
          icon={Plane}
          className="kx-step-btn"
          title="Додати цей товар «в дорогу» (замовив, ще їде)"
          aria-label="В дорозі"
          disabled={!mayChange}
          onClick={onPlane}
        />
      )}
    </div>
  )
}

interface ShelfProps {
  field: RefObject<HTMLInputElement | null>
  /** So many should lie there; null where nobody has counted them yet. */
  there: number | null
  toSend: number
  /** Enter means the whole shelf; else what is typed is for sale. */
  isUsual: boolean
  onShelf: (count: number) => void
  onFree: (qty: number) => void
}
/** The shelf also holds what is sold and not sent yet: typed as it was counted, that would be on sale once more. */
function ShelfNote({ field, there, toSend, isUsual, onShelf, onFree }: ShelfProps) {
  const [typed, setTyped] = useState<number | null>(null)
  // Until somebody types, a press changes nothing.
  const count = typed ?? there
  useEffect(() => {
    const input = field.current
    const read = () => setTyped(parseWhole(input?.value ?? '') ?? 0)
    input?.addEventListener('input', read)
    return () => input?.removeEventListener('input', read)
  }, [field])
  // The field would save what is typed as it loses the focus.
  const keepFocus = (event: MouseEvent) => event.preventDefault()
  return (
    <Popover
      anchor={field}
      label="Що лежить на полиці"
      align="center"
      takesFocus={false}
      className="kx-card stock-shelf"
      // What is typed is saved, as on every other way out of the field.
      onClose={() => field.current?.blur()}
    >
      <p>
        Ще {toSend} шт продано й чекають відправки
        {there === null ? ': порахуйте всю полицю разом із ними.' : `: на полиці має бути ${there}.`}
      </p>
      {count !== null && (
        <Button kind={isUsual ? 'primary' : undefined} onMouseDown={keepFocus} onClick={() => onShelf(count)}>
          На всій полиці {count}: у продажу {Math.max(0, count - toSend)}
          {isUsual && ' (Enter)'}
        </Button>
      )}
      {typed !== null && (
        <Button onMouseDown={keepFocus} onClick={() => onFree(typed)}>
          Без проданих {typed}: у продажу {typed}
          {!isUsual && ' (Enter)'}
        </Button>
      )}
    </Popover>
  )
}
