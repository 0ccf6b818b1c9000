/*
 * Serves the suppliers of raw materials: their list and cards, creation, renaming, removal and
 * payments. The sums come from accountWith, which supplierDetails merges with the stored record,
 * while the handlers add the checks that must pass before a write. A supplier may also have a
 * counterpart among the sellers of goods, so renaming and removal look at both sides.
 */
import { plainText } from '@/core/search'
import { isAwaited, type ProductionSupplierDetails, type SupplierContacts } from '@/production/records'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { rounded, shownSum, sumOf } from '../core/money'
import { refuse, route } from '../core/route'
import { byName, newestFirst, optionalId, optionalText, RIGHT, STOCK_RIGHT } from './asked'
import {
  accountWith,
  askedPurchase,
  askedSupplier,
  namedSo,
  payPurchase,
  recordPayment,
  sellerOfGoods,
} from './purchaseFacts'

const SUPPLIER = {
  name: field.filled(200, 'Потрібна назва'),
  phone: optionalText(40),
  email: optionalText(254),
  note: optionalText(1_000),
}

function supplierDetails(store: Store, supplier: SupplierContacts & { id: number }): ProductionSupplierDetails {
  // The raw part is kept out of the answer; only the removal route below reads it.
  const { purchases, payments, raw: _raw, ...sums } = accountWith(store, supplier.id)
  const lists = { purchase_orders: newestFirst(purchases), payments: newestFirst(payments) }
  return { ...supplier, ...sums, ...lists, po_count: purchases.length }
}

function refuseTakenName(store: Store, name: string, ownId?: number) {
  // Names are compared in their plainText form. A new supplier passes no ownId, so it is checked
  // against every row, while a renamed one skips itself.
  if (store.rawSupplier.all().some((one) => one.id !== ownId && plainText(one.name) === plainText(name)))
    refuse(409, 'Постачальник з такою назвою вже є')
}

export default [
  /** One supplier's advance settles nothing with another. */
  route('GET /api/production/suppliers', RIGHT, ({ store }) => {
    const items = byName(store.rawSupplier.all()).map((supplier) => {
      const { purchase_orders, payments, ...record } = supplierDetails(store, supplier)
      return record
    })
    // Debts of 500 and -200 make 500 here, not 300.
    return { items, total_debt: sumOf(items, ({ debt }) => Math.max(0, debt)) }
  }),
  route('POST /api/production/suppliers', { ...RIGHT, body: SUPPLIER }, ({ store, body }) => {
    refuseTakenName(store, body.name)
    return store.rawSupplier.put({ ...body, id: store.rawSupplier.nextId() })
  }),
  route('GET /api/production/suppliers/:id', RIGHT, ({ store, params }) =>
    supplierDetails(store, askedSupplier(store, params.id)),
  ),
  route('PATCH /api/production/suppliers/:id', { ...RIGHT, body: SUPPLIER }, ({ store, params, body }) => {
    const { id, name } = askedSupplier(store, params.id)
    // Older ones may differ from another in nothing but their quotation marks.
    if (body.name !== name) refuseTakenName(store, body.name, id)
    // The counterpart takes the new name too, unless another seller of goods already bears it.
    // This check comes before both writes, so a refused rename leaves both records as they were.
    const seller = sellerOfGoods(store, id)
    const other = namedSo(store.supplier.all(), body.name)
    if (seller && other && other.id !== seller.id)
      refuse(409, 'У розрахунках за товари вже є інший постачальник з такою назвою')
    if (seller) store.supplier.put({ ...seller, name: body.name })
    return store.rawSupplier.put({ ...body, id })
  }),
  route('DELETE /api/production/suppliers/:id', STOCK_RIGHT, ({ store, params }) => {
    const { id, name } = askedSupplier(store, params.id)
    const { purchases, debt, raw } = accountWith(store, id)
    const awaited = purchases.find(isAwaited)
    if (awaited) refuse(409, `Закупка #${awaited.id} ще очікується — спершу прийміть або скасуйте її`)
    // This is the raw materials' own balance, while debt is that of the whole account. If 500 is
    // unpaid here but the whole debt is 0, neither of the next two refusals fits and the third one
    // stops the removal. Only a balance of exactly 0 gets through.
    const unpaid = rounded(raw.billed - raw.paid)
    if (unpaid > 0 && debt > 0) refuse(409, `Постачальнику лишився борг ${shownSum(debt)} — спершу запишіть оплату`)
    if (unpaid < 0 && debt < 0)
      refuse(409, `Постачальнику сплачено наперед ${shownSum(-debt)} — спершу закрийте цю переплату`)
    if (unpaid !== 0) refuse(409, 'Сировину й товари оплачено разом: без нього розрахунки за товари не зійдуться')
    // The name is written into the purchases before the supplier goes, since afterwards there is
    // no record to read it from.
    for (const purchase of store.rawPurchase.where('supplier_id', id))
      store.rawPurchase.put({ ...purchase, supplier_name: name })
    store.rawSupplier.remove(id)
  }),
  route(
    'POST /api/production/suppliers/:id/payments',
    { ...RIGHT, body: { amount: field.number(0.01, 1e9), po_id: optionalId() } },
    ({ store, params, body: { amount, po_id }, at }) => {
      const { id } = askedSupplier(store, params.id)
      // Without a purchase the payment is recorded for the supplier as a whole.
      if (po_id === null) return recordPayment(store, id, null, amount, at)
      const purchase = askedPurchase(store, po_id)
      if (purchase.supplier_id !== id) refuse(409, 'Це закупка іншого постачальника')
      return payPurchase(store, purchase, at, amount)
    },
  ),
  route('DELETE /api/production/payments/:id', STOCK_RIGHT, ({ store, params }) => {
    const payment = store.rawPayment.get(Number(params.id)) ?? refuse(404, 'Оплату не знайдено')
    store.rawPayment.remove(payment.id)
  }),
]
