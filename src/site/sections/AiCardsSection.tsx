/*
 * Presents the making of product cards by AI on the landing page. The lead and the bullets come
 * from the module's entry in the content, while the title and the passage on price lists are
 * written here. Beside them stands `AiCardMock`, a still picture of a result, and
 * `PriceListToCardDemo` closes the section.
 */
import { Check, Image, Sparkles } from 'lucide-react'
import { AI_CARD_PHOTOS } from '../content/landing'
import { findModule, moduleHref } from '../content/modules'
import { CheckList, PillLink, SectionHead } from '../frame/primitives'
import { PriceListToCardDemo } from './PriceListToCardDemo'
import './aiCards.css'

/**
 * One key finds both the copy and the address of the link, so the two always speak of the same
 * module.
 */
const MODULE = 'kartky-shi'

/**
 * The whole mock is hidden from screen readers, which is why its images have an empty `alt`.
 * `data-ai` becomes undefined rather than false: React would write out `data-ai="false"`, and a
 * selector on the attribute's presence would still match. Labels serve as keys and must be unique.
 */
function AiCardMock() {
  return (
    <div className="site-card ai-mock site-lit" data-roomy aria-hidden>
      <span className="site-eyebrow" data-tone="dim">
        Фото або посилання на товар
      </span>
      <div className="ai-mock-file">
        <Image size={15} />
        <span>IMG_2041_termokukhol.jpg</span>
      </div>
      <span className="site-mark">
        <Check size={13} />
        Створено автоматично
      </span>
      <div className="ai-mock-text">
        <b>Термокухоль із нержавіючої сталі 450 мл, з клапаном</b>
        <p className="site-text">Кава лишається гарячою всю дорогу, а кришка не протікає навіть у рюкзаку…</p>
      </div>
      <div className="site-row">
        <span className="site-eyebrow" data-tone="dim">
          Фото для картки
        </span>
        <span className="site-mark">
          <Sparkles size={12} />
          ШІ
        </span>
      </div>
      <div className="ai-mock-photos">
        {AI_CARD_PHOTOS.map(({ src, label, ai }) => (
          <figure key={label} data-ai={ai || undefined}>
            <img src={src} alt="" loading="lazy" decoding="async" />
            <figcaption>{label}</figcaption>
          </figure>
        ))}
      </div>
    </div>
  )
}

export function AiCardsSection() {
  // If the module isn't found, the section still draws, with no lead and an empty list. The
  // default for `bullets` also covers an entry that has none.
  const { lead, bullets = [] } = findModule(MODULE) ?? {}
  return (
    <section id="ai-cards" className="site-section">
      <div className="kx-aicards">
        <div className="site-stack">
          <SectionHead
            compact
            align="left"
            label="ШІ-картки товарів"
            title="Картка товару з фото чи посилання — і одразу на Prom і Rozetka"
            lead={lead}
          />
          <CheckList items={bullets} small />
          <PillLink href={moduleHref(MODULE)} />
        </div>
        <AiCardMock />
      </div>
      <div className="ai-batch">
        <h3>Сотні товарів з прайсу — пачкою</h3>
        <p>
          Завантажте прайс постачальника в Excel чи CSV: колонки розпізнаються самі, ціни порахуються з вашою націнкою,
          а товари одразу стануть на склад. Спершу побачите одну пробну картку, решта створиться у фоні.
        </p>
      </div>
      <PriceListToCardDemo />
    </section>
  )
}
