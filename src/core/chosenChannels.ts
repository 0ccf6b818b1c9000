import { useSyncExternalStore } from 'react'
import { keptKey, userScopedKey } from './api/browserSession'
import { onEvent, sendEvent } from './events'
import { readJson, writeJson } from './storage'
import { type ChannelKey, isChannel } from './vocab/channels'

/** The channels that the user works with, in the order kept. */
export function getChannels(): ChannelKey[] {
  const stored = readJson(keptKey('kordyx_channels'))
  return Array.isArray(stored) && stored.length > 0 ? stored.filter(isChannel) : ['prom', 'rozetka']
}
export function setChannels(keys: ChannelKey[]) {
  // The next account in this browser sells elsewhere.
  writeJson(userScopedKey('kordyx_channels'), keys)
  sendEvent('channels-changed')
}

/** Where an order of this marketplace is found: among all, when the user has no list of its own for it. */
export const orderListOf = (marketplace: string): ChannelKey | 'all' =>
  getChannels().find((key) => key === marketplace) ?? 'all'

const listen = (changed: () => void) => onEvent('channels-changed', changed)
export function useChannels(): ChannelKey[] {
  // Compared as text: the list is another one each time that it is read.
  useSyncExternalStore(listen, () => getChannels().join())
  return getChannels()
}
