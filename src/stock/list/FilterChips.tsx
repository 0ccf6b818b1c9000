import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import type { StockListResponse } from '../stock'
import type { StockFilter } from '../stockList'
import type { StockView } from './useStockQuery'

export interface FiltersProps {
  filters: StockFilter[]
  view: StockView
  list: StockListResponse | undefined
}
export const FilterChips = ({ filters, view, list }: FiltersProps) => (
  <div className="stock-chips">
    {filters.map(({ key, label, tone }) => (
      <ChoiceChip
        key={key}
        isOn={key === view.query.filter}
        data-tone={tone}
        onClick={() => view.change({ filter: key })}
      >
        {label} {list && <b>{list.counts[key] ?? 0}</b>}
      </ChoiceChip>
    ))}
  </div>
)
