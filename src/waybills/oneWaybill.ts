import { isUnanswered } from '@/core/api'
import { showToast, whileBusy } from '@/core/events'
import { readJson, writeJson } from '@/core/storage'
import { byOrder } from '@/orders/byOrder'
import type { OrderDetail } from '@/orders/order'
import { isThereAfterAll, rereadOrder } from '@/orders/orderData'
import { isUnclear } from './waybillData'

/** Orders for which a carrier is being asked right now. */
const asked = byOrder<true>()
export const isMakingWaybill = (orderId: number) => asked.get(orderId) === true
/** True while this order's waybill is being made, by whichever panel or dialog. */
export const useIsMakingWaybill = (orderId: number) => asked.use(orderId) === true

/**
 * The only way to ask a carrier for a waybill: an order never gets two, whoever presses how often. The order is read
 * again first, and once more when no answer came. Null: it has its waybill already, and the user has been told.
 */
export async function makeWaybill<T>(orderId: number, make: () => Promise<T>): Promise<T | null> {
  if (isMakingWaybill(orderId)) throw new Error('ТТН цього замовлення вже створюється. Зачекайте, будь ласка.')
  asked.set(orderId, true)
  try {
    return await whileBusy(makeOnce(orderId, make))
  } finally {
    asked.set(orderId, undefined)
  }
}

async function makeOnce<T>(orderId: number, make: () => Promise<T>): Promise<T | null> {
  if (await hasWaybill(orderId)) return null
  remember(orderId)
  try {
    const made = await make()
    forget(orderId)
    return made
  } catch (problem) {
    if (!isUnanswered(problem) && !isUnclear(problem)) forget(orderId)
    else {
      remember(orderId)
      const isMade = (order: OrderDetail) => tellWaybill(order, 'Накладну створено, хоча відповідь загубилась.')
      if (await isThereAfterAll(orderId, isMade)) return null
    }
    throw problem
  }
}

function tellWaybill({ id, ttn }: OrderDetail, text: string): boolean {
  if (!ttn) return false
  forget(id)
  showToast({ ok: true, title: `ТТН ${ttn}`, text, ms: 12_000 })
  return true
}

// Requests that nobody has seen answered: the carrier may still be at work on them, also after a reload --------------

const KEY = 'kx_waybills_asked'
/** What a carrier was asked longer ago has come to nothing. */
const LONGEST_WORK_MS = 60_000
const LOOK_MS = 3_000

/** When each order's carrier was asked. */
function readAsked(): Record<string, number> {
  const kept = readJson(KEY)
  const entries: [string, number][] = kept && typeof kept === 'object' ? Object.entries(kept) : []
  return Object.fromEntries(entries.filter(([, at]) => Date.now() - at < LONGEST_WORK_MS))
}
const remember = (orderId: number) => writeJson(KEY, { ...readAsked(), [orderId]: Date.now() })
function forget(orderId: number) {
  const { [orderId]: _settled, ...others } = readAsked()
  writeJson(KEY, others)
}

/** Answers no only once an earlier request can bring no waybill any more. */
async function hasWaybill(orderId: number): Promise<boolean> {
  let isWaiting = false
  while (!tellWaybill(await rereadOrder(orderId), 'Замовлення вже має накладну, другу не створюємо.')) {
    if (!readAsked()[orderId]) return false
    if (!isWaiting)
      showToast({
        ok: true,
        title: 'Перевіряємо попередній запит',
        text: 'Перевізник міг його прийняти. Нову ТТН створимо, щойно це стане відомо, найпізніше за хвилину.',
        ms: 12_000,
      })
    isWaiting = true
    await new Promise((resolve) => setTimeout(resolve, LOOK_MS))
  }
  return true
}
