import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { parcelRecipient } from '@/orders/order'
import type { Store } from '../core/facts'
import { refuse } from '../core/route'
import type { Seed } from '../core/seed'
import { GOODS } from '../demo/goods'
import { clientOf, digits, makeBuyer, pick, type Random } from '../demo/people'
import { arriveOrder, editOrder, type NewOrder, type OrderFacts } from '../orders/orderFacts'
import { shopOf, withSecrets } from '../shops/shopFacts'
import { branchesOf, findBranches, npCityByName, npRef } from './npDirectory'
import { demoSender, senderOf } from './npSender'

/** Parcels that were begun in the Nova Poshta cabinet itself. */
function seedDrafts(store: Store, ago: (days: number) => string, random: Random) {
  const shop = shopOf(store, 1) ?? refuse(500, 'ФОП')
  const [stuck, first, second] = store.order
    .all()
    .filter(
      (order) =>
        !order.ttn &&
        !isCanceledStatus(order.status) &&
        order.marketplace === 'prom' &&
        order.shop_id === 1 &&
        order.delivery_provider === 'Нова Пошта',
    )
  // One order waits because its branch has closed.
  const kyiv = npCityByName('Київ')
  const closed = kyiv && branchesOf(kyiv).find(({ isClosed }) => isClosed)
  if (stuck && closed)
    editOrder(store, stuck, { delivery_address: `Київ, ${closed.name}`, np_address: null }, stuck.date_modified)
  const drafts: [daysAgo: number, order: OrderFacts | undefined, recipient: string, city: string, cost: number][] = [
    [0.1, first, '', 'Київ', 0],
    [1.1, second, '', 'Львів', 0],
    [2.1, undefined, 'Кравчук Оксана', 'Полтава', 850],
    [4.7, undefined, '', 'Чернівці', 300],
  ]
  for (const [daysAgo, order, recipient, city, cost] of drafts) {
    const number = `2045${digits(random, 10)}`
    const place = findBranches(npCityByName(city) ?? refuse(500, city), '1')[0]?.name ?? ''
    store.npWaybill.put({
      id: number,
      ref: npRef(number),
      order: order?.id ?? null,
      shop_id: 1,
      created_at: ago(daysAgo),
      send_on: ago(daysAgo).slice(0, 10),
      is_draft: true,
      from: senderOf(shop),
      to: { ...(order ? parcelRecipient(order) : { name: recipient, phone: '380671112233' }), city, place },
      weight: 0.5,
      seats: 1,
      cost: order ? Math.round(order.amount_total) : cost,
      collected: 0,
      description: 'Замовлення',
      price: 80,
    })
  }
}

/** What Nova Poshta needs: senders that are set up, and some drafts. */
export const waybillSeed: Seed = {
  name: 'waybills',
  version: 3,
  accounts: ['owner', 'demo', 'operator', 'twofactor', 'blocked', 'mode'],
  run: ({ name, store, ago, random }) => {
    const isLarge = name === 'owner'
    for (const shop of store.shop.all().filter(({ has_np_sender }) => has_np_sender)) {
      const np_sender = demoSender(shop, isLarge && shop.id === 1)
      store.shop.put({ ...shop, details: { ...shop.details, np_sender } })
    }
    if (isLarge) seedDrafts(store, ago, random)
  },
}

type Delivery = Pick<NewOrder, 'marketplace' | 'status'> & Partial<NewOrder>

/** For each way to a waybill an order that waits for it: by chance the others may have none. */
const WAITING: readonly Delivery[] = [
  {
    marketplace: 'rozetka',
    status: 26,
    delivery_provider: 'Магазини Rozetka',
    delivery_service_name: 'Магазини Rozetka',
    delivery_service_id: 1,
    delivery_option_name: 'Самовивіз з магазинів Rozetka',
    delivery_address: 'Дніпро, магазин Rozetka: просп. Яворницького, 52',
    payment_option_name: 'Оплата при отриманні',
  },
  {
    marketplace: 'rozetka',
    status: 26,
    delivery_provider: 'Meest ПОШТА',
    delivery_option_name: 'Meest: до відділення',
    delivery_address: 'Вінниця, відділення №8, вул. Соборна, 34',
    payment_option_name: 'RozetkaPay',
    payment_status: 'paid',
  },
  {
    // Nova Poshta, but Rozetka asks it.
    marketplace: 'rozetka',
    status: 26,
    delivery_service_id: 1,
    delivery_option_name: 'Відділення «Нова Пошта»',
    delivery_address: 'Полтава, Відділення №2: вул. Соборності, 14',
    payment_option_name: 'Оплата при отриманні',
  },
  {
    marketplace: 'prom',
    status: 'received',
    delivery_provider: 'Укрпошта',
    delivery_option_name: 'Укрпошта Експрес',
    delivery_address: '36011, м. Полтава, вул. Соборності, 22',
    payment_option_name: 'Накладений платіж',
  },
  {
    marketplace: 'prom',
    status: 'received',
    delivery_provider: 'Meest ПОШТА',
    delivery_option_name: 'Meest: до відділення',
    delivery_address: 'Львів, відділення №11, вул. Стрийська, 45',
    payment_option_name: 'Накладений платіж',
    raw: { delivery_provider_data: { provider: 'meest_express', recipient_warehouse_id: 'meest-2-11' } },
  },
  {
    // Made in Prom's cabinet; its number has not come with the order yet.
    marketplace: 'prom',
    status: 'received',
    delivery_provider: 'Магазини Rozetka',
    delivery_option_name: 'Доставка Rozetka',
    delivery_address: 'Одеса, магазин Rozetka: вул. Дерибасівська, 5',
    payment_option_name: 'Пром-оплата',
    payment_status: 'paid',
    raw: { invoices: [{ delivery_type: 'rozetka_delivery', number: 'RMP-481290357' }] },
  },
  {
    marketplace: 'epicentr',
    status: 'confirmed',
    delivery_provider: 'Міст-Епіцентр',
    delivery_option_name: 'Міст-Епіцентр',
    delivery_address: 'Вінниця, ТЦ «Епіцентр», вул. 600-річчя, 17',
    payment_option_name: 'monobank',
    payment_status: 'paid',
  },
]

/** The same for the other carriers. */
export const carrierSeed: Seed = {
  name: 'carriers',
  version: 1,
  accounts: ['owner', 'demo'],
  run: ({ name, store, ago, random }) => {
    const main = store.shop.get(1)
    if (name === 'demo') {
      if (main) store.shop.put(withSecrets(main, { rz_delivery_api_token: 'demo-rz-delivery-0123456789abcdef' }))
      return
    }
    for (const [position, delivery] of WAITING.entries()) {
      const buyer = makeBuyer(random)
      const { sku, name: title, price } = pick(random, GOODS)
      arriveOrder(
        store,
        {
          ...clientOf(buyer),
          ...delivery,
          shop_id: 1,
          lines: [{ sku, name: title, price, quantity: 1 }],
        },
        ago(0.8 + position * 0.3),
      )
    }
  },
}
