import { useState } from 'react'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { MarketplaceCardRow } from '../cards/MarketplaceCardRow'
import { SkuLinksPanel } from '../cards/SkuLinksPanel'
import { type MasterStockRecord, priceRowKey } from '../stock'
import { ParcelDimsPanel } from './ParcelDimsPanel'
import { StockMovements } from './StockMovements'
import { StockSalesHistory } from './StockSalesHistory'
import './details.css'

type Tab = 'variations' | 'sales' | 'moves'

export default function StockRowDetails({
  sku,
  qty,
  variations,
}: Pick<MasterStockRecord, 'sku' | 'qty' | 'variations'>) {
  const [tab, setTab] = useState<Tab>('variations')
  return (
    <div className="stk-stack stock-details">
      <GlassSeg<Tab>
        size="sm"
        ariaLabel="Про товар"
        options={[
          ['variations', `Варіації · ${variations.length}`],
          ['sales', 'Історія продажів'],
          ['moves', 'Рух складу'],
        ]}
        value={tab}
        onChange={setTab}
      />
      {tab === 'variations' && (
        <>
          {variations.length === 0 && <p className="kx-hint">Нема варіацій з цим артикулом на жодному маркетплейсі.</p>}
          <ul className="stk-lines">
            {variations.map((card) => (
              <MarketplaceCardRow
                key={priceRowKey(card)}
                card={card}
                sku={sku}
                qty={qty}
                groupSize={variations.length}
              />
            ))}
          </ul>
          <SkuLinksPanel sku={sku} variations={variations} />
          <ParcelDimsPanel sku={sku} />
        </>
      )}
      {tab === 'sales' && <StockSalesHistory sku={sku} />}
      {tab === 'moves' && <StockMovements sku={sku} />}
    </div>
  )
}
