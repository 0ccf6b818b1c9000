/*
 * Builds the address of a goods feed from the dropper's own markup and fixed addition. Both
 * settings are kept as typed, in storage under the token, and parsed on each render for the
 * address and the sample price. They live in the card itself, so folding it does not lose them.
 */
import { useEffect, useState } from 'react'
import { formatUah, parseAmount } from '@/core/format'
import { readText, writeText } from '@/core/storage'
import { useCopied } from '@/ui_kit/useCopied'
import { sumCharacters } from '../dropFormat'
import { feedPrice } from '../dropper'
import { feedAddress } from './dropData'
import { DropInput } from './pieces'

const USUAL_MARKUP = '30'

export function DropFeedCard({ token }: { token: string }) {
  const [isOpen, setOpen] = useState(false)
  // Read once, at mount. `||` makes an empty stored markup come back as the usual 30, while the
  // addition below uses `??` and may stay empty.
  const [typedMarkup, setTypedMarkup] = useState(() => readText(`dp_feed_pct_${token}`) || USUAL_MARKUP)
  const [typedPlus, setTypedPlus] = useState(() => readText(`dp_feed_plus_${token}`) ?? '')
  const { isCopied, copy } = useCopied(1600)
  // Saves the raw texts and not the parsed numbers, so a half-typed value returns as it was left.
  // It also runs after the first render, which stores the usual markup at once.
  useEffect(() => {
    writeText(`dp_feed_pct_${token}`, typedMarkup)
    writeText(`dp_feed_plus_${token}`, typedPlus)
  }, [token, typedMarkup, typedPlus])

  // A text that gives no number counts as 0, and a negative one is raised to 0, so the feed never
  // goes below the dropper's own price through these settings.
  const markup = Math.max(0, parseAmount(typedMarkup) ?? 0)
  const plus = Math.max(0, parseAmount(typedPlus) ?? 0)
  // Made from the same two numbers as the sample price, so the sample follows what the address
  // asks for.
  const address = feedAddress(token, markup, plus)

  return (
    <section className="dp-card dp-stack">
      <button type="button" className="dp-fold" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        Вигрузка товарів для Prom, Rozetka чи сайту
        <span className="dp-link">{isOpen ? 'Згорнути' : 'Відкрити'}</span>
      </button>
      {isOpen && (
        <>
          <p className="dp-muted">
            Посилання на файл YML з усіма товарами: назва, фото, опис, залишок оновлюється сам. Ціна — ваша ціна плюс
            ваша націнка. Вставте посилання в імпорт товарів на майданчику й увімкніть автооновлення.
          </p>
          <div className="dp-pair">
            <Setting label="Націнка, %" value={typedMarkup} onChange={setTypedMarkup} />
            <Setting label="Плюс, грн" value={typedPlus} onChange={setTypedPlus} />
          </div>
          <p>
            Наприклад, товар за 300 грн буде за{' '}
            {formatUah(feedPrice(300, markup, plus), { unit: 'грн', digits: 'exact' })}
          </p>
          <div className="dp-line">
            <input
              className="dp-input dp-mono"
              aria-label="Посилання на вигрузку"
              readOnly
              value={address}
              onFocus={({ target }) => target.select()}
            />
            <button type="button" className="dp-btn dp-btn-primary" onClick={() => copy(address)}>
              {isCopied ? 'Готово' : 'Копіювати'}
            </button>
          </div>
        </>
      )}
    </section>
  )
}

/**
 * The text passes through `sumCharacters` before it reaches the state, so the field, the storage
 * and the address all get the filtered text.
 */
const Setting = ({ label, value, onChange }: { label: string; value: string; onChange: (text: string) => void }) => (
  <div>
    <small>{label}</small>
    <DropInput
      aria-label={label}
      inputMode="decimal"
      placeholder="0"
      value={value}
      onChange={(typed) => onChange(sumCharacters(typed))}
    />
  </div>
)
