import type { PublicStorefront, StorefrontItem } from '@/catalogue/storefront'
import { splitName } from '@/core/personName'
import { carrierInAddress, isPickup } from '@/core/vocab/carriers'
import { PAYMENT_OPTIONS } from '@/core/vocab/payments'
import type { Store } from '../core/facts'
import { field, type Input } from '../core/fields'
import { sumOf } from '../core/money'
import { playedAnswer } from '../core/played'
import { type PublicCall, refuse, route } from '../core/route'
import { wholePhone } from '../crm/customerFacts'
import { freeStock } from '../dropship/offeredGoods'
import { noteForm, orderOfForm } from '../orders/filledForms'
import { arriveOrder, deliveryBy, type OrderFacts } from '../orders/orderFacts'
import { sumToPay } from '../payments/askable'
import { orderPaymentUrl } from '../payments/invoiceFacts'
import { acquirerOf } from '../shops/shopFacts'
import { piecesField } from '../stock/asked'
import { isOnOrder, type ListingFacts } from '../stock/cardFacts'
import { cardToSell, lineOfCard, type OwnProduct, ownProducts } from './ownProducts'
import { storefrontOf, TEMPLATES } from './storefrontFacts'

const NOT_FOUND = 'Вітрину не знайдено'
const ITEM = field.object({ product_id: field.id(), variation_sku: field.text().default(''), qty: piecesField })
const ORDER = {
  customer: field.object({ first_name: field.text().default(''), phone: field.filled(40, 'Вкажіть телефон') }),
  address: field.text(500).default(''),
  items: field.list(ITEM, 100).min(1, 'Оберіть товари'),
  /** Names the filled form; none from a page that was opened earlier. */
  form_key: field.text(64).default(''),
}

function askedStorefront({ openCode, params }: PublicCall) {
  const { store, target } = openCode('storefront', params.slug?.toLowerCase()) ?? refuse(404, NOT_FOUND)
  const shop = store.shop.get(target) ?? refuse(404, NOT_FOUND)
  const products = ownProducts(store)
    .filter(({ record }) => record.shop_id === shop.id)
    .map(priced)
    .filter(({ cards }) => cards.length > 0)
  return { store, shop, products, settings: storefrontOf(store, shop.id) }
}

/** A file of goods, or a new size, may have no price: until the seller names one, it could be ordered for nothing. */
function priced({ record, cards }: OwnProduct): OwnProduct {
  const isPriced = (_: unknown, place: number) => (cards[place]?.price ?? 0) > 0
  return { record: { ...record, variations: record.variations.filter(isPriced) }, cards: cards.filter(isPriced) }
}

/** What nobody counts is not sold here. */
function countedStock(store: Store) {
  const { qtyToOrder, hold } = freeStock(store)
  const leftOf = (card: ListingFacts) => {
    const row = store.stock.get(card.sku)
    return row && (row.qty !== null || isOnOrder(store, row)) ? qtyToOrder(row) : 0
  }
  return { leftOf, hold }
}

/** Names each field that a buyer may know: the costs lie right beside them. */
function itemOf({ record, cards }: OwnProduct, { leftOf }: ReturnType<typeof countedStock>): StorefrontItem {
  const { id, name_uk, name_ru, images, image_url, price } = record
  const left = cards.map(leftOf)
  const variations = record.variations.map(({ sku, size, price }, at) => ({ sku, size, qty: left[at] ?? 0, price }))
  return { id, name_uk, name_ru, images, image_url, price, qty: sumOf(left, (qty) => qty), variations }
}

/** At the store's prices, and never more than is there. */
function linesOf(store: Store, products: readonly OwnProduct[], items: Input<typeof ORDER>['items']) {
  const stock = countedStock(store)
  return items.map(({ product_id, variation_sku, qty }) => {
    const product = products.find(({ record }) => record.id === product_id)
    if (!product) return refuse(409, 'Одного з товарів уже немає у продажу')
    const card =
      cardToSell(product, variation_sku) ?? refuse(409, `«${product.record.name_uk}»: цього розміру вже немає`)
    const left = stock.leftOf(card)
    if (qty > left) refuse(409, `«${card.name}» — ${left > 0 ? `лишилось тільки ${left} шт` : 'вже немає в наявності'}`)
    // A kit takes pieces that are also sold alone.
    stock.hold({ sku: card.sku, qty })
    return lineOfCard(card, qty)
  })
}

/** The checkout asks for a branch of Nova Poshta, whose lockers stand in Rozetka's shops too. */
function deliveryAsked(address: string) {
  if (!address || isPickup({ delivery_address: address })) return {}
  const named = carrierInAddress(address)
  return deliveryBy(named === 'ukrposhta' || named === 'meest' ? named : 'nova_poshta')
}

export default [
  route('GET /api/storefront/:slug', { right: 'public' }, (call): PublicStorefront => {
    const { store, shop, products, settings } = askedStorefront(call)
    const stock = countedStock(store)
    return {
      shop_name: shop.name,
      theme: TEMPLATES.find(({ key }) => key === settings.template)?.theme,
      knows_forms: true,
      items: products.map((product) => itemOf(product, stock)).filter(({ qty }) => qty > 0 || !settings.hide_oos),
    }
  }),
  route('POST /api/storefront/:slug/order', { right: 'public', body: ORDER }, (call) => {
    const { body, origin, at } = call
    const { store, shop, products, settings } = askedStorefront(call)
    const phone = wholePhone(body.customer.phone)
    // One field asks for the whole name, and browsers fill it in so.
    const buyer = { ...splitName(body.customer.first_name), phone }
    const provider = shop.acquire_provider && !settings.takes_no_cards ? acquirerOf(shop) : null
    const payPage = (order: OrderFacts) =>
      provider && sumToPay(order) > 0
        ? orderPaymentUrl(store, order, { origin, at, provider, backTo: `/s/${settings.slug}` })
        : undefined
    const form = { id: `shop ${shop.id} ${body.form_key}`, goods: JSON.stringify(body.items) }
    const earlier = body.form_key && orderOfForm(store, { ...form, buyer, delivery_address: body.address }, at)
    if (earlier) return { ok: true, pay_url: payPage(earlier) }
    const lines = linesOf(store, products, body.items)
    const order = arriveOrder(
      store,
      {
        marketplace: 'manual',
        shop_id: shop.id,
        status: 'pending',
        client_first_name: buyer.first_name,
        client_last_name: buyer.last_name,
        phone,
        ...deliveryAsked(body.address),
        delivery_address: body.address,
        payment_option_name: provider ? 'Оплата карткою' : PAYMENT_OPTIONS.cod,
        payment_status: provider ? 'unpaid' : '',
        lines,
      },
      at,
    )
    if (body.form_key) noteForm(store, form, order)
    return playedAnswer({ ok: true, pay_url: payPage(order) }, body.customer, body.address)
  }),
]
