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
import './goods.css'

export function ProductListingsSheet({ p, onClose }: { p: MasterStockRecord; onClose: () => void }) {
  const [areBatchesOpen, setBatchesOpen] = useState(false)
  const [isSaved, setSaved] = useState(false)
  const name = goodsName(p)
  const listings = (p.variations ?? []).filter(({ marketplace }) => isMarketplace(marketplace))
  const batchesButton = (
    <SmallButton data-no-drag onClick={tap(() => setBatchesOpen(true))}>
      Партії
    </SmallButton>
  )
  return (
    <BottomSheet
      title={name}
      subtitle={`${articleText(p.sku)} · ціна/знижка по лістингах`}
      actions={batchesButton}
      onClose={onClose}
    >
      <div className="pw-stack">
        {listings.length === 0 && <StateNote>Нема активних лістингів на маркетплейсах</StateNote>}
        {listings
          .filter(({ marketplace }) => marketplace === 'prom' || marketplace === 'rozetka')
          .map((listing) => (
            <ListingPriceEditor
              key={priceRowKey(listing)}
              sku={p.sku}
              listing={listing}
              onSaving={() => setSaved(false)}
              onSaved={() => setSaved(true)}
            />
          ))}
        <FlashLine flash={isSaved ? { text: 'Збережено ✓', isOk: true } : null} />
      </div>
      <Presence>
        {areBatchesOpen && <BatchesSheet sku={p.sku} name={name} onClose={() => setBatchesOpen(false)} />}
      </Presence>
    </BottomSheet>
  )
}
