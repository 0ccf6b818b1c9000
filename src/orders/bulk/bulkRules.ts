import { orderNoLabel } from '@/core/format'
import { isHinted, isNamed, isNamedByOther } from '@/core/vocab/carriers'
import {
  type BulkStatusResult,
  canPrintLabel,
  isAwaitingPayment,
  isPrintedAlone,
  isRozetkaWaybill,
  type KnownOrderRef,
  type OrderRecord,
} from '../order'
import { parcelDoubt } from '../parcelDoubt'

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

const MOST_NAMED = 12
/** A line for each reason, with the orders that it holds for by the numbers that the list shows. */
export function ordersByReason(
  errors: readonly { id: number; error: string }[],
  orders: readonly Pick<OrderRecord, 'id' | 'order_id' | 'local_no'>[],
): string {
  const numbers = new Map(orders.map((order) => [order.id, orderNoLabel(order)]))
  const reasons = new Map<string, string[]>()
  for (const { id, error } of errors) reasons.set(error, [...(reasons.get(error) ?? []), numbers.get(id) ?? `#${id}`])
  return [...reasons]
    .map(([error, refused]) => {
      const more = refused.length > MOST_NAMED ? ` і ще ${refused.length - MOST_NAMED}` : ''
      return `${refused.slice(0, MOST_NAMED).join(', ')}${more} — ${error}`
    })
    .join('\n')
}

export function bulkStatusText({ ok, total, failed, skipped }: BulkStatusResult): string {
  const parts = [`${ok} з ${total} оновлено`, failed && `помилок: ${failed}`, skipped && `пропущено: ${skipped}`]
  return parts.filter(Boolean).join(', ')
}

/** Names the orders that may not be ready to be sent: here nobody sees what their cards say. */
export function waybillsQuestion(orders: readonly OrderRecord[]): string {
  const doubts = orders.flatMap((order) => {
    const error = isAwaitingPayment(order) ? 'Клієнт ще не оплатив.' : parcelDoubt(order)
    return error ? { id: order.id, error } : []
  })
  return [
    `Виписати ТТН Нової Пошти для ${orders.length} замовлень?`,
    'Це справжні накладні: кожну створимо за вашими налаштуваннями відправника, з основної адреси ФОПа.',
    ordersByReason(doubts, orders),
  ]
    .filter(Boolean)
    .join('\n\n')
}
