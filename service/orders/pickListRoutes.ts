import { maySeeCosts, mayUseShop } from '@/core/access'
import { typeLabel } from '@/core/vocab/carriers'
import { orderChannelLabel } from '@/core/vocab/channels'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { fulfillingShopId } from '@/orders/order'
import type {
  PickItemRecord,
  PickLineRecord,
  PickLinkRecord,
  PickListRecord,
  PickOrderRecord,
  PickPageOrder,
  PickPageRecord,
} from '@/orders/pickList'
import { timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { rounded, roundedRate, sumOf } from '../core/money'
import { type PublicCall, type RouteCall, refuse, route } from '../core/route'
import { dropperOrdersToPack, packDropperOrder } from '../dropship/packingFacts'
import { maySeeOrder } from '../dropship/shipper'
import { articleNow } from '../stock/cardFacts'
import { packedGoods, packedName, pickLine } from '../stock/packedGoods'
import { pieceCostOf, unitCostOf } from '../stock/pieceCosts'
import { orderHolder } from '../stock/soldCosts'
import { ordersIn } from '../waybills/collectedSum'
import { labelOf } from './labelKind'
import { type OrderFacts, packOrder } from './orderFacts'
import { askedOrders, ORDER_REFS } from './orderIndex'
import { shownNumber } from './orderNumbers'
import { addPickLink, type PickLinkFacts } from './pickLinkFacts'

const keyOf = (order: OrderFacts) => `${order.marketplace}-${order.id}`

const packedOf = (store: Store, { id, lines }: OrderFacts) =>
  packedGoods(
    store,
    lines.map((line) => ({
      id: line.id,
      name: line.name,
      sku: articleNow(store, line.sku) || line.channel_sku,
      image: line.image_url,
      qty: line.quantity,
    })),
    orderHolder(id),
  )

function pickOrder(store: Store, order: OrderFacts, withCosts: boolean) {
  const items = packedOf(store, order).map(({ id, ...goods }) => {
    const line = order.lines.find((one) => one.id === id)
    const cost = line ? unitCostOf(store, order, line) : pieceCostOf(store, order, goods.sku)
    return { ...goods, ...(withCosts ? { cost, cost_sum: cost === null ? null : rounded(cost * goods.qty) } : {}) }
  })
  return {
    key: keyOf(order),
    local_no: shownNumber(store, order),
    shop_id: fulfillingShopId(order),
    ...labelOf(order),
    carrier: order.ttn ? (typeLabel(order.ttn_delivery_type) ?? order.delivery_provider) : '',
    mkt_label: orderChannelLabel(order.marketplace),
    qty: unitsOf(items),
    note: order.crm_note ?? '',
    buyer_note: order.client_notes || undefined,
    items,
  }
}

const unitsOf = (lines: readonly PickLineRecord[]) => sumOf(lines, ({ qty }) => qty)
/** The same SKU from several channels is one line of the list. */
const articleOf = ({ sku, name }: PickLineRecord) => (sku || name).trim().toLowerCase()

/** What is known of an article's cost. Its orders may have been sent from batches of different prices: then the mean. */
function costOf(lines: readonly PickLineRecord[]) {
  const known = lines.filter(({ cost_sum }) => cost_sum != null)
  if (known.length === 0) return { cost: null, cost_sum: null }
  const cost_sum = sumOf(known, (line) => line.cost_sum ?? 0)
  return { cost: roundedRate(cost_sum / unitsOf(known)), cost_sum }
}

/** Every article once, over all orders. */
function pickItems(orders: readonly PickOrderRecord[], withCosts: boolean): PickItemRecord[] {
  const articles = new Map<string, { first: PickLineRecord; lines: PickLineRecord[]; holders: Set<PickOrderRecord> }>()
  for (const order of orders)
    for (const line of order.items) {
      const known = articles.get(articleOf(line)) ?? { first: line, lines: [], holders: new Set() }
      known.lines.push(line)
      known.holders.add(order)
      articles.set(articleOf(line), known)
    }
  const items = [...articles.values()].map(({ first: { name, sku, image }, lines, holders }) => ({
    name,
    sku,
    image,
    qty: unitsOf(lines),
    ttns: [...new Set([...holders].flatMap(({ ttn }) => ttn || []))],
    order_keys: [...holders].map(({ key }) => key),
    orders: holders.size,
    ...(withCosts ? costOf(lines) : {}),
  }))
  return items.sort((a, b) => a.name.localeCompare(b.name, 'uk'))
}

/** What else lies in the parcels of these orders: nobody closes a box without it. */
function matesOf(store: Store, orders: readonly (OrderFacts | undefined)[]): OrderFacts[] {
  const parcels = orders.flatMap((order) => (order?.ttn && order.parcel?.category === 'created' ? order.ttn : []))
  const inside = [...new Set(parcels)].flatMap((ttn) => ordersIn(store, ttn))
  return inside.filter(({ id }) => !orders.some((order) => order?.id === id))
}
/** The chosen orders, and what has come into their parcels since. */
function ordersOf(store: Store, { orders }: PickLinkFacts): (OrderFacts | undefined)[] {
  const chosen = orders.map((id) => store.order.get(id))
  return [...chosen, ...matesOf(store, chosen)]
}

function linkRecord(store: Store, link: PickLinkFacts, origin: string, now: Date): PickLinkRecord {
  const orders = ordersOf(store, link)
  // The storekeeper's page counts the same: what was cancelled or deleted since is not to be sent.
  const toSend = orders.filter((order) => order && !isCanceledStatus(order.status))
  const ofDroppers = dropperOrdersToPack(store, link.dropper_orders ?? [], link.taken)
  return {
    id: link.id,
    url: `${origin}/pick/${link.code}`,
    created_at: link.created_at,
    expires_at: link.expires_at,
    revoked: link.revoked,
    expired: link.expires_at <= now.toISOString(),
    orders: toSend.length + ofDroppers.length,
    orders_packed: toSend.filter((order) => order?.packed_at).length + ofDroppers.filter(({ packed }) => packed).length,
    order_keys: orders.map((order, position) => (order ? keyOf(order) : `deleted-${position}`)),
    packed: Object.fromEntries(orders.map((order, position) => [`o${position}`, Boolean(order?.packed_at)])),
  }
}
/** The link shows its orders to whoever opens it: a member sees only those of the shops that are open to them. */
function maySeeLink(call: RouteCall, { orders, dropper_orders = [] }: PickLinkFacts) {
  const own = orders.flatMap((id) => call.store.order.get(id) ?? [])
  const ofDroppers = dropper_orders.flatMap((id) => call.store.dropperOrder.get(id) ?? [])
  return own.every(({ shop_id }) => mayUseShop(call.user, shop_id)) && ofDroppers.every((one) => maySeeOrder(call, one))
}
function askedLink(call: RouteCall) {
  const link = call.store.pickLink.get(Number(call.params.id))
  return link && maySeeLink(call, link) ? link : refuse(404, 'Посилання не знайдено')
}
const isOpen = (link: PickLinkFacts, now: Date) => !link.revoked && link.expires_at > now.toISOString()

/** The link behind a storekeeper's address; nobody is signed in there. */
function publicLink({ params, openCode, now }: PublicCall) {
  const missing = () => refuse(404, 'Такого посилання немає')
  const { store, target } = openCode('pick', params.code) ?? missing()
  const link = store.pickLink.get(target) ?? missing()
  if (!isOpen(link, now)) refuse(410, link.revoked ? 'Посилання відкликано' : 'Термін дії посилання минув')
  return { store, link }
}

function pickPage({ store, link }: { store: Store; link: Readonly<PickLinkFacts> }): PickPageRecord {
  const { expires_at, dropper_orders } = link
  if (dropper_orders) return { expires_at, orders: dropperOrdersToPack(store, dropper_orders, link.taken) }
  const orders = ordersOf(store, link).flatMap((order): PickPageOrder[] => {
    if (!order) return []
    const { id } = order
    const { local_no, ttn, carrier, mkt_label, qty, note, buyer_note } = pickOrder(store, order, false)
    const items = packedOf(store, order).map((line) => pickLine(line, link.taken))
    const canceled = isCanceledStatus(order.status)
    const packed = Boolean(order.packed_at)
    return [{ id, local_no, ttn, carrier, mkt_label, qty, note, buyer_note, canceled, packed, items }]
  })
  return { expires_at, orders }
}

/** Ticks by the number of an order or a line; what is no tick counts for nothing. */
const MARKS = field.record(field.flag().optional().catch(undefined), 20_000).nullish()

export default [
  route('POST /api/orders/pick-list', { right: 'orders', body: { orders: ORDER_REFS } }, (call): PickListRecord => {
    const { store, user, now, origin } = call
    const chosen = askedOrders(call, call.body.orders)
    const open = chosen.filter((order) => !isCanceledStatus(order.status))
    const toPack = [...open, ...matesOf(store, open).filter(({ shop_id }) => mayUseShop(user, shop_id))]
    const withCosts = maySeeCosts(user)
    const picked = toPack.map((order) => pickOrder(store, order, withCosts))
    const lines = picked.flatMap(({ items }) => items)
    const ids = open.map(({ id }) => id).sort()
    const link = [...store.pickLink.all()]
      .reverse()
      .find((one) => isOpen(one, now) && [...one.orders].sort().join() === ids.join())
    return {
      orders: toPack.length,
      items: pickItems(picked, withCosts),
      by_order: picked.map((order) => ({
        ...order,
        items: order.items.map(({ set, ...line }) => ({ ...line, name: packedName({ ...line, set }) })),
      })),
      total_qty: unitsOf(lines),
      ...(withCosts
        ? {
            cost_total: sumOf(lines, ({ cost_sum }) => cost_sum ?? 0),
            cost_missing: new Set(lines.filter(({ cost }) => cost === null).map(articleOf)).size,
          }
        : {}),
      skipped_canceled: chosen.length - open.length,
      link: link && ids.length > 0 ? linkRecord(store, link, origin, now) : null,
    }
  }),

  route('GET /api/pick-links', { right: 'orders' }, (call): { items: PickLinkRecord[] } => {
    const { store, now, origin } = call
    const since = timeBefore(now, 30)
    return {
      items: store.pickLink
        .all()
        .filter((link) => link.created_at >= since && maySeeLink(call, link))
        .sort((a, b) => b.id - a.id)
        .map((link) => linkRecord(store, link, origin, now)),
    }
  }),
  route('POST /api/pick-links', { right: 'orders', body: { orders: ORDER_REFS } }, (call) => {
    const { store, now, origin } = call
    const orders = askedOrders(call, call.body.orders).filter(
      (order) => !isCanceledStatus(order.status) && order.lines.length > 0,
    )
    if (orders.length === 0) refuse(422, 'В обраних замовленнях немає товарів для збору')
    const link = addPickLink(store, { orders: orders.map(({ id }) => id) }, now)
    return linkRecord(store, link, origin, now)
  }),
  route('GET /api/pick-links/:id', { right: 'orders' }, (call) =>
    linkRecord(call.store, askedLink(call), call.origin, call.now),
  ),
  route('POST /api/pick-links/:id/revoke', { right: 'orders' }, (call) => {
    call.store.pickLink.put({ ...askedLink(call), revoked: true })
  }),

  // The storekeeper's page: no prices, no buyers.
  route('GET /api/pick/:code', { right: 'public' }, (call) => pickPage(publicLink(call))),
  route('POST /api/pick/:code', { right: 'public', body: { packed: MARKS, taken: MARKS } }, (call) => {
    const { store, link } = publicLink(call)
    const { body, at } = call
    const orders = ordersOf(store, link).flatMap((order) => order ?? [])
    for (const order of orders) packOrder(store, order, body.packed?.[order.id] ?? Boolean(order.packed_at), at)
    for (const id of link.dropper_orders ?? []) {
      const isPacked = body.packed?.[id]
      if (isPacked !== undefined) packDropperOrder(store, id, isPacked)
    }
    const lines = pickPage({ store, link }).orders.flatMap(({ items }) => items.map(({ id }) => id))
    const next = { ...link, taken: lines.filter((id) => body.taken?.[id] ?? link.taken.includes(id)) }
    return pickPage({ store, link: store.pickLink.put(next) })
  }),
]
