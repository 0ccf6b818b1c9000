import { errorText } from '@/core/api/failures'
import { askFirst } from '@/core/askFirst'
import { showToast } from '@/core/events'
import { orderNoLabel } from '@/core/format'
import { canDo } from '@/core/rights'
import { ordersWord } from './badges'
import { bulkStatusText, ordersByReason } from './bulk/bulkRules'
import { saveBulkStatus } from './bulkWrites'
import type { BulkStatusResult, OrderRecord } from './order'
import { rereadOrder } from './orderData'

export function tellStatuses(result: BulkStatusResult, orders: readonly OrderRecord[]) {
  const { failed, errors = [] } = result
  showToast({ ok: !failed, title: 'Статуси оновлено', text: bulkStatusText(result) })
  if (errors.length > 0)
    showToast({ ok: false, title: 'Статус не змінено', text: ordersByReason(errors, orders), ms: 20_000 })
}

/** Prom doesn't learn from a waybill that its order was accepted, and without "Нові" no list shows that it waits. */
export async function offerToAccept(sent: readonly Pick<OrderRecord, 'id' | 'marketplace' | 'status'>[]) {
  const listed = sent.filter(({ marketplace, status }) => marketplace === 'prom' && status === 'pending')
  if (listed.length === 0 || !canDo('order_status')) return
  try {
    const now = await Promise.all(listed.map(({ id }) => rereadOrder(id)))
    const waiting = now.filter(({ status }) => status === 'pending')
    if (waiting.length === 0) return
    const [first, second] = waiting
    const what =
      first && !second ? `замовлення ${orderNoLabel(first)}` : `${waiting.length} ${ordersWord(waiting.length)}`
    const areWanted = await askFirst({
      title: `Прийняти ${what} і на Prom?`,
      // Asked after each run, until the switch for it is on.
      text: `ТТН вже є, а там ${second ? 'вони й далі «Нові»' : 'воно й далі «Нове»'}. «Автоматизації» можуть приймати самі, щойно є ТТН.`,
      verb: 'Прийняти',
      refusal: 'Не зараз',
    })
    const ids = waiting.map(({ id }) => id)
    if (areWanted) tellStatuses(await saveBulkStatus(ids, { status: 'received' }), waiting)
  } catch (problem) {
    showToast({ ok: false, title: `Помилка зміни статусу: ${errorText(problem)}` })
  }
}
