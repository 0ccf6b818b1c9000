import { expect, test } from 'vitest'
import type { PublicStorefront } from '@/catalogue/storefront'
import type { CarrierKey } from '@/core/vocab/carriers'
import type { SourceKey } from '@/core/vocab/channels'
import type { OrderDetail, OrderList } from '@/orders/order'
import type { PickOrderRecord } from '@/orders/pickList'
import { isReceiptDue } from '@/payments/receipts'
import { carrierChoice, openWays } from '@/waybills/carrierChoice'
import { clock } from '../core/clock'
import { startTestService } from '../testService'
import { arriveOrder, receiveRest } from './orderFacts'

const { askAs, inStore } = startTestService()
const ask = askAs('owner')

const BUYER = { client_first_name: 'Олена', client_last_name: 'Ткач', phone: '+380671112233' }
const LINES = [{ name: 'Чашка', price: 700, quantity: 1 }]

type Sender = Exclude<CarrierKey, 'rozetka_delivery'>
const ADDRESSES: Record<Sender, string> = {
  nova_poshta: 'Нова Пошта, Київ, відділення №2',
  ukrposhta: 'Укрпошта, 79000, м. Львів, вул. Городоцька, 31',
  meest: 'Meest, Київ, відділення №26',
}
const RECIPIENT = { recipient_name: 'Ткач Олена', recipient_phone: BUYER.phone }
const WAYBILLS: Record<Sender, (id: number, isCod?: boolean) => [address: string, body?: object]> = {
  nova_poshta: (id) => [`POST /api/orders/${id}/np-auto`],
  ukrposhta: (id) => [
    'POST /api/ukrposhta/ttn/create',
    { order_pk: id, ...RECIPIENT, recipient_address: ADDRESSES.ukrposhta, declared_price: 700 },
  ],
  meest: (id, cod = false) => [
    'POST /api/meest/ttn/create',
    { order_pk: id, ...RECIPIENT, branch_id: 'meest-2-11', weight: 1, cod },
  ],
}
const PRINTS: Record<Sender, PickOrderRecord['print']> = { nova_poshta: 'np', ukrposhta: 'up', meest: 'meest' }
const LABELS: Record<
  Sender,
  (card: { id: number; ttn: string; raw: { ukrposhta_state?: { uuid: string } } }) => string
> = {
  nova_poshta: ({ ttn }) => `GET /api/np/print-pdf?ttns=${ttn}`,
  ukrposhta: ({ raw }) => `GET /api/ukrposhta/ttn/${raw.ukrposhta_state?.uuid}/label`,
  meest: ({ id }) => `GET /api/meest/orders/${id}/label`,
}

/** What each carrier keeps of 700 грн that it collects, null where it tells no tariff; and what its way costs the seller. */
const TARIFFS: Record<Sender, { collecting: number | null; way: number[] }> = {
  nova_poshta: { collecting: 7, way: [] },
  ukrposhta: { collecting: null, way: [46] },
  meest: { collecting: null, way: [61] },
}

/**
 * Of every channel: a new order, what its waybill makes of that, the form of a receipt for 700 грн paid online, and what
 * is known to be kept of them.
 */
const CHANNELS: Record<
  Exclude<SourceKey, 'pos'>,
  { status: string | number; sent: string | number; payment: string; form: number; fee: number | null }
> = {
  prom: { status: 'pending', sent: 'pending', payment: 'Пром-оплата', form: 18, fee: 17.5 },
  rozetka: { status: 1, sent: 26, payment: 'RozetkaPay', form: 18, fee: 7 },
  epicentr: { status: 'new', sent: 'confirmed_by_merchant', payment: 'monobank', form: 16, fee: null },
  kasta: { status: 'Created', sent: 'ConfirmedBySupplier', payment: 'Онлайн-оплата', form: 16, fee: null },
  woocommerce: { status: 'pending', sent: 'pending', payment: 'liqpay', form: 17, fee: null },
  magento: { status: 'pending', sent: 'pending', payment: 'Оплата карткою', form: 16, fee: null },
  horoshop: { status: 'pending', sent: 'pending', payment: 'wayforpay_payment', form: 16, fee: null },
  opencart: { status: 'pending', sent: 'pending', payment: 'Portmone', form: 19, fee: null },
  manual: { status: 'pending', sent: 'pending', payment: 'Передоплата', form: 1, fee: null },
}
const keptOf = ({ economics }: OrderDetail) =>
  economics?.deductions.map(({ source, amount }) => (source === 'unknown' ? null : amount))
const ROWS = Object.entries(CHANNELS).flatMap(([marketplace, channel]) =>
  (Object.keys(ADDRESSES) as Sender[])
    // Rozetka has the others send for it.
    .filter((carrier) => marketplace !== 'rozetka' || carrier === 'nova_poshta')
    .map((carrier) => ({ marketplace, carrier, ...channel })),
)

test.each(ROWS)(
  '$marketplace, $carrier, $payment',
  async ({ marketplace, carrier, status, sent, payment, form, fee }) => {
    const delivery_address = ADDRESSES[carrier]
    const delivery = marketplace === 'rozetka' ? { delivery_provider: 'Нова Пошта', delivery_service_id: 5 } : {}
    const { id } = inStore((store, at) =>
      arriveOrder(
        store,
        {
          ...{ marketplace, shop_id: 1, status, ...BUYER, ...delivery, delivery_address, lines: LINES },
          ...{ payment_option_name: payment, payment_status: 'paid' },
        },
        at,
      ),
    )
    const read = async () => (await ask(`GET /api/orders/${id}`)).body
    expect(carrierChoice(await read())).toBe(carrier)
    if (carrier !== 'nova_poshta') expect((await ask(...WAYBILLS.nova_poshta(id))).status).toBe(400)

    const made = await ask(...WAYBILLS[carrier](id))
    expect(made.status, made.text).toBe(200)
    const card = await read()
    expect(card).toMatchObject({ status: sent, ttn: expect.stringMatching(/./) })
    // The rest are not connected here.
    if (['rozetka', 'epicentr', 'kasta'].includes(marketplace)) expect(card.ttn_untold).toBeNull()
    expect(keptOf(card)).toEqual([fee, ...TARIFFS[carrier].way])
    const today = (await ask('GET /api/np/ttn-today')).body.items
    expect(today).toContainEqual(expect.objectContaining({ ttn: card.ttn, print: PRINTS[carrier] }))
    expect((await ask(LABELS[carrier](card))).status).toBe(200)

    await ask(`POST /api/orders/${id}/fiscal-receipt`, {})
    expect(inStore((store) => store.receipt.where('order', id)[0]?.form)).toBe(form)
  },
)

test.each([
  ['rozetka', '1', 26],
  ['epicentr', 'new', 'confirmed_by_merchant'],
  ['kasta', 'Created', 'ConfirmedBySupplier'],
])('a typed number accepts an order of %s as a waybill made here does', async (marketplace, status, accepted) => {
  const sold = { marketplace, shop_id: 1, status, ...BUYER, delivery_address: ADDRESSES.ukrposhta, lines: LINES }
  const { id } = inStore((store, at) => arriveOrder(store, sold, at))
  await ask(`PATCH /api/orders/${id}/ttn`, { ttn: '0500100200300' })
  const typed = (await ask(`GET /api/orders/${id}`)).body
  expect(typed).toMatchObject({ status: accepted, ttn_delivery_type: 'ukr_poshta', ttn_untold: null })
})

test.each([
  ['Meest, Київ, відділення №26', 'Meest'],
  ['Укрпошта, 79000, м. Львів, вул. Городоцька, 31', 'Укрпошта'],
  ['Нова Пошта, Київ, поштомат у магазині Rozetka', 'Нова Пошта'],
  ['Київ, відділення №13', 'Нова Пошта'],
  ['Київ 13', 'Нова Пошта'],
  ['Київ, вул. Хрещатик 13', ''],
  ['м. Нова Каховка, вул. Нова, буд. №5', ''],
])('an own order to «%s» goes by «%s»', async (address, delivery_provider) => {
  const { body } = await ask('POST /api/manual/orders', { shop_id: 1, address, items: [{ sku: 'TK-450', qty: 1 }] })
  expect((await ask(`GET /api/orders/${body.id}`)).body).toMatchObject({ delivery_provider })
})

test.each([
  ADDRESSES.ukrposhta,
  'Укрпошта 79000 м. Львів, вул. Городоцька, 31',
  '79000, м. Львів, вул. Городоцька, 31',
  'м. Львів, 79000, вул. Городоцька, 31',
])('a parcel to «%s» can go by Ukrposhta, and its label names the town', async (address) => {
  const { body } = await ask('POST /api/manual/orders', {
    ...{ shop_id: 1, address, items: [{ sku: 'TK-450', qty: 1 }] },
    customer: { first_name: 'Олена', last_name: 'Ткач', phone: BUYER.phone },
  })
  const read = async () => (await ask(`GET /api/orders/${body.id}`)).body as OrderDetail
  const before = await read()
  const shop = { has_ukrposhta: true, has_meest: false }
  expect([carrierChoice(before), ...openWays(before, shop)]).toContain('ukrposhta')
  const [create, request] = WAYBILLS.ukrposhta(body.id)
  await ask(create, { ...request, recipient_address: address })
  const { ttn, delivery_provider } = await read()
  expect(delivery_provider).toBe('Укрпошта')
  const to = inStore((store) => store.carrierWaybill.get(ttn)?.to)
  expect(to).toMatchObject({ city: '79000 м. Львів', place: 'вул. Городоцька, 31' })
  await ask(`DELETE /api/orders/${body.id}/ttn`)
  expect(await read()).toMatchObject({ ttn: '', delivery_provider: before.delivery_provider })
})

test.each([
  ['Укрпошта, 79000, м. Львів, вул. Городоцька, 31', 'Укрпошта'],
  ['Київ, поштомат у магазині Rozetka', 'Нова Пошта'],
  ['Київ, 13', 'Нова Пошта'],
  ['Самовивіз', ''],
])('a buyer of the public shop who writes «%s» gets it by «%s»', async (address, delivery_provider) => {
  const { items } = (await ask('GET /api/storefront/dim-kovalchuk')).body as PublicStorefront
  const item = items.find(({ qty, variations }) => qty > 0 && variations.length === 0)
  const customer = { first_name: 'Олена Ткач', phone: BUYER.phone }
  const sent = { customer, address, items: [{ product_id: item?.id, qty: 1 }] }
  expect((await ask('POST /api/storefront/dim-kovalchuk/order', sent)).status).toBe(200)
  const [order] = (await ask('GET /api/orders/list?marketplace=manual&days=1')).body.items
  expect(order).toMatchObject({ delivery_provider })
})

test.each([
  ...(Object.keys(ADDRESSES) as Sender[]).flatMap((carrier) => [
    { marketplace: 'manual', carrier, payment: 'Накладений платіж', awaited: false },
    { marketplace: 'epicentr', carrier, payment: 'pay_on_delivery', awaited: false },
  ]),
  { marketplace: 'epicentr', carrier: 'nova_poshta' as const, payment: 'invoice', awaited: true },
])('$marketplace, $carrier, $payment: the receipt of what was collected waits for its money', async (row) => {
  const { marketplace, carrier, payment, awaited } = row
  for (const of of ['manual', 'other'])
    await ask('PATCH /api/shops/1/automation/delivery', { enabled: true, marketplace: of })
  const { status } = CHANNELS[marketplace as keyof typeof CHANNELS]
  const sold = { marketplace, shop_id: 1, status, ...BUYER, delivery_address: ADDRESSES[carrier], lines: LINES }
  const payment_status = awaited ? 'unpaid' : ''
  const { id } = inStore((store, at) =>
    arriveOrder(store, { ...sold, payment_option_name: payment, payment_status }, at),
  )
  const read = async () => (await ask(`GET /api/orders/${id}`)).body
  const receipts = () => inStore((store) => store.receipt.where('order', id).length)
  const { shops } = (await ask('GET /api/shops')).body
  const findIn = async (filter: string) => {
    const { items } = (await ask(`GET /api/orders/list?days=30&page_size=200&${filter}`)).body as OrderList
    return items.find((order) => order.id === id)
  }
  async function seen() {
    const waiting = await findIn('awaiting_fiscal=true')
    return [receipts(), Boolean(await findIn('attention=unpaid')), Boolean(waiting && isReceiptDue(waiting, shops))]
  }
  await ask(...WAYBILLS[carrier](id, !awaited))
  await ask(LABELS[carrier](await read()))
  clock.setAhead(clock.ahead() + 20 * 60_000)
  await ask('GET /api/automations')
  const card = await read()
  expect(card).toMatchObject({ delivery_status: { category: 'delivered' } })
  const { collecting, way } = TARIFFS[carrier]
  if (!awaited) expect(keptOf(card)).toEqual([collecting, ...way])
  expect(await seen()).toEqual(awaited ? [0, true, false] : [1, false, false])
  if (awaited) inStore((store, at) => receiveRest(store, store.order.get(id) ?? expect.fail(), 'marked', at))
  await ask('GET /api/automations')
  expect(await seen()).toEqual([1, false, false])
})

test.each(['ukrposhta', 'meest'] as const)(
  '%s: a refused parcel costs its way back and the paid way there',
  async (carrier) => {
    const sold = {
      marketplace: 'woocommerce',
      shop_id: 1,
      status: 'pending',
      ...BUYER,
      lines: LINES,
      crm_note: 'comesback',
    }
    const { id } = inStore((store, at) => arriveOrder(store, { ...sold, delivery_address: ADDRESSES[carrier] }, at))
    const read = async () => (await ask(`GET /api/orders/${id}`)).body
    await ask(...WAYBILLS[carrier](id))
    await ask(LABELS[carrier](await read()))
    clock.setAhead(clock.ahead() + 20 * 60_000)
    await ask('GET /api/automations')
    const card = await read()
    expect(card).toMatchObject({ economics: { outcome: 'refused' } })
    expect(keptOf(card)).toEqual([card.delivery_cost, ...TARIFFS[carrier].way])
  },
)
