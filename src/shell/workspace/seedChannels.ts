import { getChannels, setChannels } from '@/core/chosenChannels'
import type { ShopRecord } from '@/core/shop'
import { readJson, readText, writeText } from '@/core/storage'
import type { ChannelKey } from '@/core/vocab/channels'

const ADDED_LATER = ['kasta', 'woocommerce', 'magento', 'horoshop'] as const

/** A channel that some shop has is switched on once; who then switches it off keeps it off. */
export function seedChannelsFromShops(shops: readonly ShopRecord[]) {
  const has = (channel: 'epicentr' | (typeof ADDED_LATER)[number]) => shops.some((shop) => shop[`has_${channel}`])
  const isFirst = readText('kordyx_channels') === null
  if (!isFirst && !Array.isArray(readJson('kordyx_channels'))) return
  const channels: ChannelKey[] = isFirst ? ['prom', 'rozetka'] : getChannels()
  const known = channels.length
  if (isFirst && has('epicentr')) channels.push('epicentr')
  for (const channel of ADDED_LATER) {
    if (!has(channel) || readText(`${channel}_autoadded`)) continue
    writeText(`${channel}_autoadded`, '1')
    if (!channels.includes(channel)) channels.push(channel)
  }
  if (isFirst || channels.length > known) setChannels(channels)
}
