/*
 * Shows the news as a list grouped by month, with a tab for each category and a button that
 * reveals more. On each render the entries go through newsFrom, then the tab filter, then a cut to
 * the current count, and only then into months. The tab and the count share one state object, so a
 * click changes both in one update.
 */
import { useState } from 'react'
import { dateLine, groupByMonth, monthHeading, type NewsEntry, newsFrom } from './content/news'
import { SectionHead } from './frame/primitives'
import { MarketingLayout } from './marketing/MarketingLayout'

const ALL = 'Усе'
/**
 * Both the first portion and the step of the "show more" button. With 95 entries the page shows
 * 40, then 80, then all of them, and the button goes once 95 > 120 is false.
 */
const STEP = 40

function NewsCard({ entry }: { entry: NewsEntry }) {
  return (
    <article className="site-card">
      <span className="site-dim">{dateLine(entry)}</span>
      <h3>{entry.title}</h3>
      <p className="site-text">{entry.desc}</p>
      {entry.where && <p className="site-dim">Де: {entry.where}</p>}
    </article>
  )
}

export default function ChangelogPage({ entries }: { entries?: readonly NewsEntry[] }) {
  // Choosing a tab puts the count back to STEP, so a long list opened under one tab does not carry
  // over to the next.
  const [{ tab, count }, setShown] = useState({ tab: ALL, count: STEP })
  const news = newsFrom(entries)
  // ALL stands first and the Set keeps one tab per category, in the order the news brings them. An
  // entry without a category yields an empty array, which flatMap drops, so it shows under ALL
  // only.
  const tabs = [...new Set([ALL, ...news.flatMap(({ cat }) => cat || [])])]
  const chosen = tab === ALL ? news : news.filter(({ cat }) => cat === tab)
  return (
    <MarketingLayout
      title="Що нового в Kordyx — оновлення CRM для Prom і Rozetka"
      description="Нові можливості Kordyx із датами: замовлення, накладні, склад, оплати, чати й ШІ."
      path="/changelog"
      trail={[['Що нового']]}
    >
      <section className="site-section" data-tight data-narrow>
        <SectionHead
          as="h1"
          title="Що нового в Kordyx"
          lead="Нові можливості з датами додавання. Kordyx оновлюється щотижня."
        />
        <div className="changelog-tabs" role="tablist" aria-label="Розділи">
          {tabs.map((one) => (
            <button
              key={one}
              type="button"
              role="tab"
              className="site-pill"
              aria-selected={one === tab}
              onClick={() => setShown({ tab: one, count: STEP })}
            >
              {one}
            </button>
          ))}
        </div>
        {chosen.length === 0 && <p className="changelog-empty">Поки що записів немає.</p>}
        {groupByMonth(chosen.slice(0, count)).map((month) => (
          <section key={month.key} className="changelog-month">
            <h2>{monthHeading(month.key)}</h2>
            {month.entries.map((entry) => (
              <NewsCard key={`${entry.cat} ${entry.title}`} entry={entry} />
            ))}
          </section>
        ))}
        {chosen.length > count && (
          <div className="site-center">
            <button
              type="button"
              className="site-pill"
              data-large
              onClick={() => setShown({ tab, count: count + STEP })}
            >
              Показати ще
            </button>
          </div>
        )}
      </section>
    </MarketingLayout>
  )
}
