/*
 * Plays the rival offers for one listing from draws that are keyed by the listing's id. The number
 * of offers, their sellers and their reviews don't depend on the day; the price drift and the
 * sold-out filter do. The seller names and offerUrl also serve the played market.
 */
import { PROM_SITE, ROZETKA_SITE } from '@/core/outside'
import type { CompetitorRecord } from '@/products/competitor'
import type { ListingFacts } from '../stock/cardFacts'
import { chance, drift, oneOf } from './chance'

export const PLAYED_SELLERS = [
  'Домовичок',
  'ТехноЛавка',
  'Гуртом Дешевше',
  'Затишна Оселя',
  'Маркет 24',
  'Скриня',
  'Добрий Крам',
  'Сьомий Кілометр',
  'Львівська Крамниця',
  'ШопОК',
  'Все до Ладу',
  'Полиця',
  'Дніпро-Трейд',
  'Комора',
  'Вдала Покупка',
  'Файні Речі',
  'Барабашово Онлайн',
  'Перший Склад',
  'Лелека',
  'Ярмарок',
]

const TITLE_ENDS = ['', '', ', новинка', ' (оригінал)', ', опт і роздріб', ' — відправка сьогодні'] as const
const SALES_PER_REVIEW = 15

export const offerUrl = (marketplace: string, id: number) =>
  marketplace === 'rozetka' ? `${ROZETKA_SITE}/ua/${id}/p${id}/` : `${PROM_SITE}/ua/p${id}-tovar.html`

export type Offer = CompetitorRecord & { price: number; url: string }

/** Who else sells these goods on that day. Their prices lie around `basePrice` and change every week or so. */
export function playedOffers(
  card: Pick<ListingFacts, 'id' | 'name' | 'marketplace'>,
  basePrice: number,
  day: string,
): Offer[] {
  const { id, name, marketplace } = card
  // Draws below 1 give 3 to 8 offers on Prom and 3 to 5 elsewhere.
  const count = 3 + Math.floor(chance(id, 'count') * (marketplace === 'prom' ? 6 : 3))
  const firstSeller = Math.floor(chance(id, 'seller') * PLAYED_SELLERS.length)
  const level = 0.89 + chance(id, 'level') * 0.17
  return Array.from({ length: count }, (_, place) => {
    // With every draw at 0.5 the level is 0.975 and the factor 1.085, so a base price of 400
    // becomes 434.
    const factor = level + chance(id, place, 'price') * 0.22 + (drift(day, 6, id, place) - 0.5) * 0.06
    const reviews_30d = Math.floor(chance(id, place, 'reviews') ** 2 * 7)
    // Steps of 3 through 20 names repeat none within one list: from 18 it goes on to 1 and 4.
    // Positions are given before the filter, so a sold-out offer leaves a gap, and the first two
    // places never sell out.
    return {
      position: place + 1,
      seller: PLAYED_SELLERS[(firstSeller + place * 3) % PLAYED_SELLERS.length] ?? '',
      name: name + oneOf(TITLE_ENDS, id, place),
      price: Math.max(1, Math.round(basePrice * factor)),
      url: offerUrl(marketplace, 1_000_000_000 + Math.floor(chance(id, place, 'url') * 1_000_000_000)),
      is_self: false,
      confidence: marketplace === 'prom' ? Math.round(58 + chance(id, place, 'match') * 41) / 100 : 1,
      reviews_30d,
      velocity_30d_est: reviews_30d * SALES_PER_REVIEW,
    }
  }).filter(({ position }) => position < 3 || drift(day, 11, id, position, 'sold out') > 0.12)
}
