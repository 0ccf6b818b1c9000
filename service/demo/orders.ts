import type { ChannelKey } from '@/core/vocab/channels'
import { POS_PAYMENT_LABELS } from '@/core/vocab/payments'
import { carryOn } from '../automations/parcelTrips'
import { DAY, HOUR, later } from '../core/days'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { arriveOrder, type NewOrder } from '../orders/orderFacts'
import { issueReceipt } from '../payments/receiptFacts'
import { receiveBatch } from '../stock/purchases'
import { chooseDelivery } from './deliveries'
import { type DemoEvent, eventsOf, type Fate, receiptNumber } from './fates'
import { type DemoGood, GOODS, goodPicture, SOLD_OUT } from './goods'
import { CHANNELS, type Channel, codesOf, firstPayment, PAYMENTS } from './marketplaces'
import { clientOf, type DemoBuyer, digits, makeBuyer, pick, pickWeighted, type Random } from './people'

const NOTES = [
  'Передзвоніть, будь ласка, перед відправкою',
  'Запакуйте як подарунок',
  'Потрібна саме чорна кришка, якщо є',
  'Не телефонувати, пишіть у Viber',
  'Заберу в суботу, не повертайте посилку раніше',
]

/** Of these sales Rozetka issues the receipt itself. */
export const hasRozetkaReceipt = (marketplace: string, payment: string) =>
  marketplace === 'rozetka' && /RozetkaPay|Google Pay|Apple Pay|частинами/.test(payment)

/** The orders that a shop had before it came to the service. Their goods have left the stock already. */
interface FirstLoad {
  marketplace: ChannelKey
  shop_id: number
  /** Our numbers begin after this one. Without it, those of the marketplace serve as ours. */
  after_id?: number
  isTaken?: (id: number) => boolean
  /** Who has bought there before. */
  buyers?: readonly DemoBuyer[]
}

/** Orders with all that happened to them, replayed in the order of time through the same functions as real ones. */
export class OrderReplay {
  readonly #events: DemoEvent[] = []
  readonly #ids: number[] = []
  readonly #buyers: DemoBuyer[] = []
  readonly #goods: Record<number, DemoGood[]>
  readonly #random: Random
  readonly #now: number
  readonly #channels: Channel[]
  readonly #isTaken: FirstLoad['isTaken']
  #serial: number | null = 100_000
  #promSerial = 298_114_000

  constructor(random: Random, now: Date, channels: 'owner' | 'small' | FirstLoad) {
    this.#random = random
    this.#now = now.getTime()
    if (typeof channels === 'string') this.#channels = CHANNELS[channels]
    else {
      this.#channels = [{ marketplace: channels.marketplace, shop: channels.shop_id, weight: 1 }]
      this.#serial = channels.after_id ?? null
      this.#isTaken = channels.isTaken ?? (() => false)
      this.#buyers.push(...(channels.buyers ?? []))
    }
    this.#goods = {
      1: [...GOODS],
      2: GOODS.filter((good) => good.shop === 2),
      3: GOODS.filter((good) => good.shop === 3),
    }
  }

  at(daysAgo: number, run: DemoEvent['run']) {
    this.#events.push({ at: this.#now - daysAgo * DAY, run })
  }

  #nextId(marketplace: string, created: number): number {
    if (this.#serial === null) {
      // A first load brings the latest orders first, yet their numbers rise with their dates.
      let id = Math.floor(created / 6_000)
      while (this.#isTaken?.(id) || this.#ids.includes(id)) id++
      return id
    }
    if (marketplace !== 'prom') return ++this.#serial
    // Prom's own numbers serve as ours.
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
    const codes = codesOf(marketplace)
    const buyer = this.#buyer()
    const lines = more.lines ?? this.#lines(shop)
    const payment = more.payment_option_name ?? pick(random, PAYMENTS[marketplace] ?? ['cod'])
    const created = this.#timeOfDay(daysAgo)
    const id = this.#nextId(marketplace, created)
    this.#ids.push(id)
    const delivery = chooseDelivery(random, marketplace, buyer)
    const payment_status = firstPayment(random, payment)
    const recipient = random() < 0.12 ? makeBuyer(random) : null
    const status = pick(random, codes.new)
    const order: NewOrder = {
      marketplace,
      shop_id: shop,
      status: status === 'PaymentReceived' && payment_status !== 'paid' ? 'Created' : status,
      order_id:
        marketplace === 'prom' || this.#serial === null
          ? String(id)
          : `${marketplace === 'rozetka' ? 8 : 1}${digits(random, 8)}`,
      ...clientOf(buyer),
      client_notes: random() < 0.07 ? pick(random, NOTES) : '',
      buyer_rating: marketplace === 'rozetka' ? (random() < 0.72 ? 1 : random() < 0.6 ? 2 : 3) : null,
      recipient_first_name: (recipient ?? buyer).first_name,
      recipient_last_name: (recipient ?? buyer).last_name,
      recipient_phone: (recipient ?? buyer).phone,
      payment_option_name: payment,
      payment_status,
      has_fiscal_external: hasRozetkaReceipt(marketplace, payment),
      ...delivery.order,
      ...(this.#isTaken ? { loaded_at: new Date(this.#now).toISOString() } : {}),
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
        arriveOrder(store, order, at)
      },
    })
    this.#events.push(
      ...eventsOf(fate, {
        random,
        now: this.#now,
        id,
        created,
        codes,
        delivery,
      }),
    )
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
            id: this.#nextId('pos', Date.parse(at)),
            marketplace: 'pos',
            shop_id: 1,
            status: 'paid',
            payment_option_name: payment,
            payment_status: 'paid',
            delivery_option_name: 'Самовивіз',
            lines,
          },
          at,
        )
        if (random() < 0.8) issueReceipt(store, order, { kind: 'sale', number: receiptNumber(random) }, at)
      },
    })
  }

  /** The seller buys anew when little is left; lately some goods are not to be had. */
  #fillUp(store: Store, sku: string, wanted: number, at: string, daysAgo: number) {
    const row = store.stock.get(sku)
    const good = BY_SKU.get(sku)
    if (this.#isTaken || !row || !good || (row.qty ?? 0) >= wanted + 3) return
    if (daysAgo < 6 && sku in SOLD_OUT) return
    const random = this.#random
    const qty = Math.max(12, good.weight * 10) + Math.floor(random() * 4) * 5
    const drift = 1 - Math.min(daysAgo, 400) / 2800
    const unit_cost = good.cost === null ? null : rounded(good.cost * drift * (0.97 + random() * 0.06))
    const bought = later(at, -HOUR)
    receiveBatch(store, sku, { qty, unit_cost }, { at: bought, source: 'incoming_receive', note: 'Закупівля' })
  }

  run(store: Store) {
    this.#events.sort((a, b) => a.at - b.at)
    for (const { at, run } of this.#events) run(store, new Date(Math.floor(at)).toISOString())
    for (const id of this.#ids) {
      const order = store.order.get(id)
      if (order) carryOn(store, order, new Date(this.#now))
    }
  }
}
const BY_SKU = new Map(GOODS.map((good) => [good.sku, good]))
