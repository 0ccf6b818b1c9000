import { Users } from 'lucide-react'
import { signed } from '@/core/figures'
import { dotted, formatUah } from '@/core/format'
import { buttonClass } from '@/ui_kit/Button'
import { Dialog } from '@/ui_kit/Dialog'
import { Loaded } from '@/ui_kit/Loaded'
import { type CompetitorRecord, rankedOffers, scanNote } from '../competitor'
import { inkOfSign, shownTime } from '../figures'
import { OutLink } from '../pieces'
import { type Listing, useCompetitors } from './competitorData'
import { HiddenCompetitorsList, NotMyCompetitorButton, useHideCompetitor } from './hiding'
import { ScanStatusNote } from './ScanStatusNote'

export default function PromCompetitorsModal({ onClose, ...listing }: Listing & { onClose: () => void }) {
  const read = useCompetitors(listing, 30)
  const { hide, error } = useHideCompetitor(listing)
  const offers = rankedOffers(read.data?.competitors ?? [])
  const prices = offers.flatMap(({ price }) => price ?? [])
  const lowest = prices.length > 0 ? Math.min(...prices) : null
  const own = read.data?.own_price
  const facts = [
    `${offers.length} продавців · мін ${lowest === null ? '—' : formatUah(lowest, { unit: 'грн' })}`,
    own && `моя ціна ${formatUah(own, { unit: 'грн' })}`,
    shownTime(read.data?.scraped_at),
  ]
  return (
    <Dialog
      icon={Users}
      title="Конкуренти на Prom"
      subtitle={read.data && dotted(...facts)}
      maxWidth={720}
      onClose={onClose}
    >
      <div className="lg-body prd prd-stack">
        <Loaded read={read}>
          {({ scrape_status }) => (
            <>
              <ScanStatusNote scan={scrape_status} />
              {offers.length === 0 && !scanNote(scrape_status) && (
                <small>
                  Поки що нічого не знайшли. Натисни «↻ Оновити» в картці товару, у блоці «Конкуренти на Prom».
                </small>
              )}
              <ul className="prd-rows">
                {offers.map((offer, place) => (
                  <OfferRow
                    key={offer.url ?? place}
                    offer={offer}
                    place={place + 1}
                    own={own}
                    isLowest={offer.price === lowest}
                    onHide={hide}
                  />
                ))}
              </ul>
              <HiddenCompetitorsList listing={listing} error={error} />
            </>
          )}
        </Loaded>
      </div>
    </Dialog>
  )
}

interface RowProps {
  offer: CompetitorRecord
  place: number
  own: number | undefined
  isLowest: boolean
  onHide: (url: string) => void
}
function OfferRow({
  offer: { position, confidence, name, seller, price, url },
  place,
  own,
  isLowest,
  onHide,
}: RowProps) {
  const difference = price && own ? ((price - own) / own) * 100 : 0
  const sure = Math.round((confidence ?? 0) * 100)
  return (
    <li className="prd-row" data-tinted={isLowest || undefined}>
      <div className="prd-figure">
        <small>#{position ?? place}</small>
        {typeof confidence === 'number' && (
          <small
            title={`Впевненість матчингу: ${sure}%`}
            data-ink={sure >= 80 ? 'positive' : sure >= 50 ? 'warning' : undefined}
          >
            {sure}%
          </small>
        )}
      </div>
      <div className="prd-main">
        <OutLink url={url} title={name} className="kx-two-lines">
          {name || '—'}
        </OutLink>
        <small>{seller || '—'}</small>
      </div>
      <div className="prd-side">
        <b data-ink={isLowest ? 'positive' : undefined}>{price ? formatUah(price, { unit: 'грн' }) : '—'}</b>
        {Math.abs(difference) > 1 && (
          <small data-ink={inkOfSign(difference)}>{signed(Math.round(difference))}% від моєї</small>
        )}
      </div>
      {url && (
        <OutLink url={url} className={buttonClass({ className: 'prd-wide-only' })}>
          Prom →
        </OutLink>
      )}
      {url && <NotMyCompetitorButton onClick={() => onHide(url)} />}
    </li>
  )
}
