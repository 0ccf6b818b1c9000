import { keptKey, userScopedKey } from '@/core/api/browserSession'
import { getChannels, setChannels } from '@/core/chosenChannels'
import type { ShopRecord } from '@/core/shop'
import { readJson, readText, writeText } from '@/core/storage'
import { type ChannelKey, CONNECTED_KEYS, type ConnectedKey } from '@/core/vocab/channels'

/** Prom and Rozetka are there from the start, and Epicentr where a shop had it by then. */
const ADDED_LATER = CONNECTED_KEYS.filter((key) => key !== 'prom' && key !== 'rozetka' && key !== 'epicentr')

export const hasChannel = (shop: ShopRecord) => CONNECTED_KEYS.some((key) => shop[`has_${key}`])

/** A channel that some shop has is switched on once; who then switches it off keeps it off. */
export function seedChannelsFromShops(shops: readonly ShopRecord[]) {
  const has = (channel: ConnectedKey) => shops.some((shop) => shop[`has_${channel}`])
  const kept = keptKey('kordyx_channels')
  const isFirst = readText(kept) === null
  if (!isFirst && !Array.isArray(readJson(kept))) return
  const channels: ChannelKey[] = isFirst ? ['prom', 'rozetka'] : getChannels()
  const known = channels.length
  if (isFirst && has('epicentr')) channels.push('epicentr')
  for (const channel of ADDED_LATER) {
    if (!has(channel) || readText(keptKey(`${channel}_autoadded`))) continue
    writeText(userScopedKey(`${channel}_autoadded`), '1')
    if (!channels.includes(channel)) channels.push(channel)
  }
  if (isFirst || channels.length > known) setChannels(channels)
}
