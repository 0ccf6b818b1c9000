import { Store, Tag } from 'lucide-react'
import { decimalComma, formatUah } from '@/core/format'
import { canDo, canSeeCosts, NO_RIGHT_TEXT } from '@/core/rights'
import { shopInRow } from '@/core/shopNames'
import { InlineInput, useInlineEdit } from '@/ui_kit/InlineInput'
import { Pill } from '@/ui_kit/Pill'
import { priceableCards } from '../cardPrices'
import { Toned } from '../pieces'
import type { MasterStockRecord } from '../stock'
import { priceRange, shopNamesOf } from '../stockList'
import { onlyAmount } from '../typed'

interface Props {
  it: MasterStockRecord
}
const SHORT_SUPPLY_DAYS = 7

export const StockValue = ({ it: { stock_value = 0 } }: Props) =>
  stock_value > 0 && canSeeCosts() ? <b>{formatUah(stock_value, { unit: 'грн' })}</b> : <Toned tone="neutral">—</Toned>

interface CostProps extends Props {
  onSetCost: (sku: string, text: string) => Promise<unknown>
}
/** The cost of a piece: edited here, unless it follows from the batches. */
export function StockCost({ showsAverage, ...props }: CostProps & { showsAverage?: boolean }) {
  const { cost_price = null, cost_calc_method, batches_total_qty, no_sku } = props.it
  if (!canSeeCosts()) return null
  if (cost_calc_method !== 'weighted_avg') return no_sku ? null : <StockCostEditor {...props} />
  if (!showsAverage || cost_price === null) return null
  const hint = `Зважена середня по ${batches_total_qty} шт у партіях:\n  Σ(qty_remaining × unit_cost) / Σ(qty_remaining)`
  return <small title={hint}>собів. {formatUah(cost_price, { unit: 'грн' })} ·avg</small>
}

function StockCostEditor({ it: { sku, cost_price }, onSetCost }: CostProps) {
  const edit = useInlineEdit()
  if (edit.isEditing)
    return (
      <InlineInput
        className="kx-input stk-inline"
        aria-label="Собівартість за штуку"
        placeholder="грн за шт"
        inputMode="decimal"
        initial={decimalComma(cost_price || '')}
        clean={onlyAmount}
        onSave={(text) => onSetCost(sku, text)}
        onClose={edit.close}
      />
    )
  const mayChange = canDo('stock_edit')
  if (!cost_price && !mayChange) return null
  const hint = cost_price ? 'Змінити собівартість за штуку' : 'Вказати собівартість за штуку — кількість не потрібна'
  return (
    <button
      ref={edit.opener}
      type="button"
      className="stk-quiet"
      disabled={!mayChange}
      data-inviting={!cost_price || undefined}
      title={mayChange ? hint : NO_RIGHT_TEXT}
      onClick={edit.open}
    >
      {cost_price ? `собів. ${formatUah(cost_price, { unit: 'грн' })}` : 'Вказати собівартість'}
    </button>
  )
}

export function StockPriceCell({ it, onOpen }: Props & { onOpen: () => void }) {
  const cards = priceableCards(it.variations)
  if (cards.length === 0) return null
  const mayChange = canDo('prices')
  return (
    <button
      type="button"
      className="stk-quiet stock-price"
      disabled={!mayChange}
      title={mayChange ? `Ціна на всіх майданчиках: змінити на ${cards.length} карт. одним натиском` : NO_RIGHT_TEXT}
      onClick={onOpen}
    >
      <Tag size={11} aria-hidden="true" /> {priceRange(cards)}
    </button>
  )
}

export function DaysOfStock({ it: { days_of_stock: days, velocity_per_day, qty, scarcest_qty = qty } }: Props) {
  if (typeof days !== 'number') {
    const hint = (qty ?? 0) > 0 ? 'За 30 днів не було продажів — не можу порахувати темп' : undefined
    return (
      <Toned data-column="days" tone="neutral" title={hint}>
        —
      </Toned>
    )
  }
  const hint = `Темп продажів: ${decimalComma(velocity_per_day)} шт/день (середнє за 30 днів, без скасованих)\nЗапас ${scarcest_qty} шт ÷ темп = ${days} дн`
  return (
    <span data-column="days">
      <Pill tone={days < SHORT_SUPPLY_DAYS ? 'negative' : 'neutral'} title={hint}>
        {days < 1 ? '<1' : Math.round(days)} дн
      </Pill>
    </span>
  )
}

export function StockShopsCell({ it }: Props) {
  const names = shopNamesOf(it)
  const [first] = names
  if (!first) return <Toned tone="neutral">—</Toned>
  return (
    <span className="stock-shops" title={names.join(', ')}>
      <Store size={13} aria-hidden="true" />
      <span>{shopInRow(first)}</span>
      {names.length > 1 && `+${names.length - 1}`}
    </span>
  )
}
