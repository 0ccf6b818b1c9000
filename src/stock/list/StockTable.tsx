import { PackageOpen, SearchX } from 'lucide-react'
import { useCallback, useDeferredValue, useMemo, useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { dotted, formatNumber, formatUah, normKey } from '@/core/format'
import { useMarketWords } from '@/core/marketWords'
import { canSeeCosts } from '@/core/rights'
import { useStockMode } from '@/core/stockMode'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import { KXCheck } from '@/ui_kit/KXCheck'
import { Loaded } from '@/ui_kit/Loaded'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { refusePress } from '@/ui_kit/refusePress'
import { useKitParts } from '../kits'
import { StockRowView } from '../row/StockRowView'
import type { RowActions } from '../row/useRowActions'
import { rowsInPlace } from '../rowPlaces'
import type { IncomingGoodsRecord, MasterStockRecord, StockSortKey } from '../stock'
import type { useStockList } from '../stockData'
import { displayNameOf, hiddenText, inTransitByKey, pageSums, STOCK_PAGE_SIZE, type StockQuery } from '../stockList'
import type { DropperSelection } from './useDropperSelection'
import type { StockView } from './useStockQuery'

interface Props {
  list: ReturnType<typeof useStockList>
  view: StockView
  incoming: readonly IncomingGoodsRecord[]
  isMobile: boolean
  mayPull: boolean
  selection: DropperSelection
  actions: RowActions
}

export function StockTable({ list, view, incoming, isMobile, mayPull, selection, actions }: Props) {
  const [expanded, setExpanded] = useState<string | null>(null)
  const toggle = useCallback((sku: string) => setExpanded((open) => (open === sku ? null : sku)), [])
  const inTransit = inTransitByKey(incoming)
  const kits = useKitParts(list.data !== undefined)
  const { data, error, isLoading, mutate } = list
  const shown = useUnhurried(list, view.query)
  const rows = useRowsInPlace(shown?.items)
  const hidden = isLoading || !data ? '' : hiddenText(data, view.query)
  return (
    <section className="kx-card stock-table" aria-label="Залишки">
      {data && error && (
        <ReadProblem tone="negative" onRetry={mutate}>
          Не вдалося оновити склад: {errorText(error)}
        </ReadProblem>
      )}
      {!isMobile && <Head view={view} selection={selection} />}
      <Loaded
        read={{ data: shown, error, isLoading, mutate }}
        isEmpty={({ items }) => items.length === 0}
        empty={<NoRows view={view} mayPull={mayPull} hasGoods={Boolean(data?.counts.all)} />}
      >
        {({ items, total }) => (
          <>
            <ul aria-busy={isLoading} onClickCapture={isLoading ? refusePress : undefined}>
              {rows.map((row) => (
                <StockRowView
                  key={row.sku}
                  it={row}
                  hasLeft={!items.includes(row)}
                  isMobile={isMobile}
                  displayName={displayNameOf(row, view.language)}
                  expanded={row.sku === expanded}
                  kit={kits.get(normKey(row.sku))}
                  inTransit={inTransit.get(normKey(row.sku)) ?? 0}
                  dropSelected={selection.names.has(row.sku)}
                  actions={actions}
                  onToggle={toggle}
                  onToggleDropSelect={selection.toggle}
                />
              ))}
            </ul>
            {!isMobile && <Totals rows={items} total={total} hidden={hidden} />}
            {isMobile && hidden && (
              <p className="kx-hint">
                {formatNumber(total)} товарів · {hidden}
              </p>
            )}
          </>
        )}
      </Loaded>
    </section>
  )
}

/**
 * Each letter of a search brings up to a hundred new rows: drawing them must not hold up the next one. What changes in the
 * list on view shows at once: a quantity that has just been saved would else be the old one again for a moment.
 */
function useUnhurried({ data, isLoading }: Props['list'], asked: StockQuery) {
  const last = useRef(asked)
  if (!isLoading) last.current = asked
  const answered = last.current
  const late = useDeferredValue(useMemo(() => ({ data, answered }), [data, answered]))
  return late.answered === answered ? data : (late.data ?? data)
}

function useRowsInPlace(items: readonly MasterStockRecord[] = []) {
  const last = useRef(items)
  return useMemo(() => {
    last.current = rowsInPlace(last.current, items)
    return last.current
  }, [items])
}

const Head = ({ view, selection }: Pick<Props, 'view' | 'selection'>) => (
  <div className="stock-columns stock-table-head">
    <KXCheck
      title="Вибрати всі товари на сторінці для посилання дроперу — кнопка з'явиться внизу екрана"
      ariaLabel="Вибрати всі на сторінці"
      checked={selection.pageSize > 0 && selection.hasWholePage}
      disabled={selection.pageSize === 0 || selection.isPageOld}
      onChange={selection.hasWholePage ? selection.removePage : selection.addPage}
    />
    <span />
    <SortableHeaderCell view={view} sortKey="name" label="Товар" />
    <SortableHeaderCell view={view} sortKey="qty" label="Залишок" />
    <SortableHeaderCell view={view} sortKey="stock_value" label="Вартість партії" />
    <span data-column="days" title="Days of Supply — на скільки днів вистачить запасу за темпом продажу 30д">
      Вистачить
    </span>
    <span>ФОПи</span>
  </div>
)

function SortableHeaderCell({ view, sortKey, label }: { view: StockView; sortKey: StockSortKey; label: string }) {
  const isSorted = view.query.sortKey === sortKey
  return (
    <button type="button" data-column={sortKey} aria-pressed={isSorted} onClick={() => view.sortBy(sortKey)}>
      {label} {isSorted && <i>{view.query.sortDir === 'asc' ? '↑' : '↓'}</i>}
    </button>
  )
}

function Totals({ rows, total, hidden }: { rows: MasterStockRecord[]; total: number; hidden: string }) {
  const { qty, value } = pageSums(rows)
  return (
    <div className="stock-columns stock-table-totals">
      <span>
        <b>Разом:</b> {dotted(`${formatNumber(total)} товарів`, hidden)}
        {total > STOCK_PAGE_SIZE && ` · суми — за цю сторінку (${rows.length})`}
      </span>
      <b data-column="qty">{formatNumber(qty)} шт</b>
      <b data-column="stock_value">{value === null || !canSeeCosts() ? '—' : formatUah(value, { unit: 'грн' })}</b>
    </div>
  )
}

function NoRows({ view, mayPull, hasGoods }: Pick<Props, 'view' | 'mayPull'> & { hasGoods: boolean }) {
  const markets = useMarketWords()
  const { isGiven: hasOwnSalesOnly } = useStockMode()
  const { search, filter, category } = view.query
  const isSearched = Boolean(search || category) || filter !== 'all'
  if (isSearched || hasGoods)
    return (
      <EmptyState
        icon={SearchX}
        title="Фільтр нічого не знайшов."
        text="Скиньте пошук і фільтр, щоб побачити весь склад."
      >
        {isSearched && (
          <Button onClick={() => view.change({ search: '', filter: 'all', category: '' })}>Скинути фільтр</Button>
        )}
      </EmptyState>
    )
  if (hasOwnSalesOnly)
    return (
      <EmptyState icon={PackageOpen} title="Склад порожній — «Імпорт з файлу» угорі або новий товар у «Каталозі»" />
    )
  const text = mayPull
    ? `Склад порожній — «Підтягнути товари в склад» з ${markets('Prom/Розетки')} або «Імпорт з файлу» угорі`
    : 'Товарів з кількістю на маркетплейсах ще немає — «Імпорт з файлу» угорі для власних товарів'
  return <EmptyState icon={PackageOpen} title={text} />
}
