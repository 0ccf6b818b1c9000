import { entryOf } from '@/core/collections'
import { orderStatusLabel, type PillTone } from '@/core/vocab/orderStatuses'
import type { OrderRecord } from '@/orders/order'

type StatusClass = 'new' | 'processing' | 'done' | 'danger'
interface StatusInfo {
  label: string
  cls: StatusClass
}

export const STATUS_CLASS_COLOURS: Record<StatusClass, string> = {
  new: '#8385F6',
  processing: '#FF9152',
  done: '#37D889',
  danger: '#FF6B6B',
}

/** Shorter words than the workspace has: they stand in a narrow row. */
const MOBILE_ORDER_STATUS_LABELS: Record<string, StatusInfo> = {
  1: { label: 'Нове', cls: 'new' },
  2: { label: 'На розгляді', cls: 'processing' },
  3: { label: 'Готується', cls: 'processing' },
  4: { label: 'Доставляється', cls: 'processing' },
  5: { label: 'Чекає в самовивозі', cls: 'processing' },
  6: { label: 'Виконано', cls: 'done' },
  7: { label: 'Прострочено обробку', cls: 'danger' },
  11: { label: 'Не прийшов', cls: 'danger' },
  12: { label: 'Відмова', cls: 'danger' },
  17: { label: 'Не влаштов. оплата', cls: 'danger' },
  18: { label: 'Скасовано', cls: 'danger' },
  19: { label: 'Повернено', cls: 'danger' },
  20: { label: 'Не підходить', cls: 'danger' },
  24: { label: 'Скасовано', cls: 'danger' },
  25: { label: 'Скасовано', cls: 'danger' },
  26: { label: 'У менеджера', cls: 'processing' },
  28: { label: 'Невірні контакти', cls: 'danger' },
  31: { label: 'Дублікат', cls: 'danger' },
  38: { label: 'Не влаштовує товар', cls: 'danger' },
  40: { label: 'Передумав', cls: 'danger' },
  42: { label: 'Нема в наявності', cls: 'danger' },
  45: { label: 'Скасовано покупцем', cls: 'danger' },
  49: { label: 'Повторне замовлення', cls: 'danger' },
  50: { label: 'Не оплатив', cls: 'danger' },
  61: { label: 'Заплановано передачу', cls: 'processing' },
  80: { label: 'Очікує отримання', cls: 'processing' },
  81: { label: 'Прийнято продавцем', cls: 'processing' },
  82: { label: 'У РЦ', cls: 'processing' },
  pending: { label: 'Новий', cls: 'new' },
  processing: { label: 'В обробці', cls: 'processing' },
  received: { label: 'Прийнято', cls: 'processing' },
  paid: { label: 'Оплачено', cls: 'done' },
  delivered: { label: 'Виконано', cls: 'done' },
  completed: { label: 'Виконано', cls: 'done' },
  canceled: { label: 'Скасовано', cls: 'danger' },
  cancelled: { label: 'Скасовано', cls: 'danger' },
  returned: { label: 'Повернено', cls: 'danger' },
}

const CLASS_OF_TONE: Partial<Record<PillTone, StatusClass>> = { success: 'done', danger: 'danger' }

type WithStatus = Parameters<typeof orderStatusLabel>[0]

export function orderStatusInfo(order: WithStatus): StatusInfo {
  const code = String(order.status ?? '')
  if (order.marketplace === 'epicentr' && code === 'delivered') return { label: 'Готове до видачі', cls: 'processing' }
  const short = entryOf(MOBILE_ORDER_STATUS_LABELS, code) ?? entryOf(MOBILE_ORDER_STATUS_LABELS, code.toLowerCase())
  if (short) return short
  // Else a cancelled order with a rare code would look like one in work, and the seller's own statuses had no names.
  const { label, tone } = orderStatusLabel(order)
  return { label, cls: CLASS_OF_TONE[tone] ?? 'processing' }
}

/** A seller's own status has its name from the server, which goes with it. */
export function withPatch<Order extends OrderRecord>(order: Order, patch: Partial<OrderRecord>): Order {
  const isNewStatus = patch.status !== undefined && String(patch.status) !== String(order.status)
  return { ...order, ...(isNewStatus && { status_label_uk: null }), ...patch }
}
