import { normKey } from '@/core/format'
import { plainText } from '@/core/search'
import {
  isAwaited,
  type PurchaseOrderLineRecord,
  type PurchaseOrderRecord,
  type SupplierContacts,
  type SupplierPaymentRecord,
} from '@/production/records'
import { kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { rounded, splitSum, sumOf } from '../core/money'
import { refuse } from '../core/refusal'
import { goodsAccountOf } from '../stock/goodsAccount'
import { askedMaterial, moveMaterial, roundedQty } from './materialFacts'

interface LineFacts extends Omit<PurchaseOrderLineRecord, 'qty_remaining'> {
  material_id: number
  /** The whole line's share of the extra costs. */
  extra: number
}
/** It keeps the names of its supplier and materials, which may be deleted once it is settled. */
interface PurchaseFacts extends Pick<PurchaseOrderRecord, 'id' | 'status' | 'supplier_name' | 'extra_cost' | 'note'> {
  supplier_id: number | null
  items: LineFacts[]
}
interface ArrivalFacts {
  id: number
  po_id: number
  day: string
  sku: string
  /** With its unit. */
  name: string
  qty: number
  price: number
  /** Its share of the purchase's extra costs. */
  delivery: number
}
declare module '../core/facts' {
  interface Facts {
    rawSupplier: SupplierContacts & { id: number }
    rawPurchase: PurchaseFacts
    /** What has come of a purchase, and when. */
    rawArrival: ArrivalFacts
    rawPayment: SupplierPaymentRecord & { supplier_id: number | null }
  }
}

export const askedSupplier = (store: Store, id: unknown) =>
  store.rawSupplier.get(Number(id)) ?? refuse(404, 'Постачальника не знайдено')
export const askedPurchase = (store: Store, id: unknown) =>
  store.rawPurchase.get(Number(id)) ?? refuse(404, 'Закупку не знайдено')
export function awaitedPurchase(store: Store, id: unknown) {
  const purchase = askedPurchase(store, id)
  if (!isAwaited(purchase)) refuse(409, `Закупку вже ${purchase.status === 'received' ? 'прийнято' : 'скасовано'}`)
  return purchase
}

const remainingOf = (line: LineFacts) => roundedQty(line.qty_ordered - line.qty_received)
const landedCost = (line: LineFacts) => line.unit_price + line.extra / line.qty_ordered
const goodsTotal = ({ items }: PurchaseFacts) => sumOf(items, (line) => line.qty_ordered * line.unit_price)
const totalCost = (purchase: PurchaseFacts) => rounded(goodsTotal(purchase) + purchase.extra_cost)
/** Of a cancelled purchase, only what had been received is owed. */
const billedFor = (purchase: PurchaseFacts) =>
  purchase.status === 'canceled'
    ? sumOf(purchase.items, (line) => line.qty_received * landedCost(line))
    : totalCost(purchase)

const paidFor = (store: Store, purchase: PurchaseFacts) =>
  sumOf(store.rawPayment.where('po_id', purchase.id), (payment) => payment.amount)

/** The same supplier in the stock's accounting: with his raw material it is one debt, whichever screen pays it. */
export function sellerOfGoods(store: Store, supplierId: number) {
  const supplier = store.rawSupplier.get(supplierId)
  const seller = supplier && namedSo(store.supplier.all(), supplier.name)
  return seller && namedSo(store.rawSupplier.all(), seller.name)?.id === supplierId ? seller : undefined
}
function goodsAccountWith(store: Store, supplierId: number) {
  const seller = sellerOfGoods(store, supplierId)
  return seller ? goodsAccountOf(store, seller) : { billed: 0, paid: 0 }
}

/**
 * Debts are never stored. A purchase is paid by its own payments; general ones, and what was paid beyond a purchase or
 * beyond the goods, settle the oldest debts first. `raw`: without the goods.
 */
export function accountWith(store: Store, supplierId: number) {
  const purchases = store.rawPurchase.where('supplier_id', supplierId).toSorted((a, b) => a.id - b.id)
  const payments = store.rawPayment.where('supplier_id', supplierId)
  const raw = { billed: sumOf(purchases, billedFor), paid: sumOf(payments, (payment) => payment.amount) }
  const goods = goodsAccountWith(store, supplierId)
  const [billed, paid] = [rounded(raw.billed + goods.billed), rounded(raw.paid + goods.paid)]
  const ownPart = (purchase: PurchaseFacts) => Math.min(paidFor(store, purchase), billedFor(purchase))
  let free = raw.paid - sumOf(purchases, ownPart) + Math.max(0, goods.paid - goods.billed)
  const records = purchases.map((purchase) => {
    const share = Math.min(free, billedFor(purchase) - ownPart(purchase))
    free -= share
    return recordOf(store, purchase, ownPart(purchase) + share)
  })
  return { purchases: records, payments, raw, billed, paid, debt: rounded(billed - paid) }
}

function recordOf(store: Store, purchase: PurchaseFacts, paid: number): PurchaseOrderRecord {
  const total_cost = totalCost(purchase)
  return {
    ...purchase,
    supplier_name: store.rawSupplier.get(purchase.supplier_id ?? 0)?.name ?? purchase.supplier_name,
    goods_total: goodsTotal(purchase),
    total_cost,
    paid: rounded(paid),
    debt: purchase.status === 'canceled' ? 0 : rounded(total_cost - paid),
    items: purchase.items.map((line) => ({ ...line, qty_remaining: remainingOf(line) })),
  }
}

/** The records of all purchases that are made with this supplier, or without any. */
export const purchasesWith = (store: Store, supplierId: number | null): PurchaseOrderRecord[] =>
  supplierId === null
    ? store.rawPurchase.where('supplier_id', null).map((one) => recordOf(store, one, paidFor(store, one)))
    : accountWith(store, supplierId).purchases

export const purchaseRecord = (store: Store, purchase: PurchaseFacts): PurchaseOrderRecord =>
  purchasesWith(store, purchase.supplier_id).find(({ id }) => id === purchase.id) ?? recordOf(store, purchase, 0)

/** Older records may differ in nothing but their quotation marks: the one that is written the same way goes first. */
export function namedSo<One extends { name: string }>(all: readonly One[], name: string): One | undefined {
  const findBy = (keyOf: (text: string) => string) => {
    const key = keyOf(name)
    return all.find((one) => keyOf(one.name) === key)
  }
  return findBy(normKey) ?? findBy(plainText)
}

/** For the stock's accounting, which knows a supplier by name. Each account belongs to one of its suppliers. */
export function rawBalanceOf(store: Store, name: string) {
  const accounts = store.rawSupplier
    .all()
    .filter((one) => plainText(one.name) === plainText(name) && namedSo(store.supplier.all(), one.name)?.name === name)
    .map(({ id }) => accountWith(store, id))
  const purchases = accounts.flatMap((account) => account.purchases)
  return {
    count: purchases.filter(({ status }) => status !== 'canceled').length,
    billed: sumOf(accounts, ({ raw }) => raw.billed),
    paid: sumOf(accounts, ({ raw }) => raw.paid),
  }
}

interface NewPurchase {
  supplier_id: number | null
  extra_cost: number
  note: string | null
  items: readonly { material_id: number; qty_ordered: number; unit_price: number }[]
}
/** The extra costs are spread by the lines' value, or by their quantities where nothing has a price. */
export function orderPurchase(store: Store, { items: lines, ...head }: NewPurchase): PurchaseFacts {
  if (lines.length === 0) refuse(400, 'Додай хоч одну позицію')
  const extra_cost = rounded(head.extra_cost)
  const isPriced = lines.some((line) => line.unit_price > 0)
  const weights = lines.map((line) => line.qty_ordered * (isPriced ? line.unit_price : 1))
  const shares = splitSum(extra_cost, weights)
  const items = lines.map((line, place): LineFacts => {
    const { code, name, unit } = askedMaterial(store, line.material_id)
    const amounts = { qty_ordered: roundedQty(line.qty_ordered), qty_received: 0, extra: shares[place] ?? 0 }
    return { ...line, ...amounts, id: place + 1, material_code: code, material_name: name, unit }
  })
  const supplier_name = head.supplier_id === null ? null : askedSupplier(store, head.supplier_id).name
  return store.rawPurchase.put({
    ...head,
    id: store.rawPurchase.nextId(),
    status: 'open',
    supplier_name,
    extra_cost,
    items,
  })
}

/** Without `arrived`, all that remains. */
export function receivePurchase(
  store: Store,
  purchase: PurchaseFacts,
  at: string,
  arrived?: readonly { item_id: number; qty: number }[],
) {
  if (arrived?.length === 0) refuse(400, 'Вкажи скільки приймаєш')
  if (arrived?.some(({ item_id }) => !purchase.items.some(({ id }) => id === item_id)))
    refuse(404, 'Такої позиції в закупці немає')
  const items = purchase.items.map((line) => {
    const remaining = remainingOf(line)
    const qty = arrived
      ? roundedQty(arrived.reduce((sum, one) => (one.item_id === line.id ? sum + one.qty : sum), 0))
      : remaining
    if (qty > remaining)
      refuse(
        409,
        `${line.material_code}: лишилось прийняти ${remaining.toLocaleString('uk-UA')} ${line.unit}, не більше`,
      )
    const material = askedMaterial(store, line.material_id)
    // Without a price it costs what it does: the bare delivery would make all of it cheaper.
    const cost = line.unit_price > 0 || material.avg_cost === 0 ? landedCost(line) : undefined
    if (qty > 0) {
      moveMaterial(store, material, qty, cost)
      store.rawArrival.put({
        id: store.rawArrival.nextId(),
        po_id: purchase.id,
        day: kyivDay(at),
        sku: line.material_code,
        name: `${line.material_name}, ${line.unit}`,
        qty,
        price: line.unit_price,
        delivery: rounded((line.extra * qty) / line.qty_ordered),
      })
    }
    return { ...line, qty_received: roundedQty(line.qty_received + qty) }
  })
  const status = items.some((line) => remainingOf(line) > 0) ? 'partial' : 'received'
  return store.rawPurchase.put({ ...purchase, items, status })
}

export const cancelPurchase = (store: Store, purchase: PurchaseFacts) =>
  store.rawPurchase.put({ ...purchase, status: 'canceled' })

export const recordPayment = (
  store: Store,
  supplier_id: number | null,
  po_id: number | null,
  amount: number,
  at: string,
) =>
  store.rawPayment.put({
    id: store.rawPayment.nextId(),
    supplier_id,
    po_id,
    amount: rounded(amount),
    paid_at: kyivDay(at),
  })

/** Without `amount`, its whole debt. */
export function payPurchase(store: Store, purchase: PurchaseFacts, at: string, amount?: number) {
  const { debt } = purchaseRecord(store, purchase)
  if (debt <= 0) refuse(409, 'За цією закупкою боргу немає')
  if (rounded(amount ?? 0) > debt) refuse(409, 'Сума більша за борг цієї закупки — запишіть її як загальну оплату')
  return recordPayment(store, purchase.supplier_id, purchase.id, amount ?? debt, at)
}
