/*
 * Fills the accounts with something to try the carriers on. The demo account gets a delivery token
 * on shop 1 and nothing else; the other account gets one order for each entry of WAITING. An entry
 * fixes the marketplace, status and delivery, while run adds a buyer and one item drawn from the
 * given random source and passes the result to arriveOrder.
 */
import { GOODS } from './demo/goods'
import { makeBuyer, pick } from './demo/people'
import { arriveOrder, type NewOrder } from './orderFacts'
import type { Seed } from './seed'
import { withSecrets } from './shops'

/**
 * Marketplace and status must be given; what else an entry sets is laid over the drawn buyer.
 */
type Delivery = Pick<NewOrder, 'marketplace' | 'status'> & Partial<NewOrder>

/** One order that waits for each way to a waybill: by chance the others may have none. */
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

export const carrierSeed: Seed = {
  name: 'carriers',
  version: 1,
  accounts: ['owner', 'demo'],
  run: ({ name, store, ago, random }) => {
    const main = store.shop.get(1)
    // The demo account stops here even when shop 1 is missing, so it gets no waiting orders.
    if (name === 'demo') {
      if (main) store.shop.put(withSecrets(main, { rz_delivery_api_token: 'demo-rz-delivery-0123456789abcdef' }))
      return
    }
    // The position spaces the orders out in time: the first gets ago(0.8), the second ago(1.1),
    // the seventh ago(2.6).
    for (const [position, delivery] of WAITING.entries()) {
      // The draws share one random source, buyer first and item second. An entry put in the middle
      // of WAITING therefore shifts what the later ones draw; add new ones at the end to keep the
      // rest as they are.
      const { first_name, last_name, phone, email } = makeBuyer(random)
      const { sku, name: title, price } = pick(random, GOODS)
      // The order of the spread matters: an entry may replace the buyer's fields above it, but not
      // the shop or the lines below it.
      arriveOrder(
        store,
        {
          client_first_name: first_name,
          client_last_name: last_name,
          phone,
          email,
          ...delivery,
          shop_id: 1,
          lines: [{ sku, name: title, price, quantity: 1 }],
        },
        ago(0.8 + position * 0.3),
        true,
      )
    }
  },
}
