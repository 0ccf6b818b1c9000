import { orderPhase } from '@/core/orderPhases'
import { paymentKind, type ViberTemplateRecord } from '@/orders/order'
import type { Store } from './facts'
import { shownSum } from './money'
import type { OrderFacts } from './orderFacts'
import { askedOrder, findOrder } from './orderIndex'
import { mayUseShop } from './rights'
import { refuse, route } from './route'

/** A ready text of the seller's. Those with `viber_on` are offered on an order that meets their conditions. */
export interface ChatTemplateFacts {
  id: number
  label: string
  text: string
  viber_on: boolean
  viber_statuses: string[]
  viber_payments: string[]
  viber_carriers: string[]
  is_review_request: boolean
  order_only: boolean
}
declare module './facts' {
  interface Facts {
    chatTemplate: ChatTemplateFacts
    /** Texts that were copied for a buyer. */
    copiedText: { id: number; order: number; template: number; label: string; user: number; at: string }
  }
}

function carrierKey({ delivery_provider }: OrderFacts): string {
  const name = delivery_provider.toLowerCase()
  if (/укрпошт|ukrposh/.test(name)) return 'ukrposhta'
  if (/meest|міст/.test(name)) return 'meest'
  if (/rozetka|розетк/.test(name)) return 'rozetka'
  if (/нова|nova/.test(name)) return 'nova_poshta'
  return /самовив/.test(name) ? 'pickup' : 'other'
}
function statusKey(order: OrderFacts): string {
  const phase = orderPhase(order)
  if (phase === 'new' || phase === 'done' || phase === 'canceled') return phase
  return order.parcel && order.parcel.category !== 'created' ? 'in_transit' : 'processing'
}
const paymentKeys = (order: OrderFacts): string[] => [
  paymentKind(order.payment_option_name),
  order.payment_status === 'paid' ? 'paid' : 'unpaid',
]

/** For each thing that a template asks of an order, whether the order has it. An empty list asks nothing. */
function conditionsOf(template: ChatTemplateFacts, order: OrderFacts): boolean[] {
  const asked: [wanted: string[], own: string[]][] = [
    [template.viber_statuses, [statusKey(order)]],
    [template.viber_payments, paymentKeys(order)],
    [template.viber_carriers, [carrierKey(order)]],
  ]
  return asked.filter(([wanted]) => wanted.length > 0).map(([wanted, own]) => own.some((key) => wanted.includes(key)))
}

/** The text with the order's own words in it; a line whose only content is unknown goes. */
function fillText(store: Store, text: string, order: OrderFacts): string {
  const values: Record<string, string> = {
    order_number: order.order_id,
    items: order.lines
      .map((line) => `${line.name} × ${line.quantity} — ${shownSum(line.price * line.quantity)}`)
      .join('\n'),
    items_short: order.lines.map((line) => line.name).join(', '),
    product_link: '',
    review_link: '',
    LINK: '',
    name: order.client_first_name,
    CUSTOMER: order.client_first_name,
    phone: order.phone,
    total: shownSum(order.amount_total),
    ttn: order.ttn,
    shop: store.shop.get(order.shop_id)?.name ?? '',
    pay_link: '',
  }
  return text
    .split('\n')
    .map((line) => ({ line, filled: line.replace(/\{(\w+)\}/g, (whole, key) => values[key] ?? whole) }))
    .filter(({ line, filled }) => filled.trim() !== '' || line.trim() === '')
    .map(({ filled }) => filled)
    .join('\n')
}

/** Templates that fit, the most exact first, and the others. */
function textsFor(store: Store, order: OrderFacts) {
  const offered = store.chatTemplate
    .all()
    .filter((template) => template.viber_on)
    .map((template) => {
      const conditions = conditionsOf(template, order)
      return { template, exactness: conditions.length, fits: conditions.every(Boolean) }
    })
    .sort((a, b) => b.exactness - a.exactness || a.template.id - b.template.id)
  const filled = (fits: boolean): ViberTemplateRecord[] =>
    offered
      .filter((one) => one.fits === fits)
      .map(({ template: { id, label, text } }) => ({ id, label, text: fillText(store, text, order) }))
  return { items: filled(true), others: filled(false) }
}

/** Ready texts for the Viber button, which the seller may take and change. */
export const VIBER_PRESETS: Omit<ChatTemplateFacts, 'id'>[] = [
  {
    label: 'Прийнято · Нова пошта',
    text: 'Вітаємо, {name}! Ваше замовлення №{order_number} прийнято:\n{items}\nРазом {total}. Відправимо Новою поштою сьогодні або завтра.\n{shop}',
    viber_statuses: ['new', 'processing'],
    viber_carriers: ['nova_poshta'],
  },
  {
    label: 'Прийнято · точка видачі Розетки',
    text: 'Вітаємо, {name}! Замовлення №{order_number} прийнято. Передамо його в точку видачі Розетки, ви отримаєте повідомлення, коли можна забирати.\n{shop}',
    viber_statuses: ['new', 'processing'],
    viber_carriers: ['rozetka'],
  },
  {
    label: 'Відправлено',
    text: '{name}, ваше замовлення вже в дорозі. ТТН {ttn}.\nДякуємо, що обрали нас! {shop}',
    viber_statuses: ['in_transit'],
    viber_carriers: [],
  },
  {
    label: 'Прохання про відгук',
    text: '{name}, дякуємо за покупку! Чи сподобався товар «{items_short}»? Будемо вдячні за відгук:\n{review_link}',
    viber_statuses: ['done'],
    viber_carriers: [],
  },
].map((preset) => ({ ...preset, viber_on: true, viber_payments: [], is_review_request: false, order_only: true }))

export default [
  route(
    'GET /api/orders/viber-texts',
    ({ store, query, user }) => {
      const items: Record<string, ViberTemplateRecord[]> = {}
      for (const key of (query.ids ?? '').split(',').slice(0, 200)) {
        const order = findOrder(store, key.slice(key.indexOf(':') + 1))
        if (order && mayUseShop(user, order.shop_id)) items[key] = textsFor(store, order).items
      }
      return { items }
    },
    { right: 'orders' },
  ),
  route('GET /api/orders/:id/viber-text', (call) => textsFor(call.store, askedOrder(call)), { right: 'orders' }),
  route<{ template_id?: unknown }>(
    'POST /api/orders/:id/viber-copied',
    (call) => {
      const { store, user, now } = call
      const order = askedOrder(call)
      const template = store.chatTemplate.get(Number(call.body.template_id)) ?? refuse(404, 'Шаблон не знайдено')
      store.copiedText.put({
        id: store.copiedText.nextId(),
        order: order.id,
        template: template.id,
        label: template.label,
        user: user.id,
        at: now.toISOString(),
      })
    },
    { right: 'orders' },
  ),
]
