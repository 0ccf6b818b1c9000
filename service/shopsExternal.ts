import { parseAmount } from '@/core/format'
import type { Common, Store } from './facts'
import { arriveOrder } from './orderFacts'
import { refuse, route } from './route'
import { hashOf } from './secrets'

declare module './facts' {
  interface CommonFacts {
    /** Which shop a site's key opens; the key itself is not readable from here. */
    siteKey: { id: string; account: number; shop_id: number }
  }
}

/** A shop has one key: a new one, or none, ends the old one. */
export function setSiteKey(common: Common, account: number, shop_id: number, key: string | null) {
  for (const known of common.siteKey.all())
    if (known.account === account && known.shop_id === shop_id) common.siteKey.remove(known.id)
  if (key) common.siteKey.put({ id: hashOf(key), account, shop_id })
}

interface Call {
  common: Common
  storeOf: (account: number) => Store
  headers: Record<string, unknown>
}
function siteOf({ common, storeOf, headers }: Call) {
  const site = common.siteKey.get(hashOf(String(headers['x-api-key'] ?? '')))
  if (!site) return refuse(401, 'Невідомий ключ: перевірте заголовок X-Api-Key')
  const store = storeOf(site.account)
  return { store, shop: store.shop.get(site.shop_id) ?? refuse(401, 'Цей ФОП видалено') }
}

interface SiteOrder {
  external_id?: string | number
  customer?: { name?: string; phone?: string }
  items?: { sku?: string; name?: string; qty?: number; price?: number }[]
  address?: string
}

/** What the site of a seller may ask with its key. */
export default [
  route('GET /api/external/ping', (call) => ({ ok: true, shop: siteOf(call).shop.name }), { isPublic: true }),
  route(
    'GET /api/external/stock',
    (call) => ({
      items: siteOf(call)
        .store.stock.all()
        .map(({ id, name, price, qty }) => ({ sku: id, name, price, qty })),
    }),
    { isPublic: true },
  ),
  route<SiteOrder>(
    'POST /api/external/orders',
    (call) => {
      const { store, shop } = siteOf(call)
      const { external_id, customer, items, address } = call.body
      const order_id = String(external_id ?? '').trim() || refuse(400, 'Потрібен external_id')
      if (!Array.isArray(items) || items.length === 0) return refuse(400, 'Потрібен хоча б один товар в items')
      // A site sends again what it got no answer to.
      const known = store.order
        .all()
        .find((order) => order.marketplace === 'manual' && order.shop_id === shop.id && order.order_id === order_id)
      if (known) return { ok: true, id: known.id }
      const lines = items.map(({ sku, name, qty, price }) => ({
        sku: String(sku ?? ''),
        name: String(name ?? sku ?? 'Товар'),
        quantity: Math.max(1, Math.round(parseAmount(qty) ?? 1)),
        price: Math.max(0, parseAmount(price) ?? 0),
      }))
      const [client_last_name = '', ...first] = String(customer?.name ?? '')
        .trim()
        .split(/\s+/)
      const order = arriveOrder(
        store,
        {
          marketplace: 'manual',
          shop_id: shop.id,
          order_id,
          status: 'pending',
          client_last_name,
          client_first_name: first.join(' '),
          phone: String(customer?.phone ?? ''),
          delivery_address: String(address ?? ''),
          lines,
        },
        call.now.toISOString(),
        true,
      )
      return { ok: true, id: order.id }
    },
    { isPublic: true },
  ),
]
