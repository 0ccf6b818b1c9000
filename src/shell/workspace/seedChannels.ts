import { keptKey, userScopedKey } from '@/core/api/browserSession'
import { getChannels, setChannels } from '@/core/chosenChannels'
import type { ShopRecord } from '@/core/shop'
import { readJson, readText, writeText } from '@/core/storage'
import { CONNECTED_KEYS, type ConnectedKey, hasMarketplace } from '@/core/vocab/channels'

/** There from the start, unless the seller has begun without any: then each waits for a shop that has it. */
const AT_START: readonly ConnectedKey[] = ['prom', 'rozetka', 'epicentr']
const AWAITED = '0'
const addedKey = (channel: ConnectedKey) => `${channel}_autoadded` as const
function isAwaited(channel: ConnectedKey) {
  const added = readText(keptKey(addedKey(channel)))
  return added === AWAITED || !(added || AT_START.includes(channel))
}

/** A channel that some shop has is switched on once; who then switches it off keeps it off. */
export function seedChannelsFromShops(shops: readonly ShopRecord[]) {
  const has = (channel: ConnectedKey) => shops.some((shop) => shop[`has_${channel}`])
  const kept = keptKey('kordyx_channels')
  const isFirst = readText(kept) === null
  if (!isFirst && !Array.isArray(readJson(kept))) return
  if (!shops.some(hasMarketplace)) {
    const known = getChannels()
    if (known.includes('manual')) return
    // Also what he has worked with until now: it comes back with its shop.
    for (const channel of CONNECTED_KEYS)
      if (AT_START.includes(channel) || known.includes(channel)) writeText(userScopedKey(addedKey(channel)), AWAITED)
    return setChannels(['manual'])
  }
  const channels = getChannels()
  const known = channels.length
  if (isFirst && has('epicentr')) channels.push('epicentr')
  for (const channel of CONNECTED_KEYS) {
    if (!has(channel) || !isAwaited(channel)) continue
    writeText(userScopedKey(addedKey(channel)), '1')
    if (!channels.includes(channel)) channels.push(channel)
  }
  if (isFirst || channels.length > known) setChannels(channels)
}
