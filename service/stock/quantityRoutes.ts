import { type ConflictCard, cardKeyOf, type StockWriteResult, shownSku, skuOrName } from '@/stock/stock'
import { listBehind } from '../catalogue/feedFacts'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { playedAnswer } from '../core/played'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { refuseDisconnected } from '../shops/shopFacts'
import { askedCard, askedGoods, askedRow, cardFields, MOST_PIECES, movedAnswer, skuField } from './asked'
import { articleNow, cardLabel, cardPlace, isOwnCard, isRefusing, shopNameOf, withListed } from './cardFacts'
import { linkCard } from './cardLinks'
import { enterCost } from './costFacts'
import { isStockShared, shelfOf } from './places'
import { correctStock, differingCards, moveStock, refuseKitQty, type StockFacts, setCardQty } from './stockFacts'

const BELOW_ZERO = 'Кількість не може бути меншою за 0'
/** The seller types what can be sold, as he has read it: of that, the price list tells a part. */
const ownOf = (row: StockFacts | undefined, typed: number) => Math.max(0, typed - (row?.listed_qty ?? 0))
/** Less than the price list tells stands until it is read again; where none counts these goods any more, all are his. */
function withTyped(store: Store, row: StockFacts, typed: number): StockFacts {
  const isKept = listBehind(store, row.id)?.feed.sync_qty
  return row.listed_qty ? { ...row, listed_qty: isKept ? Math.min(row.listed_qty, typed) : 0 } : row
}
const anyQty = field.whole(-MOST_PIECES, MOST_PIECES)

export default [
  route(
    'POST /api/master-stock/set',
    { right: 'stock_edit', body: { sku: skuField, qty: anyQty, force: field.flag().default(false) } },
    ({ store, at, body: { sku, qty: typed, force } }) => {
      const known = askedRow(store, sku)
      const row = withTyped(store, known, typed)
      if (typed < 0) refuse(400, BELOW_ZERO)
      const qty = ownOf(row, typed)
      refuseKitQty(store, row.id)
      const now = articleNow(store, row.id)
      // Else the same pieces would stand in both rows.
      if (now !== row.id) refuse(409, `${shownSku(row.id)} тепер рахується як ${shownSku(now)}: змініть кількість там`)
      const isOfShelf = row.qty !== null && shelfOf(store, row)?.held === row.qty
      const cards = (force || isOfShelf ? [] : differingCards(store, row.id)).map(
        (card): ConflictCard => ({
          ...cardKeyOf(card),
          label: cardLabel(card),
          shop_name: shopNameOf(store, card),
          qty: card.qty,
        }),
      )
      if (cards.length > 0) refuse(409, { code: 'cards_differ', message: 'На картках різна кількість', cards })
      logAction(
        store,
        'stock',
        `${skuOrName(row.id, row)}: залишок ${withListed(known, known.qty) ?? '—'} → ${typed} шт`,
        at,
      )
      return movedAnswer(store, correctStock(store, row, qty, { at, source: 'manual_edit' }, force))
    },
  ),
  route(
    'POST /api/master-stock/delta',
    { right: 'stock_edit', body: { sku: skuField, delta: anyQty, note: field.text().default('') } },
    ({ store, at, body: { sku, delta, note } }) => {
      const row = askedGoods(store, sku)
      if (row.qty === null) return refuse(409, 'Склад не веде цей товар — спершу вкажіть кількість')
      if (delta < 0 && row.qty + delta < 0)
        refuse(400, row.listed_qty ? `Своїх тут ${Math.max(0, row.qty)} шт, решта — у постачальника` : BELOW_ZERO)
      logAction(store, 'stock', `${skuOrName(row.id, row)}: залишок ${row.qty} → ${row.qty + delta} шт`, at)
      // The ledger shows an entry of this source only when its note names it a correction.
      const told = /коригування/i.test(note) ? note : `${note} коригування`.trim()
      return movedAnswer(store, moveStock(store, row.id, delta, { at, source: 'manual_topup', note: told }))
    },
  ),
  route(
    'POST /api/master-stock/cost',
    { right: 'stock_edit', body: { sku: skuField, cost_price: field.amount().nullable() } },
    ({ store, at, body }): StockWriteResult => {
      const row = askedGoods(store, body.sku)
      return { sku: row.id, cost_price: enterCost(store, row, body.cost_price, at) }
    },
  ),
  route(
    'POST /api/stock/card-qty',
    { right: 'stock_edit', body: { ...cardFields, qty: field.whole(0, MOST_PIECES) } },
    (call) => {
      const { store, at, body } = call
      const card = askedCard(call, body)
      if (isStockShared(store) || isOwnCard(card)) refuse(409, 'Кількість цієї картки веде Склад — змініть її в рядку')
      if (isRefusing(store, card)) refuse(400, `${cardLabel(card)}: майданчик не прийняв кількість`)
      refuseDisconnected(store, card.shop_id, card.marketplace)
      const note = cardPlace(store, card)
      const row = store.stock.get(card.sku)
      const most_listed = body.qty < (row?.listed_qty ?? 0) ? body.qty : undefined
      const why = { at, source: 'manual_edit', note } as const
      const moved = setCardQty(store, card, ownOf(row, body.qty), why, most_listed)
      logAction(
        store,
        'stock',
        `${skuOrName(card.sku, card)} (${note}): залишок ${card.qty ?? '—'} → ${body.qty} шт`,
        at,
      )
      return playedAnswer({ ok: true }, moved?.row.ttn_name ?? '')
    },
  ),

  /** Rows for the cards that have none, each with the most that any of its cards holds. */
  route('POST /api/master-stock/migrate-initial', { right: 'stock_edit' }, ({ store, at }) => {
    const skipped_existing = store.stock.all().length
    const fullestFirst = store.listing
      .all()
      .filter((card) => !store.stock.get(card.sku))
      .sort((a, b) => (b.qty ?? -1) - (a.qty ?? -1))
    for (const card of fullestFirst) linkCard(store, card, card.sku, at)
    const rows = store.stock.all()
    const created = rows.length - skipped_existing
    if (created > 0) logAction(store, 'stock', `Підтягнуто товарів у склад: ${created}`, at)
    return { created, skipped_existing, unknown_qty: rows.filter(({ qty }) => qty === null).length }
  }),

  route(
    'POST /api/products/on-order',
    {
      right: ['stock', 'products'],
      body: { sku: field.text().default(''), product_id: field.id().nullish(), on: field.flag() },
    },
    ({ store, body: { sku, product_id, on } }) => {
      const card = product_id ? store.listing.find('product_id', product_id) : undefined
      store.stock.put({ ...askedRow(store, card?.sku ?? sku), on_order: on })
    },
  ),
]
