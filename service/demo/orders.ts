import { POS_PAYMENT_LABELS } from '@/core/delivery'
import { paymentKind, type RawOrder } from '@/orders/order'
import { DAY, HOUR } from '../days'
import type { Store } from '../facts'
import { rounded } from '../money'
import {
  arriveOrder,
  attachWaybill,
  changeStatus,
  editOrder,
  markPaid,
  type NewOrder,
  type OrderFacts,
  returnByHand,
  startCustomerReturn,
  trackParcel,
  trackReturn,
} from '../orderFacts'
import { issueReceipt } from '../receiptFacts'
import { receiveBatch } from '../stockFacts'
import { npCityByName, usualBranch } from '../waybillsNpDirectory'
import { type DemoGood, GOODS, goodPicture } from './goods'
import { type DemoBuyer, digits, makeBuyer, pick, pickWeighted, type Random } from './people'

/** What becomes of an order. Its steps are replayed up to now, so a young order stands where its age puts it. */
type Fate =
  | 'delivered'
  | 'canceled'
  /** Nobody has sent it yet. */
  | 'waits'
  | 'unaccepted'
  | 'custom'
  | 'labelled'
  /** It lies at the branch. */
  | 'uncollected'
  | 'refused'
  | 'coming_back'
  | 'back_at_branch'
  | 'back_received'
  | 'back_by_hand'
  | 'handed_over'
  | 'customer_waits'
  | 'customer_returned'

interface Channel {
  marketplace: string
  shop: number
  weight: number
}
const CHANNELS: Record<'owner' | 'small', Channel[]> = {
  owner: [
    { marketplace: 'prom', shop: 1, weight: 26 },
    { marketplace: 'prom', shop: 2, weight: 14 },
    { marketplace: 'prom', shop: 3, weight: 8 },
    { marketplace: 'rozetka', shop: 1, weight: 24 },
    { marketplace: 'epicentr', shop: 1, weight: 7 },
    { marketplace: 'kasta', shop: 1, weight: 3 },
    { marketplace: 'kasta', shop: 2, weight: 3 },
    { marketplace: 'woocommerce', shop: 1, weight: 4 },
    { marketplace: 'horoshop', shop: 1, weight: 3 },
    { marketplace: 'magento', shop: 1, weight: 2 },
    { marketplace: 'manual', shop: 1, weight: 6 },
  ],
  small: [
    { marketplace: 'prom', shop: 1, weight: 60 },
    { marketplace: 'rozetka', shop: 1, weight: 40 },
  ],
}

type Codes = Record<'new' | 'accepted' | 'shipped' | 'arrived' | 'done' | 'canceled', (string | number)[]>
const SITE: Codes = {
  new: ['pending'],
  accepted: ['processing'],
  shipped: [],
  arrived: [],
  done: ['completed'],
  canceled: ['cancelled', 'canceled'],
}
const CODES: Record<string, Codes> = {
  prom: {
    new: ['pending'],
    accepted: ['received', 'received', 'received', 'paid'],
    shipped: [],
    arrived: [],
    done: ['delivered'],
    canceled: ['canceled'],
  },
  rozetka: {
    new: [1],
    accepted: [26, 2, 3, '61'],
    shipped: [4, 82],
    arrived: [5, '80'],
    done: [6],
    canceled: [45, 40, 18, '42', 50, 41, 28, 49],
  },
  epicentr: {
    new: ['new'],
    accepted: ['confirmed', 'confirmed_by_merchant'],
    shipped: ['sent'],
    arrived: ['delivered'],
    done: ['completed', 'closed'],
    canceled: ['canceled', 'canceled_by_merchant', 'closed_merchant_rejection'],
  },
  kasta: {
    new: ['Created', 'PaymentReceived'],
    accepted: ['ConfirmedBySupplier', 'Packed', 'AnnouncedForDelivery'],
    shipped: ['SentToDelivery'],
    arrived: ['AtLocation'],
    done: ['Delivered'],
    canceled: ['Cancelled'],
  },
  manual: {
    new: ['pending'],
    accepted: ['received'],
    shipped: [],
    arrived: [],
    done: ['delivered'],
    canceled: ['canceled'],
  },
}
const PAYMENTS: Record<string, string[]> = {
  prom: [
    'Пром-оплата',
    'Пром-оплата',
    'Оплата при отриманні',
    'Оплата при отриманні',
    'Оплата на рахунок',
    'Частинами',
  ],
  rozetka: ['Оплата при отриманні', 'Оплата при отриманні', 'RozetkaPay', 'Google Pay', 'Оплата частинами'],
  epicentr: ['pay_on_delivery', 'monobank', 'invoice', 'installment_abank'],
  kasta: ['cashondelivery', 'Оплата онлайн'],
  woocommerce: ['cod', 'liqpay', 'wayforpay', 'bacs'],
  magento: ['phoenix_cashondelivery', 'banktransfer', 'checkmo'],
  horoshop: ['Накладений платіж', 'wayforpay_payment'],
  manual: ['Накладений платіж', 'Переказ на рахунок', 'Накладений платіж'],
}
const NOTES = [
  'Передзвоніть, будь ласка, перед відправкою',
  'Запакуйте як подарунок',
  'Потрібна саме чорна кришка, якщо є',
  'Не телефонувати, пишіть у Viber',
  'Заберу в суботу, не повертайте посилку раніше',
]

/** Of these sales Rozetka issues the receipt itself. */
const PAID_TO_ROZETKA = /RozetkaPay|Google Pay|Apple Pay|частинами/

interface DemoDelivery {
  /** As waybills name their carrier. */
  type: string
  ttn: () => string
  raw: RawOrder
  order: Partial<OrderFacts>
}
/** The orders that a shop had before it came to the service. Their goods have left the stock already. */
interface FirstLoad {
  marketplace: string
  shop_id: number
  /** Their own numbers begin after this one. */
  after_id: number
}
interface Event {
  at: number
  run: (store: Store, at: string) => void
}

/** Orders with all that happened to them, replayed in the order of time through the same functions as real ones. */
export class OrderReplay {
  readonly #events: Event[] = []
  readonly #buyers: DemoBuyer[] = []
  readonly #goods: Record<number, DemoGood[]>
  readonly #random: Random
  readonly #now: number
  readonly #channels: Channel[]
  readonly #isHistory: boolean
  #serial = 100_000
  #promSerial = 298_114_000

  constructor(random: Random, now: Date, channels: 'owner' | 'small' | FirstLoad) {
    this.#random = random
    this.#now = now.getTime()
    this.#isHistory = typeof channels !== 'string'
    if (typeof channels === 'string') this.#channels = CHANNELS[channels]
    else {
      this.#channels = [{ marketplace: channels.marketplace, shop: channels.shop_id, weight: 1 }]
      this.#serial = this.#promSerial = channels.after_id
    }
    this.#goods = {
      1: [...GOODS],
      2: GOODS.filter((good) => good.shop === 2),
      3: GOODS.filter((good) => good.shop === 3),
    }
  }

  at(daysAgo: number, run: Event['run']) {
    this.#events.push({ at: this.#now - daysAgo * DAY, run })
  }

  /** Prom's own numbers serve as ours. */
  #nextId(marketplace: string): number {
    if (marketplace !== 'prom') return ++this.#serial
    this.#promSerial += 1 + Math.floor(this.#random() * 900)
    return this.#promSerial
  }

  /** One of those who bought before, or somebody new. */
  #buyer(): DemoBuyer {
    const known = this.#buyers
    if (known.length > 40 && this.#random() < 0.32)
      return known[Math.floor(this.#random() ** 2 * known.length)] as DemoBuyer
    const buyer = makeBuyer(this.#random)
    known.push(buyer)
    return buyer
  }

  #lines(shop: number): NewOrder['lines'] {
    const random = this.#random
    const count = random() < 0.74 ? 1 : random() < 0.7 ? 2 : 3
    const chosen = new Map<string, DemoGood>()
    while (chosen.size < count) {
      const good = pickWeighted(random, this.#goods[shop] ?? GOODS)
      chosen.set(good.sku, good)
    }
    return [...chosen.values()].map(({ sku, name, price }) => ({
      sku,
      name,
      // A new shop's first orders arrive before their goods.
      image_url: goodPicture(sku),
      price: random() < 0.15 ? Math.round(price * 0.09) * 10 : price,
      quantity: random() < 0.85 ? 1 : 2 + Math.floor(random() * 3),
    }))
  }

  /** Orders come between morning and late evening. */
  #timeOfDay(daysAgo: number): number {
    const day = Math.floor((this.#now - daysAgo * DAY) / DAY) * DAY
    const hour = 6 + (this.#random() + this.#random()) * 7.5
    const at = day + hour * HOUR
    return at < this.#now - 5 * 60_000 ? at : this.#now - (5 + this.#random() * 200) * 60_000
  }

  add(daysAgo: number, fate: Fate, known: Partial<NewOrder> & { channel?: string } = {}) {
    const random = this.#random
    const { channel, ...more } = known
    const open = channel ? this.#channels.filter((one) => one.marketplace === channel) : this.#channels
    const { marketplace, shop } = pickWeighted(random, open.length > 0 ? open : this.#channels)
    const codes = CODES[marketplace] ?? SITE
    const buyer = this.#buyer()
    const lines = more.lines ?? this.#lines(shop)
    const payment = more.payment_option_name ?? pick(random, PAYMENTS[marketplace] ?? ['cod'])
    const kind = paymentKind(payment)
    const created = this.#timeOfDay(daysAgo)
    const id = this.#nextId(marketplace)
    const delivery = this.#delivery(marketplace, buyer)
    const isPaidAtOnce = kind === 'online' && random() < 0.82
    const recipient = random() < 0.12 ? makeBuyer(random) : null
    const order: NewOrder = {
      marketplace,
      shop_id: shop,
      status: pick(random, codes.new),
      order_id: marketplace === 'prom' ? String(id) : `${marketplace === 'rozetka' ? 8 : 1}${digits(random, 8)}`,
      client_first_name: buyer.first_name,
      client_last_name: buyer.last_name,
      phone: buyer.phone,
      email: buyer.email,
      client_notes: random() < 0.07 ? pick(random, NOTES) : '',
      buyer_rating: marketplace === 'rozetka' ? (random() < 0.72 ? 1 : random() < 0.6 ? 2 : 3) : null,
      recipient_first_name: (recipient ?? buyer).first_name,
      recipient_last_name: (recipient ?? buyer).last_name,
      recipient_phone: (recipient ?? buyer).phone,
      payment_option_name: payment,
      payment_status: isPaidAtOnce ? 'paid' : kind === 'online' || kind === 'invoice' ? 'unpaid' : '',
      has_fiscal_external: marketplace === 'rozetka' && PAID_TO_ROZETKA.test(payment),
      ...delivery.order,
      ...(this.#isHistory ? { stock_deducted: true } : {}),
      ...more,
      id,
      lines: lines.map((line) => ({
        ...line,
        purchase_id: marketplace === 'rozetka' ? Number(digits(random, 9)) + 1 : null,
      })),
    }
    this.#events.push({
      at: created,
      run: (store, at) => {
        for (const { sku, quantity } of lines) if (sku) this.#fillUp(store, sku, quantity, at, daysAgo)
        arriveOrder(store, order, at, daysAgo < 45)
      },
    })
    this.#live(id, created, fate, codes, delivery, kind)
  }

  /** Sold at the counter: paid and handed over at once. */
  addCounterSale(daysAgo: number) {
    const random = this.#random
    const lines = this.#lines(1)
    const payment = pick(random, Object.values(POS_PAYMENT_LABELS))
    this.#events.push({
      at: this.#timeOfDay(daysAgo),
      run: (store, at) => {
        for (const { sku = '', quantity } of lines) this.#fillUp(store, sku, quantity, at, daysAgo)
        const order = arriveOrder(
          store,
          {
            id: ++this.#serial,
            marketplace: 'pos',
            shop_id: 1,
            status: 'paid',
            payment_option_name: payment,
            payment_status: 'paid',
            delivery_option_name: 'Самовивіз',
            lines,
          },
          at,
          daysAgo < 45,
        )
        if (random() < 0.8) issueReceipt(store, order, { kind: 'sale', number: receiptNumber(random) }, at)
      },
    })
  }

  #delivery(marketplace: string, buyer: DemoBuyer): DemoDelivery {
    const random = this.#random
    const { city, branch, street, house } = buyer
    const town = npCityByName(city)
    const np = {
      delivery_provider: 'Нова Пошта',
      delivery_address: `${city}, ${town && usualBranch(town, branch)?.name}`,
      delivery_option_name: 'Доставка «Нова Пошта»',
    }
    const novaPoshta = { type: 'nova_poshta', ttn: () => `2045${digits(random, 10)}`, raw: {}, order: np }
    const chance = random()
    if (marketplace === 'rozetka' && chance < 0.55)
      return {
        type: 'rozetka_delivery',
        ttn: () => `RMP-${digits(random, 9)}`,
        raw: {},
        order: {
          delivery_provider: 'Магазини Rozetka',
          delivery_service_name: 'Магазини Rozetka',
          delivery_service_id: 1,
          delivery_option_name: 'Самовивіз з магазинів Rozetka',
          delivery_cost: 49,
          delivery_address: `${city}, магазин Rozetka: ${street}, ${house}`,
        },
      }
    if (marketplace === 'prom' && chance < 0.06)
      return {
        type: 'rozetka_delivery',
        ttn: () => `PRM-${digits(random, 8)}`,
        raw: {},
        order: {
          delivery_provider: 'Магазини Rozetka',
          delivery_address: `${city}, магазин Rozetka: ${street}, ${house}`,
          delivery_option_name: 'Доставка Rozetka',
        },
      }
    if (chance > 0.93) {
      const uuid = `${digits(random, 8)}-${digits(random, 4)}-4${digits(random, 3)}-8${digits(random, 3)}-${digits(random, 12)}`
      return {
        type: 'ukr_poshta',
        ttn: () => `05${digits(random, 11)}`,
        raw: { ukrposhta_state: { uuid } },
        order: {
          delivery_provider: 'Укрпошта',
          delivery_option_name: 'Укрпошта Експрес',
          delivery_address: `${digits(random, 5)}, м. ${city}, ${street}, ${house}`,
        },
      }
    }
    if (chance > 0.9) {
      const barcode = `MR${digits(random, 10)}`
      return {
        type: 'meest',
        ttn: () => barcode,
        raw: { meest_state: { parcel_id: digits(random, 8), barcode } },
        order: {
          delivery_provider: 'Meest ПОШТА',
          delivery_option_name: 'Meest: до відділення',
          delivery_address: `${city}, відділення Meest №${1 + (branch % 30)}: ${street}, ${house}`,
        },
      }
    }
    if (chance > 0.85) {
      const flat = String(1 + Math.floor(random() * 90))
      return {
        ...novaPoshta,
        order: {
          ...np,
          delivery_option_name: 'Курʼєр «Нова Пошта»',
          delivery_address: `${city}, ${street}, ${house}, кв. ${flat}`,
          np_address: {
            city_ref: town?.ref ?? '',
            city_name: city,
            street_ref: town?.streets.find((one) => street === `${one.kind} ${one.name}`)?.ref ?? '',
            street_name: street,
            building: String(house),
            flat,
          },
        },
      }
    }
    return novaPoshta
  }

  /** Everything after the order's arrival, as far as it has happened by now. */
  #live(id: number, created: number, fate: Fate, codes: Codes, delivery: DemoDelivery, kind: string) {
    const random = this.#random
    let clock = created
    const then = (hours: number, run: (store: Store, order: OrderFacts, at: string) => unknown) => {
      clock += hours * HOUR * (0.6 + random() * 0.8)
      if (clock > this.#now) return
      this.#events.push({
        at: clock,
        run: (store, at) => {
          const order = store.order.get(id)
          if (order) run(store, order, at)
        },
      })
    }
    /** Stations that leave no trace once an order has gone on: long finished ones skip them. */
    const isOld = created < this.#now - 45 * DAY
    const inPassing: typeof then = (hours, run) => {
      if (isOld) clock += hours * HOUR
      else then(hours, run)
    }
    const goTo = (stage: keyof Codes) => {
      const code = codes[stage].length > 0 ? pick(random, codes[stage]) : null
      return (store: Store, order: OrderFacts, at: string) => code && changeStatus(store, order, code, at)
    }
    if (fate === 'unaccepted') return
    if (fate === 'canceled') return then(7, goTo('canceled'))
    inPassing(3, goTo('accepted'))
    if (fate === 'custom')
      return then(1, (store, order, at) => changeStatus(store, order, pick(random, ['custom-129', 'custom-142']), at))
    if (fate === 'waits') return
    const ttn = delivery.ttn()
    then(4, (store, order, at) =>
      attachWaybill(
        store,
        order,
        {
          ttn,
          delivery_type: delivery.type,
          raw: delivery.raw,
          scheduled_at: new Date(Date.parse(at) + 2 * DAY).toISOString(),
        },
        at,
      ),
    )
    const isPrinted = random() < 0.75
    inPassing(0.5, (store, order, at) => isPrinted && editOrder(store, order, { ttn_printed: true }, at))
    if (fate === 'labelled') return
    then(1, (store, order, at) =>
      editOrder(store, order, { packed_at: at, ttn_printed: isPrinted, waybill_printed_at: isPrinted ? at : null }, at),
    )
    inPassing(4, (store, order, at) => {
      trackParcel(store, order, { category: 'in_transit', label: `Відправлення прямує до м. ${cityOf(order)}` }, at)
    })
    inPassing(0.2, goTo('shipped'))
    inPassing(34, (store, order, at) => {
      const arrivedDay = Date.parse(at)
      const paidFrom = arrivedDay + 7 * DAY
      const late = Math.max(0, Math.floor((this.#now - paidFrom) / DAY) + 1)
      trackParcel(
        store,
        order,
        {
          category: 'arrived',
          label: 'Прибув у відділення',
          paid_from: new Date(paidFrom).toISOString().slice(0, 10),
          storage_price: late * 10,
        },
        at,
      )
    })
    inPassing(0.2, goTo('arrived'))
    if (fate === 'uncollected') return
    const isRefused = ['refused', 'coming_back', 'back_at_branch', 'back_received', 'back_by_hand'].includes(fate)
    if (isRefused) {
      then(50, (store, order, at) => {
        trackParcel(store, order, { category: 'refused', label: 'Відмова від отримання' }, at)
      })
      then(2, goTo('canceled'))
      if (fate === 'coming_back') return
      then(40, (store, order, at) => trackReturn(store, order, 'at_branch', at))
      if (fate === 'back_at_branch') return
      if (fate === 'back_by_hand') return then(20, returnByHand)
      return then(22, (store, order, at) => trackReturn(store, order, 'received_back', at, fate === 'back_received'))
    }
    const hasReceipt = random() < 0.93
    then(26, (store, order, at) => {
      const received = trackParcel(
        store,
        order,
        { category: 'delivered', label: 'Відправлення отримано', actual_at: at },
        at,
      )
      if (kind !== 'online' || order.payment_status !== 'paid') markPaid(store, received, true, at)
    })
    if (fate === 'handed_over') return then(5, goTo('canceled'))
    then(1, goTo('done'))
    then(1, (store, order, at) => {
      const isOld = Date.parse(at) < this.#now - 9 * DAY
      if (order.has_fiscal_external || order.shop_id === 2 || !(hasReceipt && (isOld || random() < 0.7))) return
      issueReceipt(store, order, { kind: 'sale', number: receiptNumber(random) }, at)
    })
    if (fate === 'customer_waits' || fate === 'customer_returned')
      then(40, (store, order, at) => {
        const isWaiting = fate === 'customer_waits'
        startCustomerReturn(
          store,
          order,
          {
            ttn: isWaiting ? `2045${digits(random, 10)}` : null,
            reason: pick(random, ['Не підійшов розмір', 'Очікував інший колір', 'Дефект упаковки']),
            now: !isWaiting,
          },
          at,
        )
      })
  }

  /** The seller buys anew when little is left; lately some goods are not to be had. */
  #fillUp(store: Store, sku: string, wanted: number, at: string, daysAgo: number) {
    const row = store.stock.get(sku)
    const good = BY_SKU.get(sku)
    if (this.#isHistory || !row || !good || (row.qty ?? 0) >= wanted + 3) return
    if (daysAgo < 6 && SOLD_OUT.has(sku)) return
    const random = this.#random
    const qty = Math.max(12, good.weight * 10) + Math.floor(random() * 4) * 5
    const drift = 1 - Math.min(daysAgo, 400) / 2800
    const unit_cost = good.cost === null ? null : rounded(good.cost * drift * (0.97 + random() * 0.06))
    const bought = new Date(Date.parse(at) - HOUR).toISOString()
    receiveBatch(store, sku, { qty, unit_cost }, { at: bought, source: 'incoming_receive', note: 'Закупівля' })
  }

  run(store: Store) {
    this.#events.sort((a, b) => a.at - b.at)
    for (const { at, run } of this.#events) run(store, new Date(Math.floor(at)).toISOString())
  }
}
const BY_SKU = new Map(GOODS.map((good) => [good.sku, good]))
const SOLD_OUT = new Set(['PB-20000', 'HUD-L', 'SVCH-L', 'LMP-AK'])
const cityOf = ({ delivery_address }: OrderFacts) => delivery_address.replace(/^\d{5}, м\. /, '').split(',')[0] ?? ''

export const receiptNumber = (random: Random) => digits(random, 10)

/** For the oldest orders: one in seven ends without a sale. */
export function usualFate(random: Random): Fate {
  const chance = random()
  if (chance < 0.06) return 'canceled'
  if (chance < 0.135) return 'refused'
  return chance < 0.145 ? 'customer_returned' : 'delivered'
}
