import { useSyncExternalStore } from 'react'
import { getToken } from '@/core/api/browserSession'
import { errorText } from '@/core/api/failures'
import { showToast, whileBusy } from '@/core/events'
import { makeHearers } from '@/core/hearers'
import type { OrdersAddress } from '@/orders/ordersContract'
import type { OrderSource } from '@/orders/paidRequest'
import { readDueReceipts } from './dueReceipts'
import { issueSaleReceipt, unattachedReason } from './receiptRequests'

interface ReceiptRun {
  isOver: boolean
  /** Orders asked for so far, of those that wait. */
  done: number
  total: number
  issued: number
  /** Issued, but not known to Rozetka. */
  unattached: string[]
  problems: string[]
}

/**
 * The one run there can be. It outlives its button, which goes with the filter: a second run beside it would issue the
 * same receipts again.
 */
let current: ReceiptRun | null = null
/** Whose run it is. The phone signs out without a reload, and the next account has orders of the same numbers. */
let session: string | null = null
const ownRun = () => (session === getToken() ? current : null)
const hearers = makeHearers()
function show(run: ReceiptRun | null) {
  current = run
  hearers.tell()
}
export const useReceiptRun = () => useSyncExternalStore(hearers.listen, ownRun)
export function forgetReceiptRun() {
  if (current?.isOver) show(null)
}

const START: ReceiptRun = { isOver: false, done: 0, total: 0, issued: 0, unattached: [], problems: [] }

interface RunOptions {
  /** Whose orders are listed, for a face that sends no shop by itself. */
  shopId?: number
  /** Stands before an order's number in a line about it. */
  numberSign?: string
}

const firstOf = (lines: string[]) => lines.slice(0, 5).join('\n')

/** Issues the receipts of up to one page of waiting orders, one after another. */
export async function runReceiptsOf(source: OrderSource, listUrl: OrdersAddress, options: RunOptions = {}) {
  if (ownRun()?.isOver === false) return
  const token = getToken()
  session = token
  show(START)
  const run = await whileBusy(issueAll(source, listUrl, options))
  if (token !== getToken()) return
  source.refresh()
  show({ ...run, isOver: true })
  const { issued, total, unattached, problems } = run
  if (unattached.length > 0)
    showToast({
      ok: false,
      title: `Чеки видано, але не привʼязано до Розетки: ${unattached.length}`,
      text: firstOf(unattached),
      ms: 12_000,
    })
  // The button goes when no order waits any more, and with its filter.
  if (problems.length === 0) showToast({ ok: true, title: `Видано чеків: ${issued} з ${total}` })
  else if (!hearers.isAnyone())
    showToast({
      ok: false,
      title: `Чеки не видано: ${problems.length}`,
      text: firstOf(problems),
      ms: 12_000,
    })
}

async function issueAll(
  source: OrderSource,
  listUrl: OrdersAddress,
  { shopId, numberSign = '#' }: RunOptions,
): Promise<ReceiptRun> {
  const token = getToken()
  let run = START
  try {
    const items = await readDueReceipts(listUrl, shopId)
    run = { ...run, total: items.length }
    for (const { id, order_id, shop_id } of items) {
      if (token !== getToken()) break
      show(run)
      try {
        await issueSaleReceipt(source, id, { shopId: shop_id || shopId })
        const reason = unattachedReason(id)
        // The seller takes it to Rozetka by hand, where the order has this number.
        const unattached = reason ? [...run.unattached, `${numberSign}${order_id || id}: ${reason}`] : run.unattached
        run = { ...run, issued: run.issued + 1, unattached }
      } catch (problem) {
        run = { ...run, problems: [...run.problems, `${numberSign}${id}: ${errorText(problem, String)}`] }
      }
      run = { ...run, done: run.done + 1 }
    }
  } catch (problem) {
    run = { ...run, problems: [`Не вдалося отримати список замовлень: ${errorText(problem)}`] }
  }
  return run
}
