/*
 * Renders the form that starts a market analysis: marketplace, category, then size and the start
 * button. It is fully controlled: the choices come in from the caller, and each control reports
 * only the fields it changes through onChange. The address decides whether a start is possible;
 * picking a category fills it, and for Rozetka it can also be pasted by hand.
 */
import { Sparkles } from 'lucide-react'
import type { ReactNode } from 'react'
import { ROZETKA_SITE, shownAddress } from '@/core/outside'
import { useUnsavedText } from '@/core/typedText'
import { Button } from '@/ui_kit/Button'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { MorphSpinner } from '@/ui_kit/spinners'
import { type CategoryChoice, type Market, promScanSeconds } from '../marketRun'
import { OutLink } from '../pieces'
import { MarketCategoryPicker } from './MarketCategoryPicker'

/**
 * The category and the address are separate because a pasted link sets an address with no
 * category, while a picked category sets both.
 */
export interface StartChoices {
  market: Market
  category: CategoryChoice | null
  /** What a start sends. */
  address: string
  /**
   * Only the Prom branch of the form offers this choice; for Rozetka a fixed text about up to 60
   * products is shown in its place.
   */
  size: number
}

/**
 * Each pair is the value that is reported and the label that is shown.
 */
const MARKETS = [
  ['prom', 'Prom'],
  ['rozetka', 'Розетка'],
] as const
/**
 * The sizes are strings here, so the form turns the current size into a string to mark it and
 * turns the chosen one back into a number before reporting it.
 */
const SIZES = ['50', '100', '150', '200'].map((size) => [size, size] as const)

interface Props {
  choices: StartChoices
  /**
   * Both flags block the start button, but only this one swaps its icon and label for the running
   * state.
   */
  isRunning: boolean
  isBusy: boolean
  /**
   * Gets a partial change that the owner must merge into the current choices; taking it as the
   * whole set would lose the other fields.
   */
  onChange: (change: Partial<StartChoices>) => void
  onStart: () => void
  /** How the start is going. */
  children: ReactNode
}
/**
 * Switching the marketplace clears the address and the category in the same change, as they belong
 * to the old one, and choosing the current marketplace again does nothing, so it wipes no input.
 * The key on the picker remounts it per marketplace, which drops whatever it held inside. The time
 * shown for Prom is rounded to minutes: 50 products take 25 + 75 = 100 seconds, shown as 2.
 */
export function StartForm({
  choices: { market, category, address, size },
  isRunning,
  isBusy,
  onChange,
  onStart,
  children,
}: Props) {
  return (
    <section className="kx-card kx-panel" aria-label="Новий аналіз">
      <div className="prd-start">
        <div className="prd-stack">
          <h3>1 · Де аналізуємо</h3>
          <GlassSeg
            ariaLabel="Маркетплейс"
            options={MARKETS}
            value={market}
            onChange={(chosen) => chosen !== market && onChange({ market: chosen, address: '', category: null })}
          />
        </div>
        <div className="prd-stack">
          <h3>2 · Що продаєте — оберіть категорію</h3>
          <MarketCategoryPicker
            key={market}
            market={market}
            value={category}
            onPick={(picked) => onChange({ category: picked, address: picked?.url ?? '' })}
          />
          {market === 'rozetka' && !category && (
            <PasteHelp address={address} onChange={(pasted) => onChange({ address: pasted })} />
          )}
        </div>
      </div>
      <h3>3 · Запуск</h3>
      <div className="prd-inline">
        {market === 'rozetka' ? (
          <small>До 60 найпопулярніших товарів категорії · ≈ 1 хв</small>
        ) : (
          <>
            <small>Товарів:</small>
            <GlassSeg
              size="sm"
              ariaLabel="Товарів"
              options={SIZES}
              value={String(size)}
              onChange={(chosen) => onChange({ size: Number(chosen) })}
            />
            <small>· ≈ {Math.max(1, Math.round(promScanSeconds(size) / 60))} хв</small>
          </>
        )}
        <Button kind="primary" className="prd-end" disabled={isRunning || isBusy || !address.trim()} onClick={onStart}>
          {isRunning ? <MorphSpinner size={14} /> : <Sparkles size={14} aria-hidden="true" />}
          {isRunning ? 'Аналіз триває…' : 'Аналізувати'}
        </Button>
      </div>
      {children}
    </section>
  )
}

/**
 * Shown only for Rozetka while no category is picked. Typing here changes the address alone, so
 * the category stays null and this block stays in view with the text in it.
 */
const PasteHelp = ({ address, onChange }: { address: string; onChange: (address: string) => void }) => (
  <details ref={useUnsavedText()} className="prd-paste">
    <summary>Немає потрібної категорії? Вставте посилання з Розетки</summary>
    <ol className="prd-steps">
      <li>
        Відкрийте{' '}
        <OutLink url={`${ROZETKA_SITE}/ua/`}>
          <b>{shownAddress(ROZETKA_SITE)} ↗</b>
        </OutLink>{' '}
        і через меню «Каталог» зайдіть у потрібну категорію (не через пошук)
      </li>
      <li>
        Скопіюйте адресу з рядка браузера — вона закінчується на <b>/c12345/</b>
      </li>
      <li>Вставте її сюди</li>
    </ol>
    <input
      type="url"
      className="lg-input"
      aria-label="Посилання на категорію"
      placeholder={`${ROZETKA_SITE}/ua/kastruli/c12345/`}
      value={address}
      onChange={({ target }) => onChange(target.value)}
    />
  </details>
)
