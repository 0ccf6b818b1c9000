/*
 * Keeps the operator panels' reads and writes in one place, each tied to the path of its list.
 * Reads go through useAdminRead; writes are requests given to adminWrite along with the path of
 * the list they affect. Most writes send their change directly, but saveTopUp first compares its
 * threshold with a fresh read.
 */
import { at } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { readOnce, sendJson } from '@/core/api/requests'
import { readBefore } from '@/core/seen'
import { overKnown } from '@/ui_kit/saveForm'
import { AUDIT_PATH, adminWrite, useAdminRead } from '../consoleData'
import type { LeadKind, LeadLists, ServiceBalanceRecord } from '../panelRecords'

const BALANCES = '/api/admin/balances'
const LEADS = '/api/admin/signup-leads'
const PAYOUTS = '/api/admin/referral/payouts'
const VIBER_NUMBERS = '/api/viber-number/admin/numbers'
const MODERATION = '/api/admin/ads/moderation'

type Id = number | string

export const useBalances = () => useAdminRead(BALANCES, 300)

interface TopUp {
  topup_usd: number
  topup_at?: string
  /** Without it the service keeps its own. */
  threshold_usd?: number
}
export const THRESHOLD = 'Попереджати, коли менше ніж, $'
/**
 * Only an absent threshold becomes 10; a stored 0 stays 0. The form and saveTopUp share this
 * default, so an untouched field compares equal to a record that has none.
 */
export const thresholdOf = ({ threshold_usd }: Pick<ServiceBalanceRecord, 'threshold_usd'>) => threshold_usd ?? 10

/** `opened` is the balance that the form began with: a threshold that only a colleague has changed since stays. */
export async function saveTopUp(opened: ServiceBalanceRecord, topUp: TopUp) {
  const { provider } = opened
  // Brings the opened, typed and current thresholds to one shape, with the default filled in, so
  // that they can be compared.
  const limitOf = (balance: Parameters<typeof thresholdOf>[0]) => ({ threshold_usd: thresholdOf(balance) })
  async function latest() {
    // If the provider is no longer in the fresh list, the opened record stands in for the current
    // one.
    const now = (await readBefore(readOnce(BALANCES))).find((one) => one.provider === provider) ?? opened
    // Opened 10, typed 10 and now 25 gives 25, as the operator changed nothing; typed 40 over an
    // unchanged 10 gives 40.
    const form = { opened: limitOf(opened), typed: limitOf(topUp), names: { threshold_usd: THRESHOLD } }
    return overKnown(form, limitOf(now))
  }
  // Without a typed threshold there is nothing to compare, so the extra read is skipped. Otherwise
  // the result is spread last and replaces the typed value.
  const body = topUp.threshold_usd === undefined ? topUp : { ...topUp, ...(await latest()) }
  return adminWrite(sendJson('PUT', at('/api/admin/balances/:provider', { provider }), body), BALANCES)
}

export const useLeads = () => useAdminRead(LEADS, 60)
/**
 * Sign-up leads lie under the key leads; the other kinds lie under their own names.
 */
export const leadsOf = (lists: LeadLists, kind: LeadKind) => lists[kind === 'signup' ? 'leads' : kind]
/**
 * There is no request for a single note, so the whole set of lists is read again. A lead that has
 * left its list gives undefined.
 */
export const readLeadNote = async (kind: LeadKind, id: Id) =>
  leadsOf(await readOnce(LEADS), kind).find((lead) => lead.id === id)?.admin_note
export const changeLead = (kind: LeadKind, id: Id, change: { admin_note: string } | { called: boolean }) =>
  adminWrite(sendJson('PATCH', at('/api/admin/leads/:kind/:id', { kind, id }), change), LEADS)

export const useAuditLog = () => useAdminRead(at(AUDIT_PATH, { limit: 30 }), 30)

export const usePayouts = () => useAdminRead(PAYOUTS, 30)
export const rereadPayouts = () => rereadKeys(PAYOUTS)
/**
 * The decision is part of the path and there is no body; at fills in only the id.
 */
export const decidePayout = (id: Id, decision: 'pay' | 'reject') =>
  adminWrite(sendJson('POST', at(`/api/admin/referral/payouts/:id/${decision}`, { id })), PAYOUTS)

export const useViberNumbers = () => useAdminRead(VIBER_NUMBERS, 60)
export const recordViberStep = (id: Id, step: 'activate' | 'off') =>
  adminWrite(sendJson('POST', at(`/api/viber-number/admin/numbers/:id/${step}`, { id })), VIBER_NUMBERS)

/**
 * The path is null while the moderation view is closed, so there is no list to ask for until it
 * opens.
 */
export const useModeration = (isOpen: boolean) => useAdminRead(isOpen ? MODERATION : null, 60)
export const giveVerdict = (id: Id, verdict: string, note: string) =>
  adminWrite(sendJson('POST', at('/api/admin/ads/projects/:id/moderation', { id }), { verdict, note }), MODERATION)
