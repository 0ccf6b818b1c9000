import type { DropperOrderRecord, SellerTerms } from '@/dropship/dropper'
import type { Store } from '../core/facts'
import { articleNow } from '../stock/cardFacts'
import { moveStock } from '../stock/stockFacts'
import type { ParcelLabel } from '../waybills/labelsPdf'

export interface DropperLine {
  sku: string
  name: string
  image_url: string
  qty: number
  /** The dropper's, when he ordered. */
  price: number | null
}

type Derived = 'item_name' | 'item_image_url' | 'qty'

/** It lies apart from the seller's own orders: it is in no list and no revenue of theirs. */
export interface DropperOrderFacts extends Omit<DropperOrderRecord, Derived> {
  link: number
  created_at: string
  lines: DropperLine[]
  recipient_phone: string
  warehouse_ref: string
  /** The number of a waybill that the dropper has made by himself. */
  manual_ttn: string
  /** As they were when he ordered. */
  terms: Pick<SellerTerms, 'ship_shop_id' | 'hold_days' | 'refusal_fee' | 'cod_fee_pct'>
  /** Of a waybill that was made here. */
  waybill: (Omit<ParcelLabel, 'day'> & { price: number; created_at: string }) | null
  /** The parcel has a waybill, and neither the buyer has it nor, once refused, the seller. */
  is_moving: boolean
  /** How far the parcel has come, and since when. */
  step: number
  step_at: string
  /** It has come back to a seller who puts such goods on the shelf himself. */
  is_awaited?: boolean
  /** Its goods are out of the stock now. */
  is_written_off: boolean
  is_packed: boolean
  /** Until when the address of its label works. */
  printable_until?: string
}
declare module '../core/facts' {
  interface Facts {
    dropperOrder: DropperOrderFacts
    /** What its dropper was asked for: his transfer may come after all. */
    deletedDropperOrder: { id: number; owed: number }
  }
}

export const owedByDropper = ({ pay_amount, amount_due }: DropperOrderFacts) => pay_amount ?? amount_due

/** Who has taken the pieces of a dropper's order, in the stock's history. */
export const dropperHolder = (id: number) => `dropship ${id}`

export const piecesOf = (lines: readonly DropperLine[]) => lines.reduce((sum, { qty }) => sum + qty, 0)

export function orderRecord(order: DropperOrderFacts): DropperOrderRecord {
  const { lines } = order
  return {
    id: order.id,
    status: order.status,
    ttn_number: order.ttn_number,
    error_text: order.error_text,
    item_name: lines.map(({ name, qty }) => (lines.length > 1 ? `${name} × ${qty}` : name)).join(', '),
    item_image_url: lines[0]?.image_url || null,
    qty: piecesOf(lines),
    recipient_name: order.recipient_name,
    cod_amount: order.cod_amount,
    ship_mode: order.ship_mode,
    margin: order.margin,
    prepay_amount: order.prepay_amount,
    amount_due: order.amount_due,
    pay_amount: order.pay_amount,
    np_status_text: order.np_status_text,
    delivery_state: order.delivery_state,
    supplier_fault: order.supplier_fault,
    paid_reported_at: order.paid_reported_at,
    owner_confirmed: order.owner_confirmed,
    is_written_off: order.is_written_off,
    is_taken_back: isTakenIn(order),
  }
}

type ParcelState = Pick<
  DropperOrderFacts,
  'delivery_state' | 'is_moving' | 'ship_mode' | 'is_taken_back' | 'is_awaited'
>
export const isOnWayToBuyer = ({ delivery_state, is_moving }: ParcelState) => is_moving && delivery_state !== 'refused'
/** What a dropper has sent comes back to him: only the seller can say that he has it. */
const isTakenIn = ({ ship_mode, is_taken_back, is_awaited }: Omit<ParcelState, 'delivery_state' | 'is_moving'>) =>
  Boolean(is_taken_back) || (ship_mode === 'seller' && !is_awaited)
/** Refused, and at the seller again. */
export const isBack = (order: ParcelState) => order.delivery_state === 'refused' && !order.is_moving && isTakenIn(order)

/** The one door between these orders and the stock: goods that are already where they should be stay there. */
export function placeGoods(store: Store, order: DropperOrderFacts, isOut: boolean, at: string): DropperOrderFacts {
  if (order.is_written_off === isOut) return order
  const note = `Дропер «${store.dropperLink.get(order.link)?.name}», замовлення №${order.id}`
  const why = { at, source: 'dropship', note, ref: dropperHolder(order.id) } as const
  for (const { sku, qty } of order.lines) moveStock(store, articleNow(store, sku), isOut ? -qty : qty, why)
  return store.dropperOrder.put({ ...order, is_written_off: isOut })
}
