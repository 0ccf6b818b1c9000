/*
 * Small display parts shared by the production views: toned text, sums, rows and a paged list of
 * cards. Whether costs may be seen is asked here, by Cost for whole blocks and by costText for
 * single figures, so callers need not check it for these. CardList wraps the loading and empty
 * states around a read and leaves the content of each card to the caller's cardOf.
 */
import type { LucideIcon } from 'lucide-react'
import { type ComponentProps, type ReactNode, useState } from 'react'
import { canSeeCosts } from '@/core/rights'
import { EmptyState } from '@/ui_kit/EmptyState'
import { Loaded } from '@/ui_kit/Loaded'
import { Paging, pageCount } from '@/ui_kit/Paging'
import type { Tone } from '@/ui_kit/Pill'
import { formatUahSign } from './figures'
import type { Items } from './productionContract'

/**
 * A false or missing tone leaves the data-tone attribute out altogether, so callers can write a
 * condition && tone.
 */
export const Toned = ({ tone, children }: { tone?: Tone | false; children: ReactNode }) => (
  <span className="prod-toned" data-tone={tone || undefined}>
    {children}
  </span>
)
/** What materials, work and purchases cost; nothing for those who may not see it. */
export const Cost = ({ children }: { children: ReactNode }) => (canSeeCosts() ? children : null)
/**
 * Gives false for those who may not see costs. React renders that as nothing, but it is not a
 * string, so it should not be put into a template text.
 */
export const costText = (sum: number) => canSeeCosts() && formatUahSign(sum)
/**
 * Zero counts as positive, and so does a negative debt.
 */
export const debtTone = (debt: number): Tone => (debt > 0 ? 'warning' : 'positive')

/** The sum that a form or a document comes to. */
export const TotalBox = ({ label, children }: { label: string; children: ReactNode }) => (
  <p className="prod-total">
    <span>{label}</span> <b>{children}</b>
  </p>
)

/** Sums side by side in a dialog. */
export const SumTiles = ({ sums }: { sums: readonly (readonly [label: string, sum: number, tone?: Tone])[] }) => (
  <dl className="prod-sums">
    {sums.map(([label, sum, tone]) => (
      <div key={label}>
        <dt>{label}</dt>
        <dd>
          <Toned tone={tone}>{formatUahSign(sum)}</Toned>
        </dd>
      </div>
    ))}
  </dl>
)

/** A list in a dialog: each row has its text at the left and its figure or control at the right. */
export const Rows = ({ label, children }: { label?: string; children: ReactNode }) => (
  <div className="kx-field">
    {label && <span className="lg-label lg-label--soft">{label}</span>}
    <ul className="prod-rows" aria-label={label}>
      {children}
    </ul>
  </div>
)

interface Card {
  title: ReactNode
  text: ReactNode
  figure: ReactNode
  /** Under the figure. */
  remark?: ReactNode
}
interface ListProps<T> {
  /**
   * Taken from the props of Loaded, so a change of what it accepts shows up here as a type error.
   */
  read: ComponentProps<typeof Loaded<Items<T>>>['read']
  icon: LucideIcon
  empty: ReactNode
  emptyHint?: ReactNode
  /**
   * Only builds the content; the key and the click are added by the list.
   */
  cardOf: (record: T) => Card
  onOpen: (record: T) => void
}
const PAGE_SIZE = 48

/** The records of a view, a card for each. */
export function CardList<T extends { id: number }>({ read, icon, empty, emptyHint, cardOf, onOpen }: ListProps<T>) {
  // The page the user asked for, which may lie beyond the end once the list gets shorter.
  const [chosenPage, setPage] = useState(1)
  // Also 0 while there is no data.
  const total = read.data?.items.length ?? 0
  // Clamped at each render instead of resetting the state: someone on page 3 of 100 records sees
  // page 2 when 50 are left. Page 2 then takes the records from index 48 up to, but not including,
  // 96. While the read is loading, the cards still shown are inert and cannot be opened.
  const page = Math.min(chosenPage, pageCount(total, PAGE_SIZE))
  return (
    <Loaded read={read} isEmpty={() => total === 0} empty={<EmptyState icon={icon} title={empty} text={emptyHint} />}>
      {({ items }) => (
        <>
          <ul className="prod-cards" inert={read.isLoading}>
            {items.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE).map((record) => (
              <li key={record.id}>
                <RecordCard {...cardOf(record)} onOpen={() => onOpen(record)} />
              </li>
            ))}
          </ul>
          <Paging page={page} total={total} pageSize={PAGE_SIZE} onPage={setPage} />
        </>
      )}
    </Loaded>
  )
}

/**
 * The whole card is one button, so title, text, figure and remark must not contain buttons or
 * links of their own.
 */
const RecordCard = ({ title, text, figure, remark, onOpen }: Card & { onOpen: () => void }) => (
  <button type="button" className="kx-card prod-card" onClick={onOpen}>
    <span className="prod-card-title">{title}</span>
    <span className="prod-card-figure">{figure}</span>
    <span className="prod-card-text">{text}</span>
    <span className="prod-card-remark">{remark}</span>
  </button>
)
