import { entryOf } from '../collections'

interface SourceRecord {
  readonly label: string
  /** For reports and rules, where a site of one's own is just that. */
  readonly shortLabel: string
  readonly color: string
}
interface MarketplaceRecord extends SourceRecord {
  /** A marketplace keeps a commission from its sales; one's own sites and shop don't. */
  readonly kind: 'marketplace'
  /** Where sellers manage what they sell there. */
  readonly cabinet: string
}
interface OwnRecord extends SourceRecord {
  readonly kind: 'site' | 'own'
}

/** Sales channels, in the order in which the settings offer them. */
export const CHANNELS = {
  prom: {
    label: 'Prom',
    shortLabel: 'Prom',
    color: 'var(--prom)',
    kind: 'marketplace',
    cabinet: 'https://my.prom.ua',
  },
  rozetka: {
    label: 'Розетка',
    shortLabel: 'Розетка',
    color: 'var(--rozetka)',
    kind: 'marketplace',
    cabinet: 'https://seller.rozetka.com.ua',
  },
  epicentr: {
    label: 'Епіцентр',
    shortLabel: 'Епіцентр',
    color: '#e3000b',
    kind: 'marketplace',
    cabinet: 'https://merchant.epicentrm.com.ua',
  },
  kasta: {
    label: 'Kasta',
    shortLabel: 'Kasta',
    color: '#ff5722',
    kind: 'marketplace',
    cabinet: 'https://hub.kasta.ua',
  },
  woocommerce: { label: 'Woo', shortLabel: 'Сайт', color: '#7F54B3', kind: 'site' },
  magento: { label: 'Magento', shortLabel: 'Magento', color: '#EE672F', kind: 'site' },
  horoshop: { label: 'Horoshop', shortLabel: 'Horoshop', color: '#2BAE66', kind: 'site' },
  manual: { label: 'Мій магазин', shortLabel: 'Свої', color: 'rgb(var(--lg-accent))', kind: 'own' },
} as const satisfies Record<string, MarketplaceRecord | OwnRecord>
export type ChannelKey = keyof typeof CHANNELS
export const CHANNEL_KEYS = Object.keys(CHANNELS) as ChannelKey[]
export type MarketKey = {
  [Key in ChannelKey]: (typeof CHANNELS)[Key]['kind'] extends 'marketplace' ? Key : never
}[ChannelKey]
/** What a shop can be connected to. */
export type ConnectedKey = Exclude<ChannelKey, 'manual'>

export const CONNECTED_KEYS = CHANNEL_KEYS.filter((key): key is ConnectedKey => key !== 'manual')
/** Else only the seller himself sells there: at his counter, by his catalogue. */
export const hasMarketplace = (shop: Readonly<Record<`has_${ConnectedKey}`, boolean>>) =>
  CONNECTED_KEYS.some((key) => shop[`has_${key}`])

export const ROUTE_MARKETPLACES: readonly (ChannelKey | 'all')[] = [...CHANNEL_KEYS, 'all']

export const isChannel = (key: unknown): key is ChannelKey => typeof key === 'string' && Object.hasOwn(CHANNELS, key)
/** Sales at the counter and from sites without a channel of their own are the seller's own. */
export const channelOf = (marketplace: string): ChannelKey => (isChannel(marketplace) ? marketplace : 'manual')

/** Where orders come from as well, though there is nothing to switch to. */
const OTHER_SOURCES = {
  opencart: { label: 'OpenCart', color: '#0f8bc4', kind: 'site' },
  pos: { label: 'Каса', color: 'var(--text-2)', kind: 'own' },
} as const
/** Every marketplace that an order can name. */
export type SourceKey = ChannelKey | keyof typeof OTHER_SOURCES
const sourceOf = (key: string) => (isChannel(key) ? CHANNELS[key] : entryOf(OTHER_SOURCES, key))

export const isMarketplace = (key: string): key is MarketKey => sourceOf(key)?.kind === 'marketplace'
export const MARKET_KEYS = CHANNEL_KEYS.filter(isMarketplace)
/** Prom and Rozetka have automations of their own; all others share theirs. */
export const isOtherMarket = (key: string) => isMarketplace(key) && key !== 'prom' && key !== 'rozetka'
/** Sold without a marketplace, and so without its commission. What we don't know may well be one. */
export const isOwnSale = (key: string) => ['site', 'own'].includes(sourceOf(key)?.kind ?? '')
export const channelLabel = (key: string) => sourceOf(key)?.label ?? key
export const shortChannelLabel = (key: string) => (isChannel(key) ? CHANNELS[key].shortLabel : channelLabel(key))
export const channelColor = (key: string) => sourceOf(key)?.color ?? 'var(--text-2)'
/** How orders and documents name their channel. */
export const orderChannelLabel = (key: string) => (key === 'manual' ? 'Магазин' : channelLabel(key))
/** The list counts what it doesn't know as Prom's. */
export const listChannel = (key: string) => (sourceOf(key) ? key : 'prom')
