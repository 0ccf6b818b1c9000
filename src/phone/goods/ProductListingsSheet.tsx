import { useState } from 'react'
import { dotted, formatUah } from '@/core/format'
import { isMarketplace } from '@/core/vocab/channels'
import { articleText, type MarketplaceCardRecord, type MasterStockRecord, priceRowKey } from '@/stock/stock'
import { BottomSheet } from '../BottomSheet'
import { StateNote } from '../controls'
import { Presence } from '../Presence'
import { FlashLine } from '../screen_kit/FlashLine'
import { goodsName } from '../screen_kit/GoodsSearch'
import { MarketplaceName } from '../screen_kit/MarketplaceName'
import { SmallButton, tap } from '../screen_kit/pieces'
import { marketplaceLabel } from '../vocab'
import { BatchesSheet } from './BatchesSheet'
import { ListingPriceEditor } from './ListingPriceEditor'
import { OwnPriceEditor } from './OwnPriceEditor'
import './goods.css'

/** Of marketplaces whose prices are not changed on the phone. */
const ShownListing = ({ listing: { marketplace, shop_name, price, qty } }: { listing: MarketplaceCardRecord }) => (
  <section className="ph-card ph-stack" aria-label={`${marketplaceLabel(marketplace)} ${shop_name ?? ''}`}>
    <p className="ph-hint ph-cut pw-listing-head">
      <MarketplaceName marketplace={marketplace} /> {shop_name}
    </p>
    <b>{dotted(price ? formatUah(price) : 'Без ціни', qty !== null && `залишок ${qty}`)}</b>
    <p className="ph-hint">Ціну змінюють на сайті, у «Складі».</p>
  </section>
)

export function ProductListingsSheet({ p, onClose }: { p: MasterStockRecord; onClose: () => void }) {
  const [areBatchesOpen, setBatchesOpen] = useState(false)
  const [isSaved, setSaved] = useState(false)
  const name = goodsName(p)
  const cards = p.variations ?? []
  const own = cards.filter(({ marketplace }) => marketplace === 'manual')
  const listings = cards.filter(({ marketplace }) => isMarketplace(marketplace))
  const hearing = { onSaving: () => setSaved(false), onSaved: () => setSaved(true) }
  const batchesButton = (
    <SmallButton data-no-drag onClick={tap(() => setBatchesOpen(true))}>
      Партії
    </SmallButton>
  )
  return (
    <BottomSheet
      title={name}
      subtitle={`${articleText(p.sku)} · ${listings.length > 0 ? 'ціна/знижка по лістингах' : 'ціна'}`}
      actions={batchesButton}
      onClose={onClose}
    >
      <div className="pw-stack">
        {own.map((card) => (
          <OwnPriceEditor key={priceRowKey(card)} row={p} card={card} {...hearing} />
        ))}
        {listings.length + own.length === 0 && <StateNote>Нема активних лістингів на маркетплейсах</StateNote>}
        {listings.map((listing) =>
          listing.marketplace === 'prom' || listing.marketplace === 'rozetka' ? (
            <ListingPriceEditor key={priceRowKey(listing)} sku={p.sku} listing={listing} {...hearing} />
          ) : (
            <ShownListing key={priceRowKey(listing)} listing={listing} />
          ),
        )}
        <FlashLine flash={isSaved ? { text: 'Збережено ✓', isOk: true } : null} />
      </div>
      <Presence>
        {areBatchesOpen && <BatchesSheet sku={p.sku} name={name} onClose={() => setBatchesOpen(false)} />}
      </Presence>
    </BottomSheet>
  )
}
