import { orderChannelLabel } from '@/core/vocab/channels'
import { defaultParcelDims, type ParcelDims } from '@/core/vocab/delivery'
import { parcelRecipient } from '@/orders/order'
import { isAcceptedByWaybill } from '@/waybills/carrierChoice'
import type { QuickWaybill } from '@/waybills/waybillsContract'
import { addDays, DAY, dayStart, kyivDay, kyivHour, later } from '../core/days'
import type { Store } from '../core/facts'
import { hasWord, playsIn } from '../core/played'
import { refuse } from '../core/route'
import { randomDigits } from '../core/secrets'
import { attachWaybill, type OrderFacts } from '../orders/orderFacts'
import type { Collected } from '../orders/orderParcels'
import { agreedWith, collecting, sumToCollect } from '../orders/orderPrice'
import { unheardText } from '../shops/cabinets'
import type { ShopFacts } from '../shops/shopFacts'
import type { LabelParty } from './labelsPdf'
import { branchIn, cityIn, type npBranch, npRef } from './npDirectory'
import { type NpSender, needNpKey, senderOf } from './npSender'
import { parcelOf } from './parcel'
import { checkRecipient, checkSeats, checkSendable, shopFor } from './sendingChecks'

/** A waybill as it lies in the Nova Poshta cabinet. */
export interface NpWaybillFacts extends Collected {
  /** Its number. */
  id: string
  ref: string
  order: number | null
  shop_id: number
  created_at: string
  /** The day when the parcel is to be brought. */
  send_on: string
  /** Made in the cabinet, not here. */
  is_draft: boolean
  from: LabelParty
  to: LabelParty
  weight: number
  seats: number
  cost: number
  description: string
  /** What the delivery costs. */
  price: number
}
declare module '../core/facts' {
  interface Facts {
    npWaybill: NpWaybillFacts
  }
}

export const newNpNumber = () => `2045${randomDigits(10)}`

/** Why the channel does not take the number now; it has it as soon as there is no reason any more. */
export function refusalOfNumber(store: Store, order: OrderFacts): string | null {
  if (!hasChannel(order)) return null
  const text = unheardText(store, order)
  if (text) return text
  if (isAcceptedByWaybill(order) && order.marketplace !== 'rozetka')
    return `${orderChannelLabel(order.marketplace)} приймає ТТН лише після підтвердження замовлення`
  return hasWord('nopush', order.crm_note) ? `${orderChannelLabel(order.marketplace)} тимчасово не відповідає` : null
}
const hasChannel = ({ marketplace }: OrderFacts) => !['manual', 'pos'].includes(marketplace)

export interface Wanted {
  from: NpSender
  to: LabelParty
  /** Where it goes; a courier takes any weight of ours. */
  branch?: ReturnType<typeof npBranch>
  weight: number | null
  dims: ParcelDims
  seats: number | null
  cost: number | null
  collected: number
  /** Only the full form asks. */
  is_delivery_paid_by_seller?: boolean
  description: string
}

/** By the tariffs for parcels; the payment on delivery costs the buyer its own share. */
export function priceOf({ from, to, branch, weight, dims, cost }: Wanted): number {
  const counted = Math.max(weight ?? 0, (dims[0] * dims[1] * dims[2]) / 4000)
  const base = counted <= 2 ? 80 : counted <= 10 ? 120 : counted <= 30 ? 180 : 180 + (counted - 30) * 6
  const isLocal = from.city === to.city
  const insurance = Math.max(0, (cost ?? 0) - 500) * 0.005
  return Math.round(base - (isLocal ? 20 : 0) + (branch ? 0 : 45) + insurance)
}

function checkWanted(order: OrderFacts, wanted: Wanted) {
  if (playsIn('refused', order.crm_note, wanted.description)) refuse(400, 'Нова Пошта: сервіс не прийняв накладну')
  checkParcel(wanted)
}

/** The largest cell of a parcel locker, the longest side first. */
const LOCKER_CM = [60, 40, 30]

/** Refuses what Nova Poshta or the branch would not take. */
export function checkParcel({ to, branch, weight, dims, seats, cost, collected }: Wanted) {
  checkRecipient('Нова Пошта', to)
  if (!weight || weight < 0.1) refuse(400, 'Нова Пошта: вкажіть вагу, найменше 0,1 кг')
  checkSeats('Нова Пошта', seats)
  if (!cost || cost < 1) refuse(400, 'Нова Пошта: вкажіть оголошену вартість')
  if (collected > (cost ?? 0)) refuse(400, 'Нова Пошта: післяплата не може бути більшою за оголошену вартість')
  if (!branch) return
  if (branch.isClosed) refuse(400, `Нова Пошта: «${branch.name}» тимчасово зачинено. Оберіть інше відділення`)
  if ((weight ?? 0) / (seats ?? 1) > branch.max_kg)
    refuse(400, `Нова Пошта: «${branch.name}» приймає до ${branch.max_kg} кг на місце, а посилка важить ${weight} кг`)
  const sides = dims.toSorted((one, other) => other - one)
  if (branch.isLocker && sides.some((side, place) => side > (LOCKER_CM[place] ?? 0)))
    refuse(400, `Нова Пошта: «${branch.name}» приймає до ${LOCKER_CM.join('×')} см, а посилка — ${sides.join('×')} см`)
  if (collected > 0 && !branch.takesCash)
    refuse(400, `Нова Пошта: «${branch.name}» не видає посилок з післяплатою. Оберіть інше відділення`)
}

/** On which day it leaves: «До котрої відвозите посилки». */
export function sendingDay(shop: ShopFacts, at: string): string {
  const today = kyivDay(at)
  const cutoff = shop.details.np_sender?.send_cutoff
  return cutoff && at >= kyivHour(today, Number.parseInt(cutoff, 10)) ? addDays(today, 1) : today
}

/** Nova Poshta makes the waybill, or refuses; the order, the stock and the channel follow. */
export function makeNpWaybill(store: Store, order: OrderFacts, shop: ShopFacts, wanted: Wanted, now: Date): OrderFacts {
  needNpKey(store, shop)
  checkWanted(order, wanted)
  const at = now.toISOString()
  const send_on = sendingDay(shop, at)
  const { from, to, weight, seats, cost, collected, description } = wanted
  const number = newNpNumber()
  const price = priceOf(wanted)
  store.npWaybill.put({
    id: number,
    ref: npRef(number),
    order: order.id,
    shop_id: shop.id,
    created_at: at,
    send_on,
    is_draft: false,
    from,
    to,
    weight: weight ?? 0,
    seats: seats ?? 1,
    cost: cost ?? 0,
    ...collecting(order, collected),
    description,
    price,
  })
  return attachWaybill(
    store,
    order,
    {
      agreed_price: agreedWith(order, collected),
      delivery_cost: price,
      ttn: number,
      delivery_type: 'nova_poshta',
      provider: order.delivery_provider || 'Нова Пошта',
      is_delivery_paid_by_seller: wanted.is_delivery_paid_by_seller,
      scheduled_at: later(dayStart(send_on), 2 * DAY),
    },
    at,
  )
}

export interface QuickChoices {
  sender_warehouse_ref?: string
  weight?: number | null
  seats?: number | null
  /** The declared value; it is raised to what the carrier has to collect. */
  cost?: number | null
  description?: string
}

/** One click: everything from the order and from the settings of its ФОП. It refuses before anything is written. */
export function makeQuickWaybill(store: Store, order: OrderFacts, chosen: QuickChoices, now: Date): QuickWaybill {
  checkSendable(order)
  const shop = shopFor(store, order)
  const settings = shop.details.np_sender
  const from = senderOf(shop, chosen.sender_warehouse_ref)
  const { name, phone } = parcelRecipient(order)
  const door = order.np_address
  const city = door ? cityIn(door.city_name) : cityIn(order.delivery_address)
  const branch = city && !door ? branchIn(city, order.delivery_address) : undefined
  if (!city || (!door && !branch))
    return refuse(400, `Не вдалося визначити відділення з адреси «${order.delivery_address || '—'}». Випишіть вручну`)
  const place = door
    ? [door.street_name, door.building, door.flat && `кв. ${door.flat}`].filter(Boolean).join(', ')
    : (branch?.name ?? '')
  const collected = sumToCollect(order)
  const isRozetka = order.marketplace === 'rozetka'
  const wanted: Wanted = {
    from,
    to: { name, phone, city: city.name, place },
    branch,
    weight: Number(chosen.weight ?? settings?.default_weight) || (isRozetka ? 1 : 0.5),
    dims: defaultParcelDims(settings),
    seats: chosen.seats || 1,
    cost: Math.max(1, collected, Math.round(chosen.cost ?? order.amount_total)),
    collected,
    description: chosen.description || parcelOf(store, order).ttn_description,
  }
  const sent = makeNpWaybill(store, order, shop, wanted, now)
  const push_error = refusalOfNumber(store, sent)
  return {
    ttn: sent.ttn,
    city: city.name,
    warehouse: place,
    pushed_to_marketplace: hasChannel(order) && !push_error,
    push_error,
    cod: collected > 0,
    cod_amount: collected,
  }
}
