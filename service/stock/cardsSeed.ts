import { addDays, kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import type { Seed } from '../core/seed'
import { GOODS, goodPicture } from '../demo/goods'
import { cardsOf, type ListingFacts } from './cardFacts'
import { addCard, type NewCard } from './cardLinks'
import { setCardQty } from './stockFacts'

/** Where the numbers of a marketplace's cards begin, within a ФОП's million. */
const FIRST_NUMBERS: Record<string, number> = { rozetka: 0, prom: 500_000, kasta: 600_000, epicentr: 700_000 }
const MARKUPS: Record<string, number> = { rozetka: 1.08, kasta: 1.15, epicentr: 1.05 }
type Place = readonly [shop: number, marketplace: string]
export const MAIN_PLACES: readonly Place[] = [
  [1, 'prom'],
  [1, 'rozetka'],
]

/** Offers a row's goods at these places; `serial` tells its cards from those of other rows. */
export function offerAt(store: Store, sku: string, places: readonly Place[], serial: number, at: string) {
  const row = store.stock.get(sku)
  if (!row) return
  for (const [shop_id, marketplace] of places) {
    const product_id = shop_id * 1_000_000 + (FIRST_NUMBERS[marketplace] ?? 800_000) + serial
    const price = Math.round(row.price * (MARKUPS[marketplace] ?? 1))
    const { name, name_ru, image_url, qty } = row
    addCard(store, { shop_id, marketplace, product_id, sku, name, name_ru, image_url, price, qty }, at)
  }
}

function ownersPlaces({ shop, category, weight }: (typeof GOODS)[number]): Place[] {
  const places: (Place | false)[] = [
    ...MAIN_PLACES,
    shop > 1 && [shop, 'prom'],
    category === 'Одяг' && [1, 'kasta'],
    shop === 1 && weight > 2 && [1, 'epicentr'],
  ]
  return places.filter((place) => place !== false)
}

/** The price that the goods sell for stays; the one before the discount is the higher one. */
const DISCOUNTS: [sku: string, type: 'percent' | 'amount', value: number, daysLeft: number][] = [
  ['TK-450', 'percent', 10, 2],
  ['PLD-150', 'amount', 100, 1],
  ['LHT-1000', 'percent', 20, 3],
  ['PZL-UA', 'amount', 60, -4],
  ['GAN-65', 'percent', 15, 18],
  ['SHK-3', 'percent', 30, 26],
  ['TWS-7', 'amount', 300, 40],
  ['YGA-6', 'percent', 25, 12],
]
const RUSSIAN_NAMES = {
  'TK-450': 'Термокружка «Карпаты» 450 мл, нержавеющая сталь',
  'PB-20000': 'Повербанк 20000 мАч, быстрая зарядка 22,5 Вт',
  'PLD-150': 'Плед флисовый 150×200 см, графит',
  'BZB-40': 'Бизиборд «Домик» 40×30 см',
  'DSH-38': 'Доска разделочная бамбуковая 38×25 см',
}

function changeCards(
  store: Store,
  sku: string,
  marketplace: string,
  change: (card: ListingFacts) => Partial<ListingFacts>,
) {
  for (const card of cardsOf(store, sku))
    if (card.marketplace === marketplace) store.listing.put({ ...card, ...change(card) })
}

function addDiscounts(store: Store, today: string) {
  for (const [sku, type, value, daysLeft] of DISCOUNTS)
    changeCards(store, sku, 'prom', ({ price }) => {
      const before = type === 'percent' ? Math.round(price / (1 - value / 100)) : price + value
      return { price: daysLeft < 0 ? price : before, discount: { type, value, until: addDays(today, daysLeft) } }
    })
}

function addOddities(store: Store, at: string) {
  changeCards(store, 'VSH-M', 'kasta', ({ price }) => ({ old_price: price + 350, promo_price: price - 150 }))
  changeCards(store, 'TK-450', 'rozetka', ({ price }) => ({ old_price: price + 90 }))
  changeCards(store, 'TK-450', 'prom', () => ({ brand: 'Карпати' }))
  changeCards(store, 'MTN-K', 'prom', () => ({ presence: 'order' }))
  changeCards(store, 'TK-450-W', 'rozetka', () => ({ platform_sku: 'TK-450' }))
  const add = (like: string, card: Omit<NewCard, 'image_url'>, category = '') =>
    addCard(store, { ...card, image_url: goodPicture(like) }, at, { category })
  const prom = { shop_id: 2, marketplace: 'prom' }
  add('TK-450', {
    ...prom,
    sku: 'TK-450',
    orig_sku: 'TERMO-450',
    name: 'Термочашка туристична 450 мл',
    price: 565,
    qty: 0,
  })
  add(
    'LHT-1000',
    { ...prom, sku: 'FL-1000', name: 'Ліхтарик на голову 1000 лм, USB-C', price: 515, qty: 8 },
    'Світло й звук',
  )
  add('KNS-100', { ...prom, sku: '', name: 'Кубики деревʼяні з абеткою, 33 шт', price: 420, qty: 6 })
  add('RSH-LN', {
    shop_id: 1,
    marketplace: 'rozetka',
    sku: '',
    name: 'Серветки лляні, набір 4 шт',
    price: 360,
    qty: 11,
  })
  add(
    'ORG-KS',
    { ...prom, sku: 'ORG-STL', name: 'Органайзер настільний для канцелярії', price: 315, qty: null },
    'Текстиль і дім',
  )
  add(
    'KBL-C2',
    { ...prom, sku: 'KBL-HDMI', name: 'Кабель HDMI 2.1, 1,5 м', price: 279, qty: null },
    'Гаджети й зарядки',
  )
  add('SKL-A55', {
    ...prom,
    sku: 'SKL-A52',
    name: 'Захисне скло для Samsung Galaxy A52',
    price: 99,
    qty: 0,
    status: 'archived',
  })
}

export const cardsSeed: Seed = {
  name: 'cards',
  version: 1,
  accounts: ['owner', 'demo'],
  after: ['orders'],
  run: ({ name, store, now, ago }) => {
    const isLarge = name === 'owner'
    for (const [sku, name_ru] of Object.entries(RUSSIAN_NAMES)) {
      const row = store.stock.get(sku)
      if (row) store.stock.put({ ...row, name_ru })
    }
    for (const [place, good] of GOODS.entries())
      offerAt(store, good.sku, isLarge ? ownersPlaces(good) : MAIN_PLACES, place + 1, now.toISOString())
    addDiscounts(store, kyivDay(now))
    if (isLarge) return addOddities(store, ago(12))
    // Without shared stock the cards of one article drift apart.
    const [card] = cardsOf(store, 'TK-450')
    if (card?.qty) setCardQty(store, card, Math.floor(card.qty / 2), { at: now.toISOString(), source: 'manual_edit' })
  },
}
