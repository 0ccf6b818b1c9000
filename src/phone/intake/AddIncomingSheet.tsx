import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { parseAmount } from '@/core/format'
import { addIncoming } from '@/stock/incomingData'
import { articleText, type MasterStockRecord, type PurchaseCurrency } from '@/stock/stock'
import { parseWhole } from '@/stock/typed'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { BottomSheet } from '../BottomSheet'
import { PrimaryButton } from '../controls'
import { haptic } from '../native'
import { GoodsSearch, goodsName } from '../screen_kit/GoodsSearch'
import { Caption, CurrencySwitch, Picture, TextField } from '../screen_kit/pieces'
import { rereadGoods } from '../screen_kit/workData'

export function AddIncomingSheet({ onClose }: { onClose: () => void }) {
  const [product, setProduct] = useState<MasterStockRecord | null>(null)
  const [qtyText, setQtyText] = useState('')
  const [price, setPrice] = useState('')
  const [currency, setCurrency] = useState<PurchaseCurrency>('UAH')
  const [supplier, setSupplier] = useState('')
  const { write, isBusy, error } = useWrite({ staysBusy: true, reread: rereadGoods })

  async function add() {
    const qty = parseWhole(qtyText) ?? 0
    if (!product) throw new Error('Оберіть товар')
    if (qty <= 0) throw new Error('Вкажіть кількість')
    const unit_cost = price.trim() ? parseAmount(price) : 0
    await addIncoming({
      sku: product.sku,
      name: goodsName(product),
      qty,
      unit_cost,
      currency,
      supplier_name: supplier.trim() || null,
    })
    haptic()
  }

  return (
    <BottomSheet title="Додати товар у дорозі" isTall={!product} onClose={onClose} isBusy={isBusy}>
      {product ? (
        <div className="pw-stack">
          <div className="ph-row pw-wrapping">
            <Picture src={product.image_url} />
            <Caption title={goodsName(product)}>{articleText(product.sku)}</Caption>
            <button type="button" className="ph-link" onClick={() => setProduct(null)}>
              Змінити
            </button>
          </div>
          <TextField label="Кількість" inputMode="numeric" value={qtyText} onChange={setQtyText} />
          <TextField label="Ціна за од. (опц.)" inputMode="decimal" placeholder="0" value={price} onChange={setPrice}>
            <CurrencySwitch value={currency} onChange={setCurrency} />
          </TextField>
          <TextField label="Постачальник (опц.)" value={supplier} onChange={setSupplier} />
          <ErrorNote error={error} />
          <PrimaryButton isBusy={isBusy} busyLabel="Додаю…" onClick={() => write(add, { onDone: onClose })}>
            Додати в дорогу
          </PrimaryButton>
        </div>
      ) : (
        <div className="ph-stack">
          <GoodsSearch onChoose={setProduct} />
        </div>
      )}
    </BottomSheet>
  )
}
