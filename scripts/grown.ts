/**
 * Makes the owner's demo account in `DATA_DIR` one of a seller after two years: 30,000 orders (60 a day lately), 6,000
 * articles, all of them own products too, with 10,000 cards, some 15,000 buyers, 2,000 chats. `npm run bench -- grown`
 * measures in it. A second run adds only what is missing.
 */

import { carryOn } from '../service/automations/parcelTrips'
import { aboutOrder, addMessage, openThread } from '../service/conversations/chatFacts'
import { DAY } from '../service/core/days'
import { replaying } from '../service/core/events'
import type { Store } from '../service/core/facts'
import { storeOf } from '../service/core/facts'
import { makeTask } from '../service/crm/taskFacts'
import { openDataFolder } from '../service/dataFolder'
import { chooseDelivery } from '../service/demo/deliveries'
import { eventsOf, recentFate, usualFate } from '../service/demo/fates'
import { type DemoGood, GOODS, goodPicture } from '../service/demo/goods'
import { CHANNELS, codesOf, firstPayment, PAYMENTS } from '../service/demo/marketplaces'
import { clientOf, type DemoBuyer, digits, makeBuyer, pick, pickWeighted } from '../service/demo/people'
import { arriveOrder, type NewOrder } from '../service/orders/orderFacts'
import { issueCardInvoice } from '../service/payments/invoiceFacts'
import { addCard } from '../service/stock/cardLinks'
import { receiveBatch } from '../service/stock/purchases'
import { priceRowKey } from '../src/stock/stock'

const MOST = { orders: 30_000, articles: 6_000, cards: 10_000, chats: 2_000, invoices: 1_500, tasks: 600 }
const OWNER = 1
const DAYS = 730
const now = Date.now()
const iso = (time: number) => new Date(Math.floor(time)).toISOString()

let state = 20_261_230
/** The same numbers each time. */
const random = () => {
  state = (state + 0x6d2b79f5) | 0
  let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
  mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
  return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296
}

const records = openDataFolder(process.env.DATA_DIR ?? 'data')
const change = <R>(work: (store: Store) => R): R =>
  records.change((open) => {
    const store = storeOf(open, OWNER)
    return replaying(store, () => work(store))
  })
/** A transaction with thousands of unsaved records is slow. */
function inPieces<One>(all: readonly One[], each: (store: Store, one: One) => void) {
  for (let first = 0; first < all.length; first += 400)
    change((store) => {
      for (const one of all.slice(first, first + 400)) each(store, one)
    })
}
const lacking = (most: number, kind: 'order' | 'stock' | 'listing' | 'invoice' | 'task') =>
  Array.from({ length: Math.max(0, most - change((store) => store[kind].all().length)) }, (_, place) => place)

// Goods

const COLOURS = 'чорний білий сірий синій зелений червоний бежевий мʼятний графіт бордо оливковий жовтий'.split(' ')
const articles = lacking(MOST.articles, 'stock').map((place) => {
  const like = GOODS[place % GOODS.length] as DemoGood
  const price = Math.round(like.price * (0.6 + random()))
  const model = 100 + Math.floor(place / GOODS.length)
  const name = `${like.name}, модель ${model}, ${COLOURS[place % COLOURS.length]}`
  return { sku: `${like.sku}-${model}`, name, price, cost: Math.round(price * 0.5), like }
})
inPieces(articles, (store, { sku, name, price, cost, like }) => {
  const blank = { qty: 0, cost_price: null, weight_kg: like.kg, batches: [] }
  store.stock.put({ id: sku, name, category: like.category, image_url: goodPicture(like.sku), price, ...blank })
  receiveBatch(store, sku, { qty: 12, unit_cost: cost }, { at: iso(now - (DAYS + 1) * DAY), source: 'initial_import' })
})

// Orders, with all that happened to them in the order of time

const events: { at: number; run: (store: Store, at: string) => void }[] = []
const ids: number[] = []
const buyers: DemoBuyer[] = []
let [serial, promSerial] = [2_000_000, 250_000_000]

function fillUp(store: Store, { sku, cost }: (typeof articles)[number], wanted: number, at: string) {
  if ((store.stock.get(sku)?.qty ?? 0) >= wanted + 2) return
  const bought = { qty: 10 + Math.floor(random() * 30), unit_cost: Math.round(cost * (0.9 + random() * 0.2)) }
  receiveBatch(store, sku, bought, { at, source: 'incoming_receive', note: 'Закупівля' })
}

function oldOrNewBuyer(): DemoBuyer {
  const known = buyers[Math.floor(random() * buyers.length)]
  if (known && buyers.length > 40 && random() < 0.45) return known
  const buyer = makeBuyer(random)
  buyers.push(buyer)
  return buyer
}

function addOrder(created: number) {
  const { marketplace, shop } = pickWeighted(random, CHANNELS.owner)
  const isProm = marketplace === 'prom'
  if (isProm) promSerial += 1 + Math.floor(random() * 400)
  else serial++
  const id = isProm ? promSerial : serial
  const codes = codesOf(marketplace)
  const buyer = oldOrNewBuyer()
  const payment = pick(random, PAYMENTS[marketplace])
  const delivery = chooseDelivery(random, marketplace, buyer)
  // Some goods sell all the time, most now and then.
  const chosen = new Set(Array.from({ length: random() < 0.74 ? 1 : 2 }, () => pick(() => random() ** 2.5, articles)))
  const lines = [...chosen].map((article) => ({ article, quantity: random() < 0.85 ? 1 : 2 }))
  const order: NewOrder = {
    id,
    marketplace,
    shop_id: shop,
    status: pick(random, codes.new),
    order_id: isProm ? String(id) : `${marketplace === 'rozetka' ? 8 : 1}${digits(random, 8)}`,
    ...clientOf(buyer),
    recipient_first_name: buyer.first_name,
    recipient_last_name: buyer.last_name,
    recipient_phone: buyer.phone,
    payment_option_name: payment,
    payment_status: firstPayment(random, payment),
    ...delivery.order,
    lines: lines.map(({ article: { sku, name, price, like }, quantity }) => ({
      sku,
      name,
      price,
      quantity,
      image_url: goodPicture(like.sku),
    })),
  }
  ids.push(id)
  events.push({
    at: created,
    run: (store, at) => {
      for (const { article, quantity } of lines) fillUp(store, article, quantity, at)
      arriveOrder(store, order, at)
    },
  })
  const daysAgo = (now - created) / DAY
  const fate = daysAgo > 30 ? usualFate(random) : recentFate(random, daysAgo)
  events.push(...eventsOf(fate, { random, now, id, created, codes, delivery }))
}

/** From 22 a day to 60. */
function timeOfOrder(): number {
  const daysAgo = random() * DAYS
  if (random() * 60 > 60 - (38 * daysAgo) / DAYS) return timeOfOrder()
  const day = Math.floor((now - daysAgo * DAY) / DAY) * DAY
  return Math.min(day + (6 + (random() + random()) * 7.5) * 3_600_000, now - random() * 6 * 3_600_000)
}
const times = lacking(MOST.orders, 'order').map(timeOfOrder)
for (const time of times.sort((one, other) => one - other)) addOrder(time)
events.sort((one, other) => one.at - other.at)
inPieces(events, (store, { at, run }) => run(store, iso(at)))
inPieces(ids.slice(-4_000), (store, id) => {
  const order = store.order.get(id)
  if (order) carryOn(store, order, new Date(now))
})

// Cards at the marketplaces, and an own product of each article, as an import of a file with prices makes them

inPieces(articles, (store, { sku, name, price }) => {
  const { image_url, qty } = store.stock.get(sku) ?? { qty: 0 }
  addCard(store, { shop_id: 1, marketplace: 'manual', sku, name, image_url, price, qty }, iso(now))
})
const places = ['prom', 'rozetka', 'epicentr', 'kasta']
inPieces(lacking(MOST.cards + articles.length, 'listing'), (store, place) => {
  const article = articles[place % articles.length]
  if (!article) return
  const { sku, name, price, like } = article
  const marketplace = places[Math.floor(place / articles.length)] ?? 'kasta'
  const shop_id = marketplace === 'prom' ? like.shop : 1
  const key = { shop_id, marketplace, product_id: 40_000_000 + place }
  const image_url = goodPicture(like.sku)
  store.listing.put({ ...key, id: priceRowKey(key), sku, name, image_url, price, qty: store.stock.get(sku)?.qty ?? 0 })
})

// Chats, invoices, tasks

const WORDS = ['Добрий день! Коли відправите?', 'Вітаємо! Сьогодні до вечора.', 'Дякую!', 'А є інший колір?', 'Так, є']
const evenly = (count: number) => ids.filter((_, place) => place % Math.ceil(ids.length / count) === 0)
inPieces(evenly(MOST.chats), (store, id) => {
  const order = store.order.get(id)
  if (!order) return
  const began = Date.parse(order.date_created)
  const thread = openThread(store, aboutOrder(order), iso(began))
  for (let line = 0; line < 2 + (id % 12); line++) {
    const said = { text: WORDS[line % WORDS.length] }
    addMessage(store, thread.id, line % 2 ? 'out' : 'in', said, iso(Math.min(now, began + line * 600_000)))
  }
  const talked = store.chatThread.get(thread.id)
  if (talked) store.chatThread.put({ ...talked, unread_count: now - began < 2 * DAY ? 1 : 0 })
})
const missingInvoices = lacking(MOST.invoices, 'invoice').length
inPieces(missingInvoices ? evenly(missingInvoices) : [], (store, id) => {
  const order = store.order.get(id)
  if (!order) return
  const { shop_id, amount_total: amount, date_created, client_first_name: customer_name, phone } = order
  const asked = { shop_id, amount, order: id, customer_name, customer_phone: phone, description: 'Оплата замовлення' }
  const invoice = issueCardInvoice(store, { ...asked, provider: 'monobank', hours: 72 }, date_created)
  if (order.payment_status === 'paid') store.invoice.put({ ...invoice, paid_at: date_created })
})
inPieces(lacking(MOST.tasks, 'task'), (store) => {
  const at = now - random() * DAYS * DAY
  const completed_at = random() < 0.8 ? iso(at + DAY) : null
  makeTask(store, { title: 'Передзвонити покупцю', due_at: iso(at + DAY), completed_at }, iso(at))
})
records.close()
