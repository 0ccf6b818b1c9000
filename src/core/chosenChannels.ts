import { useSyncExternalStore } from 'react'
import { onEvent, sendEvent } from './events'
import { readJson, writeJson } from './storage'
import { type ChannelKey, isChannel } from './vocab/channels'

/** The channels that the user works with, in the order kept. */
export function getChannels(): ChannelKey[] {
  const stored = readJson('kordyx_channels')
  return Array.isArray(stored) && stored.length > 0 ? stored.filter(isChannel) : ['prom', 'rozetka']
}
export function setChannels(keys: ChannelKey[]) {
  writeJson('kordyx_channels', keys)
  sendEvent('channels-changed')
}

const listen = (changed: () => void) => onEvent('channels-changed', changed)
export function useChannels(): ChannelKey[] {
  // Compared as text: the list is another one each time that it is read.
  useSyncExternalStore(listen, () => getChannels().join())
  return getChannels()
}
