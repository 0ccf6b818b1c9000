/*
 * Shows which facts went into a video, which were left out and where they came from, as a
 * collapsible list. MotionFactSheet splits the research into groups and gives each one a function
 * that renders a single item, while FactGroup handles the label, the list and the empty case.
 * Addresses pass through safeLink before they become links, so only http and https ones can be
 * clicked.
 */
import { ArrowUpRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { dotted } from '@/core/format'
import type { MotionResearch } from '../generation'

/**
 * A tier without a label here is shown as its raw code among the used facts, but as "other
 * sellers" among the sources.
 */
const FACT_TIER_LABELS: Record<string, string> = { T0: 'ваші дані', T1: 'виробник', T2: 'незалежний огляд' }
/**
 * Looked up only for tier T0, to tell which part of the seller's own data a fact was taken from.
 */
const FACT_REF_LABELS: Record<string, string> = {
  name: 'назва',
  description: 'опис',
  attributes: 'характеристики',
  photo: 'видно на фото',
}

/**
 * Returns undefined for a missing address or another scheme such as javascript:, so the same call
 * serves as a test and as the href value.
 */
const safeLink = (value = '') => (/^https?:\/\//i.test(value) ? value : undefined)
const linkHost = (address = '') => /^https?:\/\/(?:www\.)?([^/:?#]+)/i.exec(address)?.[1] ?? address

const Source = ({ url, title }: { url?: string; title?: string }) => (
  <a href={safeLink(url)} target="_blank" rel="noopener noreferrer" data-ink="accent">
    {title || linkHost(url)} <ArrowUpRight size={12} aria-hidden="true" />
  </a>
)

/**
 * An undefined or empty list renders nothing, label included, so callers pass optional lists
 * unchecked. Items are keyed by position because T promises no id.
 */
function FactGroup<T>({
  label,
  ink,
  items = [],
  children,
}: {
  label?: string
  ink?: string
  items?: T[]
  children: (item: T) => ReactNode
}) {
  if (items.length === 0) return null
  return (
    <div>
      {label && (
        <span className="ah-label" data-ink={ink}>
          {label}
        </span>
      )}
      <ul>
        {[...items.entries()].map(([place, item]) => (
          <li key={place}>{children(item)}</li>
        ))}
      </ul>
    </div>
  )
}

export function MotionFactSheet({ research }: { research?: MotionResearch | null }) {
  if (!research) return null
  const { sources = [] } = research
  const isOffline = research.mode === 'offline'
  return (
    <details className="ah-facts">
      <summary>
        Що ми сказали в ролику і чому <small>{isOffline ? 'лише ваші дані' : `${sources.length} джерел`}</small>
      </summary>
      <div className="ah-stack">
        {isOffline && (
          <p className="ah-hint">Інтернет-дослідження не вдалося — у ролику лише факти з вашої картки товару.</p>
        )}
        <FactGroup items={research.used}>
          {({ feature_uk, benefit_uk, tier, ref = '', url }) => (
            <>
              <b>{feature_uk}</b>
              {benefit_uk && ` — ${benefit_uk}`}{' '}
              <i>
                {dotted(FACT_TIER_LABELS[tier] ?? tier, tier === 'T0' && FACT_REF_LABELS[ref])}
                {safeLink(url) && (
                  <>
                    {' '}
                    · <Source url={url} />
                  </>
                )}
              </i>
            </>
          )}
        </FactGroup>
        <FactGroup label="[ НЕ ВИКОРИСТАЛИ ]" items={research.rejected}>
          {({ feature_uk, reason }) => (
            <>
              {feature_uk} <i>— {reason}</i>
            </>
          )}
        </FactGroup>
        <FactGroup label="[ НЕ ОБІЦЯЄМО ]" items={research.avoid}>
          {(claim) => claim}
        </FactGroup>
        <FactGroup label="[ ПЕРЕВІРТЕ В КАРТЦІ ]" ink="warn" items={research.questions}>
          {(question) => question}
        </FactGroup>
        <FactGroup label="[ ДЖЕРЕЛА ]" items={sources.filter(({ url }) => safeLink(url))}>
          {({ url, title, tier = '' }) => (
            <>
              <Source url={url} title={title} /> <i>{FACT_TIER_LABELS[tier] ?? 'інші продавці'}</i>
            </>
          )}
        </FactGroup>
      </div>
    </details>
  )
}
