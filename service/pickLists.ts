import { orderChannelLabel } from '@/core/channels'
import { isCanceledStatus } from '@/core/orderStatuses'
import { canPrintLabel, fulfillingShopId, isRozetkaWaybill } from '@/orders/order'
import type {
  PickItemRecord,
  PickLineRecord,
  PickLinkRecord,
  PickListRecord,
  PickMarks,
  PickOrderRecord,
  PickPageOrder,
  PickPageRecord,
} from '@/orders/pickList'
import type { Store } from './facts'
import { editOrder, type OrderFacts } from './orderFacts'
import { askedOrders } from './ordersWork'
import { hiddenFieldsOf } from './rights'
import { type PublicCall, refuse, route } from './route'
import { randomCode } from './secrets'

const DAY = 86_400_000

interface PickLinkFacts {
  id: number
  code: string
  created_at: string
  expires_at: string
  revoked: boolean
  /** The orders as they were chosen; what is in them is read anew each time. */
  orders: number[]
  /** Lines that the storekeeper has laid in, by the line's number. */
  taken: number[]
}
declare module './facts' {
  interface Facts {
    pickLink: PickLinkFacts
  }
  interface CommonFacts {
    /** From the code in a storekeeper's address to the account and its link. */
    pickCode: { id: string; account: number; link: number }
  }
}

const CARRIERS: Record<string, string> = {
  nova_poshta: 'Нова Пошта',
  rozetka_delivery: 'ROZETKA Delivery',
  ukr_poshta: 'Укрпошта',
  meest: 'Meest',
  justin: 'Justin',
}
const keyOf = (order: OrderFacts) => `${order.marketplace}-${order.id}`
const rounded = (amount: number) => Math.round(amount * 100) / 100

function printKind(order: OrderFacts): PickOrderRecord['print'] {
  if (!order.ttn) return ''
  if (order.raw.ukrposhta_state?.uuid) return 'up'
  if (!canPrintLabel(order)) return ''
  return isRozetkaWaybill(order) ? 'rd' : 'np'
}

function pickOrder(store: Store, order: OrderFacts, withCosts: boolean): PickOrderRecord {
  const items = order.lines.map((line): PickLineRecord => {
    const cost = line.unit_cost ?? store.stock.get(line.sku)?.cost_price ?? null
    return {
      name: line.name,
      sku: line.sku || line.channel_sku,
      image: line.image_url,
      qty: line.quantity,
      ...(withCosts ? { cost, cost_sum: cost === null ? null : rounded(cost * line.quantity) } : {}),
    }
  })
  return {
    key: keyOf(order),
    id: order.id,
    local_no: order.local_no,
    shop_id: fulfillingShopId(order),
    ttn: order.ttn,
    carrier: order.ttn ? (CARRIERS[order.ttn_delivery_type] ?? order.delivery_provider) : '',
    print: printKind(order),
    ...(order.raw.ukrposhta_state?.uuid ? { up_uuid: order.raw.ukrposhta_state.uuid } : {}),
    mkt_label: orderChannelLabel(order.marketplace),
    qty: rounded(items.reduce((sum, { qty }) => sum + qty, 0)),
    note: order.crm_note ?? '',
    items,
  }
}

/** Every article once, over all orders; the same SKU from several channels is one line. */
function pickItems(orders: readonly PickOrderRecord[]): PickItemRecord[] {
  const bySku = new Map<string, PickItemRecord>()
  for (const order of orders)
    for (const line of order.items) {
      const key = (line.sku || line.name).trim().toLowerCase()
      const known = bySku.get(key) ?? { ...line, qty: 0, cost_sum: 0, ttns: [], order_keys: [], orders: 0 }
      const isNewOrder = !known.order_keys.includes(order.key)
      bySku.set(key, {
        ...known,
        qty: rounded(known.qty + line.qty),
        ttns: order.ttn && !known.ttns.includes(order.ttn) ? [...known.ttns, order.ttn] : known.ttns,
        order_keys: isNewOrder ? [...known.order_keys, order.key] : known.order_keys,
        orders: known.orders + (isNewOrder ? 1 : 0),
        ...('cost' in line
          ? {
              cost: known.cost ?? line.cost ?? null,
              cost_sum:
                known.cost_sum == null || line.cost_sum == null ? null : rounded(known.cost_sum + line.cost_sum),
            }
          : {}),
      })
    }
  const items = [...bySku.values()].map(({ cost_sum, ...item }) => ('cost' in item ? { ...item, cost_sum } : item))
  return items.sort((a, b) => a.name.localeCompare(b.name, 'uk'))
}

function linkRecord(store: Store, link: PickLinkFacts, origin: string, now: Date): PickLinkRecord {
  const orders = link.orders.map((id) => store.order.get(id))
  const packed = Object.fromEntries(orders.map((order, position) => [`o${position}`, Boolean(order?.packed_at)]))
  return {
    id: link.id,
    url: `${origin}/pick/${link.code}`,
    created_at: link.created_at,
    expires_at: link.expires_at,
    revoked: link.revoked,
    expired: link.expires_at <= now.toISOString(),
    orders: link.orders.length,
    orders_packed: Object.values(packed).filter(Boolean).length,
    order_keys: orders.map((order, position) => (order ? keyOf(order) : `deleted-${position}`)),
    packed,
  }
}
const isOpen = (link: PickLinkFacts, now: Date) => !link.revoked && link.expires_at > now.toISOString()

/** The link behind a storekeeper's address; nobody is signed in there. */
function publicLink({ params, common, storeOf, now }: PublicCall<unknown>) {
  const code = common.pickCode.get(params.code ?? '')
  const store = code && storeOf(code.account)
  const link = code && store?.pickLink.get(code.link)
  if (!store || !link) return refuse(404, 'Такого посилання немає')
  if (!isOpen(link, now)) refuse(410, link.revoked ? 'Посилання відкликано' : 'Термін дії посилання минув')
  return { store, link }
}

function pickPage({ store, link }: { store: Store; link: Readonly<PickLinkFacts> }): PickPageRecord {
  const orders = link.orders.flatMap((id): PickPageOrder[] => {
    const order = store.order.get(id)
    if (!order) return []
    const { local_no, ttn, carrier, mkt_label, qty, note } = pickOrder(store, order, false)
    const items = order.lines.map((line) => ({
      id: line.id,
      name: line.name,
      sku: line.sku || line.channel_sku,
      image: line.image_url,
      qty: line.quantity,
      taken: link.taken.includes(line.id),
    }))
    const canceled = isCanceledStatus(order.status)
    return [{ id, local_no, ttn, carrier, mkt_label, qty, note, canceled, packed: Boolean(order.packed_at), items }]
  })
  return { expires_at: link.expires_at, orders }
}

export default [
  route<{ orders?: unknown }>(
    'POST /api/orders/pick-list',
    (call): PickListRecord => {
      const { store, user, now, origin } = call
      const chosen = askedOrders(call, call.body.orders)
      const open = chosen.filter((order) => !isCanceledStatus(order.status))
      const hidden = hiddenFieldsOf(user)
      const withCosts = !hidden.has('cogs') && !hidden.has('profit')
      const by_order = open.map((order) => pickOrder(store, order, withCosts))
      const lines = by_order.flatMap(({ items }) => items)
      const ids = open.map(({ id }) => id).sort()
      const link = [...store.pickLink.all()]
        .reverse()
        .find((one) => isOpen(one, now) && [...one.orders].sort().join() === ids.join())
      return {
        orders: open.length,
        items: pickItems(by_order),
        by_order,
        total_qty: rounded(lines.reduce((sum, { qty }) => sum + qty, 0)),
        ...(withCosts
          ? {
              cost_total: rounded(lines.reduce((sum, { cost_sum }) => sum + (cost_sum ?? 0), 0)),
              cost_missing: lines.filter(({ cost }) => cost === null).length,
            }
          : {}),
        skipped_canceled: chosen.length - open.length,
        link: link && ids.length > 0 ? linkRecord(store, link, origin, now) : null,
      }
    },
    { right: 'orders' },
  ),

  route(
    'GET /api/pick-links',
    ({ store, now, origin }) => {
      const since = new Date(now.getTime() - 30 * DAY).toISOString()
      return {
        items: store.pickLink
          .all()
          .filter((link) => link.created_at >= since)
          .sort((a, b) => b.id - a.id)
          .map((link) => linkRecord(store, link, origin, now)),
      }
    },
    { right: 'orders' },
  ),
  route<{ orders?: unknown }>(
    'POST /api/pick-links',
    (call) => {
      const { store, common, session, now, origin } = call
      const orders = askedOrders(call, call.body.orders).filter(
        (order) => !isCanceledStatus(order.status) && order.lines.length > 0,
      )
      if (orders.length === 0) refuse(422, 'В обраних замовленнях немає товарів для збору')
      const link: PickLinkFacts = {
        id: store.pickLink.nextId(),
        code: randomCode(),
        created_at: now.toISOString(),
        expires_at: new Date(now.getTime() + 7 * DAY).toISOString(),
        revoked: false,
        orders: orders.map(({ id }) => id),
        taken: [],
      }
      store.pickLink.put(link)
      common.pickCode.put({ id: link.code, account: session.account, link: link.id })
      return linkRecord(store, link, origin, now)
    },
    { right: 'orders' },
  ),
  route(
    'GET /api/pick-links/:id',
    ({ store, params, now, origin }) => {
      const link = store.pickLink.get(Number(params.id)) ?? refuse(404, 'Посилання не знайдено')
      return linkRecord(store, link, origin, now)
    },
    { right: 'orders' },
  ),
  route(
    'POST /api/pick-links/:id/revoke',
    ({ store, params }) => {
      const link = store.pickLink.get(Number(params.id)) ?? refuse(404, 'Посилання не знайдено')
      store.pickLink.put({ ...link, revoked: true })
    },
    { right: 'orders' },
  ),

  // The storekeeper's page: no prices, no buyers.
  route('GET /api/pick/:code', (call) => pickPage(publicLink(call)), { isPublic: true }),
  route<Partial<PickMarks>>(
    'POST /api/pick/:code',
    (call) => {
      const { store, link } = publicLink(call)
      const { packed = {}, taken = {} } = call.body
      const at = call.now.toISOString()
      const orders = link.orders.flatMap((id) => store.order.get(id) ?? [])
      for (const order of orders) {
        const isPacked = packed[order.id]
        if (typeof isPacked === 'boolean' && isPacked !== Boolean(order.packed_at))
          editOrder(store, order, { packed_at: isPacked ? at : null }, at)
      }
      const lines = orders.flatMap((order) => order.lines.map(({ id }) => id))
      const next = { ...link, taken: lines.filter((id) => taken[id] ?? link.taken.includes(id)) }
      return pickPage({ store, link: store.pickLink.put(next) })
    },
    { isPublic: true },
  ),
]
