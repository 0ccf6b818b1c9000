/*
 * Types the server's answers and requests for chats, Instagram comments, calls and the shops'
 * messenger and telephony connections. The routes are merged into the `Contract` interface of the
 * core API module, so a route string alone decides which query, body and answer the compiler
 * expects. The types vanish at build time, but the `declareGaps` call at the end is real code: it
 * runs when this module is loaded and registers values for answer fields under the same route
 * strings. A changed answer therefore often has to be changed in two places, in its type and in
 * its gaps.
 */
import { declareGaps, type Gaps, orNull } from '@/core/api/contract'
import type {
  CallAiAnalysis,
  CallKind,
  CallRecord,
  CallsAnalyticsRecord,
  CallsPage,
  ClickToCallAnswer,
  LiveCallRecord,
} from './call'
import {
  type ChatCountsRecord,
  type ChatThreadDetail,
  type ChatThreadRecord,
  type RecentUnreadThread,
  UNKNOWN_THREAD,
} from './chat'
import type {
  BinotelChange,
  BinotelEmployeeList,
  BinotelSettings,
  EchatAccountStatus,
  EchatChannel,
  EchatExtensionList,
  EchatTelephonyStatus,
  SmsProvider,
  SoftphoneAccount,
  StreamTelecomStatus,
  TelegramPersonalStatus,
  ViberBot,
} from './connections'
import type { CommentFilter, InstagramCommentsPage, InstagramStatus } from './instagram'

/**
 * The filter and paging of the call history. `limit` and `offset` page through it: a limit of 50
 * with an offset of 100 asks for the third fifty. The compiler accepts `since` and `days` together
 * or neither of them, so keeping to one is up to the caller.
 */
interface CallsQuery {
  kind: CallKind
  sort: 'asc' | 'desc'
  limit: number
  offset: number
  q?: string
  /** One of both: the moment or the number of days. */
  since?: string
  /**
   * Text and not a number, just as in the query of the call analytics.
   */
  days?: string
}
/** The accounts of each channel of E-chat. */
type EchatContract = {
  /**
   * The template in the key is worked out for each entry of `ECHAT_CHANNELS`: 'tiktok' becomes
   * `GET /api/tiktok/shops/:id`. A channel added to that list gets its three routes here by
   * itself, but its gaps are written out by hand at the end of the module.
   */
  [Channel in EchatChannel as `GET /api/${Channel}/shops/:id`]: { answer: EchatAccountStatus }
} & {
  /**
   * The names of the fields are left open, so the compiler will not notice a misspelt one.
   */
  [Channel in EchatChannel as `POST /api/${Channel}/shops/:id/connect`]: { body: Record<string, string | null> }
} & {
  /**
   * Taking an account off may still bring a warning with it; a caller has to reckon with there
   * being none.
   */
  [Channel in EchatChannel as `DELETE /api/${Channel}/shops/:id`]: { answer: { warning?: string } }
}

/**
 * An augmentation merges only with an interface of the module named here, so this path must be the
 * one that `Contract` is exported from. Once the file belongs to the program, the routes are known
 * everywhere, without importing it.
 */
declare module '@/core/api/contract' {
  // An interface can take in the mapped channel routes because their keys are fixed strings known
  // at compile time. Routes with one path and different verbs, like GET and DELETE on a shop's
  // connection, are separate keys.
  interface Contract extends EchatContract {
    'GET /api/chats': {
      /**
       * Only `limit` must be given; a filter that is left out is simply not part of the request.
       */
      query: { limit: number; marketplace?: string; unread?: boolean; tag?: string }
      answer: { items: ChatThreadRecord[] }
    }
    'GET /api/chats/counts': { answer: ChatCountsRecord }
    'GET /api/chats/recent-unread': { query: { limit: number }; answer: { threads: RecentUnreadThread[] } }
    'GET /api/chats/:id': { answer: ChatThreadDetail }
    'PATCH /api/chats/:id/read': object
    'PATCH /api/chats/:id/tags': { body: { tags: string[] } }
    /** A refusal may say in `unsent_text` what of the text did not go. */
    'POST /api/chats/:id/reply': { body: { text: string } }
    'PATCH /api/chats/:id/messages/:message': { body: { text: string } }
    'POST /api/chats/:id/ai-suggest': { answer: { suggestion: string } }
    /** A form with `file`. */
    'POST /api/chats/:id/reply-file': object
    'GET /api/chats/:id/attachment/:message': { query: { idx: number }; answer: Blob }
    'POST /api/chats/triage': { answer: { triaged: number } }
    'POST /api/chats/refresh': object
    'GET /api/chats/find-by-order/:id': { answer: { thread_id: number | null } }
    'POST /api/chats/send-review-request': {
      /**
       * The order travels in the body, not in the path. The thread in the answer may be null, so a
       * caller cannot count on having a chat to open afterwards.
       */
      body: { order_pk: number; custom_text?: string }
      answer: { thread_id: number | null }
    }

    'GET /api/chats/ig-comments': { query: { filter: CommentFilter; limit: number }; answer: InstagramCommentsPage }
    'POST /api/chats/ig-comments/read': object
    'POST /api/chats/ig-comments/refresh': object
    'POST /api/chats/ig-comments/:id/reply': { body: { text: string } }
    'POST /api/chats/ig-comments/:id/private-reply': { body: { text: string }; answer: { thread_id?: number } }
    'POST /api/chats/ig-comments/:id/hide': { body: { hidden: boolean } }
    'DELETE /api/chats/ig-comments/:id': object
    'GET /api/instagram/status': { answer: InstagramStatus }
    'GET /api/instagram/oauth/start': { query: { shop_id: number }; answer: { url?: string } }
    'DELETE /api/instagram': { query: { shop_id: number } }

    'GET /api/binotel/history': { query: CallsQuery; answer: CallsPage }
    'GET /api/binotel/analytics': { query: { days: string }; answer: CallsAnalyticsRecord }
    'GET /api/binotel/calls': { query: { phone: string }; answer: { connected: boolean; items: CallRecord[] } }
    'GET /api/binotel/live': { answer: { items: LiveCallRecord[] } }
    'GET /api/binotel/calls/:id/record': { answer: { url?: string } }
    'POST /api/binotel/calls/:id/ai': { answer: { ai?: CallAiAnalysis } }
    'POST /api/binotel/click-to-call': {
      /**
       * `via_browser` is what the caller asks for. The answer has a `via_browser` of its own, with
       * false as its gap, so what follows should go by the answer and not by the request.
       */
      body: { phone: string; shop_id: number | null; via_browser: boolean }
      answer: ClickToCallAnswer
    }

    'GET /api/shops/:id/tg-personal': { answer: TelegramPersonalStatus }
    'POST /api/shops/:id/tg-personal/code': { body: { phone: string } }
    'POST /api/shops/:id/tg-personal/sign-in': { body: { code?: string; password?: string } }
    'DELETE /api/shops/:id/tg-personal': object
    'POST /api/shops/:id/tg-business/link': { answer: { url?: string } }
    'DELETE /api/shops/:id/tg-business': object
    'POST /api/shops/:id/telegram-bot/setup': { body: { bot_token: string } }
    'PATCH /api/shops/:id/telegram-bot/greeting': { body: { greeting: string } }
    'DELETE /api/shops/:id/telegram-bot': object
    'POST /api/shops/:id/viber-bot/setup': { body: { token: string }; answer: ViberBot }
    'DELETE /api/shops/:id/viber-bot': object
    'DELETE /api/shops/:id/olx': object
    'POST /api/shops/:id/sms/setup': {
      body: { provider: SmsProvider; api_token: string; sender_name: string }
      answer: { balance?: number }
    }
    'PATCH /api/shops/:id/sms/auto-ttn': {
      /**
       * `template` may be absent or null, and the type keeps these apart as two different
       * requests.
       */
      body: { enabled: boolean; template?: string | null }
      /** How many orders were there already, and never get the message. */
      answer: { seeded?: number }
    }
    'DELETE /api/shops/:id/sms': object

    'GET /api/echat-voip/shops/:id': { answer: EchatTelephonyStatus }
    'GET /api/echat-voip/shops/:id/extensions': { answer: EchatExtensionList }
    'POST /api/echat-voip/shops/:id': { body: { api_key: string; number: string } }
    'PATCH /api/echat-voip/shops/:id/my-ext': { body: { extension: string | null } }
    'DELETE /api/echat-voip/shops/:id': object
    /** `create`: makes the account where there is none. */
    'POST /api/echat-voip/softphone': { body: { create: boolean }; answer: SoftphoneAccount }
    'GET /api/stream-telecom/shops/:id': { answer: StreamTelecomStatus }
    'POST /api/stream-telecom/shops/:id': { body: { api_key: string | null; number: string | null } }
    'PATCH /api/stream-telecom/shops/:id/my-ext': { body: { line: string | null } }
    'DELETE /api/stream-telecom/shops/:id': object
    'GET /api/binotel/shops/:id': { answer: BinotelSettings }
    'GET /api/binotel/shops/:id/employees': { answer: BinotelEmployeeList }
    'POST /api/binotel/shops/:id/setup': { body: { key: string; secret: string } }
    'PATCH /api/binotel/shops/:id': { body: BinotelChange; answer: BinotelSettings }
    'DELETE /api/binotel/shops/:id': object
  }
}

/**
 * The gaps of a single call, shared by the history, the calls of one phone number and the live
 * calls, so a field added here reaches all three. Where `orNull` wraps an object, the whole may be
 * null, as with a call that has no known customer, and the fields inside still have their own
 * gaps.
 */
const CALL: Gaps<CallRecord> = {
  disposition: '',
  billsec: 0,
  missed: false,
  phone: '',
  phone_normalized: '',
  customer: orNull({ name: '', total_orders: 0, total_spent_uah: null }),
  manager: null,
  internal_number: null,
  employee: null,
  pbx_number: null,
  provider: '',
  ai: orNull({
    intent: '',
    summary: '',
    order: orNull({ items: [] }),
    next_action: null,
    transcript: [{ role: '', text: '' }],
  }),
  ai_price: 0,
}
/**
 * The fields that both telephony services have in common; Stream Telecom adds its `webhook_url`
 * where this is used. `signup_url` and `support_email` are optional in their types and are not
 * listed.
 */
const LINE = { connected: false, number: null, last_event_at: null, last_error: null, my_ext: null }
/**
 * One object for all three E-chat channels. The optional fields of an account, such as `number` or
 * `username`, have no entry.
 */
const ACCOUNT = { account: orNull({ status: '', last_event_at: null, error: null }) }
/**
 * Used for reading the settings and for changing them, since both answer with the whole of
 * `BinotelSettings`. `missed_alerts` is left out on purpose of its type: absent means on there,
 * and a false here would read as switched off.
 */
const PBX_SETTINGS = { webhook_url: null, synced_at: null, auto_ai: false, user_ext: {} }

// Registration is a side effect of loading the module; a type-only import is erased and would not
// bring it about. Not every route has an entry: `GET /api/chats/counts`, for one, has none.
// `CALL`, `ACCOUNT` and `PBX_SETTINGS` are handed over for several routes as the same objects, so
// changing one in place would change it for all of them.
declareGaps({
  'GET /api/chats': { items: [UNKNOWN_THREAD] },
  'GET /api/chats/recent-unread': { threads: [] },
  // What else it may say of the thread, the list says as well: `wholeThread` puts them together.
  'GET /api/chats/:id': {
    window_expires_at: null,
    messages: [{ text: null, sent_at: null, is_deleted: false, editable: false, edited: false, reaction: null }],
  },
  'POST /api/chats/:id/ai-suggest': { suggestion: '' },
  'POST /api/chats/triage': { triaged: 0 },
  'GET /api/chats/find-by-order/:id': { thread_id: null },
  'POST /api/chats/send-review-request': { thread_id: null },
  'GET /api/chats/ig-comments': {
    connected: false,
    needs_reconnect: [],
    items: [{ text: '', media_caption: null, reply_text: null, private_reply_at: null, private_thread_id: null }],
  },
  'GET /api/instagram/status': { shops: [] },
  'GET /api/binotel/history': { connected: false, total: 0, items: [CALL], unreturned_7d: 0 },
  'GET /api/binotel/analytics': {
    connected: false,
    total: 0,
    incoming: 0,
    outgoing: 0,
    missed: 0,
    missed_pct: 0,
    unreturned: 0,
    callback_median_min: null,
    callbacks: 0,
    avg_wait_sec: null,
    avg_talk_sec: null,
    conversion: { pct: 0, converted: 0, answered_in: 0, revenue: null, orders: 0 },
    hours: [],
    managers: [],
  },
  'GET /api/binotel/calls': { connected: false, items: [CALL] },
  'GET /api/binotel/live': { items: [{ ...CALL, orders: [] }] },
  'POST /api/binotel/click-to-call': { via_browser: false, provider: '', internal_number: '' },
  'GET /api/shops/:id/tg-personal': { available: false, account: null },
  'GET /api/viber-number/shops/:id': ACCOUNT,
  'GET /api/whatsapp-number/shops/:id': ACCOUNT,
  'GET /api/tiktok/shops/:id': ACCOUNT,
  'GET /api/echat-voip/shops/:id': LINE,
  'GET /api/echat-voip/shops/:id/extensions': { items: [], my_ext: null },
  'GET /api/stream-telecom/shops/:id': { ...LINE, webhook_url: null },
  'GET /api/binotel/shops/:id': PBX_SETTINGS,
  'PATCH /api/binotel/shops/:id': PBX_SETTINGS,
  'GET /api/binotel/shops/:id/employees': { team: [], items: [], error: null },
})
