import { askFirst } from '@/core/askFirst'
import { orderNoLabel, pluralForm } from '@/core/format'
import { wait } from '@/core/time'
import { isAwaitingPayment, type OrderDetail, type OrderLineRecord, type OrderRecord } from '../order'
import { parcelDoubt } from '../parcelDoubt'
import { namedOrders, type OrderProblem, ordersByReason } from './bulkRules'

/** A list's row, with what its card knows beside it. */
type Known = OrderRecord & Partial<OrderDetail>

/** Those that go without some of their goods: of what is there, the earliest orders get theirs first. */
function unserved(orders: readonly Known[], isStockShared: boolean): ReadonlySet<Known> {
  const lacking = new Map<string, number>()
  const placeOf = ({ marketplace, shop_id }: Known, { sku }: OrderLineRecord) =>
    isStockShared ? sku : `${sku} ${marketplace} ${shop_id}`
  const add = (place: string, pieces: number) => lacking.set(place, (lacking.get(place) ?? 0) + pieces)

  const counted = orders.flatMap((order) =>
    (order.items ?? []).flatMap((line) => {
      const { stock_qty, quantity } = line
      return stock_qty === null ? [] : { order, stock_qty, quantity, place: placeOf(order, line) }
    }),
  )
  for (const { order, stock_qty, quantity, place } of counted) {
    if (!lacking.has(place)) add(place, -stock_qty)
    if (!order.stock_deducted) add(place, quantity)
  }
  const latestFirst = counted.toSorted((a, b) => b.order.id - a.order.id)
  const without = latestFirst.filter(({ place, quantity }) => {
    const isLacking = (lacking.get(place) ?? 0) > 0
    add(place, -quantity)
    return isLacking
  })
  return new Set(without.map(({ order }) => order))
}

const UNPAID = 'Клієнт ще не оплатив.'
const MISSING = 'Немає на складі.'
/** What speaks against sending these orders: in bulk nobody sees what their cards say. */
export function waybillDoubts(orders: readonly Known[], isStockShared: boolean): OrderProblem[] {
  const without = unserved(orders, isStockShared)
  return orders.flatMap((order) => {
    const errors = [isAwaitingPayment(order) ? UNPAID : parcelDoubt(order), without.has(order) && MISSING]
    return errors.flatMap((error) => (error ? { id: order.id, error } : []))
  })
}

/** Such doubts concern many orders at once, and whoever doesn't send these still sends the others. */
const ASKED_APART: readonly [error: string, whom: (count: number) => string][] = [
  [UNPAID, (count) => `${count} ${pluralForm(count, 'неоплаченого', 'неоплачених', 'неоплачених')}`],
  [MISSING, (count) => `${count} ${pluralForm(count, 'замовлення', 'замовлень', 'замовлень')}, де бракує товару`],
]
/** A browser's own box stops the page: the question that has just been answered would still stand behind it. */
const LEAVING_MS = 300
export async function askedApart<T extends OrderRecord>(
  orders: readonly T[],
  doubts: readonly OrderProblem[],
): Promise<readonly T[]> {
  let chosen = orders
  for (const [error, whom] of ASKED_APART) {
    const ids = new Set(doubts.filter((doubt) => doubt.error === error).map(({ id }) => id))
    const doubtful = chosen.filter(({ id }) => ids.has(id))
    const others = chosen.filter(({ id }) => !ids.has(id))
    if (doubtful.length === 0 || others.length === 0) continue
    const areWanted = await askFirst({
      title: `Виписати ТТН і для ${whom(doubtful.length)}?`,
      text: namedOrders(doubtful.map(orderNoLabel)),
      verb: 'Так, усім',
      refusal: 'Ні, лише решті',
    })
    await wait(LEAVING_MS)
    if (!areWanted) chosen = others
  }
  return chosen
}

export function waybillsQuestion(orders: readonly OrderRecord[], doubts: readonly OrderProblem[]): string {
  const ids = new Set(orders.map(({ id }) => id))
  return [
    `Виписати ТТН Нової Пошти для ${orders.length} замовлень?`,
    'Це справжні накладні: кожну створимо за вашими налаштуваннями відправника, з основної адреси ФОПа.',
    ordersByReason(
      doubts.filter(({ id }) => ids.has(id)),
      orders,
    ),
  ]
    .filter(Boolean)
    .join('\n\n')
}
