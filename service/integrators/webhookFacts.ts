import { createHmac } from 'node:crypto'
import { BlockList, isIP } from 'node:net'
import { later, MINUTE } from '../core/days'
import type { Due } from '../core/due'
import { on } from '../core/events'
import { accountOf, commonBeside, type Store } from '../core/facts'
import { sendOut } from '../core/outbox'
import { playsIn } from '../core/played'
import { type Sealed, unseal } from '../core/secrets'
import type { OrderFacts } from '../orders/orderFacts'
import { orderView } from './orderView'
import { shownTime } from './pages'
import { sharedStatus } from './statuses'

export const WEBHOOK_EVENTS = ['order.created', 'order.status_changed', 'order.paid', 'order.ttn_added'] as const
type WebhookEvent = (typeof WEBHOOK_EVENTS)[number]

export interface WebhookFacts {
  id: number
  /** That it was added with. */
  key: number
  url: string
  /** None: all of them. */
  events: readonly WebhookEvent[]
  secret: Sealed
  created_at: string
  last_success_at: string | null
  /** Since the last one that succeeded. */
  failed_attempts: number
  last_error: string | null
}
/** An event on its way to one webhook. */
interface DeliveryFacts {
  id: number
  webhook: number
  event: WebhookEvent
  order: number
  created_at: string
  /** As it was signed at the first attempt. */
  sent: string | null
  attempts: number
  next_at: string
}
declare module '../core/facts' {
  interface Facts {
    webhook: WebhookFacts
    webhookDelivery: DeliveryFacts
  }
}

/** In minutes after each failed attempt; then it is given up. */
const RETRIES = [1, 5, 15, 60, 180, 720]

const PRIVATE = new BlockList()
for (const [net, prefix] of [
  ['0.0.0.0', 8],
  ['10.0.0.0', 8],
  ['100.64.0.0', 10],
  ['127.0.0.0', 8],
  ['169.254.0.0', 16],
  ['172.16.0.0', 12],
  ['192.168.0.0', 16],
  ['224.0.0.0', 3],
] as const)
  PRIVATE.addSubnet(net, prefix, 'ipv4')
const GLOBAL = new BlockList()
GLOBAL.addSubnet('2000::', 3, 'ipv6')

/** HTTPS, without a password, at a host that anybody can reach. */
export function isPublicAddress(address: string): boolean {
  if (!URL.canParse(address)) return false
  const { protocol, username, password, hostname } = new URL(address)
  if (protocol !== 'https:' || username || password) return false
  const host = hostname.replace(/^\[|\]$|\.$/g, '')
  if (isIP(host) === 4) return !PRIVATE.check(host, 'ipv4')
  if (isIP(host) === 6) return GLOBAL.check(host, 'ipv6')
  return host.includes('.') && !/\.(localhost|local|localdomain|internal|intranet|lan|home|corp|arpa)$/.test(host)
}

/** Changes are looked for once a minute: what happens twice in it is told once. */
function tell(store: Store, order: OrderFacts, event: WebhookEvent, at: string) {
  if (store.shop.get(order.shop_id)?.is_active === false) return
  const waiting = store.webhookDelivery.where('order', order.id).filter((one) => one.event === event && !one.sent)
  for (const { id: webhook, events } of store.webhook.all()) {
    if (events.length > 0 && !events.includes(event)) continue
    if (waiting.some((one) => one.webhook === webhook)) continue
    const next_at = new Date(Math.ceil((Date.parse(at) + 1) / MINUTE) * MINUTE).toISOString()
    const id = store.webhookDelivery.nextId()
    store.webhookDelivery.put({ id, webhook, event, order: order.id, created_at: at, sent: null, attempts: 0, next_at })
  }
}

export const webhookListeners = [
  // Whoever has lost the access must not be sent the buyers of later orders.
  on('apiKey.revoked', ({ store, key }) => {
    for (const { id } of store.webhook.where('key', key)) store.webhook.remove(id)
  }),
  on('order.arrived', ({ store, order, at, isReplay }) => {
    if (!isReplay) tell(store, order, 'order.created', at)
  }),
  on('order.status', ({ store, order, before, at, isReplay }) => {
    const isOther = sharedStatus(order) !== sharedStatus({ ...order, status: before })
    if (!isReplay && isOther) tell(store, order, 'order.status_changed', at)
  }),
  on('order.paid', ({ store, order, at, isReplay }) => {
    if (!isReplay) tell(store, order, 'order.paid', at)
  }),
  on('waybill.made', ({ store, order, at, isReplay }) => {
    if (!isReplay) tell(store, order, 'order.ttn_added', at)
  }),
]

interface Parcel {
  id: number
  event: string
  body: string
}
/** The receiver is played: what it gets stands in the outbox, and words in its address steer what it answers. */
export function post(store: Store, webhook: WebhookFacts, { id, event, body }: Parcel, at: string): string | null {
  const signature = createHmac('sha256', unseal(webhook.secret)).update(body).digest('hex')
  const headers = `X-Kordyx-Event: ${event}\nX-Kordyx-Delivery: ${id}\nX-Kordyx-Signature: sha256=${signature}`
  const letter = { kind: 'webhook', to: webhook.url, subject: event, text: `${headers}\n\n${body}` } as const
  sendOut(commonBeside(store), new Date(at), letter)
  const last_error = playsIn('refused', webhook.url)
    ? 'Приймач відповів 500'
    : playsIn('timeout', webhook.url)
      ? 'Приймач не відповів за 10 секунд'
      : null
  const outcome = last_error
    ? { last_error, failed_attempts: webhook.failed_attempts + 1 }
    : { last_error, failed_attempts: 0, last_success_at: at }
  store.webhook.put({ ...webhook, ...outcome })
  return last_error
}

function deliver(store: Store, delivery: DeliveryFacts) {
  const { id, event, next_at: at } = delivery
  const webhook = store.webhook.get(delivery.webhook)
  const order = store.order.get(delivery.order)
  const owner = commonBeside(store).account.get(accountOf(store))
  store.webhookDelivery.remove(id)
  if (!webhook || !order || !owner) return
  const created_at = shownTime(delivery.created_at)
  const body = delivery.sent ?? JSON.stringify({ id, event, created_at, data: orderView(store, order, owner) })
  const error = post(store, webhook, { id, event, body }, at)
  const wait = RETRIES[delivery.attempts]
  if (error && wait)
    store.webhookDelivery.put({
      ...delivery,
      sent: body,
      attempts: delivery.attempts + 1,
      next_at: later(at, wait * MINUTE),
    })
}

/** All that is due by now, in the order of its time: a day may have passed without a request. */
export const sendWebhooks: Due = ({ store, at }) => {
  for (;;) {
    const due = store.webhookDelivery.all().filter(({ next_at }) => next_at <= at)
    const [next] = due.toSorted((one, other) => one.next_at.localeCompare(other.next_at) || one.id - other.id)
    if (!next) return
    deliver(store, next)
  }
}
