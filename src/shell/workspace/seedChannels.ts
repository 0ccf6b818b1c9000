import { keptKey, userScopedKey } from '@/core/api/browserSession'
import { getChannels, setChannels } from '@/core/chosenChannels'
import type { ShopRecord } from '@/core/shop'
import { readJson, readText, writeText } from '@/core/storage'
import { CONNECTED_KEYS, type ConnectedKey } from '@/core/vocab/channels'

/** In the list of browsers that know no other yet: there they were never added. */
const AT_START: readonly ConnectedKey[] = ['prom', 'rozetka', 'epicentr']
const AWAITED = '0'
const addedKey = (channel: ConnectedKey) => `${channel}_autoadded` as const
function isAwaited(channel: ConnectedKey) {
  const added = readText(keptKey(addedKey(channel)))
  return added === AWAITED || !(added || AT_START.includes(channel))
}

/**
 * A channel that some shop has is switched on once; who then switches it off keeps it off. The list begins with two at least:
 * a single marketplace alone would have no «Усі» beside it, where the seller finds his own orders.
 */
export function seedChannelsFromShops(shops: readonly ShopRecord[]) {
  const connected = CONNECTED_KEYS.filter((channel) => shops.some((shop) => shop[`has_${channel}`]))
  const kept = keptKey('kordyx_channels')
  const isFirst = readText(kept) === null
  if (!isFirst && !Array.isArray(readJson(kept))) return
  const known = getChannels()
  const isAlone = connected.length === 0
  if (isAlone && known.includes('manual')) return
  // Also what he has worked with until now: it comes back with its shop.
  for (const channel of CONNECTED_KEYS)
    if (isFirst || (isAlone && (AT_START.includes(channel) || known.includes(channel))))
      writeText(userScopedKey(addedKey(channel)), AWAITED)
  if (isAlone) return setChannels(['manual'])
  const awaited = connected.filter(isAwaited)
  for (const channel of awaited) writeText(userScopedKey(addedKey(channel)), '1')
  if (isFirst) {
    setChannels(connected)
    // The open page turns to one that the account has before the others stand beside it; it may not listen yet.
    return queueMicrotask(() => setChannels([...new Set([...connected, ...known])]))
  }
  const added = awaited.filter((channel) => !known.includes(channel))
  if (added.length > 0) setChannels([...known, ...added])
}
