import { normKey } from '@/core/format'
import { channelOf } from '@/core/vocab/channels'
import type { DeductionKind } from '@/finance/kpi'
import { fulfillingShopId } from '@/orders/order'
import { kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { rounded, splitSum } from '../core/money'
import { remembering } from '../core/remembered'
import { chargesOf, isRefusal, isTurnover } from '../orders/orderEconomics'
import { lineTotal, type OrderFacts } from '../orders/orderFacts'
import { orderIndex } from '../orders/orderIndex'
import { articleNow, soldCard } from '../stock/cardFacts'
import { unitCostOf } from '../stock/pieceCosts'

/** One line of an order, with its share of all that the order brought and cost. Every money figure is a sum of these. */
export interface SoldLine {
  /** When the order was made, in Kyiv. */
  day: string
  order: OrderFacts
  shop_id: number
  /** Whose income it is for the single tax. */
  fulfilling_shop_id: number
  marketplace: string
  /** Empty when the line belongs to no article of the stock. */
  sku: string
  /** The same for all lines of the same goods: by their article, else by their name. */
  article: string
  product_id: number | null
  name: string
  /** A refused parcel's line has no pieces and no revenue, only its loss. */
  is_refusal: boolean
  quantity: number
  revenue: number
  deductions: { kind: DeductionKind; amount: number; is_estimate: boolean }[]
  /** Something is kept back from it that nobody has told. */
  lacks_fee: boolean
  /** Null while the cost of the goods is not known. */
  cogs: number | null
}

function linesOf(store: Store, order: OrderFacts): SoldLine[] {
  const is_refusal = isRefusal(order)
  if (!is_refusal && !isTurnover(order)) return []

  const day = kyivDay(order.date_created)
  const marketplace = channelOf(order.marketplace)
  // An order may have a sum and no goods, and a discount makes its sum less than that of its lines.
  const goods = order.lines.length > 0 ? order.lines : [null]
  const weights = goods.map((line) => (line ? lineTotal(line) : 0))
  const revenues = splitSum(is_refusal ? 0 : order.amount_total, weights)
  const charges = chargesOf(store, order).map((charge) => ({ ...charge, parts: splitSum(charge.amount, weights) }))

  return goods.map((line, position) => {
    const name = line?.name ?? 'Без товарів'
    const sku = articleNow(store, line?.sku ?? '')
    const quantity = is_refusal ? 0 : (line?.quantity ?? 0)
    const unitCost = is_refusal ? 0 : line && unitCostOf(store, order, line)
    return {
      day,
      order,
      shop_id: order.shop_id,
      fulfilling_shop_id: fulfillingShopId(order) ?? order.shop_id,
      marketplace,
      sku,
      article: normKey(sku || name),
      product_id: (line && soldCard(store, { shop_id: order.shop_id, marketplace }, line)?.product_id) ?? null,
      name,
      is_refusal,
      quantity,
      revenue: revenues[position] ?? 0,
      deductions: charges.map(({ kind, is_estimate, parts }) => ({ kind, is_estimate, amount: parts[position] ?? 0 })),
      lacks_fee: charges.some(({ source }) => source === 'unknown'),
      cogs: unitCost === null ? null : rounded(unitCost * quantity),
    }
  })
}

const rememberedLines = remembering(linesOf)

/** The lines of all time and all ФОПи, the oldest first. */
export const soldLines = (store: Store): readonly SoldLine[] => rememberedLines(store, orderIndex(store).oldestFirst)
