import { parseAmount } from '@/core/format'
import { type NpDoorAddress, type OrderDetail, parcelRecipient } from '@/orders/order'
import { newParcel } from '@/orders/owes'
import { parseWhole } from '@/stock/typed'
import { owedOnDelivery, readCollectedSum } from '@/waybills/cashOnDelivery'
import type { TypedSum } from '@/waybills/typedSum'

export const PAYERS = [
  ['Recipient', 'Отримувач'],
  ['Sender', 'Відправник'],
] as const
export const DELIVERY_MODES = [
  ['warehouse', 'Відділення'],
  ['door', "Адреса (кур'єр)"],
] as const

export interface WaybillFields extends TypedSum {
  mode: (typeof DELIVERY_MODES)[number][0]
  name: string
  phone: string
  building: string
  flat: string
  /** Null until it is typed: the settings' weight, else the last one used. */
  weight: string | null
  seats: string
  cost: string
  payer: (typeof PAYERS)[number][0]
  /** Empty: the main address. */
  senderPoint: string
}

/** Whether the carrier has to collect something. */
export const collectsMoney = (order: OrderDetail) => newParcel(order).collects > 0
/** Whether it can: who was to pay by card may say that he pays at the post office. */
export const mayCollect = (order: OrderDetail) => owedOnDelivery(order) > 0

/** A typed sum is no longer asked for once the buyer has paid, and its field is gone. */
export const collectedOn = (order: OrderDetail, { collected }: Pick<WaybillFields, 'collected'>) =>
  mayCollect(order) ? (readCollectedSum(collected) ?? 0) : 0

export const startingFields = (order: OrderDetail): WaybillFields => ({
  ...parcelRecipient(order),
  mode: order.np_address ? 'door' : 'warehouse',
  building: order.np_address?.building ?? '',
  flat: order.np_address?.flat ?? '',
  weight: null,
  seats: '1',
  cost: String(Math.round(order.amount_total) || 100),
  payer: 'Recipient',
  collected: String(newParcel(order).collects || ''),
  senderPoint: '',
})

/** Null for what Nova Poshta would not take. */
export function parcelOf(weightText: string, { seats, cost }: Pick<WaybillFields, 'seats' | 'cost'>) {
  const parcel = {
    weight: parseAmount(weightText) ?? 0,
    seats_amount: parseWhole(seats) ?? 0,
    cost: parseWhole(cost) ?? 0,
  }
  const isWeighed = parcel.weight > 0 && parcel.weight <= 1000
  return isWeighed && parcel.seats_amount >= 1 && parcel.seats_amount <= 100 && parcel.cost > 0 ? parcel : null
}

/** Null while something of it is missing. */
export function destinationOf(
  { mode, building, flat }: WaybillFields,
  door: NpDoorAddress | null,
  cityRef?: string,
  branchRef?: string,
) {
  if (mode === 'warehouse') {
    if (!cityRef || !branchRef) return null
    return {
      service_type: 'WarehouseWarehouse',
      recipient_city_ref: cityRef,
      recipient_warehouse_ref: branchRef,
    } as const
  }
  if (!door?.city_ref || !door.street_ref || !building.trim()) return null
  return {
    service_type: 'WarehouseDoors',
    recipient_city_ref: door.city_ref,
    recipient_street_ref: door.street_ref,
    recipient_building: building.trim(),
    recipient_flat: flat.trim(),
  } as const
}
