import type { AdCalcResult, CalcInput, OrderCounts } from '@/ads/campaign'
import { maySeeCosts } from '@/core/access'
import { parseAmount } from '@/core/format'
import { orderStage } from '@/core/vocab/orderPhases'
import { timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { rounded, sumIfKnown, sumOf } from '../core/money'
import { type RouteCall, refuse } from '../core/route'
import { goodsCost, isRefused } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import { pricedBatches } from '../stock/batchFacts'
import { articleNow } from '../stock/cardFacts'
import { NBU_RATES } from '../stock/rates'
import type { AdProduct } from './adProducts'

export const USD_RATE = NBU_RATES.USD
export const BUYOUT_DEFAULT = 0.8
const BUYOUT_DAYS = 90
const FEWEST_DELIVERIES = 5

export function outcomeOf(order: OrderFacts) {
  if (isRefused(order) || order.customer_return?.state === 'received') return 'refused'
  const stage = orderStage(order)
  if (stage === 'canceled') return 'canceled'
  return stage === 'done' ? 'delivered' : 'in_transit'
}

/** Where the stock knows no cost of the advertised goods, an order's first, that of their newest campaign holds. */
function costOfOrder(store: Store, order: OrderFacts): number | null {
  const [newest] = store.adCampaign
    .where('project_id', store.adOrder.get(order.id)?.project_id ?? -1)
    .filter(({ launched_at, calc }) => launched_at && calc.cost_uah !== null)
    .sort((one, other) => other.id - one.id)
  return goodsCost(store, order, newest?.calc.cost_uah)
}

/** Revenue and cost are those of the parcels that buyers took; the cost is null while that of any goods is unknown. */
export function tally(store: Store, orders: readonly OrderFacts[]) {
  const counts: OrderCounts = { orders: 0, delivered: 0, refused: 0, in_transit: 0, canceled: 0 }
  for (const order of orders) counts[outcomeOf(order)]++
  const taken = orders.filter((order) => outcomeOf(order) === 'delivered')
  return {
    counts: { ...counts, orders: orders.length - counts.canceled },
    revenue: sumOf(taken, ({ amount_total }) => amount_total),
    cost: sumIfKnown(taken, (order) => costOfOrder(store, order)),
  }
}

export function costOf(store: Store, { card }: AdProduct): { cost: number | null; cost_source: string } {
  const row = store.stock.get(card.sku)
  const [oldest] = pricedBatches(row?.batches ?? [])
  if (oldest) return { cost: oldest.unit_cost, cost_source: 'fifo' }
  return row?.cost_price ? { cost: row.cost_price, cost_source: 'master' } : { cost: null, cost_source: '' }
}

/** Counts the finished deliveries once, and then tells the share of taken parcels for any product. */
export function buyoutShares(store: Store, now: Date) {
  const since = timeBefore(now, BUYOUT_DAYS)
  const deliveries = new Map<string, { taken: number; finished: number }>()
  for (const order of store.order.all()) {
    const outcome = order.ttn && order.date_created >= since && outcomeOf(order)
    if (outcome !== 'delivered' && outcome !== 'refused') continue
    for (const key of new Set([
      `shop ${order.shop_id}`,
      ...order.lines.map(({ sku }) => `sku ${articleNow(store, sku)}`),
    ])) {
      const { taken = 0, finished = 0 } = deliveries.get(key) ?? {}
      deliveries.set(key, { taken: taken + Number(outcome === 'delivered'), finished: finished + 1 })
    }
  }
  return ({ card }: AdProduct) => {
    for (const [buyout_source, id] of Object.entries({ sku: card.sku, shop: card.shop_id })) {
      const { taken = 0, finished = 0 } = deliveries.get(`${buyout_source} ${id}`) ?? {}
      if (finished >= FEWEST_DELIVERIES)
        return { buyout_pct: Math.round((taken / finished) * 100), buyout_source, buyout_finished: finished }
    }
    return { buyout_pct: null, buyout_source: 'default', buyout_finished: 0 }
  }
}

function typedFigure(text: string | undefined, name: string, most = 10_000_000): number | null {
  if (!text) return null
  const figure = parseAmount(text)
  return figure !== null && figure >= 0 && figure <= most
    ? figure
    : refuse(400, `${name}: впишіть число від 0 до ${most}`)
}

const dailyBudgetUsd = (maxCpaUsd: number | null) => rounded(Math.min(20, Math.max(4, (maxCpaUsd ?? 0) / 2)))

export function calculate(store: Store, product: AdProduct, typed: CalcInput, now: Date): AdCalcResult {
  const typedCost = typedFigure(typed.cost_uah, 'Собівартість')
  const typedBuyout = typedFigure(typed.buyout_pct, 'Викуп', 100)
  const { cost, cost_source } = typedCost === null ? costOf(store, product) : { cost: typedCost, cost_source: 'manual' }
  const buyout = buyoutShares(store, now)(product)
  const buyout_pct = typedBuyout ?? buyout.buyout_pct ?? BUYOUT_DEFAULT * 100
  const price_uah = typedFigure(typed.price_uah, 'Ціна') ?? product.price
  const delivery_uah = typedFigure(typed.delivery_uah, 'Доставка') ?? 0
  const refund_cost_uah = typedFigure(typed.refund_cost_uah, 'Повернення') ?? 0
  const usd_rate = typedFigure(typed.usd_rate, 'Курс', 1_000) || USD_RATE
  const share = buyout_pct / 100
  const max_cpa_uah =
    cost === null ? null : rounded((price_uah - cost - delivery_uah) * share - refund_cost_uah * (1 - share))
  const max_cpa_usd = max_cpa_uah === null ? null : rounded(max_cpa_uah / usd_rate)
  const isTight = max_cpa_usd !== null && max_cpa_usd > 0 && max_cpa_usd < 3
  return {
    price_uah,
    cost_uah: cost,
    delivery_uah,
    refund_cost_uah,
    buyout_pct,
    usd_rate,
    cost_source,
    buyout_source: typedBuyout === null ? buyout.buyout_source : 'manual',
    buyout_finished: buyout.buyout_finished,
    max_cpa_uah,
    max_cpa_usd,
    per_creative_daily_usd: dailyBudgetUsd(max_cpa_usd),
    formula: '(ціна − собівартість − доставка) × викуп − повернення × відмови',
    warning: isTight ? 'Запас на рекламу менший за $3 — замовлення в Meta рідко бувають такими дешевими.' : undefined,
  }
}

/** The highest price of an order gives the cost away, and so does the budget that follows from it. */
export function shownCalc(user: RouteCall['user'], calc: AdCalcResult): AdCalcResult {
  if (maySeeCosts(user)) return calc
  const closed = { cost_uah: null, cost_source: '', max_cpa_uah: null, max_cpa_usd: null, warning: undefined }
  return { ...calc, ...closed, per_creative_daily_usd: dailyBudgetUsd(null) }
}
