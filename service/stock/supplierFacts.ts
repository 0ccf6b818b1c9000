import { addDays, dayStart, kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { rounded, splitSum } from '../core/money'
import { refuse } from '../core/refusal'
import { namedSo, rawBalanceOf } from '../production/purchaseFacts'
import { askedGoods } from './asked'
import { activeBatches, type BatchPart, partsToGiveBack, piecesOf } from './batchFacts'
import { goodsAccountOf, type ReceiptLineFacts, type SupplierFacts, type SupplierReceiptFacts } from './goodsAccount'
import { isUsedUp, recallBatch, receiveBatch, removeBatch } from './purchases'
import { rowNow, rowOf, type StockFacts } from './stockFacts'

/** The seller's own day may be one ahead of Kyiv's. */
export function refuseFuture(day: string, now: Date) {
  if (day > addDays(kyivDay(now), 1)) refuse(400, 'Дата не може бути в майбутньому')
}

/** The supplier of this name; one who is new is entered. */
export const supplierNamed = (store: Store, name: string): SupplierFacts =>
  namedSo(store.supplier.all(), name) ?? store.supplier.put({ id: store.supplier.nextId(), name: name.trim() })

export const costWithDelivery = ({ qty, price, delivery }: Pick<ReceiptLineFacts, 'qty' | 'price' | 'delivery'>) =>
  price + delivery / qty

/** Goods and raw material of one supplier are one debt, here and in the production. */
export function balanceOf(store: Store, supplier: SupplierFacts) {
  const goods = goodsAccountOf(store, supplier)
  const raw = rawBalanceOf(store, supplier.name)
  const [billed, paid] = [rounded(goods.billed + raw.billed), rounded(goods.paid + raw.paid)]
  return { ...goods, billed, paid, debt: rounded(billed - paid), raw_purchases: raw.count }
}

interface NewReceipt {
  supplier_name: string
  doc_no: string | null
  doc_date: string
  delivery_cost: number
  /** `unit_cost` without the delivery; 0 = no price. */
  lines: readonly { sku: string; qty: number; unit_cost: number }[]
}
/** The goods come into stock, a batch for each line; the delivery is spread by their value, or by pieces where none has one. */
export function postReceipt(
  store: Store,
  { supplier_name, lines, ...head }: NewReceipt,
  at: string,
): SupplierReceiptFacts {
  const id = store.supplierReceipt.nextId()
  const supplier = supplierNamed(store, supplier_name)
  const delivery_cost = rounded(head.delivery_cost)
  const isPriced = lines.some(({ unit_cost }) => unit_cost > 0)
  const shares = splitSum(
    delivery_cost,
    lines.map(({ qty, unit_cost }) => qty * (isPriced ? unit_cost : 1)),
  )
  const notes = `${supplier.name}, накладна${head.doc_no ? ` № ${head.doc_no}` : ''}`
  const purchased_at = head.doc_date === kyivDay(at) ? at : dayStart(head.doc_date)
  const posted = lines.map(({ sku, qty, unit_cost: price }, place): ReceiptLineFacts => {
    const row = askedGoods(store, sku)
    const line = { sku: row.id, name: row.name, qty, price, delivery: shares[place] ?? 0 }
    // A line without a price takes the row's present cost, not the bare delivery.
    const unit_cost = price > 0 ? costWithDelivery(line) : null
    const purchase = { qty, unit_cost, notes, purchased_at, receipt_id: id }
    const moved = receiveBatch(store, row.id, purchase, { at, source: 'manual_topup', note: notes })
    return { ...line, batch: moved?.added[0]?.id ?? 0 }
  })
  return store.supplierReceipt.put({
    ...head,
    id,
    supplier_id: supplier.id,
    status: 'posted',
    delivery_cost,
    lines: posted,
  })
}

/** The row that has a line's goods: with another article they took their batch along. */
const rowOfLine = (store: Store, { sku, batch }: ReceiptLineFacts) =>
  [rowNow(store, sku), rowOf(store, sku)].find((row) => row?.batches.some(({ id }) => id === batch))
export const batchOfLine = (store: Store, line: ReceiptLineFacts) =>
  rowOfLine(store, line)?.batches.find(({ id }) => id === line.batch)

/** The reason that somebody gives for writing pieces off. */
const TO_SUPPLIER = /^поверн\S*$|поверн.*постач|постач.*поверн/i
export const isToSupplier = (reason?: string | null) => TO_SUPPLIER.test(reason?.trim() ?? '')
/** Where so many pieces are from that go back to their supplier, the latest first; nothing where none has brought them. */
export function partsToReturn({ batches }: StockFacts, qty: number, reason: string): BatchPart[] {
  const brought = activeBatches(batches).filter(({ receipt_id }) => isToSupplier(reason) && receipt_id)
  const held = brought.map(({ id, qty_remaining }) => ({ batch: id, qty: qty_remaining }))
  const parts = partsToGiveBack(held, qty).map((part) => ({ ...part, qty: -part.qty }))
  return piecesOf(parts) === qty ? parts : []
}
/** He is owed for them no longer. */
export function noteReturn(store: Store, { batches }: StockFacts, { batch, qty }: BatchPart) {
  const receipt = store.supplierReceipt.get(batches.find(({ id }) => id === batch)?.receipt_id ?? 0)
  const lines = receipt?.lines.map((line) =>
    line.batch === batch ? { ...line, returned: (line.returned ?? 0) + qty } : line,
  )
  if (receipt && lines) store.supplierReceipt.put({ ...receipt, lines })
}

/** Whoever has ordered some of its goods gets others, or waits for them; what went back to the supplier is settled. */
export function cancelReceipt(store: Store, receipt: SupplierReceiptFacts, at: string) {
  const note = `Скасовано накладну${receipt.doc_no ? ` № ${receipt.doc_no}` : ''}`
  for (const line of receipt.lines.toReversed()) {
    const { sku, qty, batch, returned = 0 } = line
    const known = rowOfLine(store, line)
    if (!known || isUsedUp(store, known, batch))
      return refuse(
        409,
        `${sku} з цієї накладної вже пішов у виробництво чи обʼєднаний з іншим товаром, тож скасувати її не можна. Що лишилось, спишіть із партії з причиною «повернення постачальнику»: борг зменшиться`,
      )
    const row = recallBatch(store, known, batch, returned)
    removeBatch(store, row, { batch, qty: qty - returned }, { at, source: 'manual_edit', note })
  }
  store.supplierReceipt.put({ ...receipt, status: 'canceled' })
}
