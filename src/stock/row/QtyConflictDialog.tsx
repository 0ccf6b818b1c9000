import { Package } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { FormDialog } from '@/ui_kit/FormDialog'
import { AmountField } from '@/ui_kit/NumberFields'
import { articleText, type CardQtyConflict, priceRowKey, shownSku } from '../stock'
import { sendStockQty } from '../stockData'
import type { Outcome } from '../stockList'
import { parseWhole } from '../typed'

interface Props {
  conflict: CardQtyConflict
  onDone: (outcome: Outcome) => void
  onClose: () => void
}

/** The cards of an article hold different quantities: one number for all of them overwrites that. */
export default function QtyConflictDialog({ conflict: { sku, cards, qty: asked }, onDone, onClose }: Props) {
  const [text, setText] = useState(String(asked))
  const { write, error } = useWrite({ otherwise: 'помилка' })
  const qty = parseWhole(text) ?? -1

  async function send() {
    const { errors = [] } = await sendStockQty(sku, qty, true)
    if (errors.length > 0) throw new Error(errors.join('\n'))
  }
  const handleSubmit = () =>
    write(send, { onDone: () => onDone({ ok: true, msg: `${shownSku(sku)}: ${qty} шт на всіх картках` }) })

  return (
    <FormDialog
      icon={Package}
      title="На картках різна кількість"
      subtitle={articleText(sku)}
      maxWidth={480}
      submitLabel={qty < 0 ? 'Поставити на всіх' : `Поставити ${qty} на всіх`}
      busyLabel="Записуємо…"
      cancelLabel={error ? 'Закрити' : 'Скасувати'}
      canSubmit={qty >= 0}
      onSubmit={handleSubmit}
      onClose={onClose}
    >
      <ul className="stk-lines">
        {cards.map((card) => (
          <li key={priceRowKey(card)} className="stk-line">
            <span className="stk-text">
              <span>
                <b>{card.label}</b>
                {card.shop_name && ` · ${card.shop_name}`}
              </span>
            </span>
            <b>{card.qty ?? '—'} шт</b>
          </li>
        ))}
      </ul>
      <AmountField
        label="Поставити на всіх"
        unit="шт"
        inputMode="numeric"
        hint="Кількість запишемо на кожну картку на майданчику. Одну картку можна змінити окремо — олівець біля залишку в розгорнутому товарі."
        value={text}
        onChange={setText}
      />
      <ErrorNote className="stock-errors" error={error} />
    </FormDialog>
  )
}
