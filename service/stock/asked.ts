import { mayUseShop } from '@/core/access'
import { type CardKey, type StockWriteResult, shownSku } from '@/stock/stock'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { playedAnswer } from '../core/played'
import { refuse } from '../core/refusal'
import type { RouteCall } from '../core/route'
import { articleNow, cardOf, type Pushes, pushErrors, withListed } from './cardFacts'
import { type Moved, rowNow, rowOf } from './stockFacts'

/** What the stock's routes are asked with, and how they answer a movement. */

export const MOST_PIECES = 1_000_000
export const skuField = field.filled(200, 'Вкажіть артикул')
export const piecesField = field.whole(1, MOST_PIECES)
export const currencyField = field.oneOf(['UAH', 'USD']).default('UAH')
export const cardFields = { shop_id: field.id(), marketplace: field.filled(40), product_id: field.id() }

const noRowText = (sku: string) => `Артикулу «${sku}» немає на складі`
export const askedRow = (store: Store, sku = '') => rowOf(store, sku) ?? refuse(404, noRowText(sku))
/** The goods themselves, also by an article that counts under another by now: whoever asks may not have heard of it. */
export const askedGoods = (store: Store, sku = '') => rowNow(store, sku) ?? refuse(404, noRowText(sku))
/** For what will follow this article, or be it: whoever names goods by an earlier one is told what they count under. */
export function refuseEarlier(store: Store, sku: string) {
  const now = articleNow(store, sku)
  if (now !== sku) refuse(409, `${sku} тепер рахується як ${shownSku(now)}: вкажіть цей артикул`)
}
export function askedPresent(store: Store, sku: string) {
  refuseEarlier(store, sku)
  return askedRow(store, sku)
}

type Asker = Pick<RouteCall<unknown, unknown>, 'store' | 'user'>
export function allowedCard({ store, user }: Asker, key: CardKey) {
  return mayUseShop(user, key.shop_id) ? cardOf(store, key) : undefined
}
export const askedCard = (call: Asker, key: CardKey) => allowedCard(call, key) ?? refuse(404, 'Картку не знайдено')

export const pushedTo = ({ pushed }: Pushes, marketplace: string) =>
  pushed.filter((card) => card.marketplace === marketplace).length

/** Comes at the pace of the row's marketplaces: "slow" or "timeout" in its parcel description holds it up. */
export function movedAnswer(store: Store, moved: Moved | undefined) {
  if (!moved) return refuse(404, 'Товар не знайдено на складі')
  const { row, old_qty } = moved
  const result: StockWriteResult = {
    sku: row.id,
    delta: (row.qty ?? 0) - old_qty,
    old_qty: withListed(row, old_qty),
    new_qty: withListed(row, row.qty) ?? 0,
    listings_pushed_prom: pushedTo(moved, 'prom'),
    listings_pushed_rozetka: pushedTo(moved, 'rozetka'),
    errors: pushErrors(store, moved),
  }
  return playedAnswer(result, row.ttn_name ?? '')
}
