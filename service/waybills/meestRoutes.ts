import { randomInt } from 'node:crypto'
import type { MeestBranchRecord } from '@/shops/shopsContract'
import { owedOnDelivery } from '@/waybills/cashOnDelivery'
import { field, type Input } from '../core/fields'
import { hasWord, playsIn } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { randomDigits } from '../core/secrets'
import { attachWaybill, type OrderFacts } from '../orders/orderFacts'
import { askedOrder } from '../orders/orderIndex'
import { agreedWith, collecting } from '../orders/orderPrice'
import { correctRecipient } from '../orders/recipient'
import { type ShopFacts, shippingShop, shopRecord } from '../shops/shopFacts'
import type { LabelParty } from './labelsPdf'
import { meestBranch } from './meestDirectory'
import { priceBy } from './parcel'
import {
  carrierAnswer,
  kilograms,
  labelOfOrder,
  labelsFile,
  MEASURE,
  ORDER_KEY,
  orderToSend,
  placeOf,
  RECIPIENT,
  recipientIn,
  SUM,
  shopFor,
} from './sendingChecks'

const NAME = 'Meest ПОШТА'

function senderOf({ details: { meest } }: ShopFacts): LabelParty {
  return {
    name: meest?.sender_name ?? '',
    phone: meest?.sender_phone ?? '',
    ...placeOf(meest?.sender_branch_label ?? ''),
  }
}

/** The branch that the order came with. */
function ownBranch({ raw }: OrderFacts) {
  const { provider, recipient_warehouse_id, recipient_address } = raw.delivery_provider_data ?? {}
  return provider === 'meest_express' ? recipient_warehouse_id || recipient_address?.warehouse_id : undefined
}

const NEW_WAYBILL = {
  order_pk: ORDER_KEY,
  ...RECIPIENT,
  branch_id: field.text().default(''),
  weight: MEASURE,
  declared_price: SUM,
  cod: field.flag().default(false),
  cod_amount: SUM,
  receiver_pays: field.flag().default(false),
}

/** Where the form sends what the order had sent elsewhere. */
function correctedBranch(order: OrderFacts, { id, label }: MeestBranchRecord) {
  if (ownBranch(order) === id) return {}
  const delivery_provider_data = { provider: 'meest_express', recipient_warehouse_id: id }
  return { delivery_address: label, raw: { ...order.raw, delivery_provider_data } }
}

function createWaybill(call: RouteCall<Input<typeof NEW_WAYBILL>>) {
  const { store, body, now } = call
  const asked = orderToSend(call, body.order_pk)
  const shop = shopFor(store, asked)
  const { has_meest, has_meest_sender } = shopRecord(shop)
  if (!has_meest) refuse(400, `Для «${shop.name}» не підключено Meest: Налаштування → ФОПи → Meest ПОШТА`)
  if (!has_meest_sender) refuse(400, `Meest: оберіть відділення відправника для «${shop.name}» у налаштуваннях ФОПа`)
  const branch = meestBranch(body.branch_id || ownBranch(asked))
  if (!branch) return refuse(400, 'Meest: оберіть відділення отримувача')
  const to = recipientIn(body, 'Meest')
  const order = correctRecipient(store, asked, { ...to, ...correctedBranch(asked, branch) }, call.at)
  const weight = body.weight ?? 1
  if (branch.max_weight && weight > branch.max_weight)
    refuse(400, `Meest: «${branch.label}» приймає до ${branch.max_weight} кг, а посилка важить ${weight} кг`)
  const declared = body.declared_price ?? Math.round(order.amount_total)
  // Without a sum it is what the buyer still owes.
  const collected = body.cod ? (body.cod_amount ?? owedOnDelivery(order)) : 0
  if (collected > 0 && hasWord('nocod', shop.details.meest?.contract_id))
    refuse(400, 'Meest: ваш договір не передбачає накладеного платежу')
  if (collected > declared) refuse(400, 'Meest: накладений платіж не може бути більшим за оголошену вартість')
  if (playsIn('refused', order.crm_note)) refuse(400, 'Meest: сервіс не прийняв накладну')

  const at = now.toISOString()
  const barcode = `MR${randomDigits(10)}`
  store.carrierWaybill.put({
    id: barcode,
    carrier: NAME,
    created_at: at,
    from: senderOf(shop),
    to: { ...to, ...placeOf(branch.label) },
    declared,
    facts: [kilograms(weight), body.receiver_pays ? 'доставку оплачує отримувач' : 'доставку оплачено'],
    ...collecting(order, collected),
  })
  const meest_state = { parcel_id: String(randomInt(1e7, 1e8)), barcode }
  const provider = order.delivery_provider || NAME
  attachWaybill(
    store,
    order,
    {
      agreed_price: agreedWith(order, collected),
      delivery_cost: priceBy([60, 90, 140], weight, declared),
      ...{ ttn: barcode, delivery_type: 'meest', provider, raw: { meest_state } },
      is_delivery_paid_by_seller: !body.receiver_pays,
    },
    at,
  )
  return carrierAnswer(order, { barcode })
}

export default [
  route('POST /api/meest/ttn/create', { right: 'ttn', body: NEW_WAYBILL }, createWaybill),
  route('GET /api/meest/orders/:id/label', { right: ['orders', 'ttn'] }, (call) => {
    const order = askedOrder(call)
    if (!order.ttn || !order.raw.meest_state?.parcel_id) return refuse(404, 'накладну цього замовлення не знайдено')
    const shop = shippingShop(call.store, order)
    return labelsFile(call, [order], () => labelOfOrder(order, NAME, shop && senderOf(shop)))
  }),
]
