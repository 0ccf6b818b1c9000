import { channelOf } from '@/core/vocab/channels'
import type { LowStockRow } from '@/finance/feeds'
import { rounded, sumOf } from '../core/money'
import { cardsOf, type ListingFacts } from '../stock/cardFacts'
import { daysToBuy, retailPrice, stockValue } from '../stock/rowViews'
import { kitBehind, visibleRows } from '../stock/stockFacts'
import { isShown } from './reportScope'
import { type SupplyCall, scarcestSupply } from './supply'

/** The counted rows that the chosen ФОП offers on this marketplace. Goods without any card are sold at the counter alone. */
function offeredRows(call: SupplyCall, marketplace: string) {
  const isMeant = isShown(call, marketplace)
  const isHere = ({ shop_id, marketplace: code }: ListingFacts) => isMeant({ shop_id, marketplace: channelOf(code) })
  return visibleRows(call.store).flatMap((row) => {
    const all = cardsOf(call.store, row.id)
    const cards = all.filter(isHere)
    const isOffered = cards.length > 0 || (all.length === 0 && (marketplace === 'all' || marketplace === 'manual'))
    return isOffered && row.qty !== null ? [{ row, cards, qty: Math.max(0, row.qty) }] : []
  })
}

/** What the goods in stock are worth. A kit has no pieces beside those of its components. */
export function stockWorth(call: SupplyCall, marketplace: string) {
  const rows = offeredRows(call, marketplace).filter(({ row }) => !kitBehind(call.store, row.id))
  return {
    hasCosts: rows.some(({ row }) => row.cost_price !== null),
    atCost: sumOf(rows, ({ row }) => stockValue(call.store, row)),
    atRetail: sumOf(rows, ({ row, qty }) => qty * retailPrice(call.store, row, call.now)),
  }
}

interface LowQuery {
  marketplace: string
  window_days: number
  days_threshold: number
}

/** The goods that will be gone within `days_threshold` days, the scarcest first. */
export function lowStock(call: SupplyCall, { marketplace, window_days, days_threshold }: LowQuery): LowStockRow[] {
  const supplyOf = scarcestSupply(call, window_days)
  return offeredRows(call, marketplace)
    .flatMap(({ row, cards }): LowStockRow | [] => {
      const { card, qty, pace } = supplyOf(row.id, cards)
      const days_of_stock = daysToBuy(call.store, row, { qty, pace }, days_threshold)
      if (days_of_stock === null) return []
      return {
        product_id: card?.product_id ?? null,
        sku: row.id,
        name: row.name,
        quantity_in_stock: Math.max(0, qty ?? 0),
        days_of_stock,
        velocity_per_day: rounded(pace),
      }
    })
    .sort((one, other) => one.days_of_stock - other.days_of_stock || other.velocity_per_day - one.velocity_per_day)
}
