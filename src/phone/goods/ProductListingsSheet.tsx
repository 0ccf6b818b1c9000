import { useState } from 'react'
import { isMarketplace } from '@/core/vocab/channels'
import { articleText, type MasterStockRecord, priceRowKey } from '@/stock/stock'
import { BottomSheet } from '../BottomSheet'
import { StateNote } from '../controls'
import { Presence } from '../Presence'
import { FlashLine } from '../screen_kit/FlashLine'
import { goodsName } from '../screen_kit/GoodsSearch'
import { SmallButton, tap } from '../screen_kit/pieces'
import { BatchesSheet } from './BatchesSheet'
import { ListingPriceEditor } from './ListingPriceEditor'
import { OwnPriceEditor } from './OwnPriceEditor'
import './goods.css'

export function ProductListingsSheet({ p, onClose }: { p: MasterStockRecord; onClose: () => void }) {
  const [areBatchesOpen, setBatchesOpen] = useState(false)
  const [isSaved, setSaved] = useState(false)
  const name = goodsName(p)
  const cards = p.variations ?? []
  const own = cards.filter(({ marketplace }) => marketplace === 'manual')
  const listings = cards.filter(({ marketplace }) => isMarketplace(marketplace))
  const hearing = { sku: p.sku, onSaving: () => setSaved(false), onSaved: () => setSaved(true) }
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
          <OwnPriceEditor key={priceRowKey(card)} card={card} {...hearing} />
        ))}
        {listings.length + own.length === 0 && <StateNote>Нема активних лістингів на маркетплейсах</StateNote>}
        {listings
          .filter(({ marketplace }) => marketplace === 'prom' || marketplace === 'rozetka')
          .map((listing) => (
            <ListingPriceEditor key={priceRowKey(listing)} listing={listing} {...hearing} />
          ))}
        <FlashLine flash={isSaved ? { text: 'Збережено ✓', isOk: true } : null} />
      </div>
      <Presence>
        {areBatchesOpen && <BatchesSheet sku={p.sku} name={name} onClose={() => setBatchesOpen(false)} />}
      </Presence>
    </BottomSheet>
  )
}
