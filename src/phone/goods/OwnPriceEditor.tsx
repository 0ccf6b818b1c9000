import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { askFirst, Declined } from '@/core/askFirst'
import { decimalComma, parseAmount } from '@/core/format'
import { useUnsaved } from '@/core/unsaved'
import { lossQuestion } from '@/stock/lossQuestion'
import type { MarketplaceCardRecord, MasterStockRecord } from '@/stock/stock'
import { setPriceOfCards } from '@/stock/stockData'
import { signedAmount } from '@/stock/typed'
import { haptic } from '../native'
import { TextField } from '../screen_kit/pieces'
import { SavePrice } from './SavePrice'

interface Props {
  row: MasterStockRecord
  card: MarketplaceCardRecord
  onSaving: () => void
  onSaved: () => void
}

/** The price at the counter and in the seller's own catalogue. */
export function OwnPriceEditor({ row, card, onSaving, onSaved }: Props) {
  const [text, setText] = useState(() => decimalComma(card.price || ''))
  const [saved, setSaved] = useState(text)
  useUnsaved(text !== saved)
  const writing = useWrite()

  async function save() {
    onSaving()
    const price = parseAmount(text) ?? 0
    if (price <= 0) throw new Error('Введіть ціну продажу')
    const question = lossQuestion(price, row)
    if (question && !(await askFirst(question))) throw new Declined()
    const { results } = await setPriceOfCards(row.sku, price, [card])
    const refusal = results.find(({ ok }) => !ok)
    if (refusal) throw new Error(refusal.error || 'Не вдалося змінити ціну')
    setSaved(text)
    haptic()
    onSaved()
  }

  return (
    <section className="ph-card ph-stack" data-kept aria-label={`Своя ціна ${card.shop_name ?? ''}`}>
      <p className="ph-hint ph-cut pw-listing-head">{card.shop_name}</p>
      <TextField
        label="Ціна продажу"
        inputMode="decimal"
        value={text}
        onChange={(typed) => setText(signedAmount(typed))}
      />
      <SavePrice writing={writing} onSave={save} />
    </section>
  )
}
