import { Minus, Plus } from 'lucide-react'
import { memo } from 'react'
import { articleText, type MasterStockRecord, ownQty } from '@/stock/stock'
import { parseVariantLabel } from '@/stock/variantLabel'
import { goodsName } from '../screen_kit/GoodsSearch'
import { Picture, StepButton, tap } from '../screen_kit/pieces'
import './goods.css'

interface Props {
  p: MasterStockRecord
  onOpen: (row: MasterStockRecord) => void
  /** Without it the quantity is only shown. */
  onTakeOff?: (row: MasterStockRecord) => void
  onOpenBatches: (row: MasterStockRecord) => void
}

export const StockRow = memo(function StockRow({ p, onOpen, onTakeOff, onOpenBatches }: Props) {
  const name = goodsName(p)
  const variant = parseVariantLabel(name)
  const qty = p.qty ?? 0
  return (
    <div className="ph-row pw-goods pw-wrapping">
      <button type="button" className="pw-line ph-grow" onClick={() => onOpen(p)}>
        <Picture src={p.image_url} />
        <span className="pw-caption">
          <b className={variant ? 'pw-two-lines' : undefined}>{name}</b>
          {variant && <small className="pw-variant">{variant}</small>}
          <small>{articleText(p.sku)}</small>
        </span>
      </button>
      {onTakeOff && (
        <StepButton label={`Списати 1 шт: ${name}`} disabled={(ownQty(p) ?? 0) <= 0} onClick={() => onTakeOff(p)}>
          <Minus size={15} />
        </StepButton>
      )}
      <span className="pw-goods-qty">
        <b className="pw-sum" data-ink={qty <= 0 ? 'red' : p.is_low ? 'amber' : undefined}>
          {qty}
        </b>
        <small>{p.own_qty === undefined ? 'шт' : `своїх ${p.own_qty}`}</small>
      </span>
      {onTakeOff && (
        <StepButton label={`Додати: ${name}`} onClick={tap(() => onOpenBatches(p))}>
          <Plus size={15} />
        </StepButton>
      )}
    </div>
  )
})
