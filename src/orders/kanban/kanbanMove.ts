import { askFirst } from '@/core/askFirst'
import { channelLabel } from '@/core/vocab/channels'
import { nextStatuses } from '@/core/vocab/orderPhases'
import {
  KANBAN_COLUMNS,
  type KanbanColumnKey,
  kanbanColumnOf,
  kanbanRozetkaCode,
  kanbanTargetStatus,
} from '@/core/vocab/orderStatuses'
import { statusQuestion } from '../finalStatus'
import { demandOf, type OrderRecord, type StatusChange } from '../order'
import { readAvailableStatuses } from '../orderData'

/** Where this person may take orders: cancelling is a right of its own. */
export const openColumns = (mayCancel: boolean) =>
  KANBAN_COLUMNS.filter(({ key }) => mayCancel || key !== 'canceled').map(({ key }) => key)

export const columnOf = ({ marketplace, status, delivery_status: parcel }: OrderRecord) =>
  kanbanColumnOf({ marketplace, status, parcel })

const followsParcel = ({ marketplace }: OrderRecord) => marketplace === 'prom' || marketplace === 'manual'

/** The status that takes an order into the column; null where its channel does not let it go there. */
function statusFor(order: OrderRecord, column: KanbanColumnKey): string | null {
  const { marketplace, ttn } = order
  const leadsThere = (status: string) =>
    columnOf({ ...order, status }) === column && (demandOf(marketplace, status) !== 'ttn' || ttn !== '')
  if (followsParcel(order)) {
    const status = kanbanTargetStatus(marketplace, column)
    return status && leadsThere(status) ? status : null
  }
  return nextStatuses(order).find(leadsThere) ?? null
}
/** Rozetka is asked when it comes to that. */
export const mayMove = (order: OrderRecord, column: KanbanColumnKey): boolean =>
  columnOf(order) !== column && (order.marketplace === 'rozetka' || statusFor(order, column) !== null)

export const notAllowedText = (order: OrderRecord, column: KanbanColumnKey) =>
  followsParcel(order)
    ? 'Замовлення стоїть там, де його посилка: назад його не перевести.'
    : `${channelLabel(order.marketplace)} не дозволяє перевести це замовлення в «${labelOf(column)}». Відкрийте його й виберіть статус.`
const labelOf = (column: KanbanColumnKey) => KANBAN_COLUMNS.find(({ key }) => key === column)?.label ?? column

const REASON = 'Причина скасування (Prom вимагає текст):'

/** Gives what the marketplace is to be asked for, when its turn has come; null: the user has changed their mind. */
export async function moveOf(
  order: OrderRecord,
  column: KanbanColumnKey,
): Promise<(() => Promise<StatusChange>) | null> {
  // Which code it allows, Rozetka is asked when it comes to that.
  const isRozetka = order.marketplace === 'rozetka'
  const status = isRozetka ? KANBAN_COLUMNS.find(({ key }) => key === column)?.rozetka[0] : statusFor(order, column)
  if (!status) return null
  // A card is soon dropped one column too far, and for an own order «Відправлено» is the status that notes its money.
  const question = statusQuestion([order], status)
  if (question && !(await askFirst(question))) return null
  if (isRozetka) return () => rozetkaMove(order, column)
  const demand = demandOf(order.marketplace, status)
  if (demand !== 'reason') return async () => ({ status, ...(demand === 'ttn' && { ttn: order.ttn }) })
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
  throw new Error(error || notAllowedText(order, column))
}
