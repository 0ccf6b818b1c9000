import { SlidersHorizontal } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { lazyDialog } from '../lazyPart'
import { hiddenFilterCount } from '../list/filters'
import { type FilterProps, SearchField, StatusTabs } from './filterControls'

const FiltersSheet = lazyDialog(() => import('./FiltersSheet'))

interface Props extends FilterProps {
  /** A saved view fits what is shown. */
  hasView: boolean
  /** The saved views. */
  children: ReactNode
}

export function PhoneFilters({ hasView, children, ...props }: Props) {
  const [isOpen, setOpen] = useState(false)
  const { filters, update } = props
  const count = hiddenFilterCount(filters) + Number(hasView)
  return (
    <div className="ord-phone-filters">
      <SearchField filters={filters} update={update} />
      <button type="button" className="lg-btn" aria-haspopup="dialog" onClick={() => setOpen(true)}>
        <SlidersHorizontal size={15} aria-hidden="true" />
        Фільтри
        {count > 0 && <b className="ord-count">{count}</b>}
      </button>
      <StatusTabs
        marketplace={props.marketplace}
        customStatuses={props.customStatuses}
        status={filters.attention ? '' : filters.status}
        update={update}
      />
      <FiltersSheet {...props} open={isOpen} onClose={() => setOpen(false)}>
        {children}
      </FiltersSheet>
    </div>
  )
}
