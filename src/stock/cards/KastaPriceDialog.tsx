import { Tag } from 'lucide-react'
import { useState } from 'react'
import { useOwnEdits } from '@/core/api/ownEdits'
import { useWrite } from '@/core/api/useWrite'
import { decimalComma, parseAmount } from '@/core/format'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { FormDialog } from '@/ui_kit/FormDialog'
import { AmountField } from '@/ui_kit/NumberFields'
import { saveForm } from '@/ui_kit/saveForm'
import type { MarketplaceCardRecord } from '../stock'
import { cardIn } from '../stockData'
import { signedAmount } from '../typed'
import { kastaPrices, saveKastaPrices } from './cardData'

interface Props {
  sku: string
  card: MarketplaceCardRecord
  onSaved: () => void
  onClose: () => void
}

type Prices = ReturnType<typeof kastaPrices>
const NAMES = { new_price: 'Ціна продажу', old_price: 'Стара ціна', promo_new_price: 'Акційна ціна продажу' }

export default function KastaPriceDialog({ sku, card, onSaved, onClose }: Props) {
  const record = cardIn(sku, card, 'kasta-prices', kastaPrices)
  const listed = useOwnEdits(record.key, kastaPrices(card))
  const [opened] = useState(listed)
  const [texts, setTexts] = useState<Partial<Record<keyof Prices, string>>>({})
  const { write, error } = useWrite({ otherwise: 'помилка' })
  const textOf = (name: keyof Prices) => texts[name] ?? decimalComma(opened[name] ?? '')
  const typed: Prices = {
    new_price: parseAmount(textOf('new_price')),
    old_price: parseAmount(textOf('old_price')),
    promo_new_price: parseAmount(textOf('promo_new_price')),
  }
  const { new_price: sale, old_price: old, promo_new_price: promo } = typed
  const isOldTooLow = sale !== null && old !== null && old < sale
  const isPromoTooHigh = sale !== null && promo !== null && promo > sale
  const fieldOf = (name: keyof Prices) => ({
    value: textOf(name),
    onChange: (text: string) => setTexts({ ...texts, [name]: signedAmount(text) }),
  })
  async function save() {
    await saveForm(record, { opened, typed, names: NAMES }, (prices) => saveKastaPrices(card, prices))
    onSaved()
  }

  return (
    <FormDialog
      isFinal
      icon={Tag}
      title="Ціни Kasta"
      subtitle={card.name}
      maxWidth={420}
      submitLabel="Зберегти в Kasta"
      canSubmit={(sale ?? 0) > 0 && (promo ?? 0) >= 0 && !isOldTooLow && !isPromoTooHigh}
      error={error && `✗ ${error}`}
      onSubmit={() => write(save)}
      onClose={onClose}
    >
      <AmountField
        {...fieldOf('new_price')}
        autoFocus={!NO_AUTO_KEYBOARD}
        label="Ціна продажу (грн)"
        hint="Те, що бачить покупець. Роялті Kasta вже всередині."
      />
      <AmountField
        {...fieldOf('old_price')}
        label="Стара ціна — перекреслена (грн)"
        hint="Рекомендована, показується закресленою"
        problem={isOldTooLow ? 'Не може бути нижчою за ціну продажу' : null}
      />
      <AmountField
        {...fieldOf('promo_new_price')}
        label="Акційна ціна продажу (грн)"
        hint="Kasta не віддає поточну акційну через API. Порожнє — не змінюємо. Встав число — задаси/оновиш акційну."
        problem={isPromoTooHigh ? 'Не може бути вищою за ціну продажу' : null}
      />
      <p className="kx-hint">
        Собівартість постачальника Kasta рахує сама (ціна продажу − роялті) — окремо не задається.
      </p>
    </FormDialog>
  )
}
