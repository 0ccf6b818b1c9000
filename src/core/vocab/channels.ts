/** Sales channels, in the order in which the settings offer them. */
export const CHANNELS = {
  prom: { label: 'Prom', color: 'var(--prom)' },
  rozetka: { label: 'Розетка', color: 'var(--rozetka)' },
  epicentr: { label: 'Епіцентр', color: '#e3000b' },
  kasta: { label: 'Kasta', color: '#ff5722' },
  woocommerce: { label: 'Woo', color: '#7F54B3' },
  magento: { label: 'Magento', color: '#EE672F' },
  horoshop: { label: 'Horoshop', color: '#2BAE66' },
  manual: { label: 'Мій магазин', color: 'rgb(var(--lg-accent))' },
} as const
export type ChannelKey = keyof typeof CHANNELS
export const CHANNEL_KEYS = Object.keys(CHANNELS) as ChannelKey[]

export const isChannel = (key: unknown): key is ChannelKey => typeof key === 'string' && Object.hasOwn(CHANNELS, key)

/** Where orders come from as well, though there is nothing to switch to. */
const OTHER_SOURCES: Readonly<Record<string, { readonly label: string; readonly color: string }>> = {
  opencart: { label: 'OpenCart', color: '#0f8bc4' },
  pos: { label: 'Каса', color: 'var(--text-2)' },
}
const sourceOf = (key: string) => (isChannel(key) ? CHANNELS[key] : OTHER_SOURCES[key])
export const channelLabel = (key: string) => sourceOf(key)?.label ?? key
export const channelColor = (key: string) => sourceOf(key)?.color ?? 'var(--text-2)'
/** How orders and documents name their channel. */
export const orderChannelLabel = (key: string) => (key === 'manual' ? 'Магазин' : channelLabel(key))
/** The list counts what it doesn't know as Prom's. */
export const listChannel = (key: string) => (sourceOf(key) ? key : 'prom')

/** The names that alerts give to a marketplace. */
export const MARKETPLACE_NAMES: Record<string, string> = {
  prom: 'Prom',
  rozetka: 'Розетка',
  kasta: 'Kasta',
  epicentr: 'Епіцентр',
}
