import { fillVariables, spelledVariables } from '@/automations/rule'
import { dotted, parseAmount } from '@/core/format'
import { CARRIERS, carrierOf } from '@/core/vocab/carriers'
import { orderPhase } from '@/core/vocab/orderPhases'
import { leftToDo } from '@/orders/leftToDo'
import { untoldText } from '@/orders/order'
import type { ParcelDoubt } from '@/orders/parcelDoubts'
import { HOUR, later } from '../core/days'
import { refuse } from '../core/refusal'
import { isPaidBefore, isReceiptByProm } from '../orders/awaitedReceipts'
import { missingLines } from '../orders/missingGoods'
import { isRefused } from '../orders/orderEconomics'
import { changeStatus, editOrder, type OrderLineFacts, saveParcel } from '../orders/orderFacts'
import { owedFor } from '../orders/orderState'
import { doubtsOf } from '../orders/sendingDoubts'
import { acceptNew, setOrderStatus } from '../orders/statusChange'
import { issueSaleReceipt, refusalOfReceipt } from '../payments/orderReceipts'
import { isKeyEnded } from '../shops/endedKeys'
import { shippingShop } from '../shops/shopFacts'
import { isOnOrder } from '../stock/cardFacts'
import { rowNow } from '../stock/stockFacts'
import { makeQuickWaybill } from '../waybills/npWaybill'
import { quickRozetkaWaybill } from '../waybills/rozetkaWaybill'
import { hasAskedToCancel, lastHeard, WISH, wishesOf } from './conditions'
import { tellByDay } from './dayNews'
import { type Acting, done, type Outcome, skipped, waiting } from './outcome'
import { type ByHand, CANCEL_BY_HAND, CREDIT_BY_HAND, handOver, leaveFailed, MONEY_BACK_BY_HAND } from './sellerActions'

export function takeOrder(acting: Acting): Outcome {
  const { store, order, at } = acting
  if (orderPhase(order) !== 'new') return skipped('Замовлення вже прийнято')
  if (hasAskedToCancel(store, order)) {
    handOver(acting, CANCEL_BY_HAND, 'Замовлення не прийнято')
    return skipped(WISH)
  }
  acceptNew(store, order, at)
  return done('Замовлення прийнято')
}

/** Takes it, and gives it the statuses that its shop has chosen for that. */
export function acceptOrder(acting: Acting): Outcome {
  const { store, at } = acting
  const outcome = takeOrder(acting)
  const shop = store.shop.get(acting.order.shop_id)
  let order = store.order.get(acting.order.id)
  if (outcome.status !== 'done' || !order) return outcome
  const atProm = store.customStatus.get(shop?.auto_accept_prom_status ?? '')
  if (atProm && order.marketplace === 'prom') order = changeStatus(store, order, atProm.id, at)
  const own = store.crmStatus.get(shop?.auto_accept_crm_status_id ?? 0)
  // What the seller has chosen himself meanwhile says more.
  if (own && !order.crm_status_id) editOrder(store, order, { crm_status_id: own.id }, at)
  return outcome
}

export function completeOrder({ store, order, at }: Acting): Outcome {
  if (orderPhase(order) === 'done') return skipped('Замовлення вже «Виконано»')
  setOrderStatus(store, order, { status: 'delivered' }, at)
  return done('Статус «Виконано»')
}

const ON_BUYERS_WISH = { prom: { status: 'canceled', reason: 'buyers_request' }, rozetka: { status: '40' } }

export function cancelOrder(acting: Acting): Outcome {
  const { store, order, run, at } = acting
  const { marketplace } = order
  if (!hasAskedToCancel(store, order)) return skipped('Покупець уже не просить скасувати')
  if (order.ttn) refuse(409, 'Посилку вже створено — скасуйте вручну')
  if (marketplace !== 'prom' && marketplace !== 'rozetka') refuse(409, 'На цьому майданчику скасуйте вручну')
  if (run.reply && run.reply.id !== lastHeard(store, order)?.id)
    refuse(409, 'Покупець відтоді написав ще — скасуйте вручну')
  const canceled = setOrderStatus(store, order, ON_BUYERS_WISH[marketplace], at)
  const [left] = leftToDo({ ...canceled, delivery_status: canceled.parcel })
  if (left) handOver(acting, MONEY_BACK_BY_HAND, left)
  return done('Замовлення скасовано')
}

export const AFTER_PAYMENT = waiting('Чек видамо після оплати')
export function giveReceipt({ store, order, at }: Acting): Outcome {
  if (order.fiscal?.fiscal_code || order.fiscal?.external || order.has_fiscal_external) return skipped('Чек уже видано')
  if (order.fiscal?.returned) return skipped('Чек цього замовлення повернуто')
  if (order.customer_return?.state === 'received') return skipped('Покупець повернув товар')
  if (isRefused(order)) return skipped('Покупець не забрав посилку')
  if (isReceiptByProm(store, order)) return skipped('Чек пробиває Prom')
  if (order.amount_total === 0) return skipped('Сума замовлення — 0 грн')
  if (owedFor(order).isDue) return AFTER_PAYMENT
  // Meanwhile it may be issued elsewhere: whoever connects a register again decides about it.
  const shop = shippingShop(store, order)
  if (!shop?.fiscal_provider) return skipped('Касу відʼєднано. Щойно підключите її, замовлення буде в «Чекають чек»')
  if (isPaidBefore(shop, order))
    return skipped('Оплачено до підключення. Якщо чека ще немає, видайте його в замовленні')
  const { fiscal } = issueSaleReceipt(store, order, undefined, at)
  const refusal = refusalOfReceipt(store, order, new Date(at))
  return done(dotted(`Видано чек № ${fiscal?.fiscal_code}`, refusal && `не привʼязано до Розетки: ${refusal}`))
}

const leave: (acting: Acting, text: string) => Outcome = (_, text) => skipped(text)
const handOverAs = (byHand: ByHand) => (acting: Acting, text: string) => {
  handOver(acting, byHand, 'ТТН не створено')
  return skipped(text)
}
/** What becomes of a waybill where a person would be asked. */
const IN_DOUBT: Readonly<Record<ParcelDoubt['about'], typeof leave>> = {
  impossible: leave,
  done: leave,
  on_its_way: leave,
  asks_to_cancel: (acting) => handOverAs(CANCEL_BY_HAND)(acting, WISH),
  twin: handOverAs({ title: 'Дубль чи ще одна посилка? Замовлення #{номер}', right: 'ttn' }),
  uncredited(acting, text) {
    handOver(acting, CREDIT_BY_HAND, text)
    return waiting('ТТН створимо, щойно зарахуєте оплату', later(acting.at, HOUR))
  },
  unpaid: () => waiting('ТТН створимо після оплати'),
  money_kept: (_, text) => refuse(409, text),
  receiver: handOverAs({ title: 'Хто отримає посилку? Замовлення #{номер}', right: 'ttn' }),
}

const OTHER_CARRIER = 'Інша доставка — ТТН не створюємо'
/** It has come as an accepted one, or was accepted by itself: nobody has looked at it, and its buyer waits. */
const isTakenByItself = ({ store, order }: Acting) =>
  !order.entered_by &&
  store.automationRun
    .where('order', order.id)
    .some(({ source, event, status, created_at }) =>
      source === 'routine:auto_accept' ? status === 'done' : event === 'confirmed' && created_at === order.date_created,
    )

export function makeWaybill(acting: Acting): Outcome {
  const { store, order, action, at } = acting
  const carrier = carrierOf(order)
  const isRzd = carrier === 'rozetka_delivery' && order.marketplace === 'rozetka'
  if (order.ttn || store.rzdRequest.get(order.id)) return skipped('ТТН уже створено')
  const isOther = carrier !== 'nova_poshta' && !isRzd
  if (isOther && (carrier === 'other' || !isTakenByItself(acting))) return skipped(OTHER_CARRIER)
  const [doubt] = doubtsOf(store, order)
  if (doubt) return IN_DOUBT[doubt.about](acting, doubt.text)
  if (isOther) {
    leaveFailed(acting, `${CARRIERS[carrier].label}: такі ТТН самі не створюються`)
    return skipped(OTHER_CARRIER)
  }
  const missing = missingLines(store, order)
  const goods = missing.map(({ name }) => name).join(', ')
  const isBrought = ({ sku }: OrderLineFacts) => {
    const row = rowNow(store, sku)
    return row !== undefined && isOnOrder(store, row)
  }
  if (missing.some(isBrought)) return waiting(`ТТН створимо, коли привезуть: ${goods}`, later(at, HOUR))
  // The seller hears of the key itself: a task for each order would have him make by hand what is made once it is renewed.
  if (!isRzd && isKeyEnded(store, shippingShop(store, order), 'np_api_key'))
    return waiting('ТТН створимо, щойно Нова Пошта прийме ключ', later(at, HOUR))

  const isFreeForBuyer = action.payer === 'sender_from' && order.amount_total >= (parseAmount(action.payer_from) ?? 0)
  const names = { товар: order.lines[0]?.name ?? '', номер: order.order_id }
  const chosen = {
    weight: action.weight_mode === 'fixed' ? parseAmount(action.weight) : null,
    seats: parseAmount(action.places),
    cost: action.declared === 'fixed' ? parseAmount(action.declared_value) : null,
    // Nobody fills in the rest before the label is printed.
    description: fillVariables(spelledVariables(action.description ?? ''), names)
      .replace(/\s*\{[^{}]*\}/g, '')
      .trim()
      .slice(0, 100),
  }
  const now = new Date(at)
  const made = (isRzd ? quickRozetkaWaybill : makeQuickWaybill)(store, order, chosen, now)
  // Many sellers don't keep their stock here: the parcel goes on, but somebody has to know before it is packed.
  if (goods)
    handOver(
      acting,
      { title: `Немає на складі: ${goods.slice(0, 120)} — замовлення #{номер}`, right: 'stock' },
      'ТТН уже створено',
    )
  tellOfWishes(acting, made.ttn)
  const sent = store.order.get(order.id)
  if (sent && (action.payer === 'sender' || isFreeForBuyer))
    saveParcel(store, sent, { is_delivery_paid_by_seller: true }, at)
  if (!made.ttn) return done('Заявку на ТТН прийнято, номер готується')
  const refusal = 'push_error' in made && made.push_error
  return done(dotted(`Створено ТТН ${made.ttn}`, refusal && untoldText(refusal)))
}

/** Nobody has looked at the order, and the parcel goes where its buyer may not want it. */
function tellOfWishes(acting: Acting, ttn = '') {
  const { store, order, at } = acting
  // Who accepts an order himself has its buyer's comment before him.
  const said = wishesOf(store, order, isTakenByItself(acting) ? order.client_notes : '')
  if (said.length === 0) return
  const words = said.map((text) => `«${text}»`).join(' ')
  const text = `Створено ТТН ${ttn} для замовлення #${order.order_id}, а покупець писав: ${words.slice(0, 500)}. Якщо посилка має бути іншою, приберіть ТТН у картці замовлення.`
  const opens = { type: 'order', order_id: order.id } as const
  tellByDay(store, 'by_hand', { rights: ['orders', 'chats'], shop_id: order.shop_id, text, opens }, at)
}
