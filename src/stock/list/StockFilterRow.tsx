import { SlidersHorizontal } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { useConnectedChannels } from '@/core/shop'
import { Button } from '@/ui_kit/Button'
import { SearchBox } from '@/ui_kit/SearchBox'
import { filtersSheet } from '../screenParts'
import type { StockListResponse } from '../stock'
import { placeFilters } from '../stockList'
import { FilterChips } from './FilterChips'
import { CountBadge } from './StockHeader'
import type { StockView } from './useStockQuery'

interface Props {
  view: StockView
  list: StockListResponse | undefined
}
/** `children` stand on a line of their own, under the chips. */
export function StockFilterRow({ view, list, children }: Props & { children: ReactNode }) {
  const [isSheetOpen, setSheetOpen] = useState(false)
  const sellsAtProm = useConnectedChannels().includes('prom')
  const { main, sheet, badge } = placeFilters(list?.counts ?? {}, view.query)
  return (
    <div className="stock-filters">
      <SearchBox
        placeholder="Пошук: артикул або назва"
        value={view.query.search}
        onChange={(search) => view.change({ search })}
      />
      <FilterChips filters={main} view={view} list={list} />
      <Button icon={SlidersHorizontal} onClick={() => setSheetOpen(true)}>
        Фільтри <CountBadge count={badge} />
      </Button>
      {children}
      {isSheetOpen && (
        <LazyPart
          part={filtersSheet}
          filters={sheet.filter(({ key }) => key !== 'no_discount' || sellsAtProm)}
          view={view}
          list={list}
          onClose={() => setSheetOpen(false)}
        />
      )}
    </div>
  )
}
