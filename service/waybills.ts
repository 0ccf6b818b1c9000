import type { OrderParcelRecord } from '@/waybills/waybillData'
import { textOf } from './body'
import type { Store } from './facts'
import { attachWaybill, type OrderFacts, removeWaybill } from './orderFacts'
import { askedOrder } from './orderIndex'
import { refuse, route } from './route'

// The parcel that an order's goods need ------------------------------------------------------------------------------------

/** Only where weight and sizes of all goods are known. For Rozetka the box of the largest piece, else one that holds them all. */
export function parcelOf(store: Store, order: OrderFacts): OrderParcelRecord & { ttn_description: string } {
  const goods = order.lines.map(({ sku, name, quantity }) => ({ row: store.stock.get(sku), name, quantity }))
  const names = goods.map(({ row, name }) => row?.ttn_name || name)
  const ttn_description = (names.length > 1 ? `${names[0]} та інше` : (names[0] ?? 'Замовлення')).slice(0, 90)
  const boxes = goods.flatMap(({ row, quantity }) => {
    const { weight_kg, length_cm, width_cm, height_cm } = row ?? {}
    return weight_kg && length_cm && width_cm && height_cm
      ? [{ weight: weight_kg * quantity, sides: [length_cm, width_cm, height_cm] as const, quantity }]
      : []
  })
  if (boxes.length < goods.length || boxes.length === 0) return { parcel: null, ttn_description }
  const volumeOf = (sides: readonly [number, number, number]) => sides[0] * sides[1] * sides[2]
  const volume = boxes.reduce((sum, { sides, quantity }) => sum + volumeOf(sides) * quantity, 0)
  const [largest] = [...boxes].sort((a, b) => volumeOf(b.sides) - volumeOf(a.sides))
  const [length, width, height] = largest?.sides ?? [10, 10, 10]
  const pieces = boxes.reduce((sum, { quantity }) => sum + quantity, 0)
  const isAlone = order.marketplace === 'rozetka' || pieces === 1
  return {
    parcel: {
      weight: Math.round(boxes.reduce((sum, { weight }) => sum + weight, 0) * 100) / 100,
      length,
      width,
      height: isAlone ? height : Math.ceil(volume / (length * width)),
      volume_m3: Math.round(volume) / 1e6,
    },
    ttn_description,
  }
}

const CARRIERS: Readonly<Record<string, string>> = {
  nova_poshta: 'Нова Пошта',
  ukr_poshta: 'Укрпошта',
  justin: 'Justin',
  meest: 'Meest ПОШТА',
}

export default [
  route('GET /api/orders/:id/parcel', (call) => parcelOf(call.store, askedOrder(call)), { right: ['orders', 'ttn'] }),

  /** A number that was made elsewhere. */
  route<{ ttn?: unknown; delivery_type?: unknown }>(
    'PATCH /api/orders/:id/ttn',
    (call) => {
      const order = askedOrder(call)
      const ttn = textOf(call.body.ttn)
      if (!/^[\w-]{5,40}$/.test(ttn)) refuse(422, 'Номер ТТН має лише літери, цифри й дефіс, від 5 знаків')
      const owner = call.store.order.all().find((one) => one.ttn === ttn && one.id !== order.id)
      if (owner) refuse(409, `ТТН ${ttn} вже має замовлення #${owner.order_id}`)
      const delivery_type = String(call.body.delivery_type ?? 'nova_poshta')
      const provider = order.marketplace === 'prom' ? CARRIERS[delivery_type] : undefined
      attachWaybill(call.store, order, { ttn, delivery_type, provider }, call.now.toISOString())
    },
    { right: 'ttn' },
  ),
  route(
    'DELETE /api/orders/:id/ttn',
    (call) => {
      const { store } = call
      const order = askedOrder(call)
      if (!order.ttn) return { ok: true } // somebody was faster
      const isHandedOver = order.parcel !== null && order.parcel.category !== 'created'
      const isNp = order.ttn_delivery_type === 'nova_poshta'
      if (!isHandedOver) for (const kept of [store.npWaybill, store.carrierWaybill]) kept.remove(order.ttn)
      removeWaybill(store, order, call.now.toISOString())
      return isNp && isHandedOver ? { ok: true, np_note: 'відправлення вже передано Новій Пошті' } : { ok: true }
    },
    { right: 'ttn' },
  ),
]
