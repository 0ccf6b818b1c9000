/*
 * Reports how many finished parcels buyers took, what is still on its way, and what the connected
 * bank accounts hold. The buyout route gathers parcel orders once and uses them twice: finished
 * ones go through statOf for the total, each marketplace, shop and product, while travelling ones
 * are summed by onTheWay. The cash route shares none of this and works from bank accounts.
 */
import { hasRight } from '@/core/access'
import { channelOf } from '@/core/vocab/channels'
import { paymentKind } from '@/core/vocab/payments'
import type { BuyoutRecord, BuyoutStat, CashflowRecord, ParcelsOnTheWay } from '@/finance/feeds'
import { addDays, kyivDay } from '../core/days'
import { field } from '../core/fields'
import { rounded, sumOf } from '../core/money'
import { route } from '../core/route'
import { isRefused, isSale } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import { collectedFor } from '../orders/orderPrice'
import { owedFor } from '../orders/orderState'
import { connectedAccounts, heldOn, keyProblem } from '../shops/bankBalances'
import { shopNameOf } from '../stock/cardFacts'
import { withoutHidden } from './hiddenFigures'
import {
  analyticsSince,
  isInRange,
  isShown,
  lastDays,
  MARKETPLACE_QUERY,
  type ReportCall,
  rangeBefore,
} from './reportScope'
import { groupBy, percentOf } from './sums'

/** Of fewer parcels, one refusal would put any goods among the worst. */
const FEWEST_OF_A_PRODUCT = 3
/**
 * The limit itself passes: 17 taken of 20 is 85 and stays off the list, while 2 of 3 gets on it.
 */
const GOOD_BUYOUT = 85
const MOST_WORST_PRODUCTS = 10

/**
 * An order with its derived values laid out flat, so that isShown can filter by shop_id and
 * marketplace directly.
 */
interface Parcel {
  order: OrderFacts
  /**
   * The Kyiv day on which the order was created, not the day it was shipped or taken.
   */
  day: string
  shop_id: number
  marketplace: string
  /**
   * Any payment kind other than 'cod' falls on the prepaid side of the statistics.
   */
  isCod: boolean
}
/**
 * True where the order was created before the asked range, which makes it count towards the
 * comparison alone.
 */
type EndedParcel = Parcel & { isEarlier: boolean }

function shownParcels(call: ReportCall, marketplace: string): Parcel[] {
  const since = analyticsSince(call)
  return call.store.order
    .all()
    .filter(({ parcel }) => parcel !== null)
    .map((order) => ({
      order,
      day: kyivDay(order.date_created),
      shop_id: order.shop_id,
      marketplace: channelOf(order.marketplace),
      isCod: paymentKind(order.payment_option_name) === 'cod',
    }))
    .filter(({ day }) => day >= since)
    .filter(isShown(call, marketplace))
}

/**
 * An order without a parcel gives undefined here and so counts as not taken.
 */
const isTaken = ({ order }: Parcel) => order.parcel?.category === 'delivered'

/**
 * Expects finished parcels only, as every one passed in goes into the denominator.
 */
function rateOf(parcels: readonly Parcel[]) {
  const taken = parcels.filter(isTaken).length
  return { taken, finished: parcels.length, pct: percentOf(taken, parcels.length) }
}
/**
 * The main rate is recent cash on delivery. Earlier parcels reach prev_pct alone, and prepaid ones
 * have their own rate, so that they don't lift the main one.
 */
const statOf = (parcels: readonly EndedParcel[]): BuyoutStat => ({
  ...rateOf(parcels.filter(({ isCod, isEarlier }) => isCod && !isEarlier)),
  prev_pct: rateOf(parcels.filter(({ isCod, isEarlier }) => isCod && isEarlier)).pct,
  prepaid_pct: rateOf(parcels.filter(({ isCod, isEarlier }) => !isCod && !isEarlier)).pct,
})

/**
 * A parcel counts under each article it holds. The Set keeps it from counting twice where an order
 * has two lines of the same article, and lines without a sku are grouped by name.
 */
function worstProducts(ended: readonly EndedParcel[]): BuyoutRecord['worst_products'] {
  const packed = ended.flatMap((parcel) => parcel.order.lines.map(({ sku, name }) => ({ sku, name, parcel })))
  return [...groupBy(packed, ({ sku, name }) => sku || name).values()]
    .map((own) => ({ sku: own[0].sku, name: own[0].name, ...statOf([...new Set(own.map(({ parcel }) => parcel))]) }))
    .filter(({ finished, pct }) => finished >= FEWEST_OF_A_PRODUCT && (pct ?? 100) < GOOD_BUYOUT)
    .sort((one, other) => (one.pct ?? 0) - (other.pct ?? 0) || other.finished - one.finished)
    .slice(0, MOST_WORST_PRODUCTS)
}

/**
 * Steps back to Monday: Wednesday (3) goes back 2 days, Sunday (0) goes back 6, Monday none. A
 * bare date is read as UTC, so getUTCDay keeps the weekday free of the server's time zone.
 */
const mondayOf = (day: string) => addDays(day, -((new Date(day).getUTCDay() + 6) % 7))

/** What buyers will pay when they take their parcels, and what they have paid already. */
function onTheWay(parcels: readonly Parcel[]): ParcelsOnTheWay {
  const sums: ParcelsOnTheWay = {}
  for (const { order, isCod } of parcels) {
    const place = order.parcel?.category
    if ((place !== 'in_transit' && place !== 'arrived') || !isSale(order)) continue
    const toCome = collectedFor(order)
    const { isPaid, isDue } = owedFor(order)
    // Nothing to collect, not paid, yet cash on delivery or still due: such an order fits neither
    // sum and is left out.
    if (toCome === 0 && !isPaid && (isCod || isDue)) continue
    // With 500 to collect on arrival, `arrived` grows by 500 and `arrived_n` by 1. A paid order of
    // 300 in transit adds its full amount to `prepaid_in_transit` instead.
    const key = toCome > 0 ? place : (`prepaid_${place}` as const)
    sums[key] = rounded((sums[key] ?? 0) + (toCome || order.amount_total))
    sums[`${key}_n`] = (sums[`${key}_n`] ?? 0) + 1
  }
  return sums
}

const BUYOUT_QUERY = {
  ...MARKETPLACE_QUERY,
  days: field.whole(1, 3_650).default(90),
  prev: field.flag().default(false),
}

export default [
  route('GET /api/analytics/buyout', { right: 'overview', query: BUYOUT_QUERY }, (call) => {
    const { marketplace, days, prev } = call.query
    const range = lastDays(days, call.now)
    // Reaches back over the preceding range only when `prev` is asked for; otherwise no parcel is
    // marked as earlier and prev_pct has nothing to count.
    const counted = { from: prev ? rangeBefore(range).from : range.from, to: range.to }
    // Not yet cut to `days`: onTheWay takes this full list, so money on its way includes older
    // orders and those joined to another's parcel.
    const parcels = shownParcels(call, marketplace)
    const ended = parcels
      // Orders that travel together are one parcel.
      .filter(({ order }) => !order.parcel_of)
      .filter((parcel) => isInRange(parcel.day, counted) && (isTaken(parcel) || isRefused(parcel.order)))
      .map((parcel) => ({ ...parcel, isEarlier: parcel.day < range.from }))
    const recent = ended.filter(({ isEarlier }) => !isEarlier)
    // Weeks use recent cash on delivery alone, the same parcels as the main rate.
    const weeks = groupBy(
      recent.filter(({ isCod }) => isCod),
      ({ day }) => mondayOf(day),
    )
    return withoutHidden<BuyoutRecord>(call.user, {
      marketplace,
      ...statOf(ended),
      prepaid_finished: recent.filter(({ isCod }) => !isCod).length,
      by_marketplace: [...groupBy(ended, (one) => one.marketplace)].map(([code, own]) => ({
        marketplace: code,
        ...statOf(own),
      })),
      by_shop: [...groupBy(ended, (one) => one.shop_id)].map(([shop_id, own]) => ({
        shop_id,
        name: shopNameOf(call.store, { shop_id }),
        ...statOf(own),
      })),
      worst_products: worstProducts(ended),
      weekly: [...weeks]
        .map(([week, own]) => ({ week, ...rateOf(own) }))
        .sort((one, other) => one.week.localeCompare(other.week)),
      cod: onTheWay(parcels),
    })
  }),

  route('GET /api/cashflow/cumulative', { right: 'overview' }, (call): CashflowRecord => {
    // The route itself asks only for the overview right, so a person without the bank right gets
    // an empty answer here and not an error.
    if (!hasRight(call.user, 'bank')) return { totals: {}, shops: [] }
    const meant = connectedAccounts(call).filter(({ shop }) => call.isShopShown(shop.id))
    // An account with a key problem is left out of the balances and named under `unread`, so the
    // reader can tell that the total is partial.
    const isReadable = ({ account, shop }: (typeof meant)[number]) => !keyProblem(call.store, account, shop, call.now)
    const readable = meant.filter(isReadable)
    const unread = meant
      .filter((one) => !isReadable(one))
      .map(({ account, shop }) => ({ shop_name: shop.name, provider: account.provider }))
    const shops = [...groupBy(readable, ({ shop }) => shop.id)].map(([shop_id, own]) => ({
      shop_id,
      shop_name: own[0].shop.name,
      balance: { total: sumOf(own, ({ account }) => heldOn(call.store, account)) },
    }))
    return { totals: { balance: sumOf(shops, ({ balance }) => balance.total) }, shops, unread }
  }),
]
