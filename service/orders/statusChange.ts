import { CARRIERS } from '@/core/vocab/carriers'
import { orderChannelLabel } from '@/core/vocab/channels'
import { nextStatuses, orderPhase } from '@/core/vocab/orderPhases'
import { orderStatusLabel, type StatusCode } from '@/core/vocab/orderStatuses'
import { type CancelReason, demandOf, type StatusChange } from '@/orders/order'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { tellingShop } from '../shops/cabinets'
import { endedKeyText } from '../shops/endedKeys'
import { changeStatus, editOrder, type OrderFacts } from './orderFacts'
import { typeNumber } from './typedNumber'

export const PROM_REASONS: CancelReason[] = [
  {
    value: 'not_available',
    label: 'Немає в наявності',
    customer_message: 'На жаль, товару зараз немає в наявності.',
  },
  { value: 'price_changed', label: 'Змінилась ціна', customer_message: 'Ціна товару змінилась.' },
  { value: 'buyers_request', label: 'Прохання покупця', customer_message: 'Замовлення скасовано на ваше прохання.' },
  {
    value: 'not_enough_fields',
    label: 'Недостатньо даних',
    customer_message: 'Для замовлення бракує даних, і з вами не вдалося звʼязатися.',
  },
  { value: 'duplicate', label: 'Дубль замовлення', customer_message: 'Таке саме замовлення вже оформлено.' },
  {
    value: 'invalid_phone_number',
    label: 'Невірний номер телефону',
    customer_message: 'Ми не змогли додзвонитися за вказаним номером.',
  },
  {
    value: 'less_than_minimal_price',
    label: 'Менше мінімальної суми',
    customer_message: 'Сума замовлення менша за мінімальну.',
  },
  { value: 'another', label: 'Інша причина' },
]

export const hasStatus = (order: OrderFacts, status: StatusCode) => String(order.status) === String(status)

/** Codes that the choice of statuses leaves out: the channel takes each wherever it takes the other. */
const TAKEN_LIKE: Record<string, string> = {
  confirmed: 'confirmed_by_merchant',
  17: '40',
  hs_1: 'pending',
  hs_2: 'processing',
  hs_6: 'completed',
  hs_3: 'completed',
  hs_4: 'canceled',
}

/** Why the channel refuses this change; nothing when it accepts. */
function refusalOf(order: OrderFacts, change: StatusChange): string | null {
  const { marketplace } = order
  if (!nextStatuses(order).includes(TAKEN_LIKE[change.status] ?? change.status)) {
    const [from, to] = [order.status, change.status].map(
      (status) => orderStatusLabel({ marketplace, status: status ?? '' }).label,
    )
    return `${orderChannelLabel(marketplace)} не дозволяє перевести замовлення зі статусу «${from}» у «${to}»`
  }
  switch (demandOf(marketplace, change.status)) {
    case 'reason':
      return change.reason || change.cancellation_reason?.trim() ? null : 'Для скасування на Prom потрібна причина'
    case 'ttn':
      return change.ttn?.trim() || order.ttn ? null : 'Щоб перевести замовлення у «Відправлено», вкажіть номер ТТН'
    case 'duplicate':
      return /^\d+$/.test(change.duplicate_order_id ?? '') ? null : 'Вкажіть ID замовлення-дубля на Rozetka'
    case null:
      return null
  }
}

/** The seller takes a new order. */
export function acceptNew(store: Store, order: OrderFacts, at: string): OrderFacts {
  const { marketplace } = order
  const accepted = nextStatuses(order).find((status) => orderPhase({ marketplace, status }) === 'working')
  return setOrderStatus(store, order, { status: accepted ?? 'received' }, at)
}

/**
 * Asks the order's channel for another status. It refuses before anything is written. Where the order has the status
 * already, only a comment and a number that come with it are news.
 */
export function setOrderStatus(store: Store, order: OrderFacts, change: StatusChange, at: string): OrderFacts {
  const isThere = hasStatus(order, change.status)
  const refusal = isThere
    ? null
    : (refusalOf(order, change) ?? endedKeyText(store, tellingShop(store, order), order.marketplace))
  if (refusal) refuse(409, refusal)
  const ttn = change.ttn?.trim()
  const shipped =
    ttn && demandOf(order.marketplace, change.status) === 'ttn'
      ? typeNumber(store, order, { ttn, delivery_type: CARRIERS.nova_poshta.type }, at)
      : order
  const { seller_comment } = change
  if (isThere) return seller_comment ? editOrder(store, shipped, { seller_comment }, at) : shipped
  const reason = PROM_REASONS.find(({ value }) => value === change.reason)?.label
  const told = editOrder(
    store,
    shipped,
    {
      seller_comment: seller_comment || order.seller_comment,
      cancellation_reason: change.cancellation_reason?.trim() || reason,
    },
    at,
  )
  // Rozetka counts its codes as numbers.
  const status = order.marketplace === 'rozetka' ? Number(change.status) : change.status
  return changeStatus(store, told, status, at)
}
