import type { ComponentProps, ReactNode } from 'react'
import { getActiveShopId } from '@/core/api/browserSession'
import { readProblemText } from '@/core/api/readProblemText'
import { LazyPart } from '@/core/loading/LazyPart'
import { useIsSlow } from '@/core/loading/useIsSlow'
import { useNamesShops, useShops } from '@/core/shop'
import type { SyncState } from '@/core/sync'
import { type OrderRecord, orderKey } from '../order'
import { kastaOrdersEmptyState, orderKanbanBoard, ordersEmptyState } from '../screenParts'
import { OrderRowCard } from '../table/OrderRowCard'
import { OrdersTable } from '../table/OrdersTable'
import type { RowActions } from '../table/OrderTableRow'
import { emptyKind } from './emptyKind'
import { changed, hasFilter, resetFilters, searchAll } from './filters'
import { OrdersProblem } from './OrdersProblem'
import type { useOrderPage } from './useOrderPage'
import type { ViewMode } from './useOrdersState'

interface Props extends Omit<ComponentProps<typeof OrdersTable>, 'rows' | 'query' | 'isOld' | 'news'> {
  list: ReturnType<typeof useOrderPage>
  view: Exclude<ViewMode, 'dropship'>
  isMobile: boolean
  sync: SyncState | undefined
  actions: RowActions
  onEverywhere: () => void
}

/** The orders themselves, or what stands in their place. */
export function OrdersBody(props: Props) {
  const { list, view, isMobile, marketplace, sync, filters, update } = props
  const { shops } = useShops()
  const isWaiting = !list.hasAnswer && !list.problem
  const isEmpty = list.hasAnswer && list.rows.length === 0 && !list.problem && !list.isOld
  const isBoard = view === 'kanban'
  const activeId = Number(getActiveShopId())
  const seen = shops?.filter(({ id }) => !activeId || id === activeId)
  const kind = emptyKind(filters, marketplace, sync, seen)
  const isNarrowed = hasFilter({ ...filters, search: '' })
  const searchEverywhere = marketplace === 'all' ? isNarrowed && (() => update(searchAll)) : props.onEverywhere

  return (
    <>
      {isBoard && list.hasAnswer && !list.problem && (
        <Shown className="ord-board-place" isOld={list.isOld}>
          <LazyPart part={orderKanbanBoard} list={list} seesTurnover={props.seesTurnover} isMobile={isMobile} />
        </Shown>
      )}
      {!isBoard && !isMobile && (
        <OrdersTable
          {...props}
          rows={list.problem ? NO_ROWS : list.rows}
          query={list.query}
          isOld={list.isOld}
          news={list.news}
        />
      )}
      {!isBoard && isMobile && !list.problem && <PhoneCards {...props} />}
      {isWaiting && <p className="ord-waiting">Завантаження…</p>}
      {list.problem && <OrdersProblem text={readProblemText(list.problem)} onRetry={() => list.refresh()} />}
      {isEmpty &&
        !isBoard &&
        (kind === 'kasta' ? (
          <LazyPart part={kastaOrdersEmptyState} />
        ) : (
          <LazyPart
            part={ordersEmptyState}
            kind={kind}
            periodAll={filters.period === 'all'}
            onReset={() => update(resetFilters)}
            onEverywhere={(filters.search.trim() && searchEverywhere) || undefined}
            onAllTime={() => update((now) => changed(now, { period: 'all' }))}
          />
        ))}
    </>
  )
}

const NO_ROWS: OrderRecord[] = []

/** Orders of the filters before these can be seen, not pressed. */
function Shown({ className, isOld, children }: { className: string; isOld: boolean; children: ReactNode }) {
  const isLate = useIsSlow(isOld)
  return (
    <div className={className} inert={isOld} aria-busy={isOld} data-late={isLate || undefined}>
      {children}
    </div>
  )
}

function PhoneCards({ list, statuses, expandedId, desk, actions }: Props) {
  const hasShopName = useNamesShops()
  return (
    <Shown className="ord-cards" isOld={list.isOld}>
      {list.served.map((order) => (
        <OrderRowCard
          key={orderKey(order)}
          order={order}
          isOpen={order.id === expandedId}
          hasShopName={hasShopName}
          crmStatus={order.crm_status_id ? statuses.find(({ id }) => id === order.crm_status_id) : undefined}
          desk={desk}
          onOpen={actions.onOpen}
        />
      ))}
    </Shown>
  )
}
