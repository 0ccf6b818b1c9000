/*
 * Holds three landing sections that turn content lists into grids of illustrated cards: modules,
 * special features and seller segments. Module and segment cards find their illustration by slug
 * and link to a page of their own, while special features go by position and have no link.
 */
import { ArrowRight } from 'lucide-react'
import { MARKETING_MODULES, moduleHref, SPECIAL_FEATURES } from '../content/modules'
import { MARKETING_SEGMENTS, segmentHref } from '../content/segments'
import { CheckList, OnwardLink, PillLink, SectionHead } from '../frame/primitives'
import { ModuleStrip } from '../strips/ModuleStrip'
import { SegmentStrip } from '../strips/SegmentStrip'
import { SpecialStrip } from '../strips/SpecialStrip'

/**
 * One slug ties a card together: it picks the strip, forms the anchor, as in `m-chats` for a slug
 * of "chats", and gives the link. The list stops at three bullets even when the content has more,
 * so the order of bullets decides what is seen here.
 */
export function ModulesSection() {
  return (
    <section id="modules" className="site-section">
      <SectionHead
        compact
        label="Що ви отримаєте"
        title="Усе для роботи продавця: замовлення, накладні, склад, гроші й чати"
        lead="Коротко про кожен розділ. Повний опис із відео — за кнопкою «Детальніше»."
      />
      <div className="site-grid">
        {MARKETING_MODULES.map(({ slug, tab, title, bullets }) => (
          <article key={slug} id={`m-${slug}`} className="site-card kx-strip-card module-card">
            <ModuleStrip slug={slug} />
            <span className="site-eyebrow">{tab}</span>
            <h3>{title}</h3>
            <CheckList items={bullets.slice(0, 3)} small />
            <PillLink href={moduleHref(slug)} />
          </article>
        ))}
      </div>
      <OnwardLink href="/mozhlyvosti">Усі можливості на одній сторінці</OnwardLink>
    </section>
  )
}

/**
 * SpecialStrip gets the index and not a name, so reordering SPECIAL_FEATURES moves the texts to
 * other pictures unless the strips follow.
 */
export function SpecialsSection() {
  return (
    <section id="specials" className="site-section">
      <SectionHead label="Особливе" title="Що ще вміє Kordyx, крім замовлень і накладних" />
      <div className="site-grid">
        {SPECIAL_FEATURES.map(({ title, text }, index) => (
          <article key={title} className="site-card kx-strip-card">
            <SpecialStrip index={index} />
            <h3>{title}</h3>
            <p className="site-text">{text}</p>
          </article>
        ))}
      </div>
    </section>
  )
}

/**
 * The whole card is the link, which is why the "Детальніше" pill is a span: HTML does not allow a
 * link inside another.
 */
export function SegmentsBlock() {
  return (
    <section id="segments" className="site-section">
      <SectionHead
        label="Для кого"
        title="Kordyx під ваш спосіб продавати"
        lead="Оберіть, що схоже на вас, і подивіться, які розділи знадобляться першими."
      />
      <div className="site-grid segment-cards">
        {MARKETING_SEGMENTS.map(({ slug, title, short }) => (
          <a key={slug} className="site-card kx-strip-card" href={segmentHref(slug)}>
            <SegmentStrip slug={slug} />
            <h3>{title}</h3>
            <p className="site-text">{short}</p>
            <span className="site-pill">
              Детальніше
              <ArrowRight size={13} />
            </span>
          </a>
        ))}
      </div>
    </section>
  )
}
