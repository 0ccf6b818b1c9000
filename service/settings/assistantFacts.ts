import type { McpConnectionRecord } from '@/settings/records'
import { logAction } from '../core/actionLog'
import { later } from '../core/days'
import type { Common, Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { hashOf, randomCode } from '../core/secrets'
import { accountLines, lastDays } from '../finance/reportScope'
import { groupBy, sumLines } from '../finance/sums'
import { withListed } from '../stock/cardFacts'
import { visibleRows } from '../stock/stockFacts'
import { actAsProgram } from './keyFacts'

declare module '../core/facts' {
  interface CommonFacts {
    /** An assistant waits for somebody's consent; the `id` is the hash of the code in the address. */
    consentRequest: { id: string; client_name: string; until: string }
  }
}

/** The form of /outside on which a connected assistant reads; the browser returns there after the consent. */
export const READING_FORM = 'assistant-reads'
const CONSENT_MS = 10 * 60_000

export function askForConsent({ consentRequest }: Common, client_name: string, now: Date): string {
  for (const { id, until } of consentRequest.all()) if (Date.parse(until) < now.getTime()) consentRequest.remove(id)
  const code = randomCode()
  consentRequest.put({ id: hashOf(code), client_name, until: later(now, CONSENT_MS) })
  return code
}

export function waitingRequest(common: Common, code: string, now: Date) {
  const request = common.consentRequest.get(hashOf(code))
  if (request && Date.parse(request.until) >= now.getTime()) return request
  return refuse(404, 'Посилання застаріло або вже використане. Почніть підключення в асистенті ще раз')
}

export function connectAssistant(store: Store, label: string, at: string): McpConnectionRecord {
  logAction(store, 'access', `Підключено ШІ-асистента ${label}`.trim(), at)
  return store.mcpConnection.put({ id: store.mcpConnection.nextId(), label, created_at: at, last_used_at: null })
}

/** What an assistant learns of the account. Every such read is in the log. */
export function readAsAssistant(store: Store, connection: McpConnectionRecord, now: Date) {
  const at = now.toISOString()
  store.mcpConnection.put({ ...connection, last_used_at: at })
  actAsProgram(store, connection.label || 'ШІ-асистент')
  logAction(store, 'assistant', 'Запит ШІ-асистента: продажі за тиждень і що докупити', at)
  const sold = groupBy(accountLines({ store }, lastDays(7, now)), ({ shop_id }) => shop_id)
  const week = store.shop.all().map(({ id, name }) => {
    const { orders, revenue } = sumLines(sold.get(id) ?? [])
    return { shop: name, orders, revenue }
  })
  const soldOut = visibleRows(store).filter((row) => (withListed(row, row.qty) ?? 1) <= 0)
  return { week, sold_out: soldOut.map(({ id, name }) => ({ sku: id, name })) }
}
