/**
 * Describes the rows behind the operator's smaller panels: service balances, leads, the audit log,
 * referral payouts, Viber numbers and ad moderation. Optional and nullable fields mark what an
 * answer may lack; the operator's API contract gives some of them defaults, and the rest must be
 * checked where they are read. The one piece of logic decides whether a lead has converted.
 */
export interface ServiceBalanceRecord {
  provider: string
  title: string
  status: string
  remaining_usd?: number | null
  days_left?: number | null
  burn_7d_usd: number
  spent_7d_usd: number
  spent_30d_usd: number
  mode: string
  topup_usd?: number
  topup_at?: string
  threshold_usd?: number
  note?: string
  message?: string
  topup_url?: string
}

export type LeadKind = 'callback' | 'stuck' | 'contact' | 'signup'

export interface SignupLeadRecord {
  /**
   * May be a number or a string, so an id shouldn't be used for arithmetic or compared strictly
   * with a number.
   */
  id: number | string
  name: string | null
  phone: string | null
  email?: string
  message?: string
  source?: string
  utm_source?: string
  utm_campaign?: string
  utm_content?: string
  created_at: string
  call_at?: string
  called_at?: string | null
  admin_note?: string | null
  /** The account that the lead became. */
  user_id?: number | null
  /** The account that the lead came from. */
  account_id?: number
  /** A newcomer who was stuck has connected a shop or come back. */
  alive?: boolean
}
export type LeadLists = Record<'callback' | 'stuck' | 'contact' | 'leads', SignupLeadRecord[]> &
  Record<`todo_${LeadKind}`, number>
/**
 * `account_id` doesn't count, since it says where the lead came from. A `user_id` of `null` with
 * no `alive` gives false.
 */
export const isConverted = (lead: SignupLeadRecord) => Boolean(lead.user_id || lead.alive)

export interface AuditLogEntry {
  id: number
  created_at: string
  admin_email: string
  action: string
  target_email?: string
}

export interface ReferralPayoutRecord {
  id: number
  email: string
  amount_uah: number
  method: string
  card?: string
}

export interface ViberNumberRecord {
  id: number | string
  number: string
  email: string
  shop_id: number
  shop_name: string
  status: string
  needs_off: boolean
}

export interface ModerationItemRecord {
  id: number | string
  product_name?: string
  email: string
  user_id: number
  sku: string
  created_at: string
  landing?: { url: string; slug: string; published: boolean }
  verdict?: string
  source?: string
  category?: string
  /**
   * May be empty; the moderation panel shows just the first one.
   */
  reasons: string[]
  ai?: { verdict: string; confidence: number; reason: string }
}

export interface BlockedAdAttempt {
  id: number | string
  ts: string
  email: string
  user_id: number
  summary: string
}
export interface ModerationLists {
  items: ModerationItemRecord[]
  blocked: BlockedAdAttempt[]
}
