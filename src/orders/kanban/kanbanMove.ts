import { orderNoLabel } from '@/core/format'
import { KANBAN_COLUMNS, type KanbanColumnKey, kanbanRozetkaCode, kanbanTargetStatus } from '@/core/vocab/orderStatuses'
import { demandOf, type OrderRecord, type StatusChange } from '../order'
import { readAvailableStatuses } from '../orderData'

/** Where this person may take orders: cancelling is a right of its own. */
export const openColumns = (mayCancel: boolean) =>
  KANBAN_COLUMNS.filter(({ key }) => mayCancel || key !== 'canceled').map(({ key }) => key)

const REASON = 'Причина скасування (Prom вимагає текст):'

/** Gives what the marketplace is to be asked for, when its turn has come; null: the user has changed their mind. */
export function moveOf(order: OrderRecord, column: KanbanColumnKey): (() => Promise<StatusChange>) | null {
  // Rozetka takes no order back that was cancelled, and a card is soon dropped one column too far.
  if (order.marketplace === 'rozetka')
    return column !== 'canceled' || window.confirm(`Скасувати замовлення ${orderNoLabel(order)} на Розетці?`)
      ? () => rozetkaMove(order, column)
      : null
  const status = kanbanTargetStatus(order.marketplace, column)
  if (!status) return null
  if (demandOf(order.marketplace, status) !== 'reason') return async () => ({ status })
  const cancellation_reason = window.prompt(REASON, 'Відмова клієнта')?.trim()
  return cancellation_reason ? async () => ({ status, cancellation_reason }) : null
}

/** Rozetka allows only some steps from each status, and each column stands for several codes. */
async function rozetkaMove(order: OrderRecord, column: KanbanColumnKey): Promise<StatusChange> {
  const { statuses = [], error } = await readAvailableStatuses(order.id)
  const status = kanbanRozetkaCode(
    column,
    statuses.map(({ value }) => value),
  )
  if (status) return { status }
  const { label } = KANBAN_COLUMNS.find(({ key }) => key === column) ?? { label: column }
  throw new Error(
    error || `Розетка не дозволяє перевести це замовлення в «${label}». Відкрийте його й виберіть статус.`,
  )
}
