import { playsIn } from '../core/played'
import { GOODS, goodPicture } from '../demo/goods'
import { NBU_RATES } from '../stock/rates'

// No typed address is ever fetched: the suppliers, and the seller's own site, are played at hosts kept for examples.

/** One line of a price list. */
export interface ListedOffer {
  offer_id: string
  name: string
  sku: string | null
  pictures: string[]
  category: string | null
  price: number | null
  /** The recommended retail price, in `currency` too. */
  rrp: number | null
  currency: string
  qty: number | null
  available: boolean
}
export interface PriceList {
  /** Our field, and the supplier's column that it is read from. */
  columns: Record<string, string>
  offers: ListedOffer[]
}

const BRANDS = ['Nordi', 'Vesna', 'Orlan', 'Luma', 'Tisa', 'Beskyd', 'Kolo', 'Svitanok', 'Dnister', 'Runa']
const YML_COLUMNS = {
  name: 'name',
  sku: 'vendorCode',
  price: 'price',
  rrp: 'price_rrp',
  qty: 'quantity_in_stock',
  available: 'available',
  pictures: 'picture',
  category: 'categoryId',
}
const TABLE_COLUMNS = {
  name: 'Найменування',
  sku: 'Код',
  price: 'Опт',
  rrp: 'РРЦ',
  qty: 'Залишок',
  pictures: 'Фото',
  category: 'Група',
}

/** The offer at this place of a list, as it is at the list's `round`th fetch: prices and quantities move. */
function offerAt(prefix: string, place: number, round: number): ListedOffer {
  const good = GOODS[(place * 7) % GOODS.length] as (typeof GOODS)[number]
  const series = Math.floor(place / GOODS.length)
  const [kind, ...rest] = good.name.split(', ')
  const drift = place % 4 === 1 ? 0.03 * ((round + place) % 3) : 0
  const qty = place % 11 === 10 ? 0 : 3 + ((place * 13 + round * 5) % 40)
  return {
    offer_id: String(1001 + place),
    name: [`${kind} ${BRANDS[(series + prefix.length) % BRANDS.length]}`, ...rest].join(', '),
    sku: `${prefix}-${1001 + place}`,
    pictures: place % 23 === 22 ? [] : [goodPicture(good.sku)],
    category: place % 29 === 28 ? null : good.category,
    price: Math.round(good.price * (0.52 + series * 0.02 + drift)),
    rrp: good.price + series * 20,
    currency: 'UAH',
    qty: place % 9 === 8 ? null : qty,
    available: qty > 0,
  }
}
const offersOf = (prefix: string, count: number, round: number) =>
  Array.from({ length: count }, (_, place) => offerAt(prefix, place, round))

/** Some goods go under the article that the demo sellers have for them. */
function withSellersArticle(offer: ListedOffer, place: number): ListedOffer {
  const good = GOODS[(place * 7) % GOODS.length]
  return good && place < 30 && place % 5 === 2 ? { ...offer, sku: good.sku, name: good.name } : offer
}

function inDollars(offer: ListedOffer, place: number): ListedOffer {
  const converted = (price: number | null) => price && Math.round((price / NBU_RATES.USD) * 100) / 100
  // The National Bank's list here has no pound.
  return {
    ...offer,
    price: converted(offer.price),
    rrp: converted(offer.rrp),
    currency: place % 10 === 3 ? 'GBP' : 'USD',
  }
}

const HOSTS: Record<string, (round: number) => PriceList> = {
  'opt.example.com': (round) => ({
    columns: YML_COLUMNS,
    offers: offersOf('OPT', 600, round)
      .map(withSellersArticle)
      .filter((_, place) => round === 0 || place % 150 !== 14),
  }),
  'usd.example.com': (round) => ({
    columns: { ...TABLE_COLUMNS, currency: 'Валюта' },
    offers: offersOf('IMPRT', 80, round).map(inDollars),
  }),
  'unstable.example.com': (round) => ({
    columns: TABLE_COLUMNS,
    offers: offersOf('TD', round === 0 ? 120 : 18, round),
  }),
  'shop.example.com': (round) => {
    const offers = offersOf('SITE', 15, round).map(withSellersArticle)
    return { columns: YML_COLUMNS, offers: [...offers, ...offers.slice(0, 2)] }
  },
}

export const isWebAddress = (address: string) => URL.canParse(address) && /^https?:$/.test(new URL(address).protocol)

/** The list behind an address, or why there is none. */
export function fetchPriceList(address: string, round: number): PriceList | { error: string } {
  if (!isWebAddress(address)) return { error: 'Посилання має починатися з https://' }
  if (playsIn('refused', address))
    return { error: 'Сайт відмовив у доступі (403) — перевірте, чи посилання відкрите для всіх' }
  const { hostname } = new URL(address)
  const play = Object.hasOwn(HOSTS, hostname) ? HOSTS[hostname] : undefined
  return play ? play(round) : { error: `Не вдалося завантажити прайс: ${hostname} не відповідає` }
}
