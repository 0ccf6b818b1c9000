import { randomUUID } from 'node:crypto'
import { mayUseShop } from '@/core/access'
import { field, type Input } from '../core/fields'
import { playsIn } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { randomDigits } from '../core/secrets'
import { attachWaybill } from '../orders/orderFacts'
import { collecting, sumToCollect } from '../orders/orderPrice'
import { type ShopFacts, shippingShop } from '../shops/shopFacts'
import type { LabelParty } from './labelsPdf'
import { parcelOf, priceBy } from './parcel'
import {
  carrierAnswer,
  labelOfOrder,
  labelsFile,
  ORDER_KEY,
  orderToSend,
  placeOf,
  RECIPIENT,
  recipientIn,
  SUM,
  shopFor,
} from './sendingChecks'

const NAME = 'Укрпошта'

function senderOf({ details: { ukrposhta_sender: sender } }: ShopFacts): LabelParty | null {
  if (!sender) return null
  const { last_name, first_name, middle_name, phone, postcode, city, street, house } = sender
  return {
    name: [last_name, first_name, middle_name].join(' ').trim(),
    phone,
    city,
    place: `${postcode}, ${street}, ${house}`,
  }
}

const NEW_WAYBILL = {
  order_pk: ORDER_KEY,
  ...RECIPIENT,
  recipient_address: field.text(500).default(''),
  declared_price: SUM,
  description: field.text(500).default(''),
}

function createWaybill(call: RouteCall<Input<typeof NEW_WAYBILL>>) {
  const { store, body, now } = call
  const order = orderToSend(call, body.order_pk)
  const shop = shopFor(store, order)
  if (!shop.secrets.ukrposhta_bearer) refuse(400, `Для «${shop.name}» не підключено Укрпошту: Налаштування → ФОПи`)
  const from =
    senderOf(shop) ?? refuse(400, `${NAME}: заповніть відправника для «${shop.name}»: Налаштування → ФОПи → Укрпошта`)
  const to = recipientIn(body, NAME)
  const address = body.recipient_address
  const postcode = /(?<!\d)\d{5}(?!\d)/.exec(address)?.[0]
  if (!postcode) return refuse(400, `${NAME}: в адресі «${address}» немає поштового індексу з 5 цифр`)
  if (playsIn('refused', order.crm_note)) refuse(400, `${NAME}: сервіс не прийняв відправлення`)

  const at = now.toISOString()
  const barcode = `05${randomDigits(11)}`
  const uuid = randomUUID()
  const { city, place } = placeOf(address.replace(postcode, ''))
  const declared = Math.round(body.declared_price ?? 0)
  const weight = parcelOf(store, order).parcel?.weight ?? 1
  store.carrierWaybill.put({
    id: barcode,
    carrier: NAME,
    created_at: at,
    from,
    to: { ...to, city: `${postcode} ${city}`, place },
    declared,
    facts: ['доставку оплачено', body.description],
    // The request names no sum: what is still to be paid follows from the order.
    ...collecting(order, sumToCollect(order)),
  })
  attachWaybill(
    store,
    order,
    {
      delivery_cost: priceBy([45, 80, 120], weight, declared),
      ttn: barcode,
      delivery_type: 'ukr_poshta',
      provider: order.delivery_provider || NAME,
      // The request can't name the buyer as the one who pays.
      is_delivery_paid_by_seller: true,
      raw: { ukrposhta_state: { uuid } },
    },
    at,
  )
  return carrierAnswer(order, { barcode, uuid })
}

export default [
  route('POST /api/ukrposhta/ttn/create', { right: 'ttn', body: NEW_WAYBILL }, createWaybill),
  route('GET /api/ukrposhta/ttn/:uuid/label', { right: ['orders', 'ttn'] }, (call) => {
    const { store, params, user } = call
    const order = store.order.all().find(({ raw }) => raw.ukrposhta_state?.uuid === params.uuid)
    if (!order?.ttn || !mayUseShop(user, order.shop_id)) return refuse(404, `${NAME} не знає такого відправлення`)
    return labelsFile(call, [order], () => {
      const shop = shippingShop(store, order)
      return labelOfOrder(order, NAME, shop && senderOf(shop))
    })
  }),
]
