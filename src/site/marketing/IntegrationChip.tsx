/*
 * Draws integrations as cards, each a link when `integrationHref` gives an address and a plain
 * block otherwise.
 */
import type { IntegrationEntry } from '../content/integrationGroups'
import { integrationHref } from '../content/integrations'
import { intIcon } from '../content/logos'
import { PartnerLogo } from '../frame/primitives'

/**
 * An entry marked `soon` gets a small label and the `data-soon` attribute, whether or not it has
 * an address.
 */
export function IntegrationChip({ it }: { it: IntegrationEntry }) {
  const href = integrationHref(it)
  const Chip = href ? 'a' : 'div'
  return (
    <Chip href={href} className="site-card link-card" data-soon={it.soon}>
      <PartnerLogo src={intIcon(it)} size={24} />
      <div>
        <b>{it.n}</b>
        {it.soon && <small>скоро</small>}
        <p className="site-dim">{it.note}</p>
      </div>
    </Chip>
  )
}

/**
 * Names serve as keys, so they must differ within one list.
 */
export function IntegrationChips({ items }: { items: readonly IntegrationEntry[] }) {
  return (
    <div className="link-cards">
      {items.map((it) => (
        <IntegrationChip key={it.n} it={it} />
      ))}
    </div>
  )
}
