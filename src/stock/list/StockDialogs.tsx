import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import type { AccountingTab } from '../accounting'
import { hasDiscount } from '../cardRules'
import { type MarketplaceCardRecord, type MasterStockRecord, ownQty, withQty } from '../stock'
import { refreshStock } from '../stockData'
import { batchOutcome, type Outcome } from '../stockList'

const accountingModal = loadable(() => import('../accounting/AccountingModal'))
const aiDescriptionDialog = loadable(() => import('../cards/AiDescriptionDialog'))
const batchPanel = loadable(() => import('../BatchPanel'))
const catalogFeedDialog = loadable(() => import('../imports/CatalogFeedDialog'))
const incomingGoodsDialog = loadable(() => import('../incoming/IncomingGoodsDialog'))
const kastaPriceDialog = loadable(() => import('../cards/KastaPriceDialog'))
const kitsModal = loadable(() => import('@/catalogue/KitsModal'))
const priceAllCardsDialog = loadable(() => import('../cards/PriceAllCardsDialog'))
const priceDiscountDialog = loadable(() => import('@/products/PriceDiscountDialog'))
const productFileImportDialog = loadable(() => import('../imports/ProductFileImportDialog'))
const productSelectionModal = loadable(() => import('@/catalogue/ProductSelectionModal'))
const purchasesCsvImportDialog = loadable(() => import('../imports/PurchasesCsvImportDialog'))
const scannerIntakeDialog = loadable(() => import('../scan/ScannerIntakeDialog'))
const skuUnifyModal = loadable(() => import('@/catalogue/SkuUnifyModal'))

/** It outlives its row, which may leave the list meanwhile. */
export interface CardDialog {
  kind: 'card-texts' | 'card-price' | 'kasta-prices'
  card: MarketplaceCardRecord
  /** Of the stock row. */
  sku: string
  onSaved: () => void
}
export type OpenDialog =
  | CardDialog
  | { kind: 'intake' | 'purchases-file' | 'feed' | 'unify' | 'kits' | 'tracked' }
  | { kind: 'products-file'; file?: File }
  | { kind: 'accounting'; tab: AccountingTab }
  | { kind: 'incoming'; prefill?: { sku: string; name: string } }
  | { kind: 'batch'; row: MasterStockRecord; name: string }
  | { kind: 'price'; row: MasterStockRecord }

interface Props {
  dialog: OpenDialog
  rows: readonly MasterStockRecord[]
  onOpen: (dialog: OpenDialog) => void
  onOutcome: (outcome: Outcome) => void
  onClose: () => void
}

/** The one dialog that is open over the screen; each has a bundle of its own. */
export default function StockDialogs({ dialog, rows, onOpen, onOutcome, onClose }: Props) {
  switch (dialog.kind) {
    case 'intake':
      return <LazyPart part={scannerIntakeDialog} onClose={onClose} />
    case 'purchases-file':
      return <LazyPart part={purchasesCsvImportDialog} onClose={onClose} />
    case 'products-file':
      return <LazyPart part={productFileImportDialog} initialFile={dialog.file} onClose={onClose} />
    case 'feed':
      return <LazyPart part={catalogFeedDialog} onClose={onClose} />
    case 'unify':
      return <LazyPart part={skuUnifyModal} onDone={refreshStock} onClose={onClose} />
    case 'kits':
      return <LazyPart part={kitsModal} onDone={refreshStock} onClose={onClose} />
    case 'tracked':
      return <LazyPart part={productSelectionModal} onClose={onClose} />
    case 'incoming':
      return <LazyPart part={incomingGoodsDialog} prefill={dialog.prefill} onClose={onClose} />
    case 'price': {
      const listed = rows.find(({ sku }) => sku === dialog.row.sku)
      return <LazyPart part={priceAllCardsDialog} it={listed ?? dialog.row} onClose={onClose} />
    }
    case 'card-texts':
      return <LazyPart part={aiDescriptionDialog} {...dialog} onClose={onClose} />
    case 'kasta-prices':
      return <LazyPart part={kastaPriceDialog} {...dialog} onClose={onClose} />
    case 'card-price': {
      const { card, sku } = dialog
      return (
        <LazyPart
          part={priceDiscountDialog}
          shopId={card.shop_id}
          productId={card.product_id}
          marketplace={card.marketplace}
          currentPrice={card.price}
          currentOriginalPrice={card.original_price}
          hasDiscount={hasDiscount(card)}
          sku={sku}
          productName={card.name}
          row={rows.find((row) => row.sku === sku)}
          onSaved={() => {
            onClose()
            dialog.onSaved()
          }}
          onClose={onClose}
        />
      )
    }
    case 'accounting': {
      const openImport = () => onOpen({ kind: 'products-file' })
      return <LazyPart part={accountingModal} initial={dialog.tab} onOpenImport={openImport} onClose={onClose} />
    }
    case 'batch': {
      const listed = rows.find(({ sku }) => sku === dialog.row.sku)
      return <RowBatches {...dialog} listed={listed} onOutcome={onOutcome} onClose={onClose} />
    }
  }
}

interface RowBatchesProps extends Pick<Props, 'onOutcome' | 'onClose'> {
  row: MasterStockRecord
  name: string
  /** Missing once a write has taken the row out of the filter. */
  listed: MasterStockRecord | undefined
}
function RowBatches({ row, name, listed, onOutcome, onClose }: RowBatchesProps) {
  const [left, setLeft] = useState(row)
  return (
    <LazyPart
      part={batchPanel}
      sku={row.sku}
      name={name}
      qty={ownQty(listed ?? left)}
      onSaved={(result) => {
        setLeft(withQty(left, result.new_qty ?? left.qty))
        onOutcome(batchOutcome({ ...result, sku: row.sku }))
      }}
      onClose={onClose}
    />
  )
}
