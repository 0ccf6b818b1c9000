/*
 * Shows the phone's search, status tabs and a button for the sheet with the remaining filters. Its
 * only own state is whether that sheet is open; the filters belong to the parent, so the row and
 * the sheet show the same values. Receipt tools join the row while the awaiting-fiscal filter is
 * on.
 */
import { SlidersHorizontal } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { LazyDialog } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { Button } from '@/ui_kit/Button'
import { hiddenFilterCount, matchingView } from '../list/filters'
import { useSavedViews } from '../orderListData'
import { BulkReceipts, type FilterProps, OlderReceipts, SearchField, StatusTabs } from './filterControls'

/**
 * Loaded apart from the row, as the sheet is not needed to draw it.
 */
const filtersSheet = loadable(() => import('./FiltersSheet'))

interface Props extends FilterProps {
  /** The bar of saved views. */
  children: ReactNode
}

export function PhoneFilters({ children, ...props }: Props) {
  const [isOpen, setOpen] = useState(false)
  const { marketplace, filters, update } = props
  const views = useSavedViews(marketplace, props.returnsCount !== undefined)
  // The badge tells of what the closed sheet hides. A matching saved view counts as one more, as
  // its chip is in there too: two hidden filters that match a view give 3.
  const count = hiddenFilterCount(filters) + (matchingView(views, filters) ? 1 : 0)
  return (
    <div className="ord-phone-filters">
      <SearchField filters={filters} update={update} />
      <Button icon={SlidersHorizontal} size="lg" aria-haspopup="dialog" onClick={() => setOpen(true)}>
        Фільтри
        {count > 0 && <b className="ord-count">{count}</b>}
      </Button>
      <StatusTabs
        marketplace={marketplace}
        customStatuses={props.customStatuses}
        hasTable={props.hasTable}
        status={filters.attention ? '' : filters.status}
        update={update}
      />
      {filters.awaitingFiscal && (
        <div className="ord-phone-receipts">
          <OlderReceipts {...props} />
          <BulkReceipts {...props} />
        </div>
      )}
      <LazyDialog part={filtersSheet} {...props} open={isOpen} onClose={() => setOpen(false)}>
        {children}
      </LazyDialog>
    </div>
  )
}
