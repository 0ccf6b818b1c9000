import { useMemo } from 'react'
import { errorText } from '@/core/api/failures'
import { knownToUser } from '@/core/api/ownEdits'
import { chooseLast, chosenNow } from '@/core/api/useChoices'
import { UNKNOWN_TEXT, watchSending } from '@/core/api/useWrite'
import { writeRecord } from '@/core/api/writeRecord'
import { showToast } from '@/core/events'
import { signed } from '@/core/figures'
import { formatUah, parseAmount } from '@/core/format'
import type { OpenDialog } from '../list/StockDialogs'
import { holdRows } from '../rowPlaces'
import { listedQty, ownQty, type QtyChange, type QtyConflict, shownSku } from '../stock'
import {
  differingCards,
  readRow,
  refreshStock,
  rereadStock,
  saveStockCost,
  sendStockDelta,
  sendStockQty,
  showQtyAhead,
} from '../stockData'
import { type Outcome, outcomeOf } from '../stockList'

/** A second press on "−" within this time after the answer is a slip of the finger. */
const DELTA_REST_MS = 400

const FAILURE_MS = 12_000
/** Fifty quantities may be typed in a row: the next one's news must not take a failure away. */
const tellFailure = (title: string, problem: unknown) =>
  showToast({ ok: false, title, text: errorText(problem, 'помилка'), ms: FAILURE_MS })

/** The pieces may have gone all the same: until the row is read anew, a second press would take others. */
const lookAfterLostAnswer = () =>
  rereadStock().then(
    () => new Error('Відповідь сервера не дійшла. Залишок оновлено: перевірте його, перш ніж повторювати.'),
    () => new Error(UNKNOWN_TEXT),
  )

export const qtyKey = (sku: string) => `stock-qty:${sku}`
/** Of the seller's own pieces; those at his supplier's are `listed`. */
interface StockQty {
  qty?: number | null
  toSend?: number
  listed?: number
}
async function readStock(sku: string): Promise<StockQty> {
  const row = await readRow(sku)
  return row ? { qty: ownQty(row), toSend: row.to_send_qty, listed: listedQty(row.qty, row.own_qty) } : {}
}
class QtyChanged extends Error {
  readonly change: QtyChange
  constructor(change: QtyChange) {
    super('Залишок тим часом змінився')
    this.change = change
  }
}
/** Twelve are shown, four are sold, and 17 is typed for five new ones: stored as it is, it would bring the four back. */
function refuseUnseen(sku: string, typed: number, seen: number | null, { qty: now, toSend }: StockQty) {
  const { qty: known } = knownToUser<StockQty>(qtyKey(sku), { qty: seen }, { qty: now })
  if (now === undefined || now === known || now === typed) return
  void refreshStock()
  throw new QtyChanged({ seen, now, toSend })
}

/** What is sold and not sent yet is among the counted pieces: it must not be on sale once more. */
function freeOf(count: number, toSend: number, known: number | null): number {
  const free = count - toSend
  // Where the shelf has too few, the row tells what is still to come for them.
  return free > 0 || known === null || known > 0 ? Math.max(0, free) : known
}

interface Hearers {
  tell: (outcome: Outcome) => void
  open: (dialog: OpenDialog) => void
  /** It waits until no other dialog is open: nobody's form must go for a late answer. */
  onConflict: (conflict: QtyConflict) => void
}
export function rowActions({ tell: tellDone, open, onConflict }: Hearers) {
  const inFlight = new Map<string, Promise<void> | undefined>()
  /** By article, what its stock held when the first of the quantities was typed that are being saved. */
  const seenQty = new Map<string, number | null>()
  /** By article, what was sent last: the cards tell the supplier's pieces too. */
  const sentQty = new Map<string, number>()
  const tell = (outcome: Outcome) =>
    outcome.ok ? tellDone(outcome) : tellFailure('Не всі картки оновлено', outcome.msg)

  /** `shelf`: so many were counted together with those that are sold and not sent yet. */
  function setStockQty(sku: string, typed: number, seen: number | null, shelf?: number) {
    holdRows()
    if (chosenNow<number | null>(qtyKey(sku), null) === null) seenQty.set(sku, seen)
    async function send(qty: number) {
      // A piece that was written off just now is the user's own doing.
      await inFlight.get(sku)
      let own = qty
      async function sendSeen(_: StockQty, now: StockQty) {
        const { toSend = 0, listed = 0 } = now
        if (shelf === undefined) refuseUnseen(sku, qty, seenQty.get(sku) ?? null, now)
        else {
          // What has been sold since the list was read lies there still.
          own = freeOf(shelf, toSend, now.qty ?? null)
          if (own === now.qty) return
        }
        sentQty.set(sku, own + listed)
        return sendStockQty(sku, own + listed)
      }
      const record = { key: qtyKey(sku), read: () => readStock(sku) }
      const answer = await writeRecord(record, { send: sendSeen, isDone: (now) => now.qty === own })
      // Its answer was lost: until the list tells of it, the old quantity would come back for a moment.
      if (!answer) await refreshStock()
      if (chosenNow(qtyKey(sku), qty) !== qty) return
      const pushed = (answer?.listings_pushed_prom ?? 0) + (answer?.listings_pushed_rozetka ?? 0)
      const news = `${shownSku(sku)}: → ${answer?.new_qty ?? qty} шт`
      const hasCards = pushed > 0 || answer?.errors?.length
      tell(outcomeOf(hasCards ? `${news} (пушнуто на ${pushed} listings)` : news, answer ?? {}))
    }
    const report = (problem: unknown) => {
      const cards = differingCards(problem)
      const qty = chosenNow(qtyKey(sku), typed)
      if (problem instanceof QtyChanged) onConflict({ sku, qty, ...problem.change })
      else if (cards) onConflict({ sku, qty: sentQty.get(sku) ?? qty, cards })
      else tellFailure(`${shownSku(sku)}: ${qty} шт`, problem)
    }
    void chooseLast(qtyKey(sku), typed, send, report)
  }

  /** Whoever has counted one whole shelf counts the next one too. */
  const counting = { isWholeShelf: false }
  function setShelfQty(sku: string, count: number, toSend: number, seen: number | null) {
    counting.isWholeShelf = true
    const free = freeOf(count, toSend, seen)
    if (free !== seen) setStockQty(sku, free, seen, count)
  }
  function setFreeQty(sku: string, qty: number, seen: number | null) {
    counting.isWholeShelf = false
    setStockQty(sku, qty, seen)
  }

  async function adjustStockQty(sku: string, delta: number) {
    if (inFlight.has(sku)) return
    const typed = chosenNow<number | null>(qtyKey(sku), null)
    const sending = typed === null ? sendDelta(sku, delta) : undefined
    inFlight.set(sku, sending)
    // A typed quantity that is still being saved would undo a change that is sent beside it.
    if (typed !== null) setStockQty(sku, Math.max(0, typed + delta), typed)
    await sending
    setTimeout(() => inFlight.delete(sku), DELTA_REST_MS)
  }
  async function sendDelta(sku: string, delta: number) {
    holdRows()
    void showQtyAhead(sku, (qty) => Math.max(0, qty + delta))
    const mayHaveCounted = watchSending()
    try {
      const result = await sendStockDelta(sku, delta)
      const { old_qty, new_qty } = result
      const isTold = typeof old_qty === 'number' && typeof new_qty === 'number'
      tell(outcomeOf(`${shownSku(sku)}: ${isTold ? `${old_qty} → ${new_qty}` : signed(delta)} шт`, result))
    } catch (problem) {
      const told = mayHaveCounted(problem) ? await lookAfterLostAnswer() : problem
      tellFailure(`${shownSku(sku)}: ${signed(delta)} шт`, told)
    }
  }

  async function setStockCost(sku: string, text: string) {
    const cost = parseAmount(text)
    if (text && (cost === null || cost < 0)) return
    holdRows()
    try {
      await saveStockCost(sku, cost)
      const news = cost ? `${formatUah(cost, { unit: 'грн', digits: 'rate' })}/шт збережено` : 'прибрано'
      tell({ ok: true, msg: `${shownSku(sku)}: собівартість ${news}` })
    } catch (problem) {
      tellFailure(`${shownSku(sku)}: собівартість ${text}`, problem)
    }
  }

  return { counting, setStockQty, setShelfQty, setFreeQty, adjustStockQty, setStockCost, open }
}
export type RowActions = ReturnType<typeof rowActions>

/** The same object at every drawing, so that a row is drawn anew only when it has changed. */
export const useRowActions = ({ tell, open, onConflict }: Hearers) =>
  useMemo(() => rowActions({ tell, open, onConflict }), [tell, open, onConflict])
