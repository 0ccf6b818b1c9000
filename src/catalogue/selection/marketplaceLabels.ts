const SELECTION_MARKETPLACE_LABELS: Readonly<Record<string, string>> = {
  prom: 'Prom',
  rozetka: 'Rozetka',
  kasta: 'Kasta',
  epicentr: 'Епіцентр',
  manual: 'Свій',
  woocommerce: 'Сайт',
  magento: 'Magento',
  horoshop: 'Horoshop',
  allo: 'Allo',
}
export const marketplaceLabel = (code: string) => SELECTION_MARKETPLACE_LABELS[code] ?? code
