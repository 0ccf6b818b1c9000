import { type ReactNode, useId } from 'react'
import { errorText } from '@/core/api/failures'
import type { Feed } from '@/core/api/useFeed'
import type { PageKey } from '@/core/shell'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { refreshOverview } from './overviewData'

/** The ways from a card to other pages. */
export interface Pages {
  onNavigate: (page: PageKey) => void
  hasPage: (page: PageKey) => boolean
}

interface CardProps {
  title: string
  /** The title's hover text. */
  sub?: string
  chips?: ReactNode
  right?: ReactNode
  /** It still shows the figures of the period before. */
  stale?: boolean
  id?: string
  className?: string
  children: ReactNode
}

export function OverviewCard({ title, sub, chips, right, stale, id, className = '', children }: CardProps) {
  const titleId = useId()
  return (
    <section id={id} className={`kx-card ov-card ${className}`} aria-labelledby={titleId} aria-busy={stale}>
      <header className="ov-card-head">
        <h3 id={titleId} title={sub}>
          {title}
        </h3>
        {chips}
        {right && <div className="ov-card-right">{right}</div>}
      </header>
      {children}
    </section>
  )
}

export const Skeleton = ({ h = 14, w = '100%', r = 6 }: { h?: number; w?: number | string; r?: number }) => (
  <div className="ov-skel" style={{ height: h, width: w, borderRadius: r }} />
)

export const SkeletonRows = ({ count, h }: { count: number; h?: number }) => (
  <div className="ov-skeletons">
    {Array.from({ length: count }, (_, row) => `${100 - row * 12}%`).map((w) => (
      <Skeleton key={w} h={h} w={w} />
    ))}
  </div>
)

/** Stands for figures that could not be read: a 0 in their place would be believed. */
export function FeedProblem({ feed, what = 'дані' }: { feed: Feed<unknown>; what?: string }) {
  if (!feed.error) return null
  return (
    <ReadProblem className="ov-problem" onRetry={refreshOverview}>
      <span title={errorText(feed.error)}>Не вдалося завантажити {what}.</span>
    </ReadProblem>
  )
}

/** A card's body while its feed has no answer: why there is none, or else the skeleton of what will come. */
export const Awaited = ({ feed, children }: { feed: Feed<unknown>; children: ReactNode }) =>
  feed.error ? <FeedProblem feed={feed} /> : children

/** A large sum with its smaller unit. */
export function MoneyFigure({ sum }: { sum: number }) {
  const M = useMoneyFormat()
  return (
    <>
      {M.num(sum).replace('-', '−')}&nbsp;<small>{M.unit}</small>
    </>
  )
}

export const Dot = ({ color, op }: { color: string; op?: number }) => (
  <i className="ov-dot" style={{ background: color, opacity: op }} />
)
