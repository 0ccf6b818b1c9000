import { askFirst, type Question } from '@/core/askFirst'
import { orderNoLabel, pluralForm } from '@/core/format'
import type { OrderDetail, OrderLineRecord, OrderRecord } from '../order'
import { type ParcelDoubt, parcelDoubts } from '../parcelDoubts'
import { namedOrders, type OrderProblem, ordersByReason } from './bulkRules'

/** A list's row, with what its card knows beside it. */
type Known = OrderRecord & Partial<OrderDetail>

/** Those that go without some of their goods: of what is there, the earliest orders get theirs first. */
function unserved(orders: readonly Known[], isStockShared: boolean): ReadonlySet<Known> {
  const lacking = new Map<string, number>()
  const placeOf = ({ marketplace, shop_id }: Known, { sku }: OrderLineRecord) =>
    isStockShared ? sku : `${sku} ${marketplace} ${shop_id}`
  // Whose pieces are promised already, the service knows best.
  const isTold = (order: Known, line: OrderLineRecord) => order.stock_deducted && line.is_missing !== undefined
  const add = (place: string, pieces: number) => lacking.set(place, (lacking.get(place) ?? 0) + pieces)

  const counted = orders.flatMap((order) =>
    (order.items ?? []).flatMap((line) => {
      const { stock_qty, quantity } = line
      return stock_qty === null || isTold(order, line)
        ? []
        : { order, stock_qty, quantity, place: placeOf(order, line) }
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
  const told = orders.filter((order) => order.items?.some((line) => isTold(order, line) && line.is_missing))
  return new Set([...told, ...without.map(({ order }) => order)])
}

/** Of one order its card tells these elsewhere: beside the goods, and below the way to a waybill. */
type BulkDoubt = OrderProblem & { about: ParcelDoubt['about'] | 'joinable' | 'missing' }
/** What speaks against sending these orders: in bulk nobody sees what their cards say. */
export function waybillDoubts(orders: readonly Known[], isStockShared: boolean): BulkDoubt[] {
  const without = unserved(orders, isStockShared)
  return orders.flatMap((order) => {
    const { id, joinable = [] } = order
    const doubts: BulkDoubt[] = parcelDoubts(order).map(({ about, text }) => ({ id, about, error: text }))
    if (joinable.length > 0) doubts.push({ id, about: 'joinable', error: 'У покупця є ще замовлення.' })
    if (without.has(order)) doubts.push({ id, about: 'missing', error: 'Немає на складі.' })
    return doubts
  })
}

const counted = (count: number) => `${count} ${pluralForm(count, 'замовлення', 'замовлень', 'замовлень')}`
/** Such doubts concern many orders at once, and whoever doesn't send these still sends the others. */
const ASKED_APART: readonly [about: BulkDoubt['about'], whom: (count: number) => string][] = [
  ['asks_to_cancel', (count) => `${counted(count)}, ${pluralForm(count, 'яке', 'які', 'які')} просять не відправляти`],
  ['twin', (count) => `${counted(count)}, ${pluralForm(count, 'схожого', 'схожих', 'схожих')} на дубль`],
  ['uncredited', (count) => `${counted(count)} з незарахованою оплатою`],
  ['unpaid', (count) => `${count} ${pluralForm(count, 'неоплаченого', 'неоплачених', 'неоплачених')}`],
  ['receiver', (count) => `${counted(count)} з іншим телефоном в адресі`],
  [
    'joinable',
    (count) =>
      `${counted(count)} ${pluralForm(count, 'покупця, який замовив', 'покупців, які замовили', 'покупців, які замовили')} ще щось`,
  ],
  ['missing', (count) => `${counted(count)}, де бракує товару`],
]
export async function askedApart<T extends OrderRecord>(
  orders: readonly T[],
  doubts: readonly BulkDoubt[],
): Promise<readonly T[]> {
  let chosen = orders
  for (const [about, whom] of ASKED_APART) {
    const ids = new Set(doubts.filter((doubt) => doubt.about === about).map(({ id }) => id))
    const doubtful = chosen.filter(({ id }) => ids.has(id))
    const others = chosen.filter(({ id }) => !ids.has(id))
    if (doubtful.length === 0 || others.length === 0) continue
    const areWanted = await askFirst({
      title: `Виписати ТТН і для ${whom(doubtful.length)}?`,
      text: namedOrders(doubtful.map(orderNoLabel)),
      verb: 'Так, усім',
      refusal: 'Ні, лише решті',
    })
    if (!areWanted) chosen = others
  }
  return chosen
}

export function waybillsQuestion(orders: readonly OrderRecord[], doubts: readonly OrderProblem[]): Question {
  const ids = new Set(orders.map(({ id }) => id))
  const text = [
    'Це справжні накладні: кожну створимо за вашими налаштуваннями відправника, з основної адреси ФОПа.',
    ordersByReason(
      doubts.filter(({ id }) => ids.has(id)),
      orders,
    ),
  ]
    .filter(Boolean)
    .join('\n\n')
  return { title: `Виписати ТТН Нової Пошти для ${orders.length} замовлень?`, text, verb: 'Виписати' }
}
