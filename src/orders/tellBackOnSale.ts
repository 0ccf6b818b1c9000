import { errorText } from '@/core/api/failures'
import { showToast } from '@/core/events'
import { canDo } from '@/core/rights'
import { shownSku } from '@/stock/stock'
import { sendStockQty } from '@/stock/stockData'
import type { OrderDetail } from './order'

async function takeOffSale(articles: readonly string[]) {
  try {
    for (const sku of articles) await sendStockQty(sku, 0, true)
    showToast({ ok: true, title: `Знято з продажу: ${articles.map(shownSku).join(', ')}` })
  } catch (problem) {
    showToast({ ok: false, title: 'Не знято з продажу', text: errorText(problem) })
  }
}

/** Orders were cancelled for goods that aren't there: with them these are offered to the next buyer. */
export function tellBackOnSale(orders: readonly OrderDetail[]) {
  const items = orders.flatMap((order) => (order.stock_deducted ? [] : order.items))
  const offered = new Map(
    items.flatMap(({ sku, stock_qty, unlinked, parts }) =>
      (stock_qty ?? 0) > 0 && !unlinked && parts.length === 0 ? [[sku, stock_qty] as const] : [],
    ),
  )
  const [first, ...others] = [...offered].map(([sku, qty]) => [shownSku(sku), `${qty} шт`])
  if (!first) return
  const title = others.length > 0 ? 'Знову в продажу' : `${first[0]} знову в продажу: ${first[1]}`
  const text = others.length > 0 ? [first, ...others].map((one) => one.join(': ')).join(', ') : undefined
  const action = { label: 'Зняти з продажу', run: () => takeOffSale([...offered.keys()]) }
  showToast({ ok: false, title, text, ms: 20_000, ...(canDo('stock_edit') && { action }) })
}
