/*
 * Shows a supplier's bare price-list row beside the product card that could be made of it, with an
 * arrow between them. Both sides are drawn from constants and fixed text; no AI request is made
 * here.
 */
import { ArrowRight } from 'lucide-react'
import { StripAiPill, StripDone, StripLabel, StripLogo, StripSpacer } from '../strips/blocks'

/**
 * Pairs of column heading and cell, with the heading as React key. The wholesale price and the
 * quantity come back as literals in the finished card below, so change them in both places.
 */
const PRICE_LIST = [
  ['Артикул', 'TK-450'],
  ['Назва', 'Термокухоль 450мл'],
  ['Опт, ₴', '650'],
  ['К-сть', '5'],
]
/**
 * Pairs for the definition list. The last one, named with an ellipsis, sums up the remaining
 * traits instead of being one.
 */
const TRAITS = [
  ['Обʼєм', '450 мл'],
  ['Тримає тепло', 'до 6 годин'],
  ['Матеріал', 'нержавіюча сталь'],
  ['…', 'ще 11 характеристик, 27 пошукових запитів'],
]

/**
 * The price follows from the row: 650 + 30% is 845, shown as 849 after rounding. The whole demo is
 * hidden from screen readers, so it should not come to hold links or other focusable elements.
 */
export function PriceListToCardDemo() {
  return (
    <div className="kx-p2c" aria-hidden>
      <div className="site-card">
        <StripLabel>Рядок прайсу постачальника</StripLabel>
        <div className="p2c-sheet">
          {PRICE_LIST.map(([head, cell]) => (
            <div key={head}>
              <span>{head}</span>
              <span>{cell}</span>
            </div>
          ))}
        </div>
        <p className="site-dim">Назва в один рядок — і все. Так виглядає більшість прайсів.</p>
      </div>
      <div className="kx-p2c-arrow">
        <StripAiPill>ШІ</StripAiPill>
        <ArrowRight size={20} />
      </div>
      <div className="site-card">
        <StripLabel>Готова картка для Prom і Розетки</StripLabel>
        <b>Термокухоль Mandry Urban 450 мл із клапаном-кнопкою, тримає тепло до 6 годин</b>
        <p className="site-text">Подвійні сталеві стінки бережуть температуру, а відкрити кухоль можна однією рукою…</p>
        <dl>
          {TRAITS.map(([name, value]) => (
            <div key={name}>
              <dt>{name}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
        <div className="p2c-price">
          <b>849 ₴</b>
          <span className="site-dim">650 + 30%, округлено</span>
          <StripSpacer />
          <StripLogo name="prom" />
          <StripLogo name="rozetka" />
          <StripDone>на Складі 5 шт</StripDone>
        </div>
      </div>
    </div>
  )
}
