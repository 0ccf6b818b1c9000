import { useMemo } from 'react'
import { errorText } from '@/core/api/failures'
import { formatUah, parseAmount } from '@/core/format'
import type { OpenDialog } from '../list/StockDialogs'
import { shownSku } from '../stock'
import { differingCards, sendStockCost, sendStockDelta, sendStockQty, showQtyAhead } from '../stockData'
import { type Outcome, outcomeOf } from '../stockList'

/** A second press on "−" within this time after the answer is a slip of the finger. */
const DELTA_REST_MS = 400

function rowActions(tell: (outcome: Outcome) => void, open: (dialog: OpenDialog) => void) {
  const inFlight = new Set<string>()
  const tellFailure = (problem: unknown) => tell({ ok: false, msg: errorText(problem, 'помилка') })

  async function setStockQty(sku: string, qty: number) {
    void showQtyAhead(sku, () => qty)
    try {
      const result = await sendStockQty(sku, qty)
      const pushed = (result.listings_pushed_prom ?? 0) + (result.listings_pushed_rozetka ?? 0)
      tell(outcomeOf(`${shownSku(sku)}: → ${result.new_qty} шт (пушнуто на ${pushed} listings)`, result))
    } catch (problem) {
      const cards = differingCards(problem)
      if (cards) open({ kind: 'conflict', conflict: { sku, qty, cards } })
      else tellFailure(problem)
    }
  }

  async function adjustStockQty(sku: string, delta: number) {
    if (inFlight.has(sku)) return
    inFlight.add(sku)
    void showQtyAhead(sku, (qty) => Math.max(0, qty + delta))
    try {
      const result = await sendStockDelta(sku, delta)
      tell(outcomeOf(`${shownSku(sku)}: ${result.old_qty} → ${result.new_qty} шт`, result))
    } catch (problem) {
      tellFailure(problem)
    }
    setTimeout(() => inFlight.delete(sku), DELTA_REST_MS)
  }

  async function setStockCost(sku: string, text: string) {
    const cost = parseAmount(text)
    if (text && (cost === null || cost < 0)) return
    try {
      await sendStockCost(sku, cost)
      const news = cost === null ? 'прибрано' : `${formatUah(cost, { unit: 'грн', digits: 'exact' })}/шт збережено`
      tell({ ok: true, msg: `${sku}: собівартість ${news}` })
    } catch (problem) {
      tellFailure(problem)
    }
  }

  return { setStockQty, adjustStockQty, setStockCost, open }
}
export type RowActions = ReturnType<typeof rowActions>

/** The same object at every drawing, so that a row is drawn anew only when it has changed. */
export const useRowActions = (...[tell, open]: Parameters<typeof rowActions>) =>
  useMemo(() => rowActions(tell, open), [tell, open])
