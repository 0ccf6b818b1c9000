import { refreshKeys } from '@/core/api/reads'
import { AUDIT_PATH, adminRequest, useAdminRead } from '../consoleData'
import type {
  AuditLogEntry,
  LeadKind,
  LeadLists,
  ModerationLists,
  ReferralPayoutRecord,
  ServiceBalanceRecord,
  ViberNumberRecord,
} from '../panelRecords'

const BALANCES = '/api/admin/balances'
const LEADS = '/api/admin/signup-leads'
const PAYOUTS = '/api/admin/referral/payouts'
const VIBER_NUMBERS = '/api/viber-number/admin/numbers'
const MODERATION = '/api/admin/ads/moderation'

type Id = number | string

export const useBalances = () => useAdminRead<ServiceBalanceRecord[]>(BALANCES, 300)
export const saveTopUp = (provider: string, topUp: { topup_usd: number; topup_at?: string; threshold_usd?: number }) =>
  adminRequest(`${BALANCES}/${encodeURIComponent(provider)}`, 'PUT', topUp, BALANCES)

export const useLeads = () => useAdminRead<LeadLists>(LEADS, 60)
export const changeLead = (kind: LeadKind, id: Id, change: { admin_note: string } | { called: boolean }) =>
  adminRequest(`/api/admin/leads/${kind}/${id}`, 'PATCH', change, LEADS)

export const useAuditLog = () => useAdminRead<{ events: AuditLogEntry[] }>(`${AUDIT_PATH}?limit=30`, 30)

export const usePayouts = () => useAdminRead<ReferralPayoutRecord[] | { payouts?: ReferralPayoutRecord[] }>(PAYOUTS, 30)
/** After a refusal too the list is read again: somebody else may have decided first. */
export const decidePayout = (id: Id, decision: 'pay' | 'reject') =>
  adminRequest(`${PAYOUTS}/${id}/${decision}`, 'POST').finally(() => refreshKeys(PAYOUTS))

export const useViberNumbers = () =>
  useAdminRead<{ numbers: ViberNumberRecord[]; master_ready?: boolean }>(VIBER_NUMBERS, 60)
export const recordViberStep = (id: Id, step: 'activate' | 'off') =>
  adminRequest<{ warning?: string } | null>(`${VIBER_NUMBERS}/${id}/${step}`, 'POST').finally(() =>
    refreshKeys(VIBER_NUMBERS),
  )

export const useModeration = (isOpen: boolean) => useAdminRead<ModerationLists>(isOpen ? MODERATION : null, 60)
export const giveVerdict = (id: Id, verdict: string, note: string) =>
  adminRequest(`/api/admin/ads/projects/${id}/moderation`, 'POST', { verdict, note }, MODERATION)
