import { hasMeestLabel, type KnownOrderRef, type OrderDetail } from './order'
import { type PickListRecord, type PickOrderRecord, pickedOrders } from './pickList'

/** The list names the ФОП that ships an order. Rozetka's labels lie in the cabinet of the one that has sold it. */
export function withLabelShops(list: PickListRecord, asked: readonly KnownOrderRef[]): PickListRecord {
  const sellerOf = (order: PickOrderRecord) =>
    order.print === 'rd' ? asked.find(({ id, marketplace }) => id === order.id && marketplace === 'rozetka') : undefined
  return { ...list, by_order: list.by_order.map((one) => ({ ...one, shop_id: sellerOf(one)?.shop_id ?? one.shop_id })) }
}

/** Which waybills can be printed from here, and why the others can't. */
export function pickLabels(list: PickListRecord) {
  const orders = pickedOrders(list)
  const withTtn = orders.filter(({ ttn }) => ttn)
  const printable = withTtn.filter(({ print, up_uuid }) => print && (print !== 'up' || up_uuid))
  return { printable, withoutTtn: orders.length - withTtn.length, elsewhere: withTtn.length - printable.length }
}

export type LabelGroup = { key: string; title: string } & (
  | { print: 'np'; ttns: string[] }
  | { print: 'rd'; ttns: string[]; shopId: number }
  | { print: 'up'; uuid: string; ttn: string }
  | { print: 'meest'; orderId: number; ttn: string }
)

const ofUkrposhta = (uuid: string, ttn: string): LabelGroup => ({
  key: `up:${uuid}`,
  print: 'up',
  title: 'Укрпошта · наклейка',
  uuid,
  ttn,
})
const ofMeest = (orderId: number, ttn: string): LabelGroup => ({
  key: `meest:${orderId}`,
  print: 'meest',
  title: 'Meest · наклейка',
  orderId,
  ttn,
})
/** Of a waybill that was made here by a carrier that prints each label by itself. */
export function ownLabel({ id, ttn, raw }: Pick<OrderDetail, 'id' | 'ttn' | 'raw'>): LabelGroup | null {
  const uuid = raw?.ukrposhta_state?.uuid
  if (ttn && uuid) return ofUkrposhta(uuid, ttn)
  return hasMeestLabel(raw, ttn) ? ofMeest(id, ttn) : null
}

/** What tells who prints an order's label. */
export type PrintedOrder = Pick<PickOrderRecord, 'id' | 'shop_id' | 'ttn' | 'print' | 'up_uuid'>
const distinct = <T>(values: T[]) => [...new Set(values)]

/** One file for Nova Poshta, one for each ФОП of Rozetka Delivery, one for each parcel of Ukrposhta and Meest. */
export function labelGroups(printable: readonly PrintedOrder[]): LabelGroup[] {
  const of = (print: PickOrderRecord['print']) => printable.filter((order) => order.print === print)
  const groups: LabelGroup[] = []
  const np = distinct(of('np').map(({ ttn }) => ttn))
  if (np.length > 0) groups.push({ key: 'np', print: 'np', title: `Нова Пошта · ${np.length} ТТН`, ttns: np })
  for (const shopId of distinct(of('rd').map(({ shop_id }) => shop_id))) {
    const ttns = distinct(of('rd').flatMap(({ shop_id, ttn }) => (shop_id === shopId ? ttn : [])))
    groups.push({ key: `rd:${shopId}`, print: 'rd', title: `ROZETKA Delivery · ${ttns.length} ТТН`, ttns, shopId })
  }
  for (const [uuid, ttn] of new Map(of('up').map((order) => [order.up_uuid, order.ttn])))
    if (uuid) groups.push(ofUkrposhta(uuid, ttn))
  groups.push(...of('meest').map(({ id, ttn }) => ofMeest(id, ttn)))
  return groups
}
