import { formatUah, normalizePhoneUa } from '@/core/format'
import { PAID_BESIDE, TYPED_PAYMENT } from '@/payments/paymentsContract'
import { dueOf, paidBefore } from '@/waybills/cashOnDelivery'
import { field } from '../core/fields'
import { shownSum } from '../core/money'
import { playedAnswer } from '../core/played'
import { attempt, refuse } from '../core/refusal'
import { type RouteCall, route } from '../core/route'
import { isSale } from '../orders/orderEconomics'
import { agreeOn, type OrderFacts, receiveMoney } from '../orders/orderFacts'
import { askedOrder } from '../orders/orderIndex'
import { logOrder } from '../orders/orderLog'
import { bankedBefore, lessMoney, overpaidFor, toldPart } from '../orders/orderMoney'
import { toldSum, withPaidBeside } from '../orders/orderPrice'
import { owedFor } from '../orders/orderState'
import { freeUp, incomingOfLine, keepMoney, ordersNamed, ordersToldBy, uncreditedFor } from '../shops/bankFacts'
import { acquirerOf, shopOf, shopRecord } from '../shops/shopFacts'
import { checkAskable, owedBefore, sumToPay } from './askable'
import { reachBuyer, textBuyer } from './buyerMessages'
import { creditTransfer, dropPrepaid, receivePayment, unmarkPaid } from './incomingMoney'
import { orderPaymentUrl } from './invoiceFacts'
import { orderPayLink, orderTransfer, payLinkUrl } from './payLinkFacts'
import { transferUse } from './transferUse'

type Call = RouteCall<unknown, unknown>

function owedOrder(call: Call): OrderFacts {
  const order = askedOrder(call)
  checkAskable(order)
  return order
}

function requisitesText({ store, origin, at }: Call, order: OrderFacts): string {
  const shop = shopOf(store, order.shop_id)
  if (!shop || !shopRecord(shop).has_requisites) return refuse(409, 'Спершу заповніть реквізити ФОПа')
  const transfer = orderTransfer(shop, order)
  return [
    `Замовлення №${order.order_id}, до сплати ${formatUah(transfer.amount, { digits: 'cents' })}.`,
    `Відкрийте посилання й оберіть свій банк: ${payLinkUrl(origin, orderPayLink(store, order, transfer, at))}`,
    '',
    'Або за реквізитами:',
    `Отримувач: ${transfer.receiver_name}`,
    `IBAN: ${transfer.receiver_iban}`,
    `ЄДРПОУ / РНОКПП: ${transfer.receiver_code}`,
    `Призначення: ${transfer.purpose}`,
  ].join('\n')
}

const PAID_MARK = {
  marketplace: field.text().optional(),
  source: field.text().optional(),
  unset: field.flag().optional(),
  txn_id: field.text().default(''),
  amount: field.amount().optional(),
  is_rest: field.flag().optional(),
}

const TOLD_SUM = { price: field.amount(), paid: field.amount() }
const GONE = { too_much: field.flag().optional() }

/** The seller tells of a part that has come. It is a bank's as soon as one tells of it too. */
function notePrepaid(call: Call, of: string, sum: number) {
  const { store, at } = call
  const order = askedOrder(call)
  if (order.money.some((one) => one.of === of)) return
  const owed = owedBefore(order, sum, true)
  if (owed === 0) checkAskable(order)
  if (sum <= 0 || sum > owed || sum >= dueOf(order))
    refuse(422, 'Передоплата має бути більшою за нуль і меншою за суму до сплати')
  receiveMoney(store, order, { by: 'typed', sum, of }, at)
  logOrder({ store, order, at }, `записано передоплату ${shownSum(sum)}`)
}

export default [
  route('POST /api/orders/:id/mark-paid', { right: 'orders', body: PAID_MARK }, (call) => {
    const { store, body, params, at } = call
    if (body.txn_id.startsWith(TYPED_PAYMENT)) {
      call.need('order_status')
      return notePrepaid(call, body.txn_id, body.amount ?? 0)
    }
    if (body.source === 'mono' || body.source === 'novapay') {
      call.need('bank')
      const incoming = incomingOfLine(store, body.txn_id) ?? refuse(404, 'Надходження не знайдено')
      // A statement names the order by its number, which another one may have as its key, or in another shop.
      const told = ordersToldBy(store, incoming).filter(({ order_id }) => order_id === params.id)
      const named = [...told, ...ordersNamed(store, params.id, incoming.shop_id)]
      const asked = askedOrder(call, String(named.find(({ marketplace }) => marketplace === body.marketplace)?.id))
      const use = transferUse(store, incoming)
      if (use.left === 0 && use.paid.some(({ order }) => order.id === asked.id)) return
      const free = Math.min(use.free, body.amount ?? use.free)
      if (free === 0) refuse(409, 'Це надходження вже зараховано за інше замовлення')
      if (owedBefore(asked, free) === 0) {
        if (!owedFor(asked).isPaid) checkAskable(asked)
        refuse(409, `Замовлення №${asked.order_id} вже оплачено: ці гроші зайві, поверніть їх покупцю`)
      }
      freeUp(store, incoming, free, at)
      // One that doesn't name the order is the noted prepayment only where it is just that.
      const isFurther = body.is_rest || (!told.includes(asked) && toldPart(asked, free) !== free) || undefined
      return creditTransfer(store, { ...incoming, amount: free }, asked, at, isFurther)
    }
    call.need('order_status')
    const order = askedOrder(call)
    if (body.unset) {
      if (order.payment_status !== 'paid') return
      unmarkPaid(store, order, at)
      logOrder({ store, order, at }, 'знято позначку «оплачено»')
    } else if (order.payment_status !== 'paid') {
      receivePayment(store, { order, amount: dueOf(order), way: 'hand' }, at)
    }
  }),

  route('DELETE /api/orders/:id/prepayment', { right: 'orders', query: GONE }, (call) => {
    const { store, at } = call
    call.need('order_status')
    const order = askedOrder(call)
    if (call.query.too_much) {
      keepMoney(store, order, lessMoney(order.money, overpaidFor(order) ?? 0), at, true)
      return logOrder({ store, order, at }, 'повернуто переплату')
    }
    if (order.fiscal_prepay?.receipt_id || order.fiscal?.fiscal_code)
      refuse(409, 'На ці гроші вже видано чек: спершу зробіть «Чек повернення»')
    if ((isSale(order) ? order.prepaid : paidBefore(order) + uncreditedFor(store, order)) === 0) return
    if (isSale(order) && bankedBefore(order) === order.prepaid) call.need('bank')
    dropPrepaid(store, order, at)
    logOrder({ store, order, at }, 'знято передоплату')
  }),
  route('PUT /api/orders/:id/told-sum', { right: 'orders', body: TOLD_SUM }, (call) => {
    const { store, body, at } = call
    call.need('ttn', 'order_status')
    const order = askedOrder(call)
    const told = toldSum(order) ?? refuse(409, 'Ціну вже не змінити: про неї каже чек')
    if (body.paid !== told.paid) call.need('order_status')
    if (body.price <= 0 || body.paid >= body.price) refuse(422, 'Сплачена частина має бути меншою за ціну')
    const money = withPaidBeside(order, body.paid, `${PAID_BESIDE}${order.id}`, at)
    agreeOn(store, order, body.price, money, at)
    const paid = body.paid > 0 ? `, з них сплачено ${shownSum(body.paid)}` : ''
    logOrder({ store, order, at }, `ціна за домовленістю ${shownSum(body.price)}${paid}`)
  }),
  route('POST /api/orders/:id/payment-link', { right: 'orders' }, (call) => {
    const { store, origin, at } = call
    call.need('chat_reply')
    const order = owedOrder(call)
    const shop = shopOf(store, order.shop_id)
    const provider = (shop && acquirerOf(shop)) ?? refuse(409, 'У цього ФОПа не підключено еквайринг')
    const payment_url = orderPaymentUrl(store, order, { origin, at, provider })
    const text = `Замовлення №${order.order_id}, до сплати ${formatUah(sumToPay(order), { digits: 'cents' })}. Оплатити карткою: ${payment_url}`
    // The link is good also where it could not be delivered.
    const sent = attempt(() => reachBuyer(store, order, text, at))
    const via = sent.done?.via ?? null
    return playedAnswer({ ok: via !== null, via, payment_url }, order.crm_note)
  }),
  route('GET /api/orders/:id/requisites-text', { right: 'orders' }, (call) => {
    const order = owedOrder(call)
    return { text: requisitesText(call, order), phone: normalizePhoneUa(order.phone) }
  }),
  route('POST /api/orders/:id/send-requisites', { right: 'orders' }, (call) => {
    call.need('chat_reply')
    const order = owedOrder(call)
    return playedAnswer(
      { ok: true, ...reachBuyer(call.store, order, requisitesText(call, order), call.at) },
      order.crm_note,
    )
  }),
  route(
    'POST /api/orders/:id/send-sms',
    { right: 'orders', body: { text: field.filled(1_000, 'Впишіть текст SMS') } },
    (call) => {
      const { store, body, at } = call
      call.need('chat_reply')
      return playedAnswer({ ok: true, phone: textBuyer(store, askedOrder(call), body.text, at) }, body.text)
    },
  ),
]
