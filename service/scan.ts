import { normKey } from '@/core/format'
import { textOf } from './body'
import { maySeeCosts } from './rights'
import { refuse, route } from './route'

declare module './facts' {
  interface Facts {
    /** A maker's barcode, and the article that it belongs to. */
    scanCode: { id: string; sku: string }
  }
}

export default [
  // Our own labels carry the article itself.
  route(
    'GET /api/scan/resolve',
    ({ store, query, user }) => {
      const code = (query.code ?? '').trim()
      const tied = store.stock.get(store.scanCode.get(code)?.sku ?? code)
      const row = tied ?? store.stock.all().find(({ id }) => normKey(id) === normKey(code))
      if (!row) return { found: false }
      const cost = maySeeCosts(user) ? row.cost_price : undefined
      return { found: true, sku: row.id, name: row.name, image: row.image_url || null, cost }
    },
    { right: ['orders', 'stock'] },
  ),
  route<{ code?: unknown; sku?: unknown }>(
    'POST /api/scan/link',
    ({ store, body }) => {
      const [code, sku] = [textOf(body.code), textOf(body.sku)]
      if (!code) refuse(422, 'Код порожній')
      const row = store.stock.get(sku) ?? refuse(404, `Артикулу «${sku}» немає на складі`)
      store.scanCode.put({ id: code, sku: row.id })
    },
    { right: 'stock' },
  ),
]
