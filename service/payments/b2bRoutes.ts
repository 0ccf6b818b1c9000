import { mayUseShop } from '@/core/access'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { fulfillingShopId } from '@/orders/order'
import {
  addedRows,
  type B2bInvoiceDraft,
  type B2bItem,
  type B2bProduct,
  type B2bSeller,
  b2bTotals,
  type EdrLookupResult,
} from '@/payments/invoice'
import { isNoSkuKey } from '@/stock/stock'
import { dueOf } from '@/waybills/cashOnDelivery'
import { addDays, kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { rounded } from '../core/money'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import type { OrderFacts } from '../orders/orderFacts'
import { askedOrder } from '../orders/orderIndex'
import { askedShop, inForce, type ShopFacts, shippingShop } from '../shops/shopFacts'
import { goodsToSell } from '../stock/goodsToSell'
import { b2bInvoiceFile, issueB2bInvoice, sellerProblem } from './b2bFacts'
import { b2bInvoiceOf, b2bInvoicesOf, invoiceStatus, isPartInvoiced, isStillOwed } from './invoiceFacts'
import { lookUpFirm } from './registry'

const DAYS_TO_PAY = 5
const MOST_PRODUCTS = 12

/** An order's card has the same form as the list of invoices. */
const EITHER = ['invoices', 'orders'] as const

const CONTENT = {
  payer: field.object({
    name: field.filled(300, 'Вкажіть платника — назву юрособи або ФОП'),
    edrpou: field.text(20).default(''),
    address: field.text(300).default(''),
    iban: field.text(60).default(''),
  }),
  due_date: field.day().nullable().default(null),
  discount: field.amount().default(0),
  items: field.list(field.object({ name: field.text(400), qty: field.number(0, 1e6), price: field.amount() }), 200),
}

const sellerOf = ({ legal_name, name, edrpou, vat_payer }: ShopFacts): B2bSeller => ({
  name: legal_name ?? name,
  edrpou,
  vat_payer,
})
const blankDraft = (store: Store, now: Date): B2bInvoiceDraft => ({
  due_date: addDays(kyivDay(now), DAYS_TO_PAY),
  payers: [...store.b2bPayer.all()].sort((one, other) => other.id - one.id),
})
const goodsOf = ({ lines }: OrderFacts) => lines.map(({ name, quantity, price }) => ({ name, qty: quantity, price }))
const subtotalOf = (items: B2bItem[]) => b2bTotals({ items, discount: 0 }).subtotal
const askingFor = (sum: number, items: B2bItem[]) => ({
  items,
  discount: Math.max(0, rounded(subtotalOf(items) - sum)),
})
/** The goods that no paid invoice has named; where that leaves too little, all of them less what has come. */
function restOf(store: Store, order: OrderFacts) {
  const asked = b2bInvoicesOf(store, order).flatMap(({ content }) => content?.items ?? [])
  const paid = asked.map(({ qty, price }) => ({ quantity: qty, price }))
  const left = addedRows({ items: goodsOf(order) }, paid)
  const due = dueOf(order)
  return askingFor(due, subtotalOf(left) < due ? goodsOf(order) : left)
}

export default [
  route('GET /api/orders/:id/b2b-invoice', { right: 'orders' }, (call): B2bInvoiceDraft => {
    const { store, now, at } = call
    const order = askedOrder(call)
    // As on its receipt and its other papers.
    const shop = shippingShop(store, order)
    const known = b2bInvoiceOf(store, order)
    const isForPart = isPartInvoiced(store, order, at)
    const content = known && !isForPart && isStillOwed(known, order) ? known.content : undefined
    const goods = isForPart ? restOf(store, order) : askingFor(order.amount_total, goodsOf(order))
    const blank = blankDraft(store, now)
    const isExpired = known && invoiceStatus(store, known, at) === 'expired'
    return {
      ...blank,
      ...(content ?? { payer: known?.content?.payer, ...goods }),
      // Issued again with its old day, it would expire at once.
      ...(isExpired && { due_date: blank.due_date }),
      seller: shop && sellerOf(shop),
      seller_error: sellerProblem(shop),
      date: kyivDay((!isForPart && known?.created_at) || now),
    }
  }),
  route('POST /api/orders/:id/b2b-invoice', { right: 'orders', body: CONTENT }, (call) => {
    const { store, body, at } = call
    const order = askedOrder(call)
    if (isCanceledStatus(order.status)) refuse(409, 'Замовлення скасовано: рахунок за ним не виставляється')
    return b2bInvoiceFile(store, issueB2bInvoice(store, { shop_id: fulfillingShopId(order), order }, body, at))
  }),

  route(
    'GET /api/b2b-invoice/draft',
    { right: 'invoices' },
    ({ store, user, now }): B2bInvoiceDraft => ({
      ...blankDraft(store, now),
      sellers: store.shop
        .all()
        // A second cabinet without requisites of its own is the same seller once more.
        .filter(
          (shop) =>
            mayUseShop(user, shop.id) && (shop.iban || !shop.fop_parent_id || !mayUseShop(user, shop.fop_parent_id)),
        )
        .sort((one, other) => one.id - other.id)
        .map((shop) => inForce(store, shop))
        .map((shop) => ({ ...sellerOf(shop), shop_id: shop.id, error: sellerProblem(shop) })),
    }),
  ),
  route('POST /api/b2b-invoice', { right: 'invoices', body: { ...CONTENT, shop_id: field.id() } }, (call) => {
    const { shop_id, ...content } = call.body
    const shop = askedShop(call, shop_id)
    return b2bInvoiceFile(call.store, issueB2bInvoice(call.store, { shop_id: shop.id }, content, call.at))
  }),

  route('GET /api/b2b-invoice/products', { right: EITHER, query: { q: field.text(400).default('') } }, (call) => {
    const items = goodsToSell(call, call.query.q, MOST_PRODUCTS).map(
      ({ row, name, price, image_url }): B2bProduct => ({
        name,
        sku: isNoSkuKey(row.id) ? null : row.id,
        price: price || null,
        image: image_url || null,
      }),
    )
    return { items }
  }),
  route('GET /api/edr/:code', { right: EITHER }, ({ params }): EdrLookupResult => lookUpFirm(params.code ?? '')),
  route('DELETE /api/b2b-payers/:id', { right: EITHER }, ({ store, params }) => {
    store.b2bPayer.remove(Number(params.id))
  }),
]
