import { expect, test } from 'vitest'
import { clock } from '../core/clock'
import { DAY } from '../core/days'
import type { Store } from '../core/facts'
import { choices, FIRST_LIFE, LIVES, type Pick } from '../lives'
import {
  arriveOrder,
  attachWaybill,
  type OrderFacts,
  returnByHand,
  startCustomerReturn,
  trackParcel,
} from '../orders/orderFacts'
import { startTestService } from '../testService'
import { piecesIn } from './batchFacts'
import { receiveBatch } from './purchases'
import { ensureRow, tellListed } from './stockFacts'

// A supplier's goods are bought one by one, as their parcels leave, while other buyers wait. Their receipts are entered some
// time later, in any order. Once all are entered, the books hold what lies on the shelf, less what is still to be bought.

const { inStore } = startTestService()

interface Books {
  sku: string
  shelf: number
  waiting: number[]
  sent: number[]
  taken: number[]
  /** The days of those that nobody has entered yet. */
  bought: string[]
}
const takeOut = <One>(list: One[], pick: Pick): One[] =>
  list.length > 0 ? list.splice(list.indexOf(pick(list)), 1) : []
const change = (ids: readonly number[], what: (store: Store, order: OrderFacts, at: string) => unknown) => {
  for (const id of ids) inStore((store, at) => what(store, store.order.get(id) ?? expect.fail(), at))
}
const carry = (ids: readonly number[], category: 'in_transit' | 'delivered' | 'refused') =>
  change(ids, (store, order, at) => trackParcel(store, order, { category, label: '' }, at))
const enter = ({ sku }: Books, days: readonly string[]) => {
  for (const purchased_at of days)
    inStore((store, at) =>
      receiveBatch(store, sku, { qty: 1, unit_cost: 100, purchased_at }, { at, source: 'incoming_receive' }),
    )
}

const STEPS: Record<string, (books: Books, pick: Pick) => void> = {
  sell({ sku, waiting }) {
    const lines = [{ sku, name: sku, price: 300, quantity: 1 }]
    const sale = { marketplace: 'manual', shop_id: 1, status: 'pending', lines }
    waiting.push(inStore((store, at) => arriveOrder(store, sale, at).id))
  },
  send(books) {
    const leaving = books.waiting.splice(0, 1)
    if (leaving.length > 0 && books.shelf === 0) books.bought.push(clock.now().toISOString())
    else books.shelf -= leaving.length
    change(leaving, (store, order, at) =>
      attachWaybill(store, order, { ttn: `2045${order.id}`, delivery_type: 'nova_poshta' }, at),
    )
    carry(leaving, 'in_transit')
    books.sent.push(...leaving)
  },
  deliver({ sent, taken }, pick) {
    const come = takeOut(sent, pick)
    carry(come, 'delivered')
    taken.push(...come)
  },
  refuse(books, pick) {
    const back = takeOut(books.sent, pick)
    carry(back, 'refused')
    change(back, returnByHand)
    books.shelf += back.length
  },
  sendBack(books, pick) {
    const back = takeOut(books.taken, pick)
    change(back, (store, order, at) => startCustomerReturn(store, order, { ttn: null, reason: null, now: true }, at))
    books.shelf += back.length
  },
  enter: (books, pick) => enter(books, takeOut(books.bought, pick)),
  nextDay: () => clock.setAhead(clock.ahead() + DAY),
}

test.each(Array.from({ length: LIVES }, (_, place) => FIRST_LIFE + place))(
  'the shelf is as it should be after life %d',
  (life) => {
    const pick = choices(life)
    const books: Books = { sku: `LATE-${life}`, shelf: 0, waiting: [], sent: [], taken: [], bought: [] }
    inStore((store, at) => tellListed(store, ensureRow(store, books.sku), 42, at))
    const steps = Array.from({ length: 30 }, () => pick(Object.keys(STEPS)))
    for (const name of steps) STEPS[name]?.(books, pick)
    while (books.sent.length > 0) STEPS.deliver?.(books, pick)
    enter(books, books.bought)
    const { qty, batches } = inStore((store) => store.stock.get(books.sku) ?? expect.fail())
    const left = books.shelf - books.waiting.length
    expect([qty, piecesIn(batches)], steps.join(', ')).toEqual([left, Math.max(0, left)])
  },
)
