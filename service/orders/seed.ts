import type { CrmStatusColor } from '@/orders/order'
import { timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import type { Seed } from '../core/seed'
import { type Fate, receiptNumber, recentFate, usualFate } from '../demo/fates'
import { GOODS, goodPicture, SOLD_OUT } from '../demo/goods'
import { OrderReplay } from '../demo/orders'
import { pick, type Random } from '../demo/people'
import { issueReceipt } from '../payments/receiptFacts'
import { receiveBatch } from '../stock/purchases'
import { moveStock } from '../stock/stockFacts'
import { editOrder, type OrderFacts } from './orderFacts'
import { VIBER_PRESETS } from './templateFacts'

const YEAR = 425

/** A box that fits so many kilograms of light goods. */
function boxFor(kg: number) {
  const side = Math.cbrt(kg * 3_500)
  return { length_cm: Math.ceil(side * 1.5), width_cm: Math.ceil(side), height_cm: Math.ceil(side * 0.7) }
}

export function seedGoods(store: Store, start: string) {
  for (const good of GOODS) {
    const image_url = goodPicture(good.sku)
    store.stock.put({
      id: good.sku,
      name: good.name,
      category: good.category,
      image_url,
      price: good.price,
      qty: 0,
      cost_price: null,
      weight_kg: good.kg,
      // Sizes are known where somebody has measured the goods.
      ...(good.shop === 2 ? {} : boxFor(good.kg)),
      batches: [],
    })
    const unit_cost = good.cost === null ? null : Math.round(good.cost * 85) / 100
    receiveBatch(store, good.sku, { qty: 40, unit_cost }, { at: start, source: 'initial_import' })
  }
}

const CRM_STATUSES: [name: string, color: CrmStatusColor][] = [
  ['Передзвонити', 'red'],
  ['Чекає товар', 'amber'],
  ['Пакується', 'blue'],
  ['Подарунок', 'violet'],
]
const CUSTOM_STATUSES = [
  { id: 'custom-129', name: 'Чекає постачання' },
  { id: 'custom-142', name: 'Готово до відправки' },
]
const TAGS = ['VIP', 'терміново', 'подарунок', 'опт', 'передзвонити', 'крихке']
const STOREKEEPER_NOTES = ['Покласти листівку', 'Перевірити колір перед пакуванням', 'Упакувати в подвійну коробку']

export const orderSeed: Seed = {
  name: 'orders',
  version: 12,
  accounts: ['owner', 'demo'],
  run: ({ name, store, now, ago, random }) => {
    const isLarge = name === 'owner'
    seedGoods(store, ago(YEAR + 1))
    for (const [position, [label, color]] of CRM_STATUSES.entries())
      store.crmStatus.put({ id: position + 1, name: label, color })
    for (const status of CUSTOM_STATUSES) store.customStatus.put(status)
    for (const preset of VIBER_PRESETS) store.chatTemplate.put({ ...preset, id: store.chatTemplate.nextId() })

    const replay = new OrderReplay(random, now, isLarge ? 'owner' : 'small')
    for (let count = isLarge ? 3_000 : 500; count > 0; count--) {
      // Trade grows over the year.
      const daysAgo = 31 + (YEAR - 31) * (1 - Math.sqrt(random() * 0.8 + 0.2)) * 1.8
      replay.add(Math.min(daysAgo, YEAR), usualFate(random))
    }
    addRecent(replay, random, isLarge)
    if (isLarge) {
      for (const day of [0.2, 1, 3, 6, 11, 19]) replay.addCounterSale(day)
      for (const [sku, left] of Object.entries(SOLD_OUT))
        replay.at(4, (facts, at) => {
          const missing = left - (facts.stock.get(sku)?.qty ?? 0)
          moveStock(facts, sku, missing, { at, source: 'manual_edit', note: 'Інвентаризація' })
        })
      replay.at(18, (facts) => {
        const rule = { marketplace: '', delivery: '', payment: '', category: '' } as const
        facts.fopRule.put({ ...rule, id: 1, position: 1, payment: 'invoice', shop_id: 1 })
        facts.fopRule.put({ ...rule, id: 2, position: 2, marketplace: 'prom', category: 'худі', shop_id: 2 })
      })
    }
    replay.run(store)
    const month = timeBefore(now, 30)
    const recent = () =>
      store.order
        .all()
        .filter((order) => order.date_created >= month)
        .sort((a, b) => a.id - b.id)
    addMarks(store, recent(), random)
    addRareReceipts(store, recent(), random)
    lookUpBuyers(store, recent())
    leaveOneToReceipt(store, recent())
  },
}

/** Every state that a screen can show, whatever chance brings. */
const STATES: [daysAgo: number, fate: Fate, channel?: string][] = [
  [0.1, 'unaccepted', 'prom'],
  [0.1, 'unaccepted', 'rozetka'],
  [0.2, 'unaccepted', 'epicentr'],
  [0.2, 'unaccepted', 'kasta'],
  [0.3, 'unaccepted', 'woocommerce'],
  [0.3, 'unaccepted', 'manual'],
  [0.8, 'waits', 'rozetka'],
  [1.2, 'waits', 'epicentr'],
  [1.3, 'waits', 'epicentr'],
  [1.1, 'waits', 'kasta'],
  [1.5, 'waits', 'manual'],
  [1.4, 'custom', 'prom'],
  [2.2, 'custom', 'prom'],
  [3.1, 'custom', 'prom'],
  [9.2, 'uncollected'],
  [9.8, 'uncollected'],
  [10.7, 'uncollected'],
  [13, 'uncollected'],
  [6.5, 'coming_back'],
  [7, 'coming_back', 'rozetka'],
  [8, 'back_at_branch'],
  [9, 'back_at_branch', 'prom'],
  [10, 'back_received'],
  [11, 'back_by_hand'],
  [11, 'handed_over'],
  [10, 'customer_waits'],
  [12, 'customer_waits', 'prom'],
  [15, 'customer_returned'],
]

function addRecent(replay: OrderReplay, random: Random, isLarge: boolean) {
  for (const [daysAgo, fate, channel] of STATES) replay.add(daysAgo, fate, { channel })
  if (isLarge) addOddities(replay)
  // From here Rozetka lets an order go nowhere.
  replay.add(1.6, 'unaccepted', { channel: 'rozetka', status: 81 })
  for (let count = isLarge ? 231 : 116; count > 0; count--) {
    const daysAgo = 30 * random() ** 1.35
    replay.add(daysAgo, recentFate(random, daysAgo))
  }
  // Its waybill is made, and its three goods wait to be picked.
  const lines = GOODS.slice(2, 5).map(({ sku, name, price }) => ({ sku, name, price, quantity: 1 }))
  replay.add(2.2, 'labelled', { channel: 'prom', lines })
}

function addOddities(replay: OrderReplay) {
  // Typed in by hand, with little in it.
  replay.add(0.5, 'waits', {
    channel: 'manual',
    client_first_name: '',
    client_last_name: '',
    phone: '12-34',
    email: '',
    recipient_first_name: '',
    recipient_last_name: '',
    recipient_phone: '',
    delivery_provider: '',
    delivery_address: '',
    delivery_option_name: '',
    payment_option_name: '',
    payment_status: '',
    lines: [{ name: 'Тканина лляна натуральна, ширина 150 см, м', price: 420, quantity: 1.5 }],
  })
  // A whole basket.
  const basket = GOODS.filter((good) => good.weight > 2 && good.weight < 5).slice(0, 14)
  replay.add(1.3, 'waits', {
    channel: 'prom',
    client_first_name: 'Володимир-Олександр',
    client_last_name: 'Перебийніс-Вишневецький',
    client_notes:
      'Для дитячого садка «Калинонька». Потрібна видаткова накладна та рахунок на юрособу, відправка одним місцем. Перед відправкою зателефонуйте завгоспу після 14:00, будь ласка.',
    lines: basket.map(({ sku, name, price }, position) => ({ sku, name, price, quantity: 1 + (position % 4) })),
  })
  replay.add(0.9, 'unaccepted', { channel: 'manual', status: 'draft' })
}

/** What sellers add to some of their latest orders by hand. */
function addMarks(store: Store, recent: readonly OrderFacts[], random: Random) {
  for (const order of recent) {
    const change: Partial<OrderFacts> = {}
    if (random() < 0.12) change.crm_status_id = 1 + Math.floor(random() * CRM_STATUSES.length)
    if (random() < 0.1) change.tags = [pick(random, TAGS)]
    if (random() < 0.06) change.crm_note = pick(random, STOREKEEPER_NOTES)
    if (order.marketplace === 'epicentr' && random() < 0.5)
      change.lines = order.lines.map((line, position) => {
        if (position > 0) return line
        const isLinked = random() < 0.4
        return {
          ...line,
          channel_sku: `EPI-${line.id % 100_000}`,
          is_card_match: isLinked,
          sku: isLinked ? line.sku : '',
        }
      })
    if (Object.keys(change).length > 0) editOrder(store, order, change, order.date_modified)
  }
}

/** Receipts that only few orders have: of a prepayment, of a return, issued elsewhere. */
function addRareReceipts(store: Store, recent: readonly OrderFacts[], random: Random) {
  const prepaid = recent.filter((order) => order.marketplace === 'manual' && !order.fiscal).slice(0, 2)
  for (const order of prepaid) {
    const amount = Math.min(200, Math.round(order.amount_total / 2))
    const edited = editOrder(
      store,
      order,
      { money: [{ by: 'typed', sum: amount, at: order.date_created }] },
      order.date_modified,
    )
    issueReceipt(store, edited, { kind: 'prepay', number: receiptNumber(random), paid: amount }, order.date_modified)
  }
  const sold = recent.filter((order) => order.parcel?.category === 'delivered' && order.shop_id === 1)
  const waiting = sold.filter((order) => !order.fiscal && !order.has_fiscal_external)
  for (const order of waiting.slice(0, 2)) editOrder(store, order, { fiscal: { external: true } }, order.date_modified)
  const returned = sold.find((order) => order.fiscal?.fiscal_code)
  if (returned) issueReceipt(store, returned, { kind: 'return', number: receiptNumber(random) }, returned.date_modified)
}

/** Chance may have Rozetka issue the receipt of every new order: one must go all the way from accepting to our own. */
function leaveOneToReceipt(store: Store, recent: readonly OrderFacts[]) {
  const fresh = recent.filter(
    ({ marketplace, status, delivery_provider }) =>
      marketplace === 'rozetka' && String(status) === '1' && delivery_provider === 'Нова Пошта',
  )
  const order = fresh.at(-1)
  if (!order || fresh.some((one) => !one.has_fiscal_external)) return
  const onDelivery = {
    payment_option_name: 'Оплата при отриманні',
    money: [],
    is_payment_awaited: false,
    has_fiscal_external: false,
  }
  editOrder(store, order, onDelivery, order.date_modified)
}

/** What the base of buyers who don't collect their parcels says of the latest ones. */
function lookUpBuyers(store: Store, recent: readonly OrderFacts[]) {
  const refusers = recent.filter((order) => order.parcel?.category === 'refused' && order.customer_id)
  for (const { customer_id } of refusers.slice(0, 4)) {
    const buyer = customer_id && store.customer.get(customer_id)
    if (buyer)
      store.customer.put({ ...buyer, blackbox: { hit: true, names: [`${buyer.last_name} ${buyer.first_name}`] } })
  }
  for (const order of recent.slice(0, 40)) {
    const buyer = order.customer_id && store.customer.get(order.customer_id)
    if (buyer && !buyer.blackbox) store.customer.put({ ...buyer, blackbox: { hit: false, names: [] } })
  }
}
