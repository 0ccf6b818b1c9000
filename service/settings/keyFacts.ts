import type { IncomingHttpHeaders } from 'node:http'
import type { ApiKeyRecord, McpConnectionRecord } from '@/settings/records'
import { actAs } from '../core/actionLog'
import { accountOf, type Store } from '../core/facts'
import { randomCode } from '../core/secrets'

// The keys themselves are public codes, of which only a hash is kept.
declare module '../core/facts' {
  interface Facts {
    apiKey: ApiKeyRecord
    mcpConnection: McpConnectionRecord
  }
}
declare module '../core/events' {
  interface Events {
    'apiKey.revoked': { key: number }
  }
}
declare module '../core/publicCodes' {
  interface PublicCodes {
    apiKey: number
    mcpKey: number
  }
}

export const newKey = (prefix: string) => `${prefix}${randomCode(30).replace(/[-_]/g, 'k')}`

export const sentKey = (headers: IncomingHttpHeaders): string =>
  headers.authorization?.replace(/^Bearer /i, '') ?? String(headers['x-api-key'] ?? '')

/** A program acts for the owner, and the log calls it by its own name. */
export const actAsProgram = (store: Store, name: string) =>
  actAs(store, { id: accountOf(store), full_name: name, email: '' })
