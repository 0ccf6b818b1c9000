import { maySeeCosts } from '@/core/access'
import type { ScanAnswer } from '@/stock/intake'
import { latinKeys } from '@/ui_kit/latinKeys'
import { logAction } from '../core/actionLog'
import { field } from '../core/fields'
import { playedAnswer } from '../core/played'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { askedGoods, askedRow, piecesField, skuField } from './asked'
import { articleReader, asSeen, codedArticle } from './cardFacts'
import { receiveBatch } from './purchases'
import { purchaseCost } from './rates'
import { rowNow } from './stockFacts'

declare module '../core/facts' {
  interface Facts {
    /** A maker's barcode, and the article that it belongs to. */
    scanCode: { id: string; sku: string }
  }
}

export default [
  // Our own labels carry the article itself.
  route(
    'GET /api/scan/resolve',
    { right: ['orders', 'stock', 'pos', 'products', 'chats'], query: { code: field.text(2_000).default('') } },
    ({ store, user, query: { code } }): ScanAnswer => {
      const meant = (text: string) => rowNow(store, codedArticle(store, text) ?? text)
      // With the Ukrainian keyboard on, the label "D-12" arrives as "В-12". Whoever types that in may mean a Latin "B".
      const row = meant(code) ?? meant(latinKeys(code)) ?? rowNow(store, articleReader(store, asSeen)(code))
      if (!row) return { found: false }
      const cost = maySeeCosts(user) ? row.cost_price : undefined
      return { found: true, sku: row.id, name: row.name, image: row.image_url || null, cost }
    },
  ),
  route(
    'POST /api/scan/link',
    { right: 'stock', body: { code: field.filled(2_000, 'Код порожній'), sku: skuField } },
    ({ store, body }) => {
      store.scanCode.put({ id: body.code, sku: askedRow(store, body.sku).id })
    },
  ),
  route(
    'POST /api/scan/intake',
    {
      right: 'stock_edit',
      body: {
        items: field.list(field.object({ sku: skuField, qty: piecesField, unit_cost: field.amount().nullish() })),
      },
    },
    ({ store, at, body: { items } }) => {
      if (items.length === 0) refuse(400, 'Нічого не відскановано')
      const rows = items.map(({ sku, qty, unit_cost }) => {
        const row = askedGoods(store, sku)
        receiveBatch(store, row.id, { qty, ...purchaseCost(unit_cost, 'UAH') }, { at, source: 'scan_intake' })
        return row
      })
      const units = items.reduce((sum, { qty }) => sum + qty, 0)
      logAction(store, 'stock', `Прийнято сканером: ${items.length} поз., ${units} шт`, at)
      return playedAnswer({ ok: true, units }, ...rows.map((row) => row.ttn_name ?? ''))
    },
  ),
]
