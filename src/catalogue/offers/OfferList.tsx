import { TriangleAlert } from 'lucide-react'
import { dotted } from '@/core/format'
import { useIsMobile } from '@/core/useIsMobile'
import { type Column, DataTable } from '@/ui_kit/DataTable'
import { KXCheck } from '@/ui_kit/KXCheck'
import { Thumb } from '@/ui_kit/Thumb'
import type { Toast } from '../feeds/SuppliersToast'
import { OfferStatusBadges, refusalsOf } from '../publish/OfferStatusBadges'
import type { OfferId, SupplierFeedRecord, SupplierOfferRecord } from '../supplierFeed'
import { OfferStockCell, SupplierPrice } from './OfferFigures'
import { OfferLinkControl } from './OfferLinkControl'
import { OwnPriceEditor } from './OwnPriceEditor'
import { isPageChosen, togglePage } from './offerRules'

interface Props {
  feed: SupplierFeedRecord
  offers: readonly SupplierOfferRecord[]
  /** They answer an earlier question. */
  isStale: boolean
  chosen: readonly OfferId[]
  toast: Toast
  onChoose: (ids: readonly OfferId[]) => void
}

/** One page of offers: a table, or cards on a phone. */
export function OfferList({ feed, offers, isStale, chosen, toast, onChoose }: Props) {
  const isPhone = useIsMobile()
  const control = { feed, feedId: feed.id, toast }
  const choosable = offers.filter(({ gone }) => !gone).map(({ offer_id }) => offer_id)

  const tick = ({ offer_id, gone }: SupplierOfferRecord) =>
    !gone && (
      <KXCheck
        ariaLabel="Обрати товар"
        checked={chosen.includes(offer_id)}
        onChange={(isOn) => onChoose(isOn ? [...chosen, offer_id] : chosen.filter((id) => id !== offer_id))}
      />
    )

  if (isPhone)
    return (
      <ul className="offer-cards" inert={isStale}>
        {offers.map((offer) => (
          <li key={offer.offer_id} className={offer.gone ? 'kx-card offer-gone' : 'kx-card'}>
            <div>
              {tick(offer)}
              <OfferName offer={offer} size={44} details={String(offer.sku || offer.offer_id)} />
            </div>
            <div className="offer-card-figures">
              <SupplierPrice offer={offer} />
              <OwnPriceEditor feedId={feed.id} offer={offer} toast={toast} />
              <OfferStockCell offer={offer} />
            </div>
            <OfferLinkControl key={offer.linked_sku} {...control} offer={offer} />
            {[offer.sync_note, ...refusalsOf(offer)].map(
              (text) =>
                text && (
                  <p key={text} className="feed-warning">
                    {text}
                  </p>
                ),
            )}
          </li>
        ))}
      </ul>
    )

  const tickAll = (
    <KXCheck
      ariaLabel="Обрати всі на сторінці"
      checked={isPageChosen(chosen, choosable)}
      disabled={isStale}
      onChange={() => onChoose(togglePage(chosen, choosable))}
    />
  )
  const columns: Column<SupplierOfferRecord>[] = [
    { key: 'tick', title: tickAll, width: 44, cell: tick },
    { key: 'name', title: 'Товар', cell: (offer) => <OfferName offer={offer} size={38} details={detailsOf(offer)} /> },
    { key: 'price', title: 'Постачальник', width: '13%', cell: (offer) => <SupplierPrice offer={offer} /> },
    {
      key: 'own',
      title: 'Ваша ціна',
      width: 150,
      cell: (offer) => (
        <div className="offer-inline">
          <OwnPriceEditor feedId={feed.id} offer={offer} toast={toast} />
          {offer.sync_note && (
            <span className="feed-warning" role="img" title={offer.sync_note} aria-label={offer.sync_note}>
              <TriangleAlert size={14} />
            </span>
          )}
        </div>
      ),
    },
    { key: 'stock', title: 'Залишок', width: 110, cell: (offer) => <OfferStockCell offer={offer} /> },
    {
      key: 'link',
      title: 'Ваш товар',
      width: '22%',
      cell: (offer) => <OfferLinkControl key={offer.linked_sku} {...control} offer={offer} />,
    },
  ]
  return (
    <DataTable
      label="Товари постачальника"
      isStale={isStale}
      minWidth={780}
      columns={columns}
      rows={offers}
      rowKey={({ offer_id }) => offer_id}
      rowClassName={({ gone }) => (gone ? 'offer-gone' : undefined)}
    />
  )
}

const detailsOf = ({ sku, offer_id, category, photos }: SupplierOfferRecord) =>
  dotted(sku || offer_id, category, photos > 0 && `${photos} фото`)

const OfferName = ({ offer, size, details }: { offer: SupplierOfferRecord; size: number; details: string }) => (
  <div className="offer-name">
    <Thumb url={offer.picture} size={size} />
    <div>
      <b>{offer.name}</b>
      <small>{details}</small>
      <OfferStatusBadges offer={offer} />
    </div>
  </div>
)
