import { showToast } from '@/core/events'
import type { StockWriteResult } from './stock'

const NOTICE_MS = 12_000

/** A card that did not take the new quantity goes on selling by the old one. For a face without the stock's own news. */
export function tellKeptCards({ errors = [] }: Pick<StockWriteResult, 'errors'>) {
  if (errors.length > 0)
    showToast({ ok: false, title: 'Не всі картки оновлено', text: errors.join('. '), ms: NOTICE_MS })
}
