import { normKey } from '@/core/format'
import { splitName } from '@/core/personName'
import { withOneCode } from '@/core/phoneEntry'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { isNoSkuKey } from '@/stock/stock'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { rounded } from '../core/money'
import { type PublicCall, refuse, route } from '../core/route'
import { phoneToKeep } from '../crm/customerFacts'
import { freeStock } from '../dropship/offeredGoods'
import { arriveOrder, isNumberTaken, totalOf } from '../orders/orderFacts'
import { articleReader, asSeen, cardsOf } from '../stock/cardFacts'
import { addCard } from '../stock/cardLinks'
import { soldAs } from '../stock/rowViews'
import { rowNow, type StockFacts } from '../stock/stockFacts'
import type { ShopFacts } from './shopFacts'

declare module '../core/facts' {
  interface Facts {
    /** An order that a site has sent, by "<shop> <the site's number>"; it stays when the seller deletes the order. */
    siteOrder: { id: string; order: number }
  }
}
declare module '../core/publicCodes' {
  interface PublicCodes {
    /** The key of a seller's site opens one shop. */
    site: number
  }
}

function siteOf({ openCode, headers }: PublicCall) {
  const { store, target } =
    openCode('site', String(headers['x-api-key'] ?? '')) ?? refuse(401, 'Невідомий ключ: перевірте заголовок X-Api-Key')
  return { store, shop: store.shop.get(target) ?? refuse(401, 'Цей ФОП видалено') }
}

const SITE_ITEM = field.object({
  sku: field.text().default(''),
  name: field.text(500).default(''),
  qty: field.maybe(field.whole(1, 100_000)),
  price: field.maybe(field.amount()),
})
const SITE_ORDER = {
  external_id: field.text(100).default(''),
  customer: field.maybe(
    field.object({ name: field.text().default(''), phone: field.text(40).default(''), email: field.cut(200) }),
  ),
  items: field.list(SITE_ITEM, 500).default([]),
  address: field.text(1_000).default(''),
  payment_option: field.cut(200),
  delivery_option_name: field.cut(200),
  note: field.cut(2_000),
}

/** Goods that only other ФОПи offer can be ordered with this one's key, but not read. What nobody offers yet belongs to none. */
function isOpenTo(store: Store, { id }: ShopFacts, row: StockFacts): boolean {
  const cards = cardsOf(store, row.id)
  return cards.length === 0 || cards.some(({ shop_id }) => shop_id === id)
}

/** A site goes on naming goods by the article that it began with: those that count under another have its pieces. */
function offeredTo(store: Store, shop: ShopFacts) {
  const joined = store.joinedArticle.all().filter(({ id }) => !isNoSkuKey(id))
  const articles = new Map([...joined, ...store.stock.all()].map(({ id }) => [normKey(id), id]))
  return [...articles].flatMap(([sku, id]) => {
    const row = rowNow(store, id)
    return row && !row.is_hidden && isOpenTo(store, shop, row) ? [{ sku, row }] : []
  })
}

/** The site tells what the buyer has chosen: a prepayment that a seller enters has come, this one is still to come. */
const isPrepaymentAwaited = (payment: string) =>
  /передоп|передпл|предоп|prepay/i.test(payment) && !isCashOnDelivery(payment)

/** In the form that all orders have. What is no whole number stays as the buyer has typed it. */
function phoneOf(typed = ''): string {
  // Buyers also write "8 067…", or "+380 067…".
  const phone = phoneToKeep(withOneCode(typed.replace(/^8(?=\D*0)/, '')))
  return /^\+380\d{9}$/.test(phone) ? phone : typed
}

/** What the site of a seller may ask with its key. */
export default [
  route('GET /api/external/ping', { right: 'public' }, (call) => ({ ok: true, shop: siteOf(call).shop.name })),
  route('GET /api/external/stock', { right: 'public', query: { sku: field.text().optional() } }, (call) => {
    const { store, shop } = siteOf(call)
    const asked = normKey(call.query.sku)
    const offered = offeredTo(store, shop).filter(({ sku }) => !asked || sku === asked)
    const free = freeStock(store)
    const items = offered.map(({ sku, row }) => {
      const { name, price } = soldAs(store, row, call.now, { shopId: shop.id })
      return { sku, name, price, qty: free.qtyToOrder(row) }
    })
    return { items }
  }),
  route('POST /api/external/orders', { right: 'public', body: SITE_ORDER, unfitStatus: 400 }, (call) => {
    const { store, shop } = siteOf(call)
    const { external_id, customer, items, address, payment_option, delivery_option_name, note } = call.body
    const number = external_id || refuse(400, 'Потрібен external_id')
    if (items.length === 0) refuse(400, 'Потрібен хоча б один товар в items')
    // A site sends again what it got no answer to.
    const sent = `${shop.id} ${number}`
    const known = store.siteOrder.get(sent)
    if (known) return { ok: true, duplicate: true, order_id: known.order }
    // The stock is the account's: it falls also for goods whose cards are all in other ФОПи.
    const readArticle = articleReader(store, asSeen)
    const lines = items.map(({ sku: channel_sku, name, qty, price }) => {
      const sku = rowNow(store, channel_sku) ? channel_sku : readArticle(channel_sku)
      const row = rowNow(store, sku)
      const goods = row && soldAs(store, row, call.now, { shopId: shop.id })
      return {
        sku,
        channel_sku,
        name: name || goods?.name || sku || 'Товар',
        quantity: qty ?? 1,
        price: price ?? goods?.price ?? 0,
        ...(goods && { image_url: goods.image_url }),
      }
    })
    for (const { sku, name, price } of lines) {
      if (!sku.trim() || rowNow(store, sku)) continue
      const card = { shop_id: shop.id, marketplace: 'manual', sku, name, price: rounded(price), qty: null }
      addCard(store, card, call.at)
    }
    const { first_name, last_name } = splitName(customer?.name, { asksSurnameFirst: true })
    const place = { marketplace: 'manual', shop_id: shop.id }
    // An order made by hand may have this number already.
    const isTaken = isNumberTaken(store, place, number)
    const order = arriveOrder(
      store,
      {
        ...place,
        ...(!isTaken && { order_id: number }),
        status: 'pending',
        client_last_name: last_name,
        client_first_name: first_name,
        phone: phoneOf(customer?.phone),
        delivery_address: address,
        email: customer?.email ?? '',
        payment_option_name: payment_option,
        ...(isPrepaymentAwaited(payment_option) && { payment_status: 'unpaid' }),
        // Carrier, rules and automations go by the provider.
        delivery_provider: delivery_option_name,
        delivery_option_name,
        client_notes: note,
        lines,
      },
      call.at,
    )
    store.siteOrder.put({ id: sent, order: order.id })
    return { ok: true, order_id: order.id, total: totalOf(lines) }
  }),
]
