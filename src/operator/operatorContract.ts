/*
 * Tells the typed API layer what the operator's endpoints take and return, and what stands in for
 * fields that an answer leaves out. The types join the shared `Contract` by module augmentation
 * and vanish at run time, while `declareGaps` registers the defaults when the module is loaded. A
 * new endpoint therefore needs its type in the first half, and an entry in the second if its
 * answer can have holes.
 */
import { declareGaps, type Gaps, orNull } from '@/core/api/contract'
import type {
  AdminMetricsRecord,
  AdminUserProfitRecord,
  AdminUserRecord,
  AiCostRecord,
  AiUsageEvent,
  ProfitByUser,
  UserActivityEvent,
  UserMetricsReport,
  UserSessionRecord,
} from './adminUser'
import type {
  AssistantAccountRecord,
  AssistantChats,
  AssistantConversationRecord,
  AssistantFunnel,
  AssistantUserRecord,
} from './mascotRecords'
import type {
  AuditLogEntry,
  LeadLists,
  ModerationLists,
  ReferralPayoutRecord,
  ServiceBalanceRecord,
  SignupLeadRecord,
  ViberNumberRecord,
} from './panelRecords'
import type { SupportClientRecord, SupportPage, SupportTemplate, SupportThreads } from './supportThread'

/**
 * The body for both creating and replacing a template. The id is left out because a new template
 * has none yet and a replaced one carries it in the path.
 */
type TemplateFields = Omit<SupportTemplate, 'id'>

/**
 * Declaration merging adds these entries to the `Contract` of the core module instead of replacing
 * it. The module name must stay the same as the import path above, or the entries would land in
 * another interface.
 */
declare module '@/core/api/contract' {
  // Each key is the method and the path pattern in one string, and the keys of `declareGaps`
  // repeat it letter for letter. An entry names only the parts that the endpoint has, out of
  // `query`, `body` and `answer`; plain `object` names none of them, as for unblocking or deleting
  // a user.
  interface Contract {
    'GET /api/admin/metrics': { answer: AdminMetricsRecord }
    'GET /api/admin/users': { answer: { users: AdminUserRecord[] } }
    'GET /api/admin/users-profit': { answer: { profit: ProfitByUser } }
    'PATCH /api/admin/users/:id': { body: { is_internal: boolean } }
    'PATCH /api/admin/users/:id/note': { body: { admin_note: string } }
    'POST /api/admin/users/:id/block': { body: { note: string } }
    'POST /api/admin/users/:id/unblock': object
    'POST /api/admin/users/:id/impersonate': { answer: { token: string; user_email: string } }
    'DELETE /api/admin/users/:id': object

    'GET /api/admin/users/:id/activity': {
      /**
       * Required, so each caller has to say how many events it wants; the messages of a support
       * thread leave their limit optional.
       */
      query: { limit: number }
      answer: { user: { id: number; email: string }; events: UserActivityEvent[] }
    }
    'GET /api/admin/users/:id/ai-cost': { query: { days: number }; answer: AiCostRecord }
    'GET /api/admin/users/:id/ai-events': {
      query: { days: number; limit: number }
      answer: { count: number; items: AiUsageEvent[] }
    }
    'GET /api/admin/users/:id/billing-metrics': { query: { period_days: number }; answer: UserMetricsReport }
    'GET /api/admin/users/:id/sessions': { query: { limit: number }; answer: { sessions: UserSessionRecord[] } }

    'GET /api/admin/balances': { answer: ServiceBalanceRecord[] }
    'PUT /api/admin/balances/:provider': { body: { topup_usd: number; topup_at?: string; threshold_usd?: number } }
    'GET /api/admin/signup-leads': { answer: LeadLists }
    'PATCH /api/admin/leads/:kind/:id': { body: { admin_note?: string; called?: boolean } }
    'GET /api/admin/audit-log': { query: { limit: number }; answer: { events: AuditLogEntry[] } }
    'GET /api/admin/referral/payouts': { answer: ReferralPayoutRecord[] | { payouts?: ReferralPayoutRecord[] } }
    'POST /api/admin/referral/payouts/:id/pay': object
    'POST /api/admin/referral/payouts/:id/reject': object
    'GET /api/viber-number/admin/numbers': { answer: { numbers: ViberNumberRecord[]; master_ready: boolean } }
    'POST /api/viber-number/admin/numbers/:id/activate': { answer: { warning?: string } }
    'POST /api/viber-number/admin/numbers/:id/off': { answer: { warning?: string } }
    'GET /api/admin/ads/moderation': { answer: ModerationLists }
    'POST /api/admin/ads/projects/:id/moderation': { body: { verdict: string; note: string } }

    'GET /api/admin/support/threads': { answer: SupportThreads }
    'GET /api/admin/support/threads/:id/messages': {
      /**
       * Both may be left out. `has_more` in the answer falls back to false, so a reader that pages
       * back by it stops when the server doesn't say.
       */
      query: { before_id?: number; limit?: number }
      answer: SupportPage
    }
    'POST /api/admin/support/threads/:id/messages': { body: { text: string } }
    'PUT /api/admin/support/threads/:id/tags': { body: { tags: string[] } }
    'PUT /api/admin/support/threads/:id/owner': { body: { email: string } }
    'PATCH /api/admin/support/messages/:id': { body: { text: string }; answer: { edited_tg?: boolean } }
    'POST /api/admin/support/drafts/:id/dismiss': object
    'GET /api/admin/support/templates': { answer: { items: SupportTemplate[] } }
    'POST /api/admin/support/templates': { body: TemplateFields }
    'PUT /api/admin/support/templates/:id': { body: TemplateFields }
    'DELETE /api/admin/support/templates/:id': object

    'GET /api/onboarding/admin/chats': {
      query: { days: number; status?: string; q?: string }
      answer: AssistantChats
    }
    'GET /api/onboarding/admin/accounts': { query: { days: number }; answer: { items: AssistantAccountRecord[] } }
    'GET /api/onboarding/admin/funnel': { query: { days: number }; answer: AssistantFunnel }
    'GET /api/onboarding/admin/user/:id': { answer: AssistantUserRecord }
    'POST /api/onboarding/admin/say': { body: { user_id: number; text: string; mode: 'bubble' | 'chat' } }
  }
}

/**
 * Defaults for one account in the list. Counts and sums fall back to 0 and texts to `''`, so they
 * can be added up or shown without a check. Dates fall back to `null`, which keeps "never" apart
 * from a real moment, and code that reads them still has to test for it.
 */
const USER: Gaps<AdminUserRecord> = {
  full_name: '',
  phone: '',
  is_superadmin: false,
  is_internal: false,
  parent_user_id: null,
  shops_count: 0,
  orders_count: 0,
  orders_30d: 0,
  revenue_30d: 0,
  ai_cost_30d: 0,
  last_seen_at: null,
  last_login_at: null,
  signup_src: '',
  account_days: 0,
  active_days: 0,
  app_platforms: [],
  dead_tokens: [{ shop: '' }],
  admin_note: '',
  admin_block_note: '',
  admin_blocked_at: null,
}
/**
 * Typed as the whole record rather than as `Gaps`, so a required field added to the record must
 * get a value here too. Coverage falls back to `null` and not to 0, which keeps an unknown share
 * apart from a share of nothing.
 */
const PROFIT: AdminUserProfitRecord = { profit: 0, margin_pct: 0, coverage_pct: null }
/**
 * `satisfies` checks the fields against the record but keeps the literal's own type. That lets it
 * be spread into two different answers, the list of threads and the user of a single thread, each
 * of which adds fields of its own.
 */
const PERSON = { email: '', full_name: '', phone: '', anon: false, tags: [] } satisfies Gaps<SupportClientRecord>
/**
 * Shared by the four lead lists, so a lead has the same defaults whichever list it comes in.
 */
const LEAD: Gaps<SignupLeadRecord> = { name: '', phone: '', source: '', admin_note: '' }
/**
 * Used for the list of talks and for the chats in a user's card, so the components that show an
 * exchange can treat both alike.
 */
const TALK: Gaps<AssistantConversationRecord> = {
  user_id: null,
  name: '',
  email: '',
  // Worked out from the record itself, because a user's card may give the time as `at`. A record
  // with only `at: '10:05'` gets `'10:05'`, and one with neither gets `''`, so code that compares
  // or formats `created_at` meets a string.
  created_at: ({ at }) => at ?? '',
  question: '',
  answer: '',
  status: '',
  tools: '',
  page: '',
}

declareGaps({
  'GET /api/admin/users': { users: [USER] },
  'GET /api/admin/users-profit': {
    // Of the accounts that are there: the others have no profit.
    profit: ({ profit }) => Object.fromEntries(Object.keys(profit ?? {}).map((id) => [id, PROFIT])),
  },
  'GET /api/admin/users/:id/activity': { events: [{ details: '' }] },
  'GET /api/admin/users/:id/ai-cost': { total_cost_usd: 0, by_feature: {}, events_count: 0 },
  'GET /api/admin/users/:id/ai-events': {
    count: 0,
    items: [{ model: '', input_tokens: null, output_tokens: null, n_images: 0, error: '', cost_usd: 0 }],
  },
  'GET /api/admin/users/:id/billing-metrics': {
    user: { full_name: '', phone: '', last_login_at: null },
    shops_count: 0,
    business: {
      revenue_uah: 0,
      profit_uah: 0,
      orders_count: 0,
      products_count: 0,
      stock_value_uah: 0,
      stock_value_retail_uah: 0,
      commission_uah: 0,
    },
    activity: { sessions_count: 0, total_time_minutes: 0, avg_session_minutes: 0, first_login_at: null },
    ai_usage: { total_cost_usd: 0, total_count: 0, breakdown: [], recent_questions: [] },
    daily: [],
    monthly: [],
  },
  'GET /api/admin/users/:id/sessions': { sessions: [{ device: '', user_agent: '', ip: '', requests_count: 0 }] },
  'GET /api/admin/balances': [
    {
      status: 'unknown',
      remaining_usd: null,
      days_left: null,
      burn_7d_usd: 0,
      spent_7d_usd: 0,
      spent_30d_usd: 0,
      mode: '',
      topup_usd: 0,
      threshold_usd: 10,
    },
  ],
  'GET /api/admin/signup-leads': {
    callback: [LEAD],
    stuck: [LEAD],
    contact: [LEAD],
    leads: [LEAD],
    todo_callback: 0,
    todo_stuck: 0,
    todo_contact: 0,
    todo_signup: 0,
  },
  'GET /api/admin/audit-log': { events: [] },
  'GET /api/viber-number/admin/numbers': { numbers: [{ email: '', shop_name: '' }], master_ready: false },
  'GET /api/admin/ads/moderation': { items: [{ sku: '', reasons: [] }], blocked: [] },
  'GET /api/admin/support/threads': {
    threads: [{ ...PERSON, last_direction: '', last_text: '', last_at: '', unread: 0 }],
    unread_total: 0,
  },
  'GET /api/admin/support/threads/:id/messages': {
    messages: [{ text: '', attachment: null }],
    has_more: false,
    user: { ...PERSON, name: '', owner_user_id: 0, telegram_linked: false, is_superadmin: false },
    draft: orNull({ text: '' }),
  },
  'GET /api/admin/support/templates': { items: [] },
  'GET /api/onboarding/admin/chats': { total: 0, users: 0, by_status: { fallback: 0, escalate: 0 }, items: [TALK] },
  'GET /api/onboarding/admin/accounts': {
    items: [{ name: '', email: '', current: null, done: 0, skipped: 0, tour: '', questions: 0, events: 0 }],
  },
  'GET /api/onboarding/admin/funnel': {
    users: 0,
    finished: 0,
    callbacks: 0,
    asked: 0,
    hidden: 0,
    devices: { mobile: 0 },
    steps: [],
  },
  'GET /api/onboarding/admin/user/:id': {
    user: { name: '', email: '', phone: '', status: '' },
    state: {
      steps: [],
      current: null,
      eligible: false,
      answers: { has_shop: '', mode: '' },
      tour: '',
      hidden: false,
      context: { orders: 0, products: 0 },
    },
    tips: { date: '', items: [] },
    tips_off: {},
    callbacks: [],
    chats: [TALK],
    events: [{ step: '', action: '', device: '' }],
  },
})
