import { normKey } from '@/core/format'
import type { ProductDimsRecord } from '@/stock/stock'
import { field } from '../core/fields'
import { route } from '../core/route'
import { askedGoods, skuField } from './asked'
import type { StockFacts } from './stockFacts'

const dimsOf = (row: StockFacts): ProductDimsRecord => ({
  sku: row.id,
  ttn_name: row.ttn_name || null,
  weight_kg: row.weight_kg,
  length_cm: row.length_cm ?? null,
  width_cm: row.width_cm ?? null,
  height_cm: row.height_cm ?? null,
})
const side = field.maybe(field.number(0.1, 1_000))

/** What waybills say of an article. */
export default [
  route('GET /api/product-dims', { right: ['stock', 'products'], query: { sku: skuField } }, ({ store, query }) =>
    dimsOf(askedGoods(store, query.sku)),
  ),
  /** What is not sent stays as it is. */
  route(
    'PUT /api/product-dims',
    {
      right: ['stock', 'products'],
      body: {
        sku: skuField,
        ttn_name: field.maybe(field.text(90)),
        weight_kg: field.maybe(field.number(0.001, 1_000)),
        length_cm: side,
        width_cm: side,
        height_cm: side,
      },
    },
    ({ store, body: { sku, ...dims } }) => {
      const sent = Object.entries(dims).filter(([, value]) => value !== undefined)
      return dimsOf(store.stock.put({ ...askedGoods(store, sku), ...Object.fromEntries(sent) }))
    },
  ),
  route('GET /api/product-dims/names', { right: 'member' }, ({ store }) => ({
    items: Object.fromEntries(
      store.stock.all().flatMap(({ id, ttn_name }) => (ttn_name ? [[normKey(id), ttn_name]] : [])),
    ),
  })),
]
