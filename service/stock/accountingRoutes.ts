import { maySeeCosts } from '@/core/access'
import type {
  PostedReceipt,
  SupplierCardRecord,
  SupplierList,
  SupplierReceiptRecord,
  SupplierRecord,
} from '@/stock/accounting'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { rounded, roundedRate } from '../core/money'
import { playedAnswer } from '../core/played'
import { refuse } from '../core/refusal'
import { type RouteCall, route } from '../core/route'
import { piecesField, skuField } from './asked'
import { goodsSum, receiptSum, type SupplierFacts, type SupplierReceiptFacts } from './goodsAccount'
import {
  balanceOf,
  batchOfLine,
  cancelReceipt,
  costWithDelivery,
  postReceipt,
  refuseFuture,
  supplierNamed,
} from './supplierFacts'

type Call = Pick<RouteCall<unknown, unknown>, 'store' | 'user'>
/** What suppliers are paid tells what the goods cost. */
const shown = ({ user }: Call, sum: number) => (maySeeCosts(user) ? rounded(sum) : null)
const shownRate = ({ user }: Call, price: number) => (maySeeCosts(user) ? roundedRate(price) : null)

const askedSupplier = (store: Store, id: string | undefined) =>
  store.supplier.get(Number(id)) ?? refuse(404, 'Постачальника не знайдено')
const askedReceipt = (store: Store, id: string | undefined) =>
  store.supplierReceipt.get(Number(id)) ?? refuse(404, 'Накладну не знайдено')

function receiptRecord(call: Call, receipt: SupplierReceiptFacts): SupplierReceiptRecord {
  const { id, doc_no, doc_date, status, lines, delivery_cost, supplier_id } = receipt
  return {
    id,
    doc_no,
    doc_date,
    status,
    supplier: call.store.supplier.get(supplier_id)?.name ?? '',
    lines: lines.length,
    total: shown(call, goodsSum(receipt)),
    delivery_cost: shown(call, delivery_cost),
    sum: shown(call, receiptSum(receipt)),
  }
}
const latestFirst = (call: Call, receipts: readonly SupplierReceiptFacts[]) =>
  [...receipts]
    .sort((a, b) => b.doc_date.localeCompare(a.doc_date) || b.id - a.id)
    .map((one) => receiptRecord(call, one))

function supplierRecord(call: Call, supplier: SupplierFacts): SupplierRecord {
  const { receipts, debt } = balanceOf(call.store, supplier)
  const days = receipts.map(({ doc_date }) => doc_date).sort()
  const { id, name } = supplier
  return { id, name, receipts: receipts.length, last_receipt: days.at(-1) ?? '', debt: shown(call, debt) }
}

export default [
  /** Those who are owed most come first. One's prepayment settles nothing with another. */
  route('GET /api/accounting/suppliers', { right: 'stock' }, (call): SupplierList => {
    const items = call.store.supplier
      .all()
      .map((supplier) => supplierRecord(call, supplier))
      .sort((a, b) => (b.debt ?? 0) - (a.debt ?? 0) || a.name.localeCompare(b.name, 'uk'))
    return {
      items,
      total_debt: shown(
        call,
        items.reduce((sum, { debt }) => sum + Math.max(0, debt ?? 0), 0),
      ),
    }
  }),
  route('GET /api/accounting/suppliers/:id', { right: 'stock' }, (call): SupplierCardRecord => {
    const supplier = askedSupplier(call.store, call.params.id)
    const { billed, paid, payments, raw_purchases } = balanceOf(call.store, supplier)
    return {
      ...supplierRecord(call, supplier),
      billed: shown(call, billed),
      paid: shown(call, paid),
      raw_purchases,
      receipts_list: latestFirst(call, call.store.supplierReceipt.where('supplier_id', supplier.id)),
      payments: payments.map(({ id, amount, paid_at, note }) => ({ id, amount: shown(call, amount), paid_at, note })),
    }
  }),
  route(
    'POST /api/accounting/suppliers/:id/payments',
    {
      right: 'stock_edit',
      body: { amount: field.number(0.01, 1e9), paid_at: field.day(), note: field.maybe(field.text(300)) },
    },
    ({ store, now, at, params, body: { amount, paid_at, note } }) => {
      const supplier = askedSupplier(store, params.id)
      refuseFuture(paid_at, now)
      const id = store.supplierPayment.nextId()
      store.supplierPayment.put({ id, supplier_id: supplier.id, amount: rounded(amount), paid_at, note: note ?? null })
      logAction(store, 'stock', `Записано оплату постачальнику «${supplier.name}»`, at)
    },
  ),
  route('DELETE /api/accounting/payments/:id', { right: 'stock_edit' }, ({ store, at, params }) => {
    const payment = store.supplierPayment.get(Number(params.id)) ?? refuse(404, 'Оплату не знайдено')
    store.supplierPayment.remove(payment.id)
    logAction(store, 'stock', `Видалено оплату постачальнику «${store.supplier.get(payment.supplier_id)?.name}»`, at)
  }),

  route('GET /api/accounting/receipts', { right: 'stock' }, (call) => ({
    items: latestFirst(call, call.store.supplierReceipt.all()),
  })),
  route('GET /api/accounting/receipts/:id', { right: 'stock' }, (call): SupplierReceiptRecord => {
    const receipt = askedReceipt(call.store, call.params.id)
    const items = receipt.lines.map((line) => {
      const { sku, name, qty, price, returned = 0 } = line
      const batch = batchOfLine(call.store, line)
      const sold = batch ? qty - batch.qty_remaining - (batch.superseded ?? 0) - returned : 0
      return {
        sku,
        name,
        qty,
        sold,
        returned,
        price: shownRate(call, price),
        unit_cost: shownRate(call, costWithDelivery(line)),
      }
    })
    return { ...receiptRecord(call, receipt), items }
  }),
  route(
    'POST /api/accounting/receipts',
    {
      right: 'stock_edit',
      body: {
        supplier_name: field.filled(200, 'Вкажіть постачальника'),
        doc_no: field.maybe(field.text(60)),
        doc_date: field.day(),
        delivery_cost: field.amount().default(0),
        lines: field.list(field.object({ sku: skuField, qty: piecesField, unit_cost: field.amount().default(0) }), 300),
      },
    },
    (call) => {
      const { store, now, at, body } = call
      if (body.lines.length === 0) refuse(400, 'Додайте хоча б один товар')
      refuseFuture(body.doc_date, now)
      const receipt = postReceipt(store, { ...body, doc_no: body.doc_no ?? null }, at)
      const { lines, total, delivery_cost, supplier } = receiptRecord(call, receipt)
      const { debt } = supplierRecord(call, supplierNamed(store, supplier))
      logAction(store, 'stock', `Проведено накладну від «${supplier}», ${lines} поз.`, at)
      const posted: PostedReceipt = { lines, total, delivery_cost, supplier, debt }
      return playedAnswer(posted, ...receipt.lines.map(({ sku }) => store.stock.get(sku)?.ttn_name ?? ''))
    },
  ),
  route('POST /api/accounting/receipts/:id/cancel', { right: 'stock_edit' }, (call) => {
    const { store, at, params } = call
    const receipt = askedReceipt(store, params.id)
    if (receipt.status === 'canceled') refuse(409, 'Накладну вже скасовано')
    cancelReceipt(store, receipt, at)
    logAction(store, 'stock', `Скасовано накладну від «${receiptRecord(call, receipt).supplier}»`, at)
  }),
]
