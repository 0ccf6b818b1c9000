/*
 * Supplies the sections that marketing pages are put together from: questions, module descriptions
 * and cards that link to other pages. The content tables provide the words and addresses, and
 * these components only choose and lay out entries. `ModuleIndexNav` and `ModuleBlock` work as a
 * pair, joined by the module's slug as an anchor.
 */
import { ArrowRight, ChevronDown } from 'lucide-react'
import type { ReactNode } from 'react'
import {
  type FaqPair,
  MARKETING_MODULES,
  type MarketingModule,
  moduleHref,
  modulesOf,
  moduleTabLabel,
} from '../content/modules'
import { MARKETING_SEGMENTS, segmentHref } from '../content/segments'
import { CheckList } from '../frame/primitives'
import { TourVideo } from '../frame/TourVideo'

/**
 * Without a title no heading is drawn, so the section can wrap content that brings its own.
 */
export function PageSection({ title, children }: { title?: string; children?: ReactNode }) {
  return (
    <section className="site-section" data-tight>
      {title && <h2 className="marketing-title">{title}</h2>}
      {children}
    </section>
  )
}

/**
 * An absent or empty list draws nothing, so the heading never stands alone. The question is the
 * key and must not repeat within a list.
 */
export function MarketingFaq({ items }: { items?: readonly FaqPair[] }) {
  if (!items?.length) return null
  return (
    <PageSection title="Питання й відповіді">
      {items.map(([question, answer]) => (
        <details key={question} className="site-question">
          <summary>
            {question}
            <ChevronDown size={18} />
          </summary>
          <p>{answer}</p>
        </details>
      ))}
    </PageSection>
  )
}

/**
 * Leaving `slugs` out shows every module. An empty array is not the same: it goes to `modulesOf`
 * and doesn't fall back to the full list.
 */
export function RelatedModules({ slugs, title = 'Інші розділи' }: { slugs?: readonly string[]; title?: string }) {
  return (
    <PageSection title={title}>
      <div className="link-cards">
        {(slugs ? modulesOf(slugs) : MARKETING_MODULES).map((one) => (
          <a key={one.slug} className="site-card link-card" href={moduleHref(one.slug)}>
            <b>{moduleTabLabel(one)}</b>
            <ArrowRight size={15} />
          </a>
        ))}
      </div>
    </PageSection>
  )
}

/**
 * The section's id is what `ModuleIndexNav` links to and what `MarketingLayout` scrolls to from
 * the address's hash. A `number` of 0 counts as none, so numbering has to start at 1. Without a
 * video the bullets take two columns to fill the width.
 */
export function ModuleBlock({
  module,
  number,
  compact,
}: {
  module: MarketingModule
  number?: number
  compact?: boolean
}) {
  const { slug, title, lead, bullets, video } = module
  return (
    <section id={slug} className="site-section module-block" data-compact={compact || undefined}>
      <div className="site-card side-by-side" data-roomy>
        <div className="module-words">
          <span className="site-eyebrow">
            {number ? `${number}. ` : ''}
            {moduleTabLabel(module)}
          </span>
          <h2>{title}</h2>
          <p>{lead}</p>
          <CheckList items={bullets} columns={video ? 1 : 2} small />
        </div>
        {video && <TourVideo name={video} label={title} />}
      </div>
    </section>
  )
}

/**
 * These links work only on a page that also draws a `ModuleBlock` for the same modules.
 */
export function ModuleIndexNav({ list }: { list: readonly MarketingModule[] }) {
  return (
    <nav className="kx-mod-index" aria-label="Розділи">
      {list.map((one) => (
        <a key={one.slug} className="site-pill" href={`#${one.slug}`}>
          {moduleTabLabel(one)}
        </a>
      ))}
    </nav>
  )
}

/**
 * Leaves out the segment whose page this is; a slug that matches none leaves all of them in.
 */
export function OtherSegments({ except }: { except: string }) {
  return (
    <div className="link-cards">
      {MARKETING_SEGMENTS.filter(({ slug }) => slug !== except).map(({ slug, title, short }) => (
        <a key={slug} className="site-card" href={segmentHref(slug)}>
          <h3>{title}</h3>
          <p className="site-text">{short}</p>
        </a>
      ))}
    </div>
  )
}
