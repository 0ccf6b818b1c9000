import { Minus, Plus } from 'lucide-react'
import { memo } from 'react'
import { useWrite, writeGuard } from '@/core/api/useWrite'
import { articleText, type MasterStockRecord } from '@/stock/stock'
import { parseVariantLabel } from '@/stock/variantLabel'
import type { Sheets } from '../main/useSheets'
import { haptic } from '../native'
import { goodsName } from '../screen_kit/GoodsSearch'
import { Picture, StepButton, tap } from '../screen_kit/pieces'
import { adjustStock, rereadStock } from '../stock_tab/stockData'
import './goods.css'

/** A finger that bounces on "−" takes off one piece, not two. */
const RESTS_MS = 400
const resting = new Set<string>()
/** A row may leave the list and come back to it. */
const guard = writeGuard()

interface Props {
  p: MasterStockRecord
  mayAdjust: boolean
  open: Sheets['open']
}

/** It writes by itself, so that a tap on "−" draws no other row anew. */
export const StockRow = memo(function StockRow({ p, mayAdjust, open }: Props) {
  const { write } = useWrite({ guard, notice: 'Залишок не підтверджено', reread: rereadStock })
  const name = goodsName(p)
  const variant = parseVariantLabel(name)
  const qty = p.qty ?? 0

  async function takeOne() {
    if (resting.has(p.sku)) return
    resting.add(p.sku)
    haptic()
    await write(() => adjustStock(p.sku, -1), { key: p.sku })
    setTimeout(() => resting.delete(p.sku), RESTS_MS)
  }
  return (
    <div className="ph-row pw-goods">
      <button type="button" className="pw-line ph-grow" onClick={() => open('listings', p)}>
        <Picture src={p.image_url} />
        <span className="pw-caption">
          <b className="pw-two-lines">{name}</b>
          {variant && <small className="pw-variant">{variant}</small>}
          <small>{articleText(p.sku)}</small>
        </span>
      </button>
      {mayAdjust && (
        <StepButton label={`Списати 1 шт: ${name}`} disabled={qty <= 0} onClick={takeOne}>
          <Minus size={15} />
        </StepButton>
      )}
      <span className="pw-goods-qty">
        <b className="pw-sum" data-ink={qty <= 0 ? 'red' : p.is_low ? 'amber' : undefined}>
          {qty}
        </b>
        <small>шт</small>
      </span>
      {mayAdjust && (
        <StepButton label={`Додати: ${name}`} onClick={tap(() => open('batches', p))}>
          <Plus size={15} />
        </StepButton>
      )}
    </div>
  )
})
