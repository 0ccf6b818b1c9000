/*
 * Shows each shop's income against its tax limit for one year, with the limits spelt out below.
 * The chosen year drives the feed, whose report supplies the shops and the years to switch
 * between. One write state is shared by all the cards, so a failed write shows up once, above
 * them.
 */
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { formatUah } from '@/core/format'
import { kyivToday } from '@/core/time'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { useSingleTax } from '../financeData'
import { FeedFailure } from '../report/FeedFailure'
import type { SingleTaxReport } from '../singleTax'
import { TaxCard } from './TaxCard'
import './tax.css'

const TITLE = 'Єдиний податок: дохід і ліміт'

/**
 * Empty without limits, which leaves the report's own note to stand alone. The year of the wage
 * defaults to the report's and is named only if it differs: a 2026 report resting on the wage of
 * 2025 says so.
 */
function limitsText({ year, limits, min_wage, min_wage_year = year }: SingleTaxReport): string {
  if (!limits) return ''
  // The wage goes through the same formatting as the limits and comes out last.
  const [first, second, third, wage] = [limits[1], limits[2], limits[3], min_wage].map((sum) => formatUah(sum))
  const since = min_wage_year === year ? '' : ` ${min_wage_year} року`
  return `Ліміти ${year}: 1 група — ${first}, 2 — ${second}, 3 — ${third} (мінімальна зарплата ${wage} на 1 січня${since}). `
}

/** Has a year of its own: the page's period says nothing here. */
export function SingleTaxPanel() {
  const [chosenYear, setYear] = useState<number>()
  // Until a year is picked, this follows the current one in Kyiv.
  const year = chosenYear ?? Number(kyivToday().slice(0, 4))
  // Holds one shop's id, so unfolding a card folds the other.
  const [unfoldedShop, unfold] = useState<number | null>(null)
  const tax = useSingleTax(year)
  const writing = useWrite({ otherwise: byStatus })
  const report = tax.data
  // At most the first three years in the report's order, as pairs of key and label; the key is
  // turned back into a number on change.
  const years = (report?.years ?? []).slice(0, 3).map((one) => [String(one), String(one)] as const)

  // The placeholder shows only while there is neither a report nor an error. The cards take the
  // report's year, to which their figures belong, and not the chosen one.
  return (
    <section className="fin-section" aria-label={TITLE} aria-busy={tax.isStale}>
      <header>
        <h2>{TITLE}</h2>
        {years.length > 1 && (
          <GlassSeg
            size="sm"
            ariaLabel="Рік"
            options={years}
            value={String(year)}
            onChange={(key) => setYear(Number(key))}
          />
        )}
      </header>
      <FeedFailure feed={tax} />
      <ErrorNote error={writing.error} />
      {!report && !tax.error && <div className="fin-tax-awaited" />}
      {report && (
        <>
          <div className="fin-tax-cards">
            {report.shops.map((shop) => (
              <TaxCard
                key={shop.id}
                shop={shop}
                year={report.year}
                writing={writing}
                isUnfolded={shop.id === unfoldedShop}
                onToggle={() => unfold(shop.id === unfoldedShop ? null : shop.id)}
              />
            ))}
          </div>
          <p className="fin-note">
            {limitsText(report)}
            {report.note}
          </p>
        </>
      )}
    </section>
  )
}
