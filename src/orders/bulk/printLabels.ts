import { ApiError } from '@/core/api'
import { showToast, whileBusy } from '@/core/events'
import { localToday } from '@/core/time'
import { showPdfs } from '@/ui_kit/pdfTabs'
import { carrierWords, readNpLabels, readRozetkaLabels } from '../carrierLabels'
import type { OrderDesk } from '../desk'
import type { KnownOrderRef, OrderRecord } from '../order'
import { refreshOrderList, showLabelsPrinted } from '../orderData'
import { extractNotFoundCodes, type LabelGroup, labelGroups, printableTtns } from './bulkRules'

const LONG = 12_000

/** What "Друк" prints: the waybills ticked one by one, and those of the selected orders on all pages. */
export const chosenTtns = (desk: OrderDesk): string[] => [
  ...new Set([...desk.waybills.current(), ...printableTtns(desk.selectedOrders())]),
]

/** `row` tells of a waybill that no list has shown yet. Call it within the click: tabs open at once. */
export async function printCarrierLabels(desk: OrderDesk, ttns: string[], row?: OrderRecord) {
  if (ttns.length === 0 || desk.busy.has('printing')) return
  const orders = new Map<string | undefined, KnownOrderRef>()
  for (const order of [row, ...desk.known(), ...desk.page.rows]) if (order?.ttn) orders.set(order.ttn, order)
  const { groups, unknown } = labelGroups(ttns, (ttn) => orders.get(ttn))
  for (const ttn of unknown)
    showToast({
      ok: false,
      title: 'Не вдалося надрукувати',
      text: `ТТН ${ttn} ще не в списку. Оновіть сторінку й спробуйте ще раз.`,
      ms: LONG,
    })
  if (groups.length === 0) return

  const ticked = desk.waybills.current()
  const printed = new Set<string>()
  const skipped = new Set<string>()
  const jobs = groups.map((group) => ({ ...labelJob(group, printed, skipped), group }))
  desk.busy.add('printing')
  try {
    await whileBusy(
      showPdfs(jobs, ({ group }, problem) => {
        const carrier = group.shopId === null ? 'Нова Пошта' : 'ROZETKA Delivery'
        const isRefusal = problem instanceof ApiError && problem.status > 0
        const title = isRefusal ? `${carrier} не дала надрукувати` : 'Помилка друку'
        showToast({ ok: false, title, text: carrierWords(problem), ms: LONG })
      }),
    )
    const isRestPrinted = printed.size > 0 && printed.size + skipped.size === ttns.length - unknown.length
    if (skipped.size > 0)
      showToast({
        ok: false,
        title: `Пропущено ${skipped.size} ТТН — не знайдено в Rozetka`,
        text: `${[...skipped].join(', ')}.${isRestPrinted ? ' Решту надруковано.' : ''}`,
        ms: LONG,
      })
  } finally {
    desk.waybills.remove(...ticked)
    if (printed.size > 0) showLabelsPrinted(printed)
    else refreshOrderList()
    desk.busy.remove('printing')
  }
}

function labelJob({ shopId, ttns }: LabelGroup, printed: Set<string>, skipped: Set<string>) {
  if (shopId === null)
    return {
      title: `НП · ${ttns.length} ТТН`,
      name: `np-ttn-${localToday()}.pdf`,
      load: async () => {
        const file = await readNpLabels(ttns)
        for (const ttn of ttns) printed.add(ttn)
        return file
      },
    }
  return {
    title: `Rozetka Delivery · shop ${shopId} · ${ttns.length} ТТН`,
    name: `rz-shop${shopId}-${localToday()}.pdf`,
    load: () => loadRozetka(shopId, ttns, printed, skipped),
  }
}

/** One number that Rozetka does not know makes it refuse them all: the others are asked for once more. */
async function loadRozetka(shopId: number, ttns: string[], printed: Set<string>, skipped: Set<string>) {
  let left = ttns
  for (const isLast of [false, true]) {
    try {
      const file = await readRozetkaLabels(shopId, left)
      for (const ttn of left) printed.add(ttn)
      return file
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
