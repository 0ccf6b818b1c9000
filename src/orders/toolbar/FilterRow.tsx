/*
 * Lays out the order filters in one row, with the saved views at its end. It keeps no state: the
 * controls read the shared filters and report changes through `update`.
 */
import type { ReactNode } from 'react'
import {
  AwaitingChip,
  BulkReceipts,
  CrmStatusFilter,
  DeliverySelect,
  type FilterProps,
  LowBuyoutChip,
  OlderReceipts,
  PackedSelect,
  ReturnsChip,
  SearchField,
  StatusTabs,
} from './filterControls'

/** `children`: the saved views. */
export function FilterRow({ children, ...props }: FilterProps & { children: ReactNode }) {
  // `children` is already split off, so spreading these props into a chip cannot hand it the saved
  // views. While an attention filter is on, the status tabs get an empty status instead of the
  // stored one.
  const { filters, update } = props
  return (
    <div className="ord-filters">
      <SearchField filters={filters} update={update} />
      <StatusTabs
        marketplace={props.marketplace}
        customStatuses={props.customStatuses}
        hasTable={props.hasTable}
        status={filters.attention ? '' : filters.status}
        update={update}
      />
      <DeliverySelect filters={filters} update={update} allLabel="Доставка: усі" />
      <CrmStatusFilter {...props} allLabel="Внутрішній: усі" />
      <PackedSelect filters={filters} update={update} />
      <AwaitingChip {...props} />
      <OlderReceipts {...props} />
      <LowBuyoutChip {...props} />
      <BulkReceipts {...props} />
      <ReturnsChip {...props} />
      {children}
    </div>
  )
}
