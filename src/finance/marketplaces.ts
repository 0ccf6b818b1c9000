/*
 * Gives finance screens the short names and the colours of marketplaces; a code that isn't listed
 * gets one common fallback colour.
 */
import { channelColor, shortChannelLabel } from '@/core/vocab/channels'

/** How reports name the marketplaces. */
export const marketplaceLabel = shortChannelLabel

export const MARKETPLACE_COLORS: Readonly<Record<string, string>> = {
  prom: channelColor('prom'),
  rozetka: channelColor('rozetka'),
  epicentr: channelColor('epicentr'),
  manual: 'var(--acc-soft)',
}
export const marketplaceColor = (code: string): string => MARKETPLACE_COLORS[code] ?? 'var(--text-3)'
