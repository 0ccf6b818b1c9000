import { useHas, useLiveSet } from '../list/selection'
import type { OrdersBulkProps } from '../screenParts'
import { selectAllByFilter } from './bulkActions'
import { MOST_SELECTED, selectableCount } from './bulkRules'
import './bulk.css'

/** Above a table whose rows are all ticked: the way to the orders of the other pages, and back. */
export default function SelectAllLine({ desk, page: { rows, total } }: OrdersBulkProps) {
  const selected = useLiveSet(desk.selected)
  const isBusy = useHas(desk.busy, 'selecting')
  if (rows.length === 0 || total <= rows.length || !rows.every(({ id }) => selected.has(id))) return null
  const most = selectableCount(total)
  if (selected.size >= most)
    return (
      <p className="ord-all">
        Обрано всі {selected.size} замовлень за фільтром
        {total > MOST_SELECTED && ` (більше ${MOST_SELECTED} за раз не можна)`}.
        <button type="button" className="kx-op-link" onClick={desk.selected.clear}>
          Скасувати вибір
        </button>
      </p>
    )
  return (
    <p className="ord-all">
      Обрано {rows.length} на цій сторінці.
      <button type="button" className="kx-op-link" disabled={isBusy} onClick={() => selectAllByFilter(desk)}>
        {isBusy ? 'Обираю…' : `Обрати всі ${most} за фільтром`}
      </button>
    </p>
  )
}
