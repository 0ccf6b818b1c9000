/*
 * Gives types to the requests the settings make and default values to the answers they read. The
 * types are added to the `Contract` interface of the shared API module, one key per method and
 * path, with record shapes taken from the neighbouring files. They vanish when the code is built,
 * whereas `declareGaps` is a real call that runs once, when this module is first loaded. That is
 * why data modules such as profileData.ts and referralData.ts import it for its effect alone, and
 * why such an import must not be dropped as unused.
 */
import { declareGaps, orNamed } from '@/core/api/contract'
import type { MemberPermissions } from '@/core/session'
import type { ChatTemplateDraft, ChatTemplateRecord, ViberFilters, ViberPreviewAnswer } from './chatTemplate'
import type { KnowledgeEntryRecord, KnowledgeFacts } from './knowledge'
import type {
  ActionLog,
  ApiKeyRecord,
  DeviceSessionRecord,
  McpConnectionRecord,
  OAuthRequestRecord,
  OneCChoices,
  OneCExchangeSettings,
  ReferralRecord,
  TeamMemberRecord,
} from './records'

/**
 * What `beginSecondFactor` resolves to. Both fields are optional, so whoever shows them has to
 * cope with either one being absent. The second factor is switched on by a later request that
 * carries a code.
 */
export interface SecondFactorSetup {
  secret?: string
  otpauth_url?: string
}

/**
 * TypeScript merges this into the existing interface, since both declarations name the same
 * module. A key has to match the call letter for letter, placeholder included: `DELETE
 * /api/me/sessions/:id` belongs to `at('/api/me/sessions/:id', { id })`. Entries state only what
 * they use of `query`, `body` and `answer`, and a plain `object` names none of them. Declaring a
 * key again elsewhere with a different type does not compile, so each endpoint should have one
 * home.
 */
declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/action-log': { query: { actor_id?: number }; answer: ActionLog }
    'GET /api/team': { answer: { items: TeamMemberRecord[] } }
    'POST /api/team': { body: Omit<TeamMemberRecord, 'id'> & { password: string } }
    /** Without a password the old one stays. */
    'PATCH /api/team/:id': { body: { permissions: MemberPermissions; password: string | undefined } }
    'DELETE /api/team/:id': object

    'GET /api/me/sessions': { answer: { sessions: DeviceSessionRecord[] } }
    'DELETE /api/me/sessions/:id': object
    /** With the picture, in a form. */
    'POST /api/profile/avatar': { answer: { url?: string } }
    'POST /api/auth/2fa/setup-init': { answer: SecondFactorSetup }
    'POST /api/auth/2fa/disable': { body: { password: string; code: string } }
    'POST /api/auth/callback-request': { body: { topic: string; name: string; phone: string } }

    'GET /api/api-keys': { answer: { items: ApiKeyRecord[]; base_url: string } }
    /** The whole key is in this answer alone. */
    'POST /api/api-keys': { body: Pick<ApiKeyRecord, 'name' | 'scopes'>; answer: ApiKeyRecord & { key: string } }
    'DELETE /api/api-keys/:id': object
    'GET /api/1c/settings': { answer: OneCExchangeSettings }
    'POST /api/1c/settings': { body: Partial<OneCChoices> }
    'GET /api/mcp/connections': { answer: { items: McpConnectionRecord[]; url: string } }
    'POST /api/mcp/personal-key': { answer: { key: string } }
    'DELETE /api/mcp/connections/:id': object
    'GET /api/oauth/request/:id': { answer: OAuthRequestRecord }
    'POST /api/oauth/approve': { body: { req: string; deny: boolean }; answer: { redirect?: string } }

    'GET /api/chat-templates': { answer: { items: ChatTemplateRecord[] } }
    'POST /api/chat-templates': { body: ChatTemplateDraft }
    'PATCH /api/chat-templates/:id': { body: ChatTemplateDraft }
    'DELETE /api/chat-templates/:id': object
    'POST /api/chat-templates/viber-presets': object
    'POST /api/chat-templates/viber-preview': { body: ViberFilters & { text: string }; answer: ViberPreviewAnswer }

    'GET /api/knowledge-base': { answer: { items: KnowledgeEntryRecord[] } }
    'POST /api/knowledge-base': { body: Pick<KnowledgeEntryRecord, 'title' | 'content' | 'sort_order'> }
    'PATCH /api/knowledge-base/:id': { body: { content?: string; enabled: boolean } }
    'DELETE /api/knowledge-base/:id': object
    'GET /api/knowledge-base/facts': { answer: KnowledgeFacts }
    'POST /api/knowledge-base/test': { body: { question: string }; answer: { answer: string } }

    'GET /api/referral/me': { answer: ReferralRecord }
    'POST /api/referral/code': { body: { code: string } }
    'POST /api/referral/card': { body: { card: string } }
    /** Without a sum all of it. */
    'POST /api/referral/payout': { body: { amount: number | null; method: 'cash'; card: string } }
  }
}

// Only GET answers are listed. The values are neutral ones: empty text, 0, false, an empty list,
// or null where the record allows it. A list with one element describes the fields of an item and
// is not data to show; ids are left out of these items, as no neutral id exists. The sessions list
// also names `items` through `orNamed`. Components lean on these shapes: ReferralRows reads
// `balance.withdrawable` without a guard, and 0 there keeps the payout button disabled. When a
// field is added to a record and read that directly, add it here as well.
declareGaps({
  'GET /api/action-log': { items: [{ summary: '', actor: '' }], actors: [] },
  'GET /api/team': { items: [{ full_name: '' }] },
  'GET /api/me/sessions': { sessions: orNamed('items', [{ device: '', user_agent: '', ip: '', ip_count: 0 }]) },
  'GET /api/api-keys': { items: [{ name: '', last_used_at: null }], base_url: '' },
  'GET /api/1c/settings': {
    stock_enabled: false,
    only_existing: false,
    orders_enabled: false,
    cost_price_type: null,
    url: '',
    price_types: [],
    log: [],
    orders_exported: 0,
    orders_in_1c: 0,
  },
  'GET /api/mcp/connections': { items: [{ label: '', last_used_at: null }], url: '' },
  'GET /api/oauth/request/:id': { client_name: '', redirect_host: '' },
  'GET /api/chat-templates': {
    items: [{ label: '', text: '', viber_on: false, viber_statuses: [], viber_payments: [], viber_carriers: [] }],
  },
  'GET /api/knowledge-base': { items: [{ title: '', content: '' }] },
  'GET /api/knowledge-base/facts': { payment: [], delivery: [] },
  'GET /api/referral/me': {
    code: '',
    link: '',
    payout_card: '',
    stats: { referred: 0, paying: 0, earned: 0 },
    balance: { available: 0, pending: 0, withdrawable: 0 },
  },
})
