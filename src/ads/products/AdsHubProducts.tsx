/*
 * Lists the products that can be advertised, with filters, sorting and paging, and opens or
 * creates an ad project from a row. One filters state drives the address hash, the column headers
 * and the loading of rows; the search text is kept apart and joins the filters only after a pause
 * in typing. A row's action fetches the project, writes its id back into the loaded rows and then
 * hands it on to be opened.
 */
import { Pencil } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useDebounced } from '@/core/useDebounced'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '../AdsControls'
import type { AdProjectRecord } from '../adProject'
import { type Column, HubTable } from '../hub/HubTable'
import { Loading } from '../hub/parts'
import type { TabProps, Toast } from '../hub/tabs'
import { useToastedWrite } from '../hub/useHubToast'
import type { AdsHubProductRecord } from '../hubRecords'
import { createAdProject, readAdProject } from '../projectData'
import { ProductFilterBar } from './ProductFilterBar'
import { productColumns } from './productColumns'
import { nextSorting, type ProductFilters, productsHash, readProductFilters } from './productFilters'
import { useProductRows } from './useProductRows'

/**
 * The order matters: a search, margin or moderation filter is blamed first, since switching to all
 * products may not help then. Margin is the string '0' when unset, so it is compared rather than
 * tested for truth.
 */
function emptyText({ q, margin, mod, isInStock }: ProductFilters) {
  if (q || margin !== '0' || mod) return 'Нічого не знайдено — змініть фільтри'
  if (isInStock) return 'Немає товарів у наявності. Натисніть «Усі», щоб побачити решту.'
  return 'Немає товарів з ціною. Підключіть магазин або додайте товар у Каталозі.'
}

interface RowActionProps {
  row: AdsHubProductRecord
  toast: Toast
  onAsk: () => void
  onOpen: (project: AdProjectRecord) => void
}
/**
 * A component of its own because it calls a hook: each row gets its own busy state, so one slow
 * request does not make the other buttons look busy.
 */
function RowAction({ row, toast, onAsk, onOpen }: RowActionProps) {
  const { run, isBusy } = useToastedWrite(toast)
  // A prohibited product is treated as having no project, so its button never offers editing, even
  // if project_id is set. Its block_reason, when present, then disables the button.
  const projectId = row.moderation?.verdict === 'prohibited' ? undefined : row.project_id
  function open() {
    // Must come before the request, so that by the time the answer arrives the parent can tell
    // whether this row was still the last one asked for.
    onAsk()
    void run(() => (projectId ? readAdProject(projectId) : createAdProject(row)), undefined, onOpen)
  }
  return (
    <div className="ah-row">
      {row.block_reason && <small>{row.block_reason}</small>}
      <Button
        icon={projectId ? Pencil : undefined}
        isBusy={isBusy}
        disabled={!projectId && Boolean(row.block_reason)}
        onClick={open}
      >
        {projectId ? 'Редагувати' : 'Створити рекламу'}
      </Button>
    </div>
  )
}

export default function AdsHubProducts({ toast, onOpenProject }: TabProps) {
  const [filters, setFilters] = useState(() => readProductFilters(location.hash))
  const [search, setSearch] = useState(filters.q)
  const q = useDebounced(search, 300).trim()
  // Setting state during render makes React render again at once with the new filters. The
  // comparison ends the loop: after the update filters.q equals q. Filters must be replaced only
  // on a real change, because a new object reloads the rows.
  if (q !== filters.q) setFilters({ ...filters, q })
  // Merges into the filters of the current render, so fields that change together, such as sort
  // and dir, belong in one call.
  const change = (part: Partial<ProductFilters>) => setFilters({ ...filters, ...part })
  const { rows, answer, isLoading, offset, error, load, loadMore, noteProject } = useProductRows(filters)

  const hash = productsHash(filters)
  useEffect(() => {
    // The prefix check keeps this tab from overwriting the address after the user has moved to
    // another one. replaceState adds no history entry and fires no hashchange, so typing in the
    // filters does not fill the Back button.
    if (location.hash.startsWith('#adshub/products') && location.hash !== hash)
      history.replaceState(history.state, '', hash)
  }, [hash])

  const lastAsked = useRef('')
  function handleOpen({ key }: AdsHubProductRecord, project: AdProjectRecord) {
    // Done even when the editor will not open: the project exists now, and the row must offer
    // editing instead of creating a second one.
    noteProject(key, project.id)
    // Another product's editor may be open by now, with something typed.
    if (key === lastAsked.current) onOpenProject(project)
  }
  // The actions column is built here and not with the others because it needs the toast and the
  // open handlers of this component.
  const columns: Column<AdsHubProductRecord>[] = [
    ...productColumns(filters, (column) => change(nextSorting(filters, column)), answer?.buyout_default),
    {
      label: '',
      kind: 'actions',
      cell: (row) => (
        <RowAction
          row={row}
          toast={toast}
          onAsk={() => (lastAsked.current = row.key)}
          onOpen={(project) => handleOpen(row, project)}
        />
      ),
    },
  ]
  // The loose comparison covers both a missing answer and an answer whose total is null. Then only
  // the number of rows loaded so far can be stated.
  const count = answer?.total == null ? `показано ${rows.length}` : `${answer.total} товарів`

  return (
    <>
      <ProductFilterBar filters={filters} onChange={change} search={search} onSearch={setSearch} />
      <p className="ah-label">{answer ? `${count} · один рядок на артикул з усіх ваших магазинів` : '\u00a0'}</p>
      <ErrorNote error={error} onRetry={loadMore} />
      <HubTable
        columns={columns}
        rows={rows}
        keyOf={({ key }) => key}
        stateOf={({ block_reason }) => (block_reason ? 'dimmed' : undefined)}
        empty={!isLoading && !error && emptyText(filters)}
        isStale={isLoading && offset === 0}
      />
      {isLoading && <Loading />}
      {!isLoading && answer?.has_more && (
        <Button size="lg" onClick={loadMore}>
          Показати ще
        </Button>
      )}
      {!isLoading && answer?.scan_limited && (
        <div className="ah-row">
          <p className="ah-hint">
            Великий каталог: фільтр модерації перевірив лише частину артикулів. Уточніть пошук або перевірте далі.
          </p>
          <Button size="lg" onClick={() => load(0)}>
            Перевірити далі
          </Button>
        </div>
      )}
      <p className="ah-hint">
        Макс. ціна замовлення = (ціна − собівартість) × викуп. Викуп — частка отриманих посилок по артикулу за 90 днів;
        якщо завершених доставок менше 5 — по магазину, а якщо і там мало — оцінка 80%. Доставку і повернення врахуємо в
        калькуляторі кампанії. Платите рекламі більше — працюєте в мінус.
      </p>
    </>
  )
}
