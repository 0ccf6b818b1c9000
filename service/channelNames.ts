/**
 * Gives a marketplace code its display name by table lookup; a code missing from the table comes
 * back unchanged.
 */
const NAMES: Record<string, string> = {
  prom: 'Prom',
  rozetka: 'Розетка',
  epicentr: 'Епіцентр',
  kasta: 'Kasta',
  woocommerce: 'Woo',
  magento: 'Magento',
  horoshop: 'Horoshop',
  opencart: 'OpenCart',
  manual: 'Магазин',
  pos: 'Каса',
}
/** How orders and documents name a channel. */
export const channelName = (marketplace: string): string => NAMES[marketplace] ?? marketplace
