/*
 * Adds the assistant's and the support chat's routes to the application's shared API contract. The
 * first part exists only for the type checker: it ties each method and path to the body it takes
 * and the answer it gives. The call at the end does run, and supplies values for parts of the GET
 * answers. A change to a route's answer may therefore need an edit in both places.
 */
import { declareGaps } from '@/core/api/contract'
import type { AssistantAlert, AssistantAnswer, AssistantFollowup, AssistantTip } from './advice'
import type { CallbackWhen, OnboardingChange, OnboardingState } from './onboarding'
import type { SupportMessageRecord, SupportUnread } from './supportMessage'

/**
 * The history is a list here but a string in the body of the file route, so it has to be
 * serialized before it goes into a form.
 */
export interface Question {
  question: string
  history: { role: string; content: string }[]
  page: string
}

/**
 * Interfaces of the same name merge, so these routes join those declared elsewhere. The module
 * path must match the imported one, or the entries would not reach that `Contract`.
 */
declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/onboarding/state': { answer: OnboardingState }
    'POST /api/onboarding/state': { body: OnboardingChange; answer: Partial<OnboardingState> }
    'GET /api/onboarding/alerts': { answer: { items: AssistantAlert[] } }
    'GET /api/onboarding/tips': { answer: { items: AssistantTip[] } }
    'GET /api/onboarding/followups': { answer: { items: AssistantFollowup[] } }
    'POST /api/onboarding/alerts/seen': { body: object }
    'POST /api/onboarding/alerts/checked': { body: { id: string } }
    'POST /api/onboarding/tips/off': { body: { id: string } }
    'POST /api/onboarding/followups/seen': { body: { ids: number[] } }
    /** What visitors of the assistant do, for its operator. */
    'POST /api/onboarding/event': { body: { step: string; action: string; device: string } }
    'POST /api/onboarding/ask': { body: Question; answer: AssistantAnswer }
    /** With the file, in a form. */
    'POST /api/onboarding/file': { body: { question: string; page: string; history: string }; answer: AssistantAnswer }
    /** Has the server do something that an answer has offered. */
    'POST /api/onboarding/act': { body: { go: string }; answer: { text?: string } }
    'POST /api/onboarding/callback': {
      body: { phone: string; when: CallbackWhen; topic: string; at?: string }
      answer: { text: string }
    }

    'POST /api/support/send': { body: { text: string } }
    /** With the file, in a form. */
    'POST /api/support/upload': { body: { text?: string } }
    'GET /api/support/messages': { answer: { messages: SupportMessageRecord[] } }
    'GET /api/support/unread': { answer: SupportUnread }
  }
}

// In the list answers, the single item holds only some of the fields. An alert has `text`, `new`,
// `label2` and `by` here, but not its optional `mood`, `go2` or `reply`, so code that reads those
// must still expect them to be absent.
declareGaps({
  'GET /api/onboarding/state': {
    eligible: false,
    context: { orders: 0, products: 0 },
    current: null,
    answers: {},
    seen: [],
    hidden: false,
    callback: null,
  },
  'GET /api/onboarding/alerts': { items: [{ text: '', new: 0, label2: '', by: {} }] },
  'GET /api/onboarding/tips': { items: [{ text: '' }] },
  'GET /api/onboarding/followups': { items: [{ question: '', text: '', actions: [] }] },
  'GET /api/support/messages': { messages: [{ text: '', attachment: null, read_at: null, actor: null }] },
  'GET /api/support/unread': { unread: 0, last_out_id: null },
})
