import { type MouseEvent, useEffectEvent, useLayoutEffect } from 'react'
import { Button } from './Button'
import './Paging.css'

interface Props {
  /** Counted from 1. */
  page: number
  total: number
  pageSize: number
  /** Selector of the list, where that doesn't stand right before it. */
  list?: string
  onPage: (page: number) => void
  /** Says in other words where the reader is. */
  place?: (pages: number) => string
  /** The page still shows rows that the total has lost. */
  isFilled?: boolean
}
export const pageCount = (total: number, pageSize: number) => Math.max(1, Math.ceil(total / pageSize))

export function Paging({ page, total, pageSize, list, onPage, place, isFilled }: Props) {
  const pages = pageCount(total, pageSize)
  // Whoever has done all on the last page would be told there that nothing is left, while the others are full. A total of 0
  // may only be one that is not known yet.
  const isGone = total > 0 && page > pages && !isFilled
  const leave = useEffectEvent(() => onPage(pages))
  useLayoutEffect(() => {
    if (isGone) leave()
  }, [isGone])
  if (total <= pageSize && page === 1) return null
  const turn = (by: number) => (event: MouseEvent) => {
    onPage(Math.min(page + by, pages))
    // Whoever has read a page to its end begins the next one at its start.
    const rows = list ? document.querySelector(list) : event.currentTarget.parentElement?.previousElementSibling
    if (!rows || rows.getBoundingClientRect().top >= 0) return
    rows.classList.add('kx-paged')
    rows.scrollIntoView()
  }
  return (
    <nav className="kx-paging" aria-label="Сторінки">
      <Button disabled={page <= 1} onClick={turn(-1)}>
        ← Назад
      </Button>
      <span>{place?.(pages) ?? `ст. ${page} з ${pages}`}</span>
      <Button disabled={page >= pages} onClick={turn(1)}>
        Далі →
      </Button>
    </nav>
  )
}
