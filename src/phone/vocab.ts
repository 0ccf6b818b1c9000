import { entryOf } from '@/core/collections'
import { type ChannelKey, channelLabel } from '@/core/vocab/channels'
import type { Lifecycle } from '@/crm/customer'

export type Options<Key extends string = string> = readonly (readonly [key: Key, label: string])[]
export const labelIn = (options: Options, key: string) => options.find(([one]) => one === key)?.[1] ?? key

function marketplaceTheme(label: string, hue: string, [from, to]: [string, string], badgeText: string) {
  return { label, gradient: `linear-gradient(135deg, ${from}, ${to})`, badgeFill: `rgba(${hue}, 0.24)`, badgeText }
}
export const MARKETPLACE_THEMES = {
  prom: marketplaceTheme('Prom', '99, 102, 241', ['#4338a8', '#1d1a4d'], '#B4ABFF'),
  rozetka: marketplaceTheme('Розетка', '34, 197, 94', ['#17743f', '#0b3320'], '#6FDB8E'),
  kasta: marketplaceTheme('Kasta', '239, 68, 68', ['#a02f34', '#45131a'], '#FF9B96'),
  epicentr: marketplaceTheme('Епіцентр', '59, 130, 246', ['#1f56a8', '#0f2650'], '#93C2FF'),
  woocommerce: marketplaceTheme('Woo', '168, 85, 247', ['#5d3c84', '#291a3b'], '#D3B0F5'),
  magento: marketplaceTheme('Magento', '238, 103, 47', ['#9a431e', '#431d0d'], '#FFB08F'),
  horoshop: marketplaceTheme('Horoshop', '43, 174, 102', ['#1b6f55', '#0b3026'], '#7FE0BC'),
  manual: marketplaceTheme('Ручні', '245, 158, 11', ['#96590f', '#42260a'], '#FFC670'),
} satisfies Record<ChannelKey, unknown>
/** In the order of the swipes. */
export const MARKETPLACE_ORDER = Object.keys(MARKETPLACE_THEMES) as ChannelKey[]
export const marketplaceLabel = (key: string) =>
  key === 'all' ? 'Усі майданчики' : (entryOf(MARKETPLACE_THEMES, key)?.label ?? channelLabel(key))

interface Coloured {
  label: string
  colour: string
}

/** In place of the workspace's colours, which are too dark here. */
export const DELIVERY_COLOURS: Record<string, string> = {
  delivered: '#37D889',
  refused: '#FF6B6B',
  returned: '#FF6B6B',
}

export const CHANNEL_COLOURS: Record<string, string> = {
  prom: '#8385F6',
  rozetka: '#37D889',
  telegram: '#4DA6FF',
  olx: '#FFA53E',
  instagram: '#E1306C',
  viber: '#7360F2',
}

export const MOBILE_TASK_TABS = [
  ['open', 'Активні'],
  ['overdue', 'Прострочені'],
  ['today', 'Сьогодні'],
] as const
export type TaskView = (typeof MOBILE_TASK_TABS)[number][0]

export interface ChatFilter {
  channel: string | null
  isUnreadOnly: boolean
}
export const ALL_CHATS: ChatFilter = { channel: null, isUnreadOnly: false }

export const MOBILE_TASK_PRIORITIES = [
  ['low', 'Низький'],
  ['normal', 'Звичайний'],
  ['high', 'Високий'],
] as const

export const MOBILE_TASK_PRIORITY_BADGES: Record<string, Coloured> = {
  low: { label: 'Низький', colour: 'var(--kx-text2)' },
  high: { label: 'Високий', colour: '#FF6B6B' },
}

export const SEGMENT_COLOURS: Record<Lifecycle, string> = {
  new: '#8385F6',
  active: '#37D889',
  sleeping: '#FFC94D',
  lost: '#FF6B6B',
}

export const SALES_BUCKETS = [
  ['day', 'Дні'],
  ['week', 'Тижні'],
  ['month', 'Місяці'],
] as const
export type SalesBucket = (typeof SALES_BUCKETS)[number][0]
