import { normKey } from '@/core/format'
import { areGoodsAway, awaitedPress, type DropOrderLine, type DropRecipient } from '@/dropship/dropper'
import type { Store } from '../core/facts'
import { rounded, shownSum, sumIfKnown } from '../core/money'
import { withdrawCode } from '../core/publicCodes'
import { refuse } from '../core/refusal'
import { rowNow } from '../stock/stockFacts'
import { npBranch } from '../waybills/npDirectory'
import { balanceOf } from './balanceFacts'
import {
  type DropperLine,
  type DropperOrderFacts,
  isBack,
  orderRecord,
  owedByDropper,
  placeGoods,
} from './dropperOrder'
import type { DropperLinkFacts } from './linkFacts'
import { freeStock, offeredGoods, wholeStock } from './offeredGoods'
import { returnDeposit } from './parcelFacts'
import { makeWaybill, wantedWaybill } from './waybillFacts'

function orderedLines(store: Store, link: DropperLinkFacts, asked: readonly DropOrderLine[]): DropperLine[] {
  const offered = new Map(offeredGoods(store, link).map((goods) => [normKey(goods.item.sku), goods]))
  const free = freeStock(store)
  const lines = new Map<string, DropperLine>()
  for (const { sku, qty: more } of asked) {
    const { row, item } = offered.get(normKey(sku)) ?? refuse(404, `Товару «${sku}» немає у вашому списку`)
    const before = lines.get(item.sku)?.qty ?? 0
    const left = free.qtyOf(row)
    if (more > left) refuse(409, `«${item.name}»: доступно лише ${before + left} шт`)
    free.hold({ sku: item.sku, qty: more })
    lines.set(item.sku, { ...item, qty: before + more })
  }
  return lines.size > 0 ? [...lines.values()] : refuse(400, 'Оберіть хоча б один товар')
}

/** Null while any of the goods has no price. */
const dropperSum = (lines: readonly DropperLine[]) =>
  sumIfKnown(lines, ({ price, qty }) => (price === null ? null : rounded(price * qty)))

function moneyOf(link: DropperLinkFacts, lines: readonly DropperLine[], cod_amount: number) {
  const sum = dropperSum(lines)
  if (link.ship_mode === 'dropper')
    return { margin: null, prepay_amount: null, amount_due: sum, pay_amount: link.prepay_required ? sum : null }
  if (sum === null) return refuse(400, 'Постачальник ще не вказав вашу ціну на цей товар')
  if (cod_amount < sum) refuse(400, `Ціна для покупця не може бути меншою за вашу (${shownSum(sum)})`)
  const deposit = link.seller_prepay || null
  return { margin: rounded(cod_amount - sum), prepay_amount: deposit, amount_due: null, pay_amount: deposit }
}

function ownWaybillNumber(store: Store, link: DropperLinkFacts, typed: string): string {
  const number = link.ship_mode === 'dropper' ? typed.replace(/\s/g, '') : ''
  if (!number) return ''
  if (!/^\d{14}$/.test(number)) refuse(400, 'Номер ТТН Нової Пошти — це 14 цифр')
  const twin = store.dropperOrder.where('manual_ttn', number).find((order) => order.link === link.id)
  return twin ? refuse(409, `Ця ТТН уже є в замовленні №${twin.id}`) : number
}

type AskedOrder = DropRecipient & { items: readonly DropOrderLine[] }

export function placeOrder(store: Store, link: DropperLinkFacts, asked: AskedOrder, at: string): DropperOrderFacts {
  const { balance, blocked } = balanceOf(store, link, at)
  if (blocked) refuse(409, `Ваш борг ${shownSum(-balance)} перевищує ліміт — нові замовлення зупинено`)
  const lines = orderedLines(store, link, asked.items)
  if (!asked.recipient_name) refuse(400, 'Вкажіть ПІБ отримувача')
  const manual_ttn = ownWaybillNumber(store, link, asked.manual_ttn)
  if (!manual_ttn && npBranch(asked.warehouse_ref)?.city.ref !== asked.city_ref)
    refuse(400, 'Оберіть місто й відділення отримувача')

  const { ship_mode, ship_shop_id, hold_days, refusal_fee, cod_fee_pct } = link
  const cod_amount = rounded(asked.cod_amount)
  const order: DropperOrderFacts = {
    id: store.dropperOrder.nextId(),
    link: link.id,
    created_at: at,
    status: 'awaiting_payment',
    lines,
    recipient_name: asked.recipient_name,
    recipient_phone: asked.recipient_phone,
    warehouse_ref: asked.warehouse_ref,
    manual_ttn,
    cod_amount,
    ship_mode,
    terms: { ship_shop_id, hold_days, refusal_fee, cod_fee_pct },
    ...moneyOf(link, lines, cod_amount),
    ttn_number: null,
    waybill: null,
    error_text: '',
    np_status_text: '',
    delivery_state: null,
    is_moving: false,
    step: 0,
    step_at: at,
    supplier_fault: false,
    paid_reported_at: null,
    owner_confirmed: false,
    is_written_off: false,
    is_packed: false,
  }
  // Before he pays for a parcel that can't be sent.
  if (!manual_ttn) wantedWaybill(store, link, order)
  const isPaidFirst = ship_mode === 'seller' ? order.prepay_amount !== null : link.prepay_required
  return isPaidFirst ? store.dropperOrder.put(order) : makeWaybill(store, link, order, at)
}

export const reportPaid = (store: Store, order: DropperOrderFacts, at: string) =>
  order.status === 'awaiting_payment' && !order.paid_reported_at
    ? store.dropperOrder.put({ ...order, paid_reported_at: at })
    : order

/** Others may have sold since what the order waited for, at a marketplace or over the counter. */
function needGoods(store: Store, lines: readonly DropperLine[]) {
  const stock = wholeStock(store)
  for (const line of lines) {
    const row = rowNow(store, line.sku)
    const left = row ? stock.qtyOf(row) : line.qty
    if (line.qty > left) refuse(409, `«${line.name}»: на складі лише ${left} шт, а замовлено ${line.qty}`)
    stock.hold(line)
  }
}

/** The seller has the money: the goods leave, and a waybill that is missing is made. A second press changes nothing. */
export function confirmOrder(store: Store, order: DropperOrderFacts, at: string): DropperOrderFacts {
  if (!awaitedPress(order))
    return order.owner_confirmed ? order : refuse(409, 'Замовлення не оформилось: дропер має надіслати його ще раз')
  const link = store.dropperLink.get(order.link) ?? refuse(404, 'Посилання не знайдено')
  // What is packed or on its way has left the shelf, whatever the stock says.
  if (!order.is_written_off && !order.is_packed && order.step === 0) needGoods(store, order.lines)
  const confirmed = store.dropperOrder.put({ ...order, owner_confirmed: true })
  const sent = placeGoods(store, confirmed, !isBack(order), at)
  return sent.ttn_number ? sent : makeWaybill(store, link, sent, at)
}

export function deleteOrder(store: Store, order: DropperOrderFacts, at: string) {
  // Who was never paid has lost the goods all the same, and nobody would wait for a parcel that still travels back.
  placeGoods(store, order, areGoodsAway(orderRecord(order)), at)
  const isSettled = order.delivery_state === 'delivered' || order.delivery_state === 'refused'
  if (order.owner_confirmed && !isSettled) returnDeposit(store, order, at)
  store.deletedDropperOrder.put({ id: order.id, owed: owedByDropper(order) ?? 0 })
  store.dropperOrder.remove(order.id)
}

export function deleteLink(store: Store, link: DropperLinkFacts, at: string) {
  for (const order of store.dropperOrder.where('link', link.id)) deleteOrder(store, order, at)
  for (const { id } of store.dropperEntry.where('link', link.id)) store.dropperEntry.remove(id)
  for (const { id } of store.dropperPayout.where('link', link.id)) store.dropperPayout.remove(id)
  withdrawCode(store, 'dropper', link.token)
  store.dropperLink.remove(link.id)
}
