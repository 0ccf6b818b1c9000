import { DAY, dayStart, HOUR, kyivDay, later, shownDay } from '../core/days'
import type { Store } from '../core/facts'
import { shownSum } from '../core/money'
import { hasWord } from '../core/played'
import { noteBought } from '../stock/purchases'
import { book, voidEntries } from './balanceFacts'
import { type DropperOrderFacts, dropperHolder, isBack, isOnWayToBuyer, placeGoods } from './dropperOrder'
import { tellDropper } from './linkFacts'
import { sendingShop } from './shipper'

/** A parcel's way, with how long each step lasts. After the last one the buyer takes it, or it travels back. */
const WAY = [
  { text: 'Накладну створено, посилку ще не передано', hours: 20 },
  { text: 'Прямує до міста отримувача', hours: 24 },
  { text: 'Прибула у відділення', hours: 20 },
] as const
const HOURS_BACK = 48

export function startParcel(store: Store, order: DropperOrderFacts, at: string, sentOn: string) {
  const isLater = sentOn > kyivDay(at)
  return store.dropperOrder.put({
    ...order,
    is_moving: true,
    step: 0,
    step_at: isLater ? dayStart(sentOn) : at,
    delivery_state: 'created',
    np_status_text: isLater ? `Накладну створено, відправлення ${shownDay(dayStart(sentOn))}` : WAY[0].text,
  })
}

function holdRefusalFee(store: Store, { id, link, terms, waybill }: DropperOrderFacts, at: string) {
  const fee = terms.refusal_fee ?? 2 * (waybill?.price ?? 0)
  book(store, { link, order: id, kind: 'refusal', amount: -fee }, at)
}

/** A deposit secures a parcel until its way ends, however it ends. */
export function returnDeposit(store: Store, { id, link, prepay_amount }: DropperOrderFacts, at: string) {
  book(store, { link, order: id, kind: 'deposit', amount: prepay_amount ?? 0 }, at)
}

function deliver(store: Store, arrived: DropperOrderFacts, at: string) {
  const taken = { is_moving: false, delivery_state: 'delivered', np_status_text: 'Посилку отримано' } as const
  const order = store.dropperOrder.put({ ...arrived, ...taken })
  tellDropper(store, order.link, `Замовлення №${order.id}: покупець забрав посилку`, at)
  if (order.ship_mode !== 'seller') return order
  const onHold = { link: order.link, order: order.id, available_at: later(at, order.terms.hold_days * DAY) }
  book(store, { ...onHold, kind: 'margin', amount: order.margin ?? 0 }, at)
  book(store, { ...onHold, kind: 'cod_fee', amount: (-order.cod_amount * order.terms.cod_fee_pct) / 100 }, at)
  return order
}

function sendBack(store: Store, arrived: DropperOrderFacts, at: string) {
  const order = store.dropperOrder.put({
    ...arrived,
    delivery_state: 'refused',
    np_status_text: 'Відмова від отримання',
  })
  tellDropper(store, order.link, `Замовлення №${order.id}: покупець відмовився від посилки`, at)
  if (order.ship_mode === 'seller') holdRefusalFee(store, order, at)
  return order
}

function receiveBack(store: Store, refused: DropperOrderFacts, at: string) {
  const isByHand = sendingShop(store, refused.terms.ship_shop_id)?.defer_stock_return_until_delivered
  const is_awaited = isByHand && refused.is_written_off
  const back = { is_moving: false, np_status_text: 'Повернено відправнику' }
  const order = store.dropperOrder.put({ ...refused, ...back, is_awaited })
  return isBack(order) ? placeGoods(store, order, false, at) : order
}

/** The seller has got it back: it is on his shelf again, and what a dropper has paid who had sent it is his. */
export function takeBack(store: Store, order: DropperOrderFacts, at: string) {
  if (order.is_taken_back) return
  placeGoods(store, store.dropperOrder.put({ ...order, is_taken_back: true, is_moving: false }), false, at)
  const paid = order.owner_confirmed && order.amount_due ? ` Він має повернути вам ${shownSum(order.amount_due)}.` : ''
  tellDropper(store, order.link, `Замовлення №${order.id}: товар повернувся до постачальника.${paid}`, at)
}

export function moveParcel(store: Store, order: DropperOrderFacts, at: string): DropperOrderFacts {
  const moved = { ...order, step: order.step + 1, step_at: at }
  if (!isOnWayToBuyer(order)) return receiveBack(store, moved, at)
  const next = WAY[moved.step]
  if (next) {
    const sent = store.dropperOrder.put({ ...moved, delivery_state: 'in_transit', np_status_text: next.text })
    // Where nothing was to be paid first, nobody has pressed anything for them to leave.
    return placeGoods(store, sent, true, at)
  }
  returnDeposit(store, order, at)
  noteBought(store, dropperHolder(order.id), at)
  const end = hasWord('return', order.recipient_name) ? sendBack : deliver
  return end(store, moved, at)
}

/** Each step is taken at the time when it was due, however late somebody looks. */
export function moveDueParcels({ store, at }: { store: Store; at: string }) {
  for (let order of store.dropperOrder.where('is_moving', true))
    while (order.is_moving) {
      const due_at = later(order.step_at, (WAY[order.step]?.hours ?? HOURS_BACK) * HOUR)
      if (due_at > at) break
      order = moveParcel(store, order, due_at)
    }
}

/** While the seller takes the blame for a refusal, nothing is held from the dropper. */
export function setSupplierFault(store: Store, order: DropperOrderFacts, supplier_fault: boolean, at: string) {
  if (order.supplier_fault === supplier_fault) return
  store.dropperOrder.put({ ...order, supplier_fault })
  if (supplier_fault) voidEntries(store, order.id, 'refusal', at)
  else holdRefusalFee(store, order, at)
}
