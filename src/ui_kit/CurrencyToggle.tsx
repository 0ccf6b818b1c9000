/*
 * Switches the currency that `useCurrency` holds, with one button for each choice; nothing is kept
 * here. The tooltip gives the rate with two decimals, or says it is still loading while the rate
 * isn't above zero.
 */
import { type Currency, useCurrency } from '@/core/currency'
import { playClickTick } from '@/core/sound'

const CHOICES: [Currency, string, string][] = [
  ['UAH', '₴', 'Гривні'],
  ['USD', '$', 'Долари'],
]

export function CurrencyToggle({ size = 'sm', sound = true }: { size?: 'sm' | 'md'; sound?: boolean }) {
  const { currency, setCurrency, rate } = useCurrency()
  return (
    <fieldset
      className="kx-currency"
      aria-label="Валюта"
      data-size={size}
      data-currency={currency}
      title={rate > 0 ? `Курс НБУ ${rate.toFixed(2)} ₴/$` : 'Курс ще завантажується'}
    >
      {CHOICES.map(([key, sign, name]) => (
        <button
          key={key}
          type="button"
          aria-label={name}
          aria-pressed={currency === key}
          onClick={() => {
            // Pressing the current currency does nothing, so it neither ticks nor sets the same
            // value again.
            if (key === currency) return
            if (sound) playClickTick()
            setCurrency(key)
          }}
        >
          {sign}
        </button>
      ))}
    </fieldset>
  )
}
