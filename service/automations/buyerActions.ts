import type { RuleEvent } from '@/automations/rule'
import { formatSum, normalizePhoneUa } from '@/core/format'
import { gapIn } from '@/core/spelling'
import { nextStatuses } from '@/core/vocab/orderPhases'
import { isCashOnDelivery, paymentKind } from '@/core/vocab/payments'
import { orderPurpose } from '@/payments/paymentLink'
import { dueOf, paidBefore } from '@/waybills/cashOnDelivery'
import {
  aboutOrder,
  canWriteToBuyer,
  messagesOf,
  openThread,
  sendChatMessage,
  threadOfOrder,
  writeToBuyer,
} from '../conversations/chatFacts'
import { sendSms, waybillText } from '../conversations/sms'
import { DAY, HOUR, later } from '../core/days'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { changeStatus, type OrderFacts } from '../orders/orderFacts'
import { owedFor } from '../orders/orderState'
import { doubtAbout, owedBefore } from '../payments/askable'
import { acquiringPath, invoiceStatus, isAwaited, issueCardInvoice } from '../payments/invoiceFacts'
import { namesPayLink, orderPayLink, orderTransfer, payLinkUrl } from '../payments/payLinkFacts'
import { credit, isPaidTo, uncreditedFor } from '../shops/bankFacts'
import { acquirerOf, shopOf, shopRecord } from '../shops/shopFacts'
import { type Acting, done, filledText, type Outcome, skipped, sumToAsk, waiting } from './outcome'

/** What an automation has written to a buyer; the limits are counted from these. */
interface AutoMessageFacts {
  id: number
  channel: 'chat' | 'viber'
  order: number
  shop_id: number
  phone: string
  sent_at: string
  /** The sum that it asked for. */
  asked?: number
}
declare module '../core/facts' {
  interface Facts {
    autoMessage: AutoMessageFacts
  }
}

function noteMessage({ store, order, at }: Acting, channel: AutoMessageFacts['channel'], asked?: number) {
  const about = { order: order.id, shop_id: order.shop_id, phone: normalizePhoneUa(order.phone) }
  store.autoMessage.put({ id: store.autoMessage.nextId(), channel, ...about, sent_at: at, asked })
}

/** When fewer than `most` of these lie within the last `spanMs`. */
function freeAt(sent: readonly { sent_at: string }[], spanMs: number, most = 1): string {
  const blocking = sent
    .map(({ sent_at }) => sent_at)
    .sort()
    .at(-most)
  return blocking ? later(blocking, spanMs) : ''
}

/** Why the message can't go yet, or isn't needed; nothing when it can. */
function holdOf(acting: Acting, free: string): Outcome | undefined {
  const { order, action, at } = acting
  if (action.text?.includes('{ТТН}') && !order.ttn) return waiting('Повідомлення чекає на ТТН')
  if (action.text?.includes('{чек}') && !order.fiscal?.fiscal_code) return waiting('Повідомлення чекає на чек')
  if (isToldOfParcel(acting)) return skipped('Покупцю вже написали це про іншу частину тієї ж посилки')
  if (isThankedAgain(acting)) return skipped('Покупцю вже це написали')
  if (isOldNews(acting)) return skipped('Посилка вже у відділенні, і покупець знає номер ТТН')
  return free > at ? waiting('Повідомлення чекає черги: покупцю пишемо не частіше 1 разу на добу', free) : undefined
}

/** What the buyer has been written about an order, by whomever. */
function saidAbout(store: Store, order: OrderFacts): string[] {
  const messages = messagesOf(store, threadOfOrder(store, order)?.id ?? 0)
  const since = messages.filter(({ direction, sent_at }) => direction === 'out' && sent_at >= order.date_created)
  return [...since, ...store.sms.where('order', order.id)].map(({ text }) => text)
}
const inOneParcel = (store: Store, { ttn }: OrderFacts) => (ttn ? store.order.where('ttn', ttn) : [])
/** Two orders may travel as one parcel, of which the buyer hears once. */
function isToldOfParcel(acting: Acting): boolean {
  const { store, order } = acting
  const others = inOneParcel(store, order).filter(({ id }) => id !== order.id)
  return others.length > 0 && others.some((one) => saidAbout(store, one).includes(filledText(acting)))
}

/** Who has exchanged his goods gets a second parcel. */
const isThankedAgain = (acting: Acting) =>
  acting.run.event === 'delivered' && saidAbout(acting.store, acting.order).includes(filledText(acting))

/** After these a text with the waybill's number is there to tell it; later ones say something else about the parcel. */
const TELLS_NUMBER: readonly RuleEvent[] = ['new', 'confirmed', 'paid', 'in_transit']
const isNumberNews = ({ action, run }: Acting) =>
  TELLS_NUMBER.includes(run.event) && action.text?.includes('{ТТН}') === true
/** «Уже в дорозі» may have waited for the day, or for its turn. */
function isOldNews(acting: Acting): boolean {
  const { store, order } = acting
  const isKnown = () =>
    inOneParcel(store, order).some((one) => saidAbout(store, one).some((text) => text.includes(order.ttn)))
  return order.parcel?.category === 'arrived' && isNumberNews(acting) && isKnown()
}

/** No buyer gets a variable that nothing fills in. */
function textToBuyer(acting: Acting, more?: Record<string, string>): string {
  const text = filledText(acting, more)
  const gap = gapIn(text)?.[0]
  return gap ? refuse(409, `У тексті покупцю лишилося ${gap}: виправте текст автоматизації`) : text
}

function chatHold(acting: Acting) {
  const sent = acting.store.autoMessage.where('order', acting.order.id).filter(({ channel }) => channel === 'chat')
  const hold = holdOf(acting, freeAt(sent, DAY))
  if (hold) return hold
  // A rule for all marketplaces also meets the orders of those without a chat: nothing has failed there.
  return canWriteToBuyer(acting.store, acting.order) ? undefined : skipped('Чату з покупцем немає')
}

export function writeInChat(acting: Acting): Outcome {
  const hold = chatHold(acting)
  if (hold) return hold
  const text = textToBuyer(acting)
  writeToBuyer(acting.store, acting.order, text, acting.at)
  noteMessage(acting, 'chat')
  return done(`Написали покупцю: «${text}»`)
}

function writeFromOwnViber(acting: Acting): Outcome {
  const { store, order, at } = acting
  const phone = normalizePhoneUa(order.phone) || refuse(400, 'У покупця немає номера телефону')
  const sent = store.autoMessage.where('shop_id', order.shop_id).filter(({ channel }) => channel === 'viber')
  const hold = holdOf(
    acting,
    freeAt(
      sent.filter((one) => one.phone === phone),
      DAY,
    ),
  )
  if (hold) return hold
  const [free = ''] = [freeAt(sent, 60_000), freeAt(sent, HOUR, 30)].sort().reverse()
  if (free > at) return waiting('Повідомлення чекає черги у Viber', free)
  const thread =
    store.chatThread
      .where('customer_phone', phone)
      .find(({ shop_id, external_id }) => shop_id === order.shop_id && external_id.startsWith('vn:')) ??
    openThread(store, { ...aboutOrder(order), marketplace: 'viber', order: null }, at, 'vn:')
  sendChatMessage(store, thread, { text: textToBuyer(acting) }, at)
  noteMessage(acting, 'viber')
  return done('Написали покупцю у Viber')
}

/** Whether an SMS has told the parcel's number, also for another order that is in it. */
const isNumberSent = (store: Store, order: OrderFacts) =>
  inOneParcel(store, order)
    .flatMap(({ id }) => store.sms.where('order', id))
    .some(({ ttn, text }) => ttn === order.ttn || text.includes(order.ttn))

export function sendText(acting: Acting): Outcome {
  const { store, order, action, at } = acting
  if (action.channel === 'viber_own') return writeFromOwnViber(acting)
  const sent = store.sms.where('order', order.id)
  if (isNumberNews(acting) && isNumberSent(store, order)) return skipped('SMS з цим номером ТТН уже надіслано')
  const hold = holdOf(acting, freeAt(sent, DAY))
  if (hold) return hold
  const isViberFirst = action.channel === 'viber_sms'
  const to = { shop_id: order.shop_id, phone: order.phone, order: order.id }
  const { phone, via_viber } = sendSms(store, { ...to, text: textToBuyer(acting), isViberFirst }, at)
  if (via_viber) return done(`Viber на ${phone}`)
  return done(isViberFirst ? `Viber не дійшов — SMS на ${phone}` : `SMS на ${phone}`)
}

/** Each waybill's number, once, whatever else the buyer has been sent that day. */
export function tellWaybill({ store, order, at }: Acting): Outcome {
  const { id, ttn, phone, shop_id } = order
  const shop = store.shop.get(shop_id)
  if (!shop || !phone) return skipped('У покупця немає номера телефону')
  if (isNumberSent(store, order)) return skipped('SMS з цим номером ТТН уже надіслано')
  const sent = sendSms(store, { shop_id, phone, text: waybillText(shop, order), order: id, ttn }, at)
  return done(`SMS на ${sent.phone}`)
}

const INVOICE_HOURS = 72
const PAY_FIRST =
  '{імʼя}, дякуємо за замовлення #{номер}! Відправимо його, щойно надійде оплата — {до_оплати} грн за посиланням:\n{посилання}'

function paymentAddress({ store, order, action, origin, at }: Acting, amount: number): string {
  const shop = shopOf(store, order.shop_id) ?? refuse(404, 'ФОП замовлення не знайдено')
  if (action.method === 'iban') {
    if (!shopRecord(shop).has_requisites) refuse(409, 'Потрібні реквізити ФОПа (IBAN і ЄДРПОУ)')
    const transfer = { ...orderTransfer(shop, order), amount: amount.toFixed(2) }
    return payLinkUrl(origin, orderPayLink(store, order, transfer, at))
  }
  const invoice = {
    shop_id: shop.id,
    provider: acquirerOf(shop) ?? refuse(409, 'У ФОПа не підключено оплату карткою (Monobank чи LiqPay)'),
    amount,
    description: orderPurpose(order.order_id),
    customer_name: aboutOrder(order).customer_name || null,
    customer_phone: order.phone || null,
    order: order.id,
    is_prepayment: amount < dueOf(order),
    hours: INVOICE_HOURS,
  }
  return origin + acquiringPath(issueCardInvoice(store, invoice, at))
}

export function askToPay(acting: Acting): Outcome {
  const { store, order, action, at } = acting
  const { sum, askable, refusal, doubt } = owedFor({ ...order, uncredited: uncreditedFor(store, order) })
  if (refusal || sum === 0) return skipped(refusal ?? 'Покупець не забрав посилку')
  const amount = Math.min(askable, sumToAsk(action, order))
  if (amount <= 0) return skipped('Передоплату вже внесено')
  const isAsked =
    store.autoMessage.where('order', order.id).some(({ asked }) => asked) ||
    store.invoice.where('order', order.id).some((invoice) => isAwaited(invoiceStatus(store, invoice, at))) ||
    saidAbout(store, order).some((text) => namesPayLink(store, order, text)) ||
    store.copiedText
      .where('order', order.id)
      .some(({ template }) => store.chatTemplate.get(template)?.text.includes('{pay_link}'))
  if (isAsked) return skipped('Рахунок уже виставлено')
  if (doubt) return skipped(doubt)
  const hold = chatHold(acting)
  if (hold) return hold
  writeToBuyer(store, order, textToBuyer(acting, { посилання: paymentAddress(acting, amount) }), at)
  noteMessage(acting, 'chat', amount)
  return done(`Рахунок на ${formatSum(amount)} грн надіслано в чат`)
}

/** In place of a promise to send: whoever pays by transfer needs to know where to. A marketplace asks by itself. */
export function askBeforeSending(acting: Acting): Outcome {
  const unpaid = waiting('Повідомлення чекає на оплату')
  if (paymentKind(acting.order.payment_option_name) !== 'invoice') return unpaid
  const asked = askToPay({ ...acting, action: { type: 'pay', amount: 'rest', method: 'iban', text: PAY_FIRST } })
  return asked.status === 'skipped' ? unpaid : asked
}

/** The very sum that was asked in advance has come. With cash on delivery the carrier collects only the rest. */
export const creditPrepayment = on('transfer.unmatched', ({ store, incoming, named, at }) => {
  const transfer = store.bankIncoming.get(incoming)
  if (!transfer) return
  const isAsked = ({ id }: OrderFacts) =>
    store.autoMessage.where('order', id).some(({ asked }) => asked === transfer.amount)
  const order = named.find((one) => isPaidTo(store, one, transfer.shop_id) && paidBefore(one) === 0 && isAsked(one))
  if (!order || doubtAbout(order, transfer.amount)) return
  if (transfer.amount >= owedBefore(order, transfer.amount)) return
  const prepaid = credit(store, transfer, order, at)
  if (isCashOnDelivery(order.payment_option_name) && nextStatuses(prepaid).includes('paid'))
    changeStatus(store, prepaid, 'paid', at)
})
