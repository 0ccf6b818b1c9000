import { at } from '@/core/api/contract'
import { errorText } from '@/core/api/failures'
import { sendJson } from '@/core/api/requests'
import { writeBeside } from '@/core/api/writeRecord'
import { showToast } from '@/core/events'
import { orderNoLabel } from '@/core/format'
import { type CarrierKey, typeLabel } from '@/core/vocab/carriers'
import type { JoinableOrder, OrderDetail } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { orderRecord } from '@/orders/orderWrites'
import { carrierQueue } from '@/orders/paidRequest'
import { unseenTtnCheck } from '@/orders/unseenTtn'
import { refreshWaybills } from './waybillData'

// The number of a parcel that somebody types into its order, or takes out of it.

/** Whose numbers can be typed in. Rozetka tells those of its own delivery by itself. */
const BY_HAND = {
  nova_poshta: 'nova_poshta',
  ukrposhta: 'ukr_poshta',
  justin: 'justin',
  meest: 'meest',
  rozetka_delivery: null,
  other: 'other',
} as const satisfies Record<CarrierKey | 'justin' | 'other', string | null>
export type ManualCarrier = NonNullable<(typeof BY_HAND)[keyof typeof BY_HAND]>
export const MANUAL_CARRIERS = Object.values(BY_HAND).flatMap((type) =>
  type ? [[type, typeLabel(type) ?? 'Інше'] as const] : [],
)

type WithTtn = Pick<OrderDetail, 'id' | 'ttn'>
const writeTtn = <T>(seen: WithTtn, ttn: string, send: () => Promise<T>, isDone: (now: OrderDetail) => boolean) =>
  writeBeside(
    carrierQueue(seen.id),
    { ...orderRecord(seen.id), refresh: refreshWaybills },
    {
      async send(_, now) {
        if (isDone(now)) return
        await unseenTtnCheck(seen)(ttn, now)
        return send()
      },
      isDone,
    },
  )
export const saveTtn = (seen: WithTtn, ttn: string, delivery_type: ManualCarrier) =>
  writeTtn(
    seen,
    ttn,
    () => sendJson('PATCH', at('/api/orders/:id/ttn', { id: seen.id }), { ttn, delivery_type }),
    // Only Prom's sellers choose the carrier.
    (now) => now.ttn === ttn && (now.marketplace !== 'prom' || now.ttn_delivery_type === delivery_type),
  )
/** The buyer's other orders go in this one's parcel: it collects for those that have its number. */
export async function joinParcel(orderId: number, joined: readonly JoinableOrder[], carrier: ManualCarrier) {
  const owner = rereadOrder(orderId)
  async function join(order: JoinableOrder) {
    try {
      const { ttn, ttn_printed } = await owner
      if (ttn_printed) throw new Error('Наліпку вже надруковано.')
      await saveTtn({ id: order.id, ttn: '' }, ttn, carrier)
    } catch (problem) {
      const title = `Посилка не візьме за ${orderNoLabel(order)}: впишіть туди її номер ТТН до друку наліпки`
      showToast({ ok: false, title, text: errorText(problem), ms: 45_000 })
    }
  }
  await Promise.all(joined.map(join))
}
export const removeTtn = (seen: WithTtn) =>
  writeTtn(
    seen,
    '',
    () => sendJson('DELETE', at('/api/orders/:id/ttn', { id: seen.id })),
    (now) => !now.ttn,
  )
