import { expect, test } from 'vitest'
import { clock } from '../core/clock'
import { DAY, kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { choices, FIRST_LIFE, LIVES, type Pick } from '../lives'
import { goodsCost } from '../orders/orderEconomics'
import { arriveOrder, changeStatus, startCustomerReturn } from '../orders/orderFacts'
import { startTestService } from '../testService'
import { piecesIn } from './batchFacts'
import { stockValue } from './rowViews'
import { ensureRow, setStock, tellListed } from './stockFacts'
import { cancelReceipt, postReceipt } from './supplierFacts'

// Goods of a supplier's price list are bought for who has ordered them, and their receipts are entered when the seller finds
// the time: also after the parcel has come, or has gone back. Once all are entered, the books hold what lies on the shelf,
// and all pieces together have cost what the receipts say.

const { inStore } = startTestService()

interface Sold {
  id: number
  qty: number
}
interface Bought {
  qty: number
  unit_cost: number
  day: string
}
interface Books {
  sku: string
  shelf: number
  orders: Sold[]
  delivered: Sold[]
  unentered: Bought[]
  entered: (Bought & { receipt: number })[]
  /** Receipts that were entered once more by mistake. */
  doubled: number[]
}
function takeOut<One>(list: One[], pick: Pick): One[] {
  return list.length > 0 ? list.splice(list.indexOf(pick(list)), 1) : []
}
function receiptOf(store: Store, { sku }: Books, { day: doc_date, qty, unit_cost }: Bought, at: string): number {
  const head = { supplier_name: 'Тест', doc_no: null, doc_date, delivery_cost: 0 }
  return postReceipt(store, { ...head, lines: [{ sku, qty, unit_cost }] }, at).id
}
const enter = (store: Store, books: Books, bought: Bought, at: string) =>
  books.entered.push({ ...bought, receipt: receiptOf(store, books, bought, at) })
function cancelReceipts(store: Store, ids: readonly number[], at: string) {
  for (const receipt of ids.flatMap((id) => store.supplierReceipt.where('id', id))) cancelReceipt(store, receipt, at)
}
const ordersOf = (store: Store, { id }: Sold) => store.order.where('id', id)

const STEPS: Record<string, (store: Store, books: Books, pick: Pick, at: string) => void> = {
  sell: (store, books, pick, at) => {
    const qty = pick([1, 2, 3])
    const lines = [{ sku: books.sku, name: books.sku, price: 100, quantity: qty }]
    books.orders.push({
      qty,
      id: arriveOrder(store, { marketplace: 'manual', shop_id: 1, status: 'new', lines }, at).id,
    })
    const missing = Math.max(0, qty - books.shelf)
    books.shelf -= qty - missing
    if (missing > 0) books.unentered.push({ qty: missing, unit_cost: pick([10, 25, 40]), day: kyivDay(at) })
  },
  cancel: (store, books, pick, at) => {
    for (const sold of takeOut(books.orders, pick)) {
      for (const order of ordersOf(store, sold)) changeStatus(store, order, 'canceled', at)
      books.shelf += sold.qty
    }
  },
  deliver: (store, books, pick, at) => {
    for (const sold of takeOut(books.orders, pick)) {
      for (const order of ordersOf(store, sold)) changeStatus(store, order, 'delivered', at)
      books.delivered.push(sold)
    }
  },
  sendBack: (store, books, pick, at) => {
    for (const sold of takeOut(books.delivered, pick)) {
      for (const order of ordersOf(store, sold))
        startCustomerReturn(store, order, { ttn: null, reason: null, now: true }, at)
      books.shelf += sold.qty
    }
  },
  enter: (store, books, pick, at) => {
    for (const bought of takeOut(books.unentered, pick)) enter(store, books, bought, at)
  },
  correct: (store, books, pick, at) => {
    for (const { receipt: id, ...bought } of takeOut(books.entered, pick)) {
      cancelReceipts(store, [id], at)
      books.unentered.push({ ...bought, unit_cost: 30 })
    }
  },
  enterTwice: (store, books, pick, at) => {
    if (books.entered.length > 0) books.doubled.push(receiptOf(store, books, pick(books.entered), at))
  },
  cancelTwin: (store, { doubled }, pick, at) => cancelReceipts(store, takeOut(doubled, pick), at),
  nextDay: () => clock.setAhead(clock.ahead() + DAY),
}

test.each(Array.from({ length: LIVES }, (_, place) => FIRST_LIFE + place))(
  'the shelf is as it should be after life %d',
  (life) => {
    const pick = choices(life)
    const lists = { orders: [], delivered: [], unentered: [], entered: [], doubled: [] }
    const books: Books = { sku: `LISTED-${life}`, shelf: 0, ...lists }
    inStore((store, at) => {
      const { id } = ensureRow(store, books.sku)
      tellListed(store, setStock(store, id, 0, { at, source: 'initial_import' })?.row ?? expect.fail(), 42, at)
    })
    const steps = Array.from({ length: 20 }, () => pick(['sell', ...Object.keys(STEPS)]))
    for (const name of steps) inStore((store, at) => STEPS[name]?.(store, books, pick, at))
    inStore((store, at) => cancelReceipts(store, books.doubled, at))
    for (const bought of books.unentered) inStore((store, at) => enter(store, books, bought, at))
    inStore((store) => {
      const row = store.stock.get(books.sku) ?? expect.fail()
      expect([row.qty, piecesIn(row.batches)], steps.join(', ')).toEqual([books.shelf, books.shelf])
      const sold = [...books.orders, ...books.delivered].flatMap((one) => ordersOf(store, one))
      const cost = stockValue(store, row) + sumOf(sold, (order) => goodsCost(store, order) ?? 0)
      const paid = sumOf(books.entered, ({ qty, unit_cost }) => qty * unit_cost)
      expect(cost, steps.join(', ')).toBeCloseTo(paid, 1)
    })
  },
)
