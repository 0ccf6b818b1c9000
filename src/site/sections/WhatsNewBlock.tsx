/*
 * Shows the first few news entries as cards with a date, a title and a shortened description, and
 * links to the full changelog.
 */
import { dateLine, type NewsEntry, newsFrom, shortText } from '../content/news'
import { OnwardLink, SectionHead } from '../frame/primitives'

/**
 * With no news, or a limit of 0, the section disappears whole, so its heading never stands over an
 * empty grid. Titles are React keys.
 */
export function WhatsNewBlock({ entries, limit = 4 }: { entries?: readonly NewsEntry[]; limit?: number }) {
  const news = newsFrom(entries).slice(0, limit)
  if (!news.length) return null
  return (
    <section id="whats-new" className="site-section">
      <SectionHead label="Що нового" title="Kordyx оновлюється щотижня" lead="Останні нові можливості з датами." />
      <div className="site-grid news-cards">
        {news.map((entry) => (
          <article key={entry.title} className="site-card">
            <span className="site-dim">{dateLine(entry)}</span>
            <h3>{entry.title}</h3>
            <p className="site-text">{shortText(entry.desc, 150)}</p>
          </article>
        ))}
      </div>
      <OnwardLink href="/changelog">Усі оновлення</OnwardLink>
    </section>
  )
}
