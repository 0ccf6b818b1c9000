import { withName } from '@/core/greeting'
import { calledName } from '@/core/personName'
import { gapIn } from '@/core/spelling'
import { carrierOf, isPickup } from '@/core/vocab/carriers'
import { orderStage } from '@/core/vocab/orderPhases'
import { paymentKind } from '@/core/vocab/payments'
import type { ViberTemplateRecord } from '@/orders/order'
import { type ChatTemplateRecord, VIBER_CARRIERS, VIBER_FILTERS, type ViberFilters } from '@/settings/chatTemplate'
import type { Store } from '../core/facts'
import { shownSum } from '../core/money'
import { uncreditedFor } from '../shops/bankFacts'
import { type LinkPlace, payLink, productLink, reviewLink } from './buyerLinks'
import { isSale } from './orderEconomics'
import { isComingBack, type OrderFacts } from './orderFacts'
import { owedFor } from './orderState'

type ChatTemplateFacts = ChatTemplateRecord
declare module '../core/facts' {
  interface Facts {
    chatTemplate: ChatTemplateFacts
    /** Texts that were copied for a buyer. */
    copiedText: { id: number; order: number; template: number; label: string; user: number; at: string }
  }
}

function carrierKey(order: OrderFacts): string {
  return isPickup(order) ? 'pickup' : VIBER_CARRIERS[carrierOf(order)]
}
function statusKey(order: OrderFacts): string {
  const stage = orderStage(order)
  // Whoever has refused the parcel, or sends the goods back, is neither told that they are coming nor asked for a review.
  if (stage !== 'canceled' && (!isSale(order) || isComingBack(order))) return ''
  if (stage === 'new' || stage === 'done' || stage === 'canceled') return stage
  return stage === 'working' ? 'processing' : 'in_transit'
}
function paymentKeys(store: Store, order: OrderFacts): string[] {
  // Who pays at the door owes nothing yet, and whose money waits to be credited is asked for none.
  const uncredited = uncreditedFor(store, order)
  // The answer for an order as it is stored is remembered: a preview looks through all of them.
  const { isPaid, isLate } = owedFor(uncredited ? { ...order, uncredited } : order)
  return [paymentKind(order.payment_option_name), isPaid ? 'paid' : isLate ? 'unpaid' : '']
}

/** The groups of a template's filters that the order does not meet. */
export function unmetFilters(store: Store, filters: ViberFilters, order: OrderFacts) {
  const own: ViberFilters = {
    viber_statuses: [statusKey(order)],
    viber_payments: paymentKeys(store, order),
    viber_carriers: [carrierKey(order)],
  }
  return VIBER_FILTERS.filter(
    ({ name }) => filters[name].length > 0 && !own[name].some((key) => filters[name].includes(key)),
  )
}

/**
 * The text with the order's own words in it. A variable that the order has nothing for stays, so that the seller sees the
 * gap; a line of nothing else goes, unless a colon announces it.
 */
export function fillText(place: LinkPlace, text: string, order: OrderFacts): string {
  const { store } = place
  const review = /\{(review_link|LINK)\}/.test(text) ? reviewLink(store, order) : ''
  const values = new Map(
    Object.entries({
      order_number: order.order_id,
      items: order.lines
        .map((line) => `${line.name} × ${line.quantity} — ${shownSum(line.price * line.quantity)}`)
        .join('\n'),
      items_short: `${order.lines[0]?.name ?? ''}${order.lines.length > 1 ? ` та ще ${order.lines.length - 1}` : ''}`,
      product_link: text.includes('{product_link}') ? productLink(store, order) : '',
      review_link: review,
      LINK: review,
      phone: order.phone,
      total: shownSum(order.amount_total),
      ttn: order.ttn,
      shop: store.shop.get(order.shop_id)?.name ?? '',
      // A payment page is made only for a text that names it.
      pay_link: text.includes('{pay_link}') ? payLink(place, order) : '',
    }),
  )
  const name = calledName(order)
  const lines = withName(withName(text, 'name', name), 'CUSTOMER', name)
    .replace(/\{(\w+)\}/g, (variable, key) => values.get(key) || variable)
    .split('\n')
  const isUnknown = (line: string) => values.has(/^\s*\{(\w+)\}\s*$/.exec(line)?.[1] ?? '')
  const isAnnounced = (place: number) => /:\s*$/.test(lines.slice(0, place).join('\n'))
  return lines.filter((line, place) => !isUnknown(line) || isAnnounced(place)).join('\n')
}

/** The templates whose text and conditions suit the order, the most exact first, and the others. */
export function textsFor(place: LinkPlace, order: OrderFacts) {
  const offered = place.store.chatTemplate
    .all()
    .filter((template) => template.viber_on)
    .map((template) => {
      const exactness = VIBER_FILTERS.filter(({ name }) => template[name].length > 0).length
      const text = fillText(place, template.text, order)
      return {
        template,
        text,
        exactness,
        fits: !gapIn(text) && unmetFilters(place.store, template, order).length === 0,
      }
    })
    .sort((a, b) => b.exactness - a.exactness || a.template.id - b.template.id)
  const filled = (fits: boolean): ViberTemplateRecord[] =>
    offered.filter((one) => one.fits === fits).map(({ template: { id, label }, text }) => ({ id, label, text }))
  return { items: filled(true), others: filled(false) }
}

/** Ready texts for the Viber button, which the seller may take and change. */
const PRESETS: (Pick<ChatTemplateFacts, 'label' | 'text'> & Partial<ViberFilters>)[] = [
  {
    label: 'Прийнято · чекаємо на оплату',
    text: 'Вітаємо, {name}! Ваше замовлення №{order_number} прийнято:\n{items}\nРазом {total}. Відправимо, щойно надійде оплата. Оплатити можна тут:\n{pay_link}\n{shop}',
    viber_statuses: ['new', 'processing'],
    viber_payments: ['unpaid'],
  },
  {
    label: 'Прийнято · Нова пошта',
    text: 'Вітаємо, {name}! Ваше замовлення №{order_number} прийнято:\n{items}\nРазом {total}. Відправимо Новою поштою сьогодні або завтра.\n{shop}',
    viber_statuses: ['new', 'processing'],
    viber_payments: ['cod', 'paid'],
    viber_carriers: ['nova_poshta'],
  },
  {
    label: 'Прийнято · точка видачі Розетки',
    text: 'Вітаємо, {name}! Замовлення №{order_number} прийнято. Передамо його в точку видачі Розетки, ви отримаєте повідомлення, коли можна забирати.\n{shop}',
    viber_statuses: ['new', 'processing'],
    viber_payments: ['cod', 'paid'],
    viber_carriers: ['rozetka'],
  },
  {
    label: 'Відправлено',
    text: '{name}, ваше замовлення відправлено. ТТН {ttn}.\nДякуємо, що обрали нас! {shop}',
    viber_statuses: ['in_transit'],
  },
  {
    label: 'Прохання про відгук',
    text: '{name}, дякуємо за покупку! Чи все сподобалося: {items_short}? Будемо вдячні за відгук:\n{review_link}',
    viber_statuses: ['done'],
  },
]
export const VIBER_PRESETS = PRESETS.map(
  (preset): Omit<ChatTemplateFacts, 'id'> => ({
    viber_statuses: [],
    viber_payments: [],
    viber_carriers: [],
    ...preset,
    viber_on: true,
    is_review_request: false,
    order_only: true,
  }),
)
