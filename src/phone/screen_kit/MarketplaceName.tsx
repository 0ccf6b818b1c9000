/*
 * Shows a marketplace's name in its theme colour, or the plain text from marketplaceLabel when it
 * has no theme.
 */
import { entryOf } from '@/core/collections'
import { toneOf } from '../controls'
import { MARKETPLACE_THEMES, marketplaceLabel } from '../vocab'

export function MarketplaceName({ marketplace }: { marketplace: string }) {
  const theme = entryOf(MARKETPLACE_THEMES, marketplace)
  if (!theme) return marketplaceLabel(marketplace)
  return (
    <span className="ph-ink" style={toneOf(theme.badgeText)}>
      {theme.label}
    </span>
  )
}
