import { changed, type OrderFilters } from '../list/filters'
import type { UpdateFilters } from '../list/useOrdersState'

interface Props {
  filters: OrderFilters
  update: UpdateFilters
  total: number
}

export function PagingBar({ filters: { page, pageSize }, update, total }: Props) {
  // The page may have emptied under the user: the way back stays.
  if (total <= pageSize && page === 1) return null
  const pages = Math.max(1, Math.ceil(total / pageSize))
  const turn = (by: number) => update((now) => ({ ...changed(now, {}), page: Math.max(1, now.page + by) }))
  return (
    <nav className="ord-paging" aria-label="Сторінки">
      <button type="button" className="kx-btn" disabled={page <= 1} onClick={() => turn(-1)}>
        ← Назад
      </button>
      <span>
        ст. {page} з {pages}
      </span>
      <button type="button" className="kx-btn" disabled={page >= pages} onClick={() => turn(1)}>
        Далі →
      </button>
    </nav>
  )
}
