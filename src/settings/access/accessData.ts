/*
 * Gathers the reads and writes behind the access sections. Each write names the cached read it
 * affects, so lists and settings follow without their components reloading them.
 */
import { at } from '@/core/api/contract'
import { thenRefreshed, unlessStored } from '@/core/api/freshReads'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { having } from '@/core/merged'
import type { ApiKeyRecord, OneCChoices } from '../records'
import '../settingsContract'

const KEYS = '/api/api-keys'
const EXCHANGE = '/api/1c/settings'
const CONNECTIONS = '/api/mcp/connections'

export const useApiKeys = () => useRead(KEYS)
/** The whole key is in this answer alone, and goes into no cache. */
export const createApiKey = (name: string, scopes: ApiKeyRecord['scopes']) =>
  sendJson('POST', KEYS, { name, scopes }).finally(() => void refreshKeys(KEYS))
/**
 * Names the key list as the read to refresh after the deletion.
 */
export const revokeApiKey = (id: number) => thenRefreshed(sendJson('DELETE', at('/api/api-keys/:id', { id })), KEYS)

export const useExchange = () => useRead(EXCHANGE)
export async function changeExchange(chosen: Partial<OneCChoices>) {
  // If the handler throws on, the cache below keeps its old settings.
  await sendJson('POST', EXCHANGE, chosen).catch(unlessStored(EXCHANGE, having(chosen)))
  // Lays the chosen fields over the known settings; when none are known, nothing is made up.
  await setRead(EXCHANGE, (known) => known && { ...known, ...chosen })
}

export const useConnections = () => useRead(CONNECTIONS)
/**
 * Refreshes the connections after failure too, and the caller doesn't wait for it.
 */
export const createPersonalKey = () =>
  sendJson('POST', '/api/mcp/personal-key').finally(() => void refreshKeys(CONNECTIONS))
export const disconnectAssistant = (id: number) =>
  thenRefreshed(sendJson('DELETE', at('/api/mcp/connections/:id', { id })), CONNECTIONS)

/**
 * Returning to the tab or reconnecting doesn't read the request again.
 */
export const useConsentRequest = (req: string) =>
  useRead(at('/api/oauth/request/:id', { id: req }), {
    revalidateOnFocus: false,
    revalidateOnReconnect: false,
  })
export const answerConsent = (req: string, deny: boolean) => sendJson('POST', '/api/oauth/approve', { req, deny })
