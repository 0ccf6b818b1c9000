import type { MouseEvent } from 'react'
import type { OrderFilters } from '../list/filters'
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
  const turn = (by: number) => (event: MouseEvent) => {
    update((now) => ({ ...now, page: Math.max(1, Math.min(now.page + by, pages)) }))
    // Whoever has read a page to its end begins the next one at its start.
    const list = event.currentTarget.closest('.ord-screen')?.querySelector('.ord-table-box, .ord-cards, .ord-board')
    if (list && list.getBoundingClientRect().top < 0) list.scrollIntoView()
  }
  return (
    <nav className="ord-paging" aria-label="Сторінки">
      <button type="button" className="kx-btn" disabled={page <= 1} onClick={turn(-1)}>
        ← Назад
      </button>
      <span>
        ст. {page} з {pages}
      </span>
      <button type="button" className="kx-btn" disabled={page >= pages} onClick={turn(1)}>
        Далі →
      </button>
    </nav>
  )
}
