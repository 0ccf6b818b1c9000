import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type {
  ApiKeyRecord,
  McpConnectionRecord,
  OAuthRequestRecord,
  OneCChoices,
  OneCExchangeSettings,
} from '../records'

const KEYS = '/api/api-keys'
const EXCHANGE = '/api/1c/settings'
const CONNECTIONS = '/api/mcp/connections'

export const useApiKeys = () => useRead<{ items: ApiKeyRecord[]; base_url?: string }>(KEYS)
/** The whole key is in this answer alone, and goes into no cache. */
export const createApiKey = (name: string, scopes: ApiKeyRecord['scopes']) =>
  sendJson<ApiKeyRecord & { key: string }>('POST', KEYS, { name, scopes }).finally(() => void refreshKeys(KEYS))
export const revokeApiKey = (id: number) => sendJson('DELETE', `${KEYS}/${id}`).finally(() => refreshKeys(KEYS))

export const useExchange = () => useRead<OneCExchangeSettings>(EXCHANGE)
export async function changeExchange(change: Partial<OneCChoices>) {
  await setRead(EXCHANGE, await sendJson<OneCExchangeSettings>('POST', EXCHANGE, change))
}

export const useConnections = () => useRead<{ url?: string; items: McpConnectionRecord[] }>(CONNECTIONS)
export const createPersonalKey = () =>
  sendJson<{ key: string }>('POST', '/api/mcp/personal-key').finally(() => void refreshKeys(CONNECTIONS))
export const disconnectAssistant = (id: number) =>
  sendJson('DELETE', `${CONNECTIONS}/${id}`).finally(() => refreshKeys(CONNECTIONS))

export const useConsentRequest = (req: string) =>
  useRead<OAuthRequestRecord>(`/api/oauth/request/${encodeURIComponent(req)}`, {
    revalidateOnFocus: false,
    revalidateOnReconnect: false,
  })
export const answerConsent = (req: string, deny: boolean) =>
  sendJson<{ redirect?: string }>('POST', '/api/oauth/approve', { req, deny })
