import { declareGaps, orNamed } from '@/core/api/contract'
import type { ChatTemplateRecord } from './chatTemplate'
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

declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/action-log': { query: { actor_id?: number }; answer: ActionLog }
    'GET /api/team': { answer: { items: TeamMemberRecord[] } }
    'GET /api/me/sessions': { answer: { sessions: DeviceSessionRecord[] } }

    'GET /api/api-keys': { answer: { items: ApiKeyRecord[]; base_url: string } }
    'GET /api/1c/settings': { answer: OneCExchangeSettings }
    'POST /api/1c/settings': { body: Partial<OneCChoices> }
    'GET /api/mcp/connections': { answer: { items: McpConnectionRecord[]; url: string } }
    'GET /api/oauth/request/:id': { answer: OAuthRequestRecord }

    'GET /api/chat-templates': { answer: { items: ChatTemplateRecord[] } }
    'GET /api/knowledge-base': { answer: { items: KnowledgeEntryRecord[] } }
    'GET /api/knowledge-base/facts': { answer: KnowledgeFacts }

    'GET /api/referral/me': { answer: ReferralRecord }
  }
}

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
