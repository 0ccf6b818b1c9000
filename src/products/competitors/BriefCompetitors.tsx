/*
 * Reads a listing's competitors and gives each offer one line, the seller's own included and
 * marked as such. Hiding runs through a single useHideCompetitor call: the row buttons get its
 * `hide`, and the list of hidden offers below gets its error. The scan's status note follows the
 * rows, with a fallback text for an empty list.
 */
import { formatUah } from '@/core/format'
import { Loaded } from '@/ui_kit/Loaded'
import { scanNote } from '../competitor'
import { whole } from '../figures'
import { OutLink } from '../pieces'
import { type Listing, useCompetitors } from './competitorData'
import { HiddenCompetitorsList, NotMyCompetitorButton, useHideCompetitor } from './hiding'
import { ScanStatusNote } from './ScanStatusNote'

/** A listing's competitors, a line for each: for a narrow card. */
export function BriefCompetitors(listing: Listing) {
  // `hide` identifies an offer by its url, so the button appears only on offers that have one and
  // are not the seller's own.
  const { hide, error } = useHideCompetitor(listing)
  // The fallback text needs both an empty list and a scanNote with nothing to say. After status
  // zero the note already explains the gap; with status ok or no scan record this text fills it.
  return (
    <Loaded read={useCompetitors(listing)}>
      {({ competitors, stats, scrape_status }) => (
        <>
          {stats && (
            <small>
              Мін: {whole(stats.min_price)} · Сер: {whole(stats.avg_price)} · Макс: {whole(stats.max_price)}
            </small>
          )}
          <ul className="prd-rows">
            {competitors.map(({ position, seller, is_self, price, url }) => (
              <li key={url ?? `${position} ${seller}`} className="prd-row">
                <small className="prd-place">#{position}</small>
                <span className="prd-main">
                  {is_self ? <b data-ink="positive">{seller || '—'} · це я</b> : seller || '—'}
                </span>
                <b>{formatUah(price)}</b>
                {url && (
                  <OutLink
                    url={url}
                    title={listing.marketplace === 'rozetka' ? 'Відкрити на Розетці' : 'Відкрити на Prom'}
                  >
                    ↗
                  </OutLink>
                )}
                {url && !is_self && <NotMyCompetitorButton onClick={() => hide(url)} />}
              </li>
            ))}
          </ul>
          <HiddenCompetitorsList listing={listing} error={error} />
          <ScanStatusNote scan={scrape_status} />
          {competitors.length === 0 && !scanNote(scrape_status) && (
            <small>Конкурентів не знайдено. Ціни конкурентів для цього товару ще не перевіряли.</small>
          )}
        </>
      )}
    </Loaded>
  )
}
