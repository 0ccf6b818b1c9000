/**
 * Describes the records the console works with: an account, its profit, sessions, activity and AI
 * use, and the full metrics report. They are types alone, with nothing checked at run time. The
 * account record is the shared one: list filters, cells and account actions take it whole, and the
 * report picks a few of its fields.
 */
export interface AdminUserRecord {
  id: number
  email: string
  full_name: string
  phone: string
  is_superadmin: boolean
  is_internal: boolean
  /** The owner whose team this account belongs to. */
  parent_user_id: number | null
  shops_count: number
  orders_count: number
  orders_30d: number
  revenue_30d: number
  ai_cost_30d: number
  created_at: string
  last_seen_at: string | null
  last_login_at: string | null
  signup_src: string
  /**
   * May be 0, so check it before dividing by it.
   */
  account_days: number
  active_days: number
  app_platforms: string[]
  dead_tokens: { mkt: string; shop: string; since?: string }[]
  clerk_id?: string
  admin_note: string
  /** Not empty while the account is blocked. */
  admin_block_note: string
  admin_blocked_at: string | null
}

export interface AdminMetricsRecord {
  total_users: number
  signups_week: number
  signups_today: number
}

/**
 * Kept apart from the account record and absent for some accounts, so look it up with a fallback.
 */
export interface AdminUserProfitRecord {
  profit: number
  margin_pct: number
  /**
   * Null means the share is unknown; the table then shows the margin without a caveat.
   */
  coverage_pct: number | null
}
/**
 * Keyed by user id. JavaScript turns a numeric id into the string key, so `profit[user.id]` works.
 */
export type ProfitByUser = Record<string, AdminUserProfitRecord>

export interface UserSessionRecord {
  id: number
  device: string
  user_agent: string
  browser?: string
  os?: string
  ip: string
  requests_count: number
  started_at: string
  last_seen_at: string
}

export interface UserActivityEvent {
  id: string
  type: string
  details: string
  created_at: string
}

export interface AiCostRecord {
  total_cost_usd: number
  /**
   * Feature name to its cost in dollars.
   */
  by_feature: Record<string, number>
  events_count: number
}

export interface AiUsageEvent {
  id: number
  created_at: string
  feature: string
  success: boolean
  model: string
  /**
   * Null or missing differs from 0: a zero is shown, an absent count is skipped.
   */
  input_tokens?: number | null
  output_tokens?: number | null
  n_images: number
  error: string
  cost_usd: number
}

export interface UserMetricsReport {
  user: Pick<AdminUserRecord, 'id' | 'email' | 'full_name' | 'phone' | 'last_login_at'>
  shops_count: number
  business: {
    revenue_uah: number
    profit_uah: number
    orders_count: number
    products_count: number
    stock_value_uah: number
    stock_value_retail_uah: number
    commission_uah: number
  }
  activity: {
    sessions_count: number
    total_time_minutes: number
    avg_session_minutes: number
    first_login_at: string | null
  }
  /**
   * Covers the chosen period, like `business`, while `monthly` spans all time.
   */
  ai_usage: {
    total_cost_usd: number
    total_count: number
    breakdown: { feature: string; count: number; cost_usd: number }[]
    recent_questions: { question: string; created_at: string }[]
  }
  daily: { date: string; revenue: number; ai_cost_usd: number }[]
  monthly: { month: string; revenue: number; orders: number; ai_cost_usd: number }[]
}
