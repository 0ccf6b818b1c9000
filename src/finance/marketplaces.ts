import { channelColor, channelLabel } from '@/core/vocab/channels'

/** How reports name the marketplaces. */
export const MARKETPLACE_LABELS: Readonly<Record<string, string>> = {
  prom: 'Prom',
  rozetka: 'Розетка',
  kasta: 'Kasta',
  epicentr: 'Епіцентр',
  manual: 'Свої',
  woocommerce: 'Сайт',
  magento: 'Magento',
  horoshop: 'Horoshop',
}
export const marketplaceLabel = (code: string): string => MARKETPLACE_LABELS[code] ?? channelLabel(code)

export const MARKETPLACE_COLORS: Readonly<Record<string, string>> = {
  prom: channelColor('prom'),
  rozetka: channelColor('rozetka'),
  epicentr: channelColor('epicentr'),
  manual: 'var(--acc-soft)',
}
export const marketplaceColor = (code: string): string => MARKETPLACE_COLORS[code] ?? 'var(--text-3)'
