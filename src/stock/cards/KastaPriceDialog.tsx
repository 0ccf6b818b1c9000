import { Tag } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { parseAmount } from '@/core/format'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { FormDialog } from '@/ui_kit/FormDialog'
import { AmountField } from '@/ui_kit/NumberFields'
import { overLatest } from '@/ui_kit/ownChanges'
import { wholePrice } from '../cardRules'
import type { MarketplaceCardRecord } from '../stock'
import { readCard } from '../stockData'
import { onlyAmount } from '../typed'
import { saveKastaPrices } from './cardData'

interface Props {
  sku: string
  card: MarketplaceCardRecord
  onSaved: () => void
  onClose: () => void
}

const textsOf = ({ price, original_price, promo_new_price }: MarketplaceCardRecord) => ({
  sale: wholePrice(price),
  old: wholePrice(original_price),
  promo: wholePrice(promo_new_price),
})
const NAMES = { sale: 'Ціна продажу', old: 'Стара ціна', promo: 'Акційна ціна продажу' }

export default function KastaPriceDialog({ sku, card, onSaved, onClose }: Props) {
  const [opened] = useState(() => textsOf(card))
  const [texts, setTexts] = useState(opened)
  const { write, error } = useWrite({ otherwise: 'помилка' })
  const [sale, old, promo] = [parseAmount(texts.sale), parseAmount(texts.old), parseAmount(texts.promo)]
  const isOldTooLow = sale !== null && old !== null && old < sale
  const isPromoTooHigh = sale !== null && promo !== null && promo > sale
  const fieldOf = (name: keyof typeof texts) => ({
    value: texts[name],
    onChange: (text: string) => setTexts({ ...texts, [name]: onlyAmount(text) }),
  })
  async function save() {
    const now = (await readCard(sku, card)) ?? card
    const { changes } = await overLatest({ opened, typed: texts, read: async () => textsOf(now), names: NAMES })
    // All three are sent: one that nobody has touched keeps the kopecks that its field does not show.
    const priceOf = (typed: string | undefined, stored: number | null) =>
      typed === undefined ? stored : parseAmount(typed)
    await saveKastaPrices(card, {
      new_price: priceOf(changes.sale, now.price),
      old_price: priceOf(changes.old, now.original_price),
      promo_new_price: priceOf(changes.promo, now.promo_new_price),
    })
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
      canSubmit={(sale ?? 0) > 0 && !isOldTooLow && !isPromoTooHigh}
      error={error && `✗ ${error}`}
      onSubmit={() => write(save)}
      onClose={onClose}
    >
      <AmountField
        {...fieldOf('sale')}
        autoFocus={!NO_AUTO_KEYBOARD}
        label="Ціна продажу (грн)"
        hint="Те, що бачить покупець. Роялті Kasta вже всередині."
      />
      <AmountField
        {...fieldOf('old')}
        label="Стара ціна — перекреслена (грн)"
        hint="Рекомендована, показується закресленою"
        problem={isOldTooLow ? 'Не може бути нижчою за ціну продажу' : null}
      />
      <AmountField
        {...fieldOf('promo')}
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
