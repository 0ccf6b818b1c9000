import { expect, test } from 'vitest'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { choices, FIRST_LIFE, LIVES, type Pick } from '../lives'
import { goodsCost } from '../orders/orderEconomics'
import { arriveOrder, changeQuantities, changeStatus, startCustomerReturn } from '../orders/orderFacts'
import { startTestService } from '../testService'
import { activeBatches, costOfParts, piecesIn, piecesOf } from './batchFacts'
import { takeParts } from './purchases'
import { stockValue } from './rowViews'
import { partsHeld } from './soldCosts'
import { ensureRow, setStock } from './stockFacts'
import { cancelReceipt, noteReturn, postReceipt } from './supplierFacts'

// Goods are bought before and after they are sold, orders come and go, and receipts turn out to be mistaken. Whatever the
// order of all this: each piece lies in one purchase or is in one order, and all together have cost what the receipts say.

const { inStore } = startTestService()
const WRITTEN_OFF = 'Списано'

interface Books {
  sku: string
  orders: { id: number; qty: number }[]
  canceled: { id: number; qty: number }[]
  delivered: { id: number; qty: number }[]
  receipts: { id: number; qty: number; unit_cost: number; returned: number }[]
  broken: number
}
/** Pieces that no receipt tells of. */
const EARLIER = { qty: 2, unit_cost: 20 }
const pairOf = (sku: string) => `${sku}-PAIR`
function takeOut<One>(list: One[], pick: Pick): One[] {
  return list.length > 0 ? list.splice(list.indexOf(pick(list)), 1) : []
}
const STEPS: Record<string, (store: Store, books: Books, pick: Pick, at: string) => void> = {
  receive: (store, { sku, receipts }, pick, at) => {
    const line = { sku, qty: pick([1, 2, 5]), unit_cost: pick([10, 25, 40]) }
    const head = { supplier_name: 'Тест', doc_no: null, doc_date: at.slice(0, 10), delivery_cost: 0 }
    receipts.push({ ...line, returned: 0, id: postReceipt(store, { ...head, lines: [line] }, at).id })
  },
  sell: (store, { sku, orders }, pick, at) => {
    const quantity = pick([1, 2, 3])
    const [article, pieces] = pick([
      [sku, 1],
      [pairOf(sku), 2],
    ] as const)
    const lines = [{ sku: article, name: article, price: 100, quantity }]
    const { id } = arriveOrder(store, { marketplace: 'manual', shop_id: 1, status: 'new', lines }, at)
    orders.push({ id, qty: quantity * pieces })
  },
  changeQuantity: (store, { orders }, pick, at) => {
    for (const one of takeOut(orders, pick)) {
      const order = store.order.get(one.id) ?? expect.fail()
      const [line] = order.lines
      const quantity = pick([1, 2, 3, 4])
      changeQuantities(store, order, new Map([[line?.purchase_id ?? 0, quantity]]), at)
      orders.push({ ...one, qty: (one.qty / (line?.quantity ?? 1)) * quantity })
    }
  },
  cancel: (store, { orders, canceled }, pick, at) => {
    for (const one of takeOut(orders, pick)) {
      for (const order of store.order.where('id', one.id)) changeStatus(store, order, 'canceled', at)
      canceled.push(one)
    }
  },
  takeUpAgain: (store, { orders, canceled }, pick, at) => {
    for (const one of takeOut(canceled, pick)) {
      for (const order of store.order.where('id', one.id)) changeStatus(store, order, 'new', at)
      orders.push(one)
    }
  },
  deliver: (store, { orders, delivered }, pick, at) => {
    for (const one of takeOut(orders, pick)) {
      for (const order of store.order.where('id', one.id)) changeStatus(store, order, 'delivered', at)
      delivered.push(one)
    }
  },
  sendBack: (store, { delivered }, pick, at) => {
    for (const { id } of takeOut(delivered, pick))
      for (const order of store.order.where('id', id))
        startCustomerReturn(store, order, { ttn: null, reason: null, now: true }, at)
  },
  /** By itself, or back to the supplier, who is owed for it no longer. */
  writeOff: (store, books, pick, at) => {
    const receipt = books.receipts.at(-1)
    const row = store.stock.get(books.sku) ?? expect.fail()
    const batch = activeBatches(row.batches).find(({ receipt_id }) => receipt_id === receipt?.id)
    if (!batch || !receipt) return
    const part = { batch: batch.id, qty: 1 }
    const isReturned = pick([true, false])
    if (isReturned) noteReturn(store, row, part)
    takeParts(store, row, [part], { at, source: 'manual_edit', note: WRITTEN_OFF })
    if (isReturned) receipt.returned += 1
    else books.broken += 1
  },
  correct: (store, { receipts }, pick, at) => {
    for (const { id } of takeOut(receipts, pick))
      for (const receipt of store.supplierReceipt.where('id', id)) cancelReceipt(store, receipt, at)
  },
}

test.each(Array.from({ length: LIVES }, (_, place) => FIRST_LIFE + place))(
  'all pieces are paid for in life %d',
  (life) => {
    const pick = choices(life)
    const books: Books = { sku: `PIECES-${life}`, orders: [], canceled: [], delivered: [], receipts: [], broken: 0 }
    inStore((store, at) => {
      const { id: sku } = ensureRow(store, books.sku, { cost_price: EARLIER.unit_cost })
      setStock(store, sku, EARLIER.qty, { at, source: 'initial_import' })
      const { id } = ensureRow(store, pairOf(books.sku))
      store.kit.put({ id, components: [{ sku: books.sku, qty: 2 }] })
    })
    const steps: string[] = []
    while (steps.length < 25) {
      const name = pick(['sell', ...Object.keys(STEPS)])
      steps.push(name)
      inStore((store, at) => STEPS[name]?.(store, books, pick, at))
      inStore((store) => {
        const row = store.stock.get(books.sku) ?? expect.fail()
        const sold = [...books.orders, ...books.delivered]
        const left =
          EARLIER.qty +
          sumOf(books.receipts, ({ qty, returned }) => qty - returned) -
          sumOf(sold, ({ qty }) => qty) -
          books.broken
        expect(row.qty, steps.join(', ')).toBe(left)
        // Pieces from before the first purchase lie in no batch.
        expect(piecesIn(row.batches), steps.join(', ')).toBeLessThanOrEqual(Math.max(0, left))
        const costs = sold.flatMap(({ id }) => store.order.where('id', id).map((one) => goodsCost(store, one)))
        const writtenOff = partsHeld(
          store.ledger.where('sku', row.id).filter(({ note }) => note === WRITTEN_OFF),
        ).filter(({ batch }) => row.batches.some(({ id }) => id === batch))
        costs.push(...writtenOff.map((part) => (costOfParts(row.batches, [part]) ?? 0) * part.qty))
        const untold = books.broken + sumOf(books.receipts, ({ returned }) => returned) - piecesOf(writtenOff)
        costs.push(untold * EARLIER.unit_cost)
        const paid = EARLIER.qty * EARLIER.unit_cost + sumOf(books.receipts, ({ qty, unit_cost }) => qty * unit_cost)
        // What is still to be bought has no cost of its own.
        if (left >= 0)
          expect(stockValue(store, row) + sumOf(costs, (cost) => cost ?? 0), steps.join(', ')).toBeCloseTo(paid, 1)
      })
    }
  },
)
