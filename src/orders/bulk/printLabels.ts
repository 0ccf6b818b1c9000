import { at } from '@/core/api/contract'
import { isRefusal } from '@/core/api/failures'
import { readOnce } from '@/core/api/requests'
import { showToast } from '@/core/events'
import { orderNoLabel } from '@/core/format'
import { localToday } from '@/core/time'
import { carrierOf, typeLabel } from '@/core/vocab/carriers'
import { type PdfJob, showPdfs } from '@/ui_kit/pdfTabs'
import '@/waybills/waybillsContract'
import { tellCanceled } from '../bulkWrites'
import { carrierWords, groupJob, npLabelJob, readRozetkaLabels } from '../carrierLabelData'
import type { OrderDesk } from '../desk'
import { ownLabel } from '../labelGroups'
import { ASKS_TO_CANCEL, type KnownOrderRef, type OrderRecord } from '../order'
import { rereadOrder } from '../orderData'
import { refreshOrderList } from '../orderListData'
import { extractNotFoundCodes, namedOrders, type PrintGroup, printableTtns, printGroups } from './bulkRules'

const LONG = 12_000

/** What "Друк" prints: the waybills ticked one by one, and those of the selected orders on all pages. */
export const chosenTtns = (desk: OrderDesk): string[] => [
  ...new Set([...desk.toPrint.current(), ...printableTtns(desk.selectedOrders())]),
]

/** `row` tells of a waybill that no list has shown yet. Call it within the click: tabs open at once. */
export const printCarrierLabels = (desk: OrderDesk, ttns: string[], row?: OrderRecord) =>
  desk.once('printing', async () => {
    const orders = new Map<string | undefined, KnownOrderRef>()
    for (const order of [row, ...desk.known.current(), ...desk.page.rows]) if (order?.ttn) orders.set(order.ttn, order)
    const { groups, alone, unknown } = printGroups(ttns, (ttn) => orders.get(ttn))
    for (const ttn of unknown)
      showToast({
        ok: false,
        title: 'Не вдалося надрукувати',
        text: `ТТН ${ttn} ще не в списку. Оновіть сторінку й спробуйте ще раз.`,
        ms: LONG,
      })
    if (groups.length + alone.length === 0) return

    // Once its label is printed, a waybill of an earlier day is on that list no more.
    const wishes = readWishes().catch(() => new Set<string>())
    const ticked = desk.toPrint.current()
    const skipped = new Set<string>()
    let hasFailed = false
    const elsewhere: string[] = []
    const jobs = [
      ...groups.map((group) => ({
        ...labelJob(group, skipped),
        carrier: group.shopId === null ? 'Нова Пошта' : 'ROZETKA Delivery',
      })),
      ...alone.map((order) => ({ ...aloneJob(order, elsewhere), carrier: typeLabel(carrierOf(order)) })),
    ]
    await showPdfs(jobs, ({ carrier }, problem) => {
      hasFailed = true
      const title = isRefusal(problem) ? `${carrier} не дала надрукувати` : 'Помилка друку'
      showToast({ ok: false, title, text: carrierWords(problem), ms: LONG })
    })
    if (elsewhere.length > 0)
      showToast({
        ok: false,
        title: `Без наклейки: ${elsewhere.length} ТТН`,
        text: `${elsewhere.join(', ')}. Накладну створено не в Kordyx — надрукуйте її там, де створювали.`,
        ms: LONG,
      })
    if (skipped.size > 0) {
      const isRestPrinted = !hasFailed && groups.some((group) => group.ttns.some((ttn) => !skipped.has(ttn)))
      showToast({
        ok: false,
        title: `Пропущено ${skipped.size} ТТН — не знайдено в Rozetka`,
        text: `${[...skipped].join(', ')}.${isRestPrinted ? ' Решту надруковано.' : ''}`,
        ms: LONG,
      })
    }
    // A label is soon on its box, also that of an order that was cancelled after it had been ticked.
    const printed = ttns.flatMap((ttn) => orders.get(ttn) ?? [])
    void tellCanceled(printed).catch(() => {})
    void wishes.then((found) => tellWishes(printed, found)).catch(() => {})
    desk.toPrint.remove(...ticked)
    // What a carrier does not know may have left its order since the list was read.
    if (hasFailed || skipped.size > 0) void refreshOrderList()
  })

/** The waybills whose buyers ask for no parcel. */
async function readWishes(): Promise<ReadonlySet<string>> {
  const { items } = await readOnce(at('/api/np/ttn-today', { days: 1 }), { cache: 'no-store' })
  return new Set(items.flatMap(({ ttn, asks_to_cancel }) => (asks_to_cancel ? ttn : [])))
}
/** Whoever sends these pays for the way there and back. */
async function tellWishes(printed: readonly KnownOrderRef[], wishes: ReadonlySet<string>) {
  const unwanted = await Promise.all(printed.flatMap(({ id, ttn }) => (wishes.has(ttn ?? '') ? rereadOrder(id) : [])))
  if (unwanted.length > 0)
    showToast({
      ok: false,
      title: `${ASKS_TO_CANCEL}: ${unwanted.length}`,
      text: namedOrders(unwanted.map(orderNoLabel)),
      ms: 20_000,
    })
}

function labelJob({ shopId, ttns }: PrintGroup, skipped: Set<string>): PdfJob {
  if (shopId === null) return npLabelJob(ttns)
  return {
    title: `Rozetka Delivery · shop ${shopId} · ${ttns.length} ТТН`,
    name: `rz-shop${shopId}-${localToday()}.pdf`,
    load: () => loadRozetka(shopId, ttns, skipped),
  }
}

/** Only the order in full tells whether its waybill was made here; the others go to `elsewhere`. */
const aloneJob = ({ id, ttn }: { id: number; ttn: string }, elsewhere: string[]): PdfJob => ({
  title: `Наклейка ${ttn}`,
  name: `ttn-${ttn}.pdf`,
  async load() {
    const label = ownLabel(await rereadOrder(id))
    if (label) return groupJob(label).load()
    elsewhere.push(ttn)
    return null
  },
})

/** One number that Rozetka does not know makes it refuse them all: the others are asked for once more. */
async function loadRozetka(shopId: number, ttns: string[], skipped: Set<string>) {
  let left = ttns
  for (const isLast of [false, true]) {
    try {
      return await readRozetkaLabels(shopId, left)
    } catch (problem) {
      const codes = extractNotFoundCodes(carrierWords(problem))
      const missing = left.filter((ttn) => codes.includes(ttn.toUpperCase()))
      for (const ttn of missing) skipped.add(ttn)
      left = left.filter((ttn) => !missing.includes(ttn))
      if (left.length === 0) return null
      if (isLast || missing.length === 0) throw problem
    }
  }
  return null
}
