import { sellingShopId } from '@/catalogue/manualOrder'
import { mayUseShop } from '@/core/access'
import { orderNoLabel } from '@/core/format'
import { carrierInAddress } from '@/core/vocab/carriers'
import { PAYMENT_OPTIONS } from '@/core/vocab/payments'
import { threadOfSale } from '../conversations/chatFacts'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field, fieldsOf, type Input } from '../core/fields'
import { rounded, shownSum } from '../core/money'
import { playedAnswer } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { phoneToKeep } from '../crm/customerFacts'
import { arriveOrder, deliveryBy, type NewOrder, receiveRest, totalOf } from '../orders/orderFacts'
import { meantShop, permittedShops } from '../shops/shopFacts'
import { askedGoods, piecesField } from '../stock/asked'
import { cardsOf } from '../stock/cardFacts'
import { articleOf } from '../stock/cardLinks'
import { soldAs } from '../stock/rowViews'
import { untoldPlaces } from '../stock/untoldCards'
import { branchNumberOf, cityIn } from '../waybills/npDirectory'
import { cardToSell, type OwnProduct, ownProducts } from './ownProducts'
import { SELLERS } from './productRoutes'

const TEXT = field.text().default('')
const ITEM = field.object({
  sku: TEXT,
  product_id: field.maybe(field.id()),
  variation_sku: TEXT,
  qty: piecesField,
  price: field.maybe(field.amount()),
})
const ORDER = {
  shop_id: field.maybe(field.id()),
  customer: field.object({ first_name: TEXT, last_name: TEXT, phone: field.text(40).default('') }).nullish(),
  address: field.text(1_000).default(''),
  np_place: field.object(fieldsOf(['city_name', 'warehouse_name'], field.filled(500))).nullish(),
  delivery_option_name: TEXT,
  items: field.list(ITEM, 200).min(1, 'Додайте хоча б один товар'),
  payment_option: TEXT,
  prepaid: field.amount().default(0),
  discount: field.amount().default(0),
  /** The goods are paid and handed over already. */
  instant: field.flag().default(false),
  pos: field.flag().default(false),
  /** The conversation that it was agreed in. */
  thread_id: field.id().optional(),
}
type Sent = Input<typeof ORDER>

/** The row of an item, and the card where a product of the catalogue was picked. */
function goodsOf(store: Store, { sku, product_id, variation_sku }: Sent['items'][number], products: OwnProduct[]) {
  if (!product_id) return { row: askedGoods(store, sku) }
  const product = products.find(({ record }) => record.id === product_id) ?? refuse(404, 'Товар не знайдено в каталозі')
  const card = cardToSell(product, variation_sku) ?? refuse(400, `Оберіть розмір товару «${product.record.name_uk}»`)
  return { row: askedGoods(store, card.sku), card }
}
type Goods = ReturnType<typeof goodsOf>

/** Of another ФОП's product only the article counts: this one's has its own name, picture and price. */
function lineOf({ store, now, user }: RouteCall, { row, card }: Goods, shopId: number) {
  const picked = card?.shop_id === shopId ? card : undefined
  const goods = soldAs(store, row, now, { shopId, user }, picked)
  return { ...goods, sku: row.id, channel_sku: picked && articleOf(picked) }
}

const listingShop = (call: RouteCall, goods: readonly Goods[]) =>
  permittedShops(call).find(({ id }) =>
    goods.every(({ row }) => cardsOf(call.store, row.id).some(({ shop_id }) => shop_id === id)),
  )

/** As buyers say it: «Київ, відділення №13», «Київ 13». A number alone may be that of a house: «буд. №5». */
function namesBranch(typed: string): boolean {
  const address = typed.replace(/[№#]/g, ' ')
  return branchNumberOf(cityIn(address), address) !== null
}

function deliveryOf({ np_place, address, delivery_option_name, instant }: Sent): Partial<NewOrder> {
  // The waybill's form reads the town and the branch from this text.
  const delivery_address = np_place ? `${np_place.city_name}, ${np_place.warehouse_name}` : address
  const named = delivery_option_name || (instant ? 'Самовивіз' : '')
  if (named && !np_place) return { delivery_option_name: named, delivery_address }
  const carrier = np_place ? 'nova_poshta' : carrierInAddress(address)
  const isBranch = carrier === 'other' && namesBranch(address)
  return { ...deliveryBy(isBranch ? 'nova_poshta' : carrier), delivery_address }
}

/** A field that was left at its "+380" names nobody. */
const phoneOf = (typed = '') => (typed.replace(/\D/g, '').length > 3 ? phoneToKeep(typed) : '')

export default [
  route('POST /api/manual/orders', { right: SELLERS, body: ORDER }, (call) => {
    const { store, user, body, at } = call
    const { customer, instant, pos, prepaid, payment_option } = body
    const products = ownProducts(store).filter(({ record }) => mayUseShop(user, record.shop_id))
    const records = products.map(({ record }) => record)
    const goods = body.items.map((item) => goodsOf(store, item, products))
    // Where none is named, the sale belongs to the one whose goods they are.
    const named = body.shop_id || sellingShopId(body.items, records) || call.shopId
    const shop = meantShop(call, named || listingShop(call, goods)?.id)
    const usual = body.items.map(({ qty }, place) => ({
      ...lineOf(call, goods[place] as Goods, shop.id),
      quantity: qty,
    }))
    const lines = usual.map((line, place) => ({ ...line, price: body.items[place]?.price ?? line.price }))
    const sum = totalOf(lines)
    // The sum to pay is rounded, never the discount: the counter has told the buyer that one.
    const amount_total = rounded(Math.max(0, sum - body.discount))
    if (prepaid > 0 && prepaid >= amount_total) refuse(400, 'Передоплата має бути меншою за суму замовлення')

    const known: NewOrder = {
      marketplace: pos ? 'pos' : 'manual',
      shop_id: shop.id,
      entered_by: user.id,
      // What is handed over at once has been paid to this ФОП: no rule gives its receipt to another.
      fulfill_manual: instant,
      is_handed_over: instant,
      status: pos ? 'paid' : instant ? 'delivered' : 'pending',
      client_first_name: customer?.first_name ?? '',
      client_last_name: customer?.last_name ?? '',
      phone: phoneOf(customer?.phone),
      ...deliveryOf(body),
      payment_option_name: payment_option || (instant ? 'Готівка' : PAYMENT_OPTIONS.cod),
      payment_status: instant ? 'paid' : '',
      // The seller says so, and can take it back when a transfer never comes.
      payment_reconciled: instant,
      packed_at: instant ? at : null,
      prepaid,
      // Lines keep their prices: receipts and documents show what the total lacks as the discount.
      amount_total,
      lines,
    }
    const chat_thread = body.thread_id && threadOfSale(store, body.thread_id, known)
    const order = arriveOrder(store, { ...known, ...(chat_thread && { chat_thread }) }, at)
    if (payment_option === PAYMENT_OPTIONS.prepay) receiveRest(store, order, 'marked', at)
    const less = totalOf(usual) - amount_total
    const done = `${instant ? 'Продаж' : 'Створено замовлення'} ${orderNoLabel(order)}`
    logAction(store, 'order', less > 0 ? `${done}, знижка ${shownSum(less)}` : done, at, shop.id)
    const untold_places = untoldPlaces(
      store,
      lines.map(({ sku }) => sku),
    )
    return playedAnswer({ id: order.id, untold_places }, customer, body.address)
  }),
]
