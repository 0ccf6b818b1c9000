/*
 * Shows the details of one stock row under three tabs: its cards with links and parcel data, its
 * sales, and its stock movements. Only the chosen tab is mounted, so the sales and movement
 * components start reading when their tab is opened, and local state such as an unfolded parcel
 * panel is lost on leaving it.
 */
import { useState } from 'react'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { MarketplaceCardRow } from '../cards/MarketplaceCardRow'
import { SkuLinksPanel } from '../cards/SkuLinksPanel'
import type { OpenDialog } from '../list/StockDialogs'
import { type MasterStockRecord, priceRowKey } from '../stock'
import { ParcelDimsPanel } from './ParcelDimsPanel'
import { StockMovements } from './StockMovements'
import { StockSalesHistory } from './StockSalesHistory'
import './details.css'

type Tab = 'variations' | 'sales' | 'moves'

/**
 * Takes just two fields of the record, typed from it so that they stay in step. Dialogs are not
 * rendered here: card rows ask for them through onOpen.
 */
interface Props extends Pick<MasterStockRecord, 'sku' | 'variations'> {
  onOpen: (dialog: OpenDialog) => void
}

export default function StockRowDetails({ sku, variations, onOpen }: Props) {
  // Opens on the cards, which are already in the props, so the list itself waits for no request.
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
                groupSize={variations.length}
                onOpen={onOpen}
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
