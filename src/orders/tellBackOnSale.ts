import { showToast } from '@/core/events'
import { shownSku } from '@/stock/stock'
import type { OrderDetail } from './order'

/** Orders were cancelled for goods that aren't there: with them these are offered to the next buyer. */
export function tellBackOnSale(orders: readonly OrderDetail[]) {
  const items = orders.flatMap((order) => (order.stock_deducted ? [] : order.items))
  const offered = new Map(
    items.flatMap(({ sku, stock_qty, unlinked, parts }) =>
      (stock_qty ?? 0) > 0 && !unlinked && parts.length === 0 ? [[sku, stock_qty] as const] : [],
    ),
  )
  if (offered.size === 0) return
  const goods = [...offered].map(([sku, qty]) => `${shownSku(sku)}: ${qty} шт`).join(', ')
  const text = `${goods}. Якщо на полиці їх менше, виправте кількість у «Складі».`
  showToast({ ok: false, title: 'Знову в продажу', text, ms: 20_000 })
}
