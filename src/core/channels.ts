import { sendEvent } from './events'
import { readJson, writeJson } from './storage'

/** Sales channels, in the order in which the settings offer them. */
export const CHANNELS = {
  prom: { label: 'Prom', color: 'var(--prom)' },
  rozetka: { label: 'Розетка', color: 'var(--rozetka)' },
  epicentr: { label: 'Епіцентр', color: '#e3000b' },
  kasta: { label: 'Kasta', color: '#ff5722' },
  woocommerce: { label: 'Woo', color: '#7F54B3' },
  magento: { label: 'Magento', color: '#EE672F' },
  horoshop: { label: 'Horoshop', color: '#2BAE66' },
  manual: { label: 'Мій магазин', color: 'var(--lg-accent-solid)' },
} as const
export type ChannelKey = keyof typeof CHANNELS
export const CHANNEL_KEYS = Object.keys(CHANNELS) as ChannelKey[]

export const isChannel = (key: unknown): key is ChannelKey => typeof key === 'string' && Object.hasOwn(CHANNELS, key)
export const channelLabel = (key: string) => (isChannel(key) ? CHANNELS[key].label : key)
export const channelColor = (key: string) => (isChannel(key) ? CHANNELS[key].color : 'var(--text-3)')

/** The names that alerts give to a marketplace. */
export const MARKETPLACE_NAMES: Record<string, string> = {
  prom: 'Prom',
  rozetka: 'Розетка',
  kasta: 'Kasta',
  epicentr: 'Епіцентр',
}

/** The channels that the user works with, in the order kept. */
export function getChannels(): ChannelKey[] {
  const stored = readJson('kordyx_channels')
  return Array.isArray(stored) && stored.length > 0 ? stored.filter(isChannel) : ['prom', 'rozetka']
}
export function setChannels(keys: ChannelKey[]) {
  writeJson('kordyx_channels', keys)
  sendEvent('channels-changed')
}
