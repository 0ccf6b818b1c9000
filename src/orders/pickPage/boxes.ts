import { type PickMarks, type PickPageOrder, pickOrderNo } from '../pickList'
import { joinedOrder, parcelsOf } from '../pickParcels'

/** What goes into one box. */
export interface PageParcel extends PickPageOrder {
  orders: readonly number[]
  /** Those of its orders that lie in it already, while others are still to come. */
  laidIn: string
  /** Cancelled, while other goods travel under the same number. */
  isLeftOut: boolean
  /** What others have done with the box that is packed on this phone. */
  news: string
}

/** A box as it was packed on this phone. */
interface Box {
  ttn: string
  goods: string
  /** Nobody else had packed it when its mark was sent. */
  isSent?: boolean
}
export type Boxes = Readonly<Record<number, Box>>

const goodsIn = ({ items }: Pick<PickPageOrder, 'items'>) =>
  items
    .map(({ id, qty }) => `${id} ${qty}`)
    .sort()
    .join()
export const boxOf = ({ ttn, ...parcel }: Pick<PageParcel, 'ttn' | 'items'>): Box => ({ ttn, goods: goodsIn(parcel) })
/** A label that comes later is glued on then. */
const isAsPacked = (box: Box | undefined, parcel: PageParcel) =>
  !box?.goods || ((!box.ttn || box.ttn === parcel.ttn) && box.goods === goodsIn(parcel))

const BEATEN = 'Щойно запакував хтось інший'
const CHANGED = 'Змінилося, відколи ви запакували: перевірте посилку'
const CANCELED = 'Ви вже запакували це: вийміть'

/** `begun` are the parcels, by their first order, into which goods were laid here and that nobody has packed here. */
export function parcelsOnPage(
  orders: readonly PickPageOrder[],
  begun: ReadonlySet<number> = new Set(),
  boxes: Boxes = {},
): PageParcel[] {
  return parcelsOf(orders).map((inside) => {
    const order = joinedOrder(inside)
    const packed = inside.every((one) => one.packed)
    const laidIn = packed ? [] : inside.filter((one) => one.packed)
    const parcel = {
      ...order,
      packed,
      items: inside.flatMap((one) =>
        laidIn.includes(one) ? one.items.map((item) => ({ ...item, taken: true })) : one.items,
      ),
      orders: inside.map(({ id }) => id),
      laidIn: laidIn.map(pickOrderNo).join(', '),
      isLeftOut: order.canceled && orders.some(({ canceled, ttn }) => !canceled && ttn !== '' && ttn === order.ttn),
      news: packed && begun.has(order.id) ? BEATEN : '',
    }
    const isOther = inside.some(({ id }) => boxes[id] && (order.canceled || !isAsPacked(boxes[id], parcel)))
    return !packed && isOther ? { ...parcel, news: order.canceled ? CANCELED : CHANGED } : parcel
  })
}

/** Marks that this phone has not sent yet, nor compared with what others have done. */
const unsentIn = ({ packed }: PickMarks, boxes: Boxes) =>
  Object.keys(packed)
    .map(Number)
    .filter((id) => packed[id] && !boxes[id]?.isSent)
export const isUnchecked = (marks: PickMarks, boxes: Boxes): boolean => unsentIn(marks, boxes).length > 0
export const asSent = (marks: PickMarks, boxes: Boxes): Boxes => ({
  ...boxes,
  ...Object.fromEntries(unsentIn(marks, boxes).map((id) => [id, { ttn: '', goods: '', ...boxes[id], isSent: true }])),
})

/**
 * Just before marks are sent: `refused` are those of orders that others have packed or changed meanwhile, and `beaten` the
 * parcels that others were faster with.
 */
export function checkPacked(now: readonly PickPageOrder[], marks: PickMarks, known: Boxes) {
  const boxes: Record<number, Box> = { ...known }
  const refused: Record<number, boolean> = {}
  const beaten: number[] = []
  const parcels = parcelsOnPage(now)
  for (const id of unsentIn(marks, known)) {
    const order = now.find((one) => one.id === id)
    const parcel = parcels.find(({ orders }) => orders.includes(id))
    if (parcel && !order?.packed && !order?.canceled && isAsPacked(boxes[id], parcel)) {
      boxes[id] = { ...boxOf(parcel), isSent: true }
      continue
    }
    refused[id] = true
    if (!parcel || !order?.packed) continue
    delete boxes[id]
    beaten.push(parcel.id)
  }
  return { refused, boxes, beaten }
}
