// What the server answers to the sections of the settings.
import type { MemberPermissions } from '@/core/session'

export interface DeviceSessionRecord {
  /**
   * May be a number or a string, so compare it without converting; `removeDevices` puts it into
   * the path as it is.
   */
  id: string | number
  /** "mobile", "tablet", or anything else for a computer. */
  device: string
  label?: string
  browser?: string
  os?: string
  user_agent: string
  country?: string
  ip: string
  ip_count: number
  started_at: string
  last_seen_at: string
  /** The device that asks: another one may have the same browser. */
  is_current?: boolean
}

/**
 * Also the base of the body that creates a member: the contract takes this type without `id` and
 * adds a password.
 */
export interface TeamMemberRecord {
  id: number
  email: string
  full_name: string
  permissions?: MemberPermissions
}

export const API_KEY_PREFIX = 'kxa_'

export interface ApiKeyRecord {
  id: number
  name: string
  /** The key's beginning, to tell keys apart. */
  prefix: string
  scopes: 'read' | 'write'
  created_at: string
  /**
   * Null is a normal value here, so test it before formatting it as a time.
   */
  last_used_at: string | null
}

export interface OneCChoices {
  stock_enabled: boolean
  only_existing: boolean
  orders_enabled: boolean
  cost_price_type: string | null
}
/**
 * Reading gives the choices together with the exchange's state, but only the inherited
 * `OneCChoices` fields can be posted back, and any subset of them will do.
 */
export interface OneCExchangeSettings extends OneCChoices {
  url: string
  price_types: { id: string; name: string }[]
  log: { at: string; ok: boolean; text: string }[]
  orders_exported: number
  orders_in_1c: number
}

export interface McpConnectionRecord {
  id: number
  label: string
  created_at: string
  last_used_at: string | null
}
export interface OAuthRequestRecord {
  client_name: string
  redirect_host: string
}

/**
 * The payout button compares this with `balance.withdrawable`: 499 keeps it disabled, 500 lets it
 * work. The terms in ReferralSection.tsx spell out 500 ₴ by hand, so change both together.
 */
export const REFERRAL_MIN_PAYOUT = 500

export interface ReferralRecord {
  code: string
  link: string
  /**
   * The readers fall back to an empty string when this is null, so keep that guard wherever it is
   * compared.
   */
  payout_card: string
  stats: { referred: number; paying: number; earned: number }
  /**
   * `withdrawable` decides whether a payout can be ordered; `available` and `pending` are only
   * displayed.
   */
  balance: { available: number; pending: number; withdrawable: number }
}

export interface ActionLogEntry {
  id: number
  entity: string
  summary: string
  actor: string
  ts: string
}
export interface ActionLogActor {
  id: number
  name: string
  owner: boolean
}
export interface ActionLog {
  items: ActionLogEntry[]
  actors: ActionLogActor[]
}
