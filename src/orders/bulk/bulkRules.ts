import { orderNoLabel } from '@/core/format'
import { isHinted, isNamed, isNamedByOther } from '@/core/vocab/carriers'
import {
  type BulkStatusResult,
  canPrintLabel,
  isPrintedAlone,
  isRozetkaWaybill,
  type KnownOrderRef,
  type OrderRecord,
} from '../order'

/** Whether Nova Poshta's waybill can be made for the order without asking anything. */
export function isBulkNpEligible(
  order: Pick<
    OrderRecord,
    'ttn' | 'marketplace' | 'is_canceled' | 'delivery_service_name' | 'delivery_provider' | 'delivery_service_id'
  >,
): boolean {
  const isRozetka = order.marketplace === 'rozetka'
  if (order.ttn || order.is_canceled || !(isRozetka || order.marketplace === 'prom')) return false
  const delivery = order.delivery_service_name || order.delivery_provider || ''
  if (isHinted('meest', delivery) || isNamedByOther('nova_poshta', delivery)) return false
  const isNovaPoshta = isNamed('nova_poshta', delivery)
  // Rozetka's 1 is its own delivery.
  return isRozetka ? (isNovaPoshta || !delivery) && Number(order.delivery_service_id) !== 1 : isNovaPoshta
}

/** The numbers that an error of Rozetka's calls unknown. */
export function extractNotFoundCodes(error: unknown): string[] {
  const text = typeof error === 'string' ? error : (JSON.stringify(error ?? '') ?? '')
  const found = text.matchAll(/(?:не знайдено|not found)[:\s]+([a-z0-9][a-z0-9-]{3,})/gi)
  return [...new Set([...found].map(([, code = '']) => code.toUpperCase()))]
}

/** Cancelled before its parcel had left: nothing is to be sent. */
const isCalledOff = ({ is_canceled, stock_deducted }: KnownOrderRef) => is_canceled && !stock_deducted
/** The waybills of these orders whose labels we print, each once. */
export const printableTtns = (orders: readonly KnownOrderRef[]): string[] => [
  ...new Set(orders.filter((order) => canPrintLabel(order) && !isCalledOff(order)).map(({ ttn }) => ttn ?? '')),
]

export interface PrintGroup {
  /** Of Rozetka Delivery; null: Nova Poshta. */
  shopId: number | null
  ttns: string[]
}
/** Nova Poshta prints all of its numbers together, Rozetka Delivery those of one shop, the others each by itself. */
export function printGroups(ttns: readonly string[], orderOf: (ttn: string) => KnownOrderRef | undefined) {
  const np: PrintGroup = { shopId: null, ttns: [] }
  const rozetka = new Map<number, PrintGroup>()
  const alone: (KnownOrderRef & { ttn: string })[] = []
  const unknown: string[] = []
  for (const ttn of new Set(ttns)) {
    const order = orderOf(ttn)
    if (!order) unknown.push(ttn)
    else if (isPrintedAlone(order)) alone.push({ ...order, ttn })
    else if (!isRozetkaWaybill(order)) np.ttns.push(ttn)
    else {
      const group = rozetka.get(order.shop_id) ?? { shopId: order.shop_id, ttns: [] }
      rozetka.set(order.shop_id, { ...group, ttns: [...group.ttns, ttn] })
    }
  }
  return { groups: [np, ...rozetka.values()].filter((group) => group.ttns.length > 0), alone, unknown }
}

export const MOST_SELECTED = 500
/** How many orders "all by filter" takes. */
export const selectableCount = (total: number) => Math.min(total, MOST_SELECTED)

export interface OrderProblem {
  id: number
  error: string
}
type Numbered = Pick<OrderRecord, 'id' | 'order_id' | 'local_no'>

/** Each by the number that the list shows; an order of another page may have none here. */
function numbersIn(orders: readonly Numbered[]) {
  const numbers = new Map(orders.map((order) => [order.id, orderNoLabel(order)]))
  return ({ id }: { id: number }) => numbers.get(id) ?? `#${id}`
}
function firstOf(named: readonly string[], most: number, separator: string) {
  const more = named.length > most ? ` і ще ${named.length - most}` : ''
  return named.slice(0, most).join(separator) + more
}

/** "№12 — чому; №15 — чому і ще 4" */
export const namedProblems = (errors: readonly OrderProblem[], orders: readonly Numbered[]): string =>
  firstOf(
    errors.map((problem) => `${numbersIn(orders)(problem)} — ${problem.error}`),
    3,
    '; ',
  )

const MOST_NAMED = 12
export const namedOrders = (numbers: readonly string[]): string => firstOf(numbers, MOST_NAMED, ', ')
/** Who gets several is told first: presents are bought by one and meant for many. */
export function countedNames(names: readonly string[]): string {
  const counts = new Map<string, number>()
  for (const name of names) counts.set(name, (counts.get(name) ?? 0) + 1)
  const mostFirst = [...counts].sort(([, one], [, other]) => other - one)
  return namedOrders(mostFirst.map(([name, count]) => (count > 1 ? `${name} (${count})` : name)))
}
/** A line for each reason, with the orders that it holds for. */
export function ordersByReason(errors: readonly OrderProblem[], orders: readonly Numbered[]): string {
  const numberOf = numbersIn(orders)
  const reasons = new Map<string, string[]>()
  for (const problem of errors) reasons.set(problem.error, [...(reasons.get(problem.error) ?? []), numberOf(problem)])
  return [...reasons].map(([error, refused]) => `${namedOrders(refused)} — ${error}`).join('\n')
}

export function bulkStatusText({ ok, total, failed, skipped }: BulkStatusResult): string {
  const parts = [`${ok} з ${total} оновлено`, failed && `помилок: ${failed}`, skipped && `пропущено: ${skipped}`]
  return parts.filter(Boolean).join(', ')
}
