import { useSyncExternalStore } from 'react'
import { errorText, readOnce, refreshKeys } from '@/core/api'
import { showToast, whileBusy } from '@/core/events'
import { issueSaleReceipt } from '@/payments/receiptData'
import type { OrderList } from '../order'

interface ReceiptRun {
  isOver: boolean
  /** Orders asked for so far, of those that wait. */
  done: number
  total: number
  issued: number
  problems: string[]
}

/**
 * The one run there can be. It outlives its button, which goes with the filter: a second run beside it would issue the
 * same receipts again.
 */
let current: ReceiptRun | null = null
const listeners = new Set<() => void>()
function show(run: ReceiptRun | null) {
  current = run
  for (const changed of listeners) changed()
}
const listen = (changed: () => void) => {
  listeners.add(changed)
  return () => listeners.delete(changed)
}
export const useReceiptRun = () => useSyncExternalStore(listen, () => current)
export function forgetReceiptRun() {
  if (current?.isOver) show(null)
}

const START: ReceiptRun = { isOver: false, done: 0, total: 0, issued: 0, problems: [] }

/** Issues the receipts of up to one page of waiting orders, one after another. */
export async function runReceipts(listUrl: string) {
  if (current && !current.isOver) return
  show(START)
  const run = await whileBusy(issueAll(listUrl))
  refreshKeys('/api/orders')
  show({ ...run, isOver: true })
  const { issued, total, problems } = run
  // The button goes when no order waits any more, and with its filter.
  if (problems.length === 0) showToast({ ok: true, title: `Видано чеків: ${issued} з ${total}` })
  else if (listeners.size === 0)
    showToast({
      ok: false,
      title: `Чеки не видано: ${problems.length}`,
      text: problems.slice(0, 5).join('\n'),
      ms: 12_000,
    })
}

async function issueAll(listUrl: string): Promise<ReceiptRun> {
  let run = START
  try {
    const { items = [] } = await readOnce<Partial<OrderList>>(listUrl)
    run = { ...run, total: items.length }
    for (const { id } of items) {
      show(run)
      try {
        await issueSaleReceipt(id)
        run = { ...run, issued: run.issued + 1 }
      } catch (problem) {
        run = { ...run, problems: [...run.problems, `#${id}: ${errorText(problem, String)}`] }
      }
      run = { ...run, done: run.done + 1 }
    }
  } catch (problem) {
    run = { ...run, problems: [`Не вдалося отримати список замовлень: ${errorText(problem)}`] }
  }
  return run
}
