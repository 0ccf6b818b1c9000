import { parseAmount } from '@/core/format'
import { isValidEdrpou } from '@/core/taxCodes'
import { defaultParcelDims, type ParcelDims } from '@/core/vocab/delivery'
import { type OrderDetail, parcelRecipient } from '@/orders/order'
import { newParcel } from '@/orders/owes'
import { readCollectedSum } from '../cashOnDelivery'
import type { NpSettlement } from '../npDirectoryData'
import { isSenderReady, type NpSenderSettings } from '../npSender'
import { isPhoneValid } from '../phone'
import type { TypedSum } from '../typedSum'
import type { OrderParcelRecord } from '../waybillsContract'

interface Place {
  ref: string
  name: string
}
/** Of a courier's delivery: the settlement is known when the search found the town. */
interface DoorCity extends Place {
  settlement?: Pick<NpSettlement, 'ref' | 'name' | 'area' | 'region'>
}
interface DoorStreet extends Place {
  /** With its kind: "вул. Шевченка". */
  shown: string
}

/** What stands in the form. A field that is `null` has not been touched and follows from the order's parcel and ФОП. */
export interface NpForm extends TypedSum {
  isDoor: boolean
  city: Place | null
  branch: Place | null
  doorCity: DoorCity | null
  street: DoorStreet | null
  building: string
  flat: string
  /** One search text serves both kinds of delivery. */
  cityText: string
  branchText: string
  streetText: string
  isFirm: boolean
  edrpou: string
  payment: 'Cash' | 'NonCash'
  name: string
  phone: string
  weight: string | null
  dims: ParcelDims | null
  seats: string
  cost: string
  description: string | null
  payer: 'Sender' | 'Recipient'
  sender: string | null
}

export function startForm(order: OrderDetail): NpForm {
  const door = order.np_address
  const { name, phone } = parcelRecipient(order)
  const { collects } = newParcel(order)
  return {
    isDoor: Boolean(door),
    city: null,
    branch: null,
    doorCity: door?.city_ref ? { ref: door.city_ref, name: door.city_name } : null,
    street: door?.street_ref ? { ref: door.street_ref, name: door.street_name, shown: door.street_name } : null,
    building: door?.building ?? '',
    flat: door?.flat ?? '',
    cityText: '',
    branchText: '',
    streetText: '',
    isFirm: false,
    edrpou: '',
    payment: 'Cash',
    name,
    phone,
    weight: null,
    dims: null,
    seats: '1',
    cost: String(Math.round(order.amount_total || 0) || 100),
    description: null,
    payer: 'Recipient',
    collected: collects > 0 ? String(collects) : '',
    sender: null,
  }
}

/** What the untouched fields show. */
export interface UsualParcel {
  weight: string
  dims: ParcelDims
  description: string
}
export const PLAIN_PARCEL: UsualParcel = { weight: '0.5', dims: [10, 10, 10], description: 'Замовлення' }

type StockParcel = OrderParcelRecord['parcel'] | undefined
const boxOf = ({ length, width, height }: NonNullable<StockParcel>): ParcelDims => {
  const side = (cm: number) => Math.max(1, Math.round(cm))
  return [side(length), side(width), side(height)]
}

export function usualParcel(settings: NpSenderSettings | undefined, ofOrder?: OrderParcelRecord): UsualParcel {
  const description = ofOrder?.ttn_description || PLAIN_PARCEL.description
  const stock = ofOrder?.parcel
  // Nova Poshta takes nothing lighter.
  if (stock) return { weight: String(Math.max(0.1, stock.weight)), dims: boxOf(stock), description }
  const weight = String(settings?.default_weight || PLAIN_PARCEL.weight)
  return { weight, dims: defaultParcelDims(settings), description }
}

const wholeNumber = (text: string): number | null => {
  const number = parseAmount(text)
  return number === null ? null : Math.trunc(number)
}

/** Whether the parcel is still the one that the goods' sizes in stock give: only then their volume holds for it. */
export function isStockBox(stock: StockParcel, dims: ParcelDims, seats: string): stock is NonNullable<typeof stock> {
  if (!stock || (wholeNumber(seats) ?? 0) > 1) return false
  return boxOf(stock).every((side, index) => side === dims[index])
}

/** Whether the carrier can be asked with what stands in the form. */
export function isFormReady(form: NpForm, settings: NpSenderSettings | undefined): boolean {
  if (!isSenderReady(settings) || !isPhoneValid(form.phone)) return false
  if (form.isFirm && !(isValidEdrpou(form.edrpou) && form.name.trim())) return false
  if (!form.isDoor) return Boolean(form.city && form.branch)
  return Boolean(form.street && (form.doorCity?.ref || form.doorCity?.settlement) && form.building.trim())
}

export interface NpWaybillRequest {
  sender_ref: string
  sender_city_ref: string
  sender_address_ref: string
  sender_contact_ref: string
  sender_phone: string
  recipient_name: string
  recipient_phone: string
  weight: number | null
  /** Of a box, where it is known. */
  length?: number
  width?: number
  height?: number
  volume_m3?: number
  cost: number | null
  seats_amount: number | null
  description: string
  payer_type: NpForm['payer']
  payment_method: NpForm['payment']
  backward_money: number | null
  recipient_type?: 'Organization'
  recipient_edrpou?: string
  service_type: 'WarehouseWarehouse' | 'WarehouseDoors'
  recipient_city_ref?: string
  recipient_warehouse_ref?: string
  recipient_street_ref?: string
  door_settlement?: DoorCity['settlement']
  recipient_street_name?: string
  recipient_building?: string
  recipient_flat?: string
}

interface FilledForm {
  form: NpForm
  order: OrderDetail
  settings: NpSenderSettings
  /** The address that the parcel leaves from, and its town. */
  sender: { address: string; city: string }
  weight: string
  dims: ParcelDims
  description: string
  stock: StockParcel
}

export function waybillRequest(filled: FilledForm): NpWaybillRequest {
  const { form, order, settings, sender, weight, dims, description, stock } = filled
  const [length, width, height] = dims
  return {
    sender_ref: settings.sender_ref ?? '',
    sender_city_ref: sender.city,
    sender_address_ref: sender.address,
    sender_contact_ref: settings.sender_contact_ref ?? '',
    sender_phone: settings.sender_phone ?? '',
    recipient_name: form.name.trim() || parcelRecipient(order).name.trim(),
    recipient_phone: form.phone,
    weight: parseAmount(weight),
    length,
    width,
    height,
    ...(isStockBox(stock, dims, form.seats) ? { volume_m3: stock.volume_m3 } : {}),
    cost: wholeNumber(form.cost),
    seats_amount: wholeNumber(form.seats),
    description,
    payer_type: form.payer,
    payment_method: form.isFirm ? form.payment : 'Cash',
    backward_money: readCollectedSum(form.collected) || null,
    ...(form.isFirm ? { recipient_type: 'Organization', recipient_edrpou: form.edrpou } : {}),
    ...(form.isDoor ? doorOf(form) : branchOf(form)),
  }
}
const branchOf = ({ city, branch }: NpForm) =>
  ({
    service_type: 'WarehouseWarehouse',
    recipient_city_ref: city?.ref,
    recipient_warehouse_ref: branch?.ref,
  }) as const
const doorOf = ({ doorCity, street, building, flat }: NpForm) =>
  ({
    service_type: 'WarehouseDoors',
    recipient_city_ref: doorCity?.ref || undefined,
    recipient_street_ref: street?.ref,
    ...(doorCity?.settlement
      ? { door_settlement: doorCity.settlement, recipient_street_name: street?.name || street?.shown }
      : {}),
    recipient_building: building.trim(),
    recipient_flat: flat.trim(),
  }) as const
