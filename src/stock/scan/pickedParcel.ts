import { ifThere } from '@/core/api/ifThere'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { OrderDetail } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { readParcelMates } from '@/orders/orderWrites'

/** A parcel as its packer has seen it. */
export interface PickedParcel {
  /** The order that was opened, and those that are packed with it. */
  seen: readonly [OrderDetail, ...OrderDetail[]]
  /** Others that were packed before under the same number: their goods lie in the box. */
  laidIn: readonly OrderDetail[]
}
export const ordersToPack = ({ seen }: PickedParcel): OrderDetail[] =>
  seen.filter(({ status, ttn }) => !isCanceledStatus(status) && ttn === seen[0].ttn)

/** `mates` are the other orders that have its number now, `gone` those that were among them, as they are now. */
function withMates(parcel: PickedParcel, mates: readonly OrderDetail[], gone: readonly OrderDetail[]): PickedParcel {
  const [first] = parcel.seen
  const still = ordersToPack(parcel).filter((known) => known !== first && mates.some(({ id }) => id === known.id))
  const others = mates.filter(({ id }) => !still.some((one) => one.id === id))
  // Whoever packs an order anew packs the whole box.
  const isIn = ({ packed_at }: OrderDetail) => Boolean(packed_at && !first.packed_at)
  return { seen: [first, ...still, ...others.filter((one) => !isIn(one)), ...gone], laidIn: others.filter(isIn) }
}
const idsIn = (parcel: PickedParcel) =>
  [ordersToPack(parcel), parcel.laidIn].map((orders) => orders.map(({ id }) => id).join()).join('|')
export const hasSameOrders = (one: PickedParcel, other: PickedParcel): boolean => idsIn(one) === idsIn(other)

export function withOrder({ seen: [first, ...mates], laidIn }: PickedParcel, now: OrderDetail): PickedParcel {
  const next = (one: OrderDetail) => (one.id === now.id ? now : one)
  return { seen: [next(first), ...mates.map(next)], laidIn }
}

/** The parcel with all orders that have its number by now. */
export async function lookInside(known: PickedParcel): Promise<PickedParcel> {
  const [first] = known.seen
  // A label that comes later is glued on then; what else goes under its number counts at once.
  const { ttn } = first.ttn ? first : await rereadOrder(first.id)
  const mates = await readParcelMates({ ...first, ttn })
  const missing = known.seen.slice(1).filter(({ id }) => !mates.some((one) => one.id === id))
  const gone = (await Promise.all(missing.map(({ id }) => ifThere(rereadOrder(id))))).flat()
  return withMates(withOrder(known, { ...first, ttn }), mates, gone)
}
