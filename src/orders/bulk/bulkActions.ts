import { errorText } from '@/core/api/failures'
import { askFirst } from '@/core/askFirst'
import { showToast } from '@/core/events'
import { dropKept, readKept, writeKept } from '@/core/kept'
import { ChangedMeanwhile } from '@/core/seen'
import { storedUser } from '@/core/session'
import { printDocuments } from '@/production/printDocument'
import { offerToAccept, tellStatuses } from '../acceptAtProm'
import { saveBulkStatus, savePackedBulk, tellPacked, withoutCanceled } from '../bulkWrites'
import type { OrderDesk } from '../desk'
import { type OrderDetail, type OrderRecord, orderKey, type StatusChange } from '../order'
import { readSalesWaybills, rereadOrder } from '../orderData'
import { readOrderRefs, refreshOrderList } from '../orderListData'
import { noteRead } from '../readDoubts'
import { quickWaybills } from '../screenParts'
import { unseenCancelCheck } from '../unseenCancel'
import { countedNames, namedProblems, type OrderProblem, ordersByReason } from './bulkRules'
import { askedApart, waybillDoubts, waybillsQuestion } from './waybillDoubts'

export const selectAllByFilter = (desk: OrderDesk) =>
  desk.attempt('selecting', 'Не вдалося обрати всі', async () => {
    const { filterQuery } = desk.page
    const { items, total } = await readOrderRefs(filterQuery)
    if (desk.page.filterQuery !== filterQuery) return // other orders are shown by now
    // A server may leave the waybills out of short records.
    const shown = new Map(desk.page.rows.map((order) => [orderKey(order), order]))
    desk.remember(items.map((order) => shown.get(orderKey(order)) ?? order))
    // Exactly these: what was ticked before may have left the filter since.
    desk.selected.set(items.map(({ id }) => id))
    if (total > items.length)
      showToast({ ok: true, title: `Обрано перші ${items.length} з ${total}: більше за раз не можна` })
  })

/** The sales waybills ("Видаткова накладна") of the selected orders as one print job. */
export const printExpenseInvoices = (desk: OrderDesk) =>
  desk.attempt('invoices', 'Не вдалося сформувати накладні', async () => {
    const orders = desk.selectedOrders()
    if (orders.length === 0) return
    const { docs, errors } = await readSalesWaybills(orders)
    printDocuments(docs)
    if (errors.length > 0) showToast({ ok: false, title: `Без накладної: ${namedProblems(errors, desk.page.rows)}` })
  })

export const markSelectedPacked = (desk: OrderDesk) =>
  desk.attempt('packing', 'Не вдалося позначити', async () => {
    const chosen = desk.selectedOrders()
    if (chosen.length === 0) return
    const orders = await withoutCanceled(chosen)
    const unpacked = orders.filter(({ packed }) => !packed)
    const { changed } = orders.length > 0 ? await savePackedBulk(orders) : { changed: 0 }
    tellPacked(changed, chosen, unpacked)
  })

const UNSENT = 'bulk-status-comment'
const keptComment = () => readKept<{ text: string; ids: readonly number[] }>(UNSENT)
/** What the buyers of these orders would have been told by a change that failed. Others must not get it. */
export function unsentComment(orders: readonly OrderRecord[]): string {
  const unsent = keptComment()
  return unsent && orders.every(({ id }) => unsent.ids.includes(id)) ? unsent.text : ''
}
export function dropUnsentComment(orders: readonly OrderRecord[]) {
  if (orders.some(({ id }) => keptComment()?.ids.includes(id))) dropKept(UNSENT)
}

/** For the orders of one marketplace. After a failure they stay selected. The comment waits for those that failed. */
export const changeStatuses = (desk: OrderDesk, orders: readonly OrderRecord[], change: StatusChange) =>
  desk.once('status', async () => {
    const paying = change.status === 'paid' ? await import('../paidStatus') : undefined
    // What is ticked while the marketplace works stays ticked.
    const selected = desk.selected.current()
    const ids = orders.map(({ id }) => id)
    const text = change.seller_comment
    dropUnsentComment(orders)
    showToast({ ok: true, title: 'Оновлюю статуси…', text: `${orders.length} замовлень у фоні`, ms: 3000 })
    try {
      await unseenCancelCheck(orders)(change.status)
      for (const order of orders) await paying?.markPaidWith(change.status, order)
      const result = await saveBulkStatus(ids, change)
      const { failed, errors = [] } = result
      if (text && failed) writeKept(UNSENT, { text, ids: errors.length > 0 ? errors.map(({ id }) => id) : ids })
      tellStatuses(result, orders)
      desk.selected.remove(...selected)
    } catch (problem) {
      if (text) writeKept(UNSENT, { text, ids })
      // Whoever is told of cancelled ones and presses again means the others.
      if (problem instanceof ChangedMeanwhile)
        desk.selected.remove(...(problem.now as OrderDetail[]).map(({ id }) => id))
      showToast({ ok: false, title: 'Помилка зміни статусу', text: errorText(problem, 'Помилка') })
    }
  })

const MOST_LINES = 15
/** So long it takes to read for whom the parcels are. */
const NAMES_MS = 12_000
/** One after another: each is a real parcel that costs money. `onProgress` hears "3/12". */
export const createNpWaybillsBulk = (
  desk: OrderDesk,
  listed: readonly OrderRecord[],
  onProgress: (text: string) => void,
) =>
  desk.attempt('waybills', 'Помилка', async () => {
    if (listed.length === 0) return
    const cards = await Promise.all(listed.map((order) => rereadOrder(order.id).catch(() => order)))
    const doubts = waybillDoubts(cards, storedUser()?.stock_sync_enabled !== false)
    const orders = await askedApart(listed, doubts)
    if (!(await askFirst(waybillsQuestion(orders, doubts)))) return
    cards.forEach(noteRead)
    const { makeQuickWaybill } = await quickWaybills()
    const failures: OrderProblem[] = []
    const unpushed: OrderProblem[] = []
    const withWaybills: OrderRecord[] = []
    const recipients: string[] = []
    let earlier = 0
    const hearer = {
      had(_: string, isAnswerLost: boolean) {
        if (!isAnswerLost) earlier++
      },
      made() {},
    }
    for (const [index, order] of orders.entries()) {
      onProgress(`${index + 1}/${orders.length}`)
      try {
        const made = await makeQuickWaybill(order, {}, hearer)
        if (made?.push_error && !made.pushed_to_marketplace) unpushed.push({ id: order.id, error: made.push_error })
        if (made?.recipient) recipients.push(made.recipient)
        const ttn = made?.ttn || (await rereadOrder(order.id).catch(() => null))?.ttn
        if (ttn) withWaybills.push({ ...order, ttn })
      } catch (problem) {
        failures.push({ id: order.id, error: errorText(problem) })
      }
    }
    await refreshOrderList()
    // With its waybill an order may have left the filter: no list would bring the number to be printed.
    const made = new Map(withWaybills.map((order) => [orderKey(order), order]))
    desk.remember([...desk.known.current()].map((order) => made.get(orderKey(order)) ?? order))
    onProgress('')
    const done = orders.length - failures.length
    const unnumbered = done - withWaybills.length
    const notes = [
      recipients.length > 0 && `Отримувачі: ${countedNames(recipients)}.`,
      earlier > 0 && `Вже мали ТТН: ${earlier}.`,
      unnumbered > 0 && `Ще без номера: ${unnumbered}. Номер зʼявиться в замовленні сам.`,
    ]
    showToast({
      ok: failures.length === 0,
      title: `ТТН виписано: ${done - earlier} з ${orders.length}`,
      text: notes.filter(Boolean).join(' ') || undefined,
      ms: NAMES_MS,
    })
    if (failures.length > 0) {
      const reasons = ordersByReason(failures, orders).split('\n').slice(0, MOST_LINES)
      window.alert(`Не вдалося виписати (${failures.length}):\n\n${reasons.join('\n')}`)
    }
    if (unpushed.length > 0)
      window.alert(
        `ТТН створено, але не надіслано на маркетплейс:\n\n${ordersByReason(unpushed, orders)}\n\nВпишіть ці номери в кабінеті майданчика.`,
      )
    void offerToAccept(withWaybills)
  })
