import { loadable } from '@/core/loading/loadable'

/** The parts of the stock screen that its first rows do not need. */

export const stockDialogs = loadable(() => import('./list/StockDialogs'))
export const actionsSheet = loadable(() => import('./list/ActionsSheet'))
export const filtersSheet = loadable(() => import('./list/FiltersSheet'))
/** What the ticked rows are for, at the window's foot. */
export const dropperSelectionBar = loadable(() => import('./list/DropperSelectionBar'))
export const endingDiscountsDialog = loadable(() => import('./discounts/EndingDiscountsDialog'))

/** Has ready what a press opens. */
export function fetchLaterParts() {
  for (const part of [stockDialogs, actionsSheet, filtersSheet, dropperSelectionBar, endingDiscountsDialog])
    void part.fetch()
}
