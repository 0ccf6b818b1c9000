import { declareGaps } from '@/core/api/contract'
import type { AssistantAlert, AssistantFollowup, AssistantTip } from './advice'
import type { OnboardingChange, OnboardingState } from './onboarding'
import type { SupportMessageRecord, SupportUnread } from './supportMessage'

declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/onboarding/state': { answer: OnboardingState }
    'POST /api/onboarding/state': { body: OnboardingChange; answer: Partial<OnboardingState> }
    'GET /api/onboarding/alerts': { answer: { items: AssistantAlert[] } }
    'GET /api/onboarding/tips': { answer: { items: AssistantTip[] } }
    'GET /api/onboarding/followups': { answer: { items: AssistantFollowup[] } }
    'GET /api/support/messages': { answer: { messages: SupportMessageRecord[] } }
    'GET /api/support/unread': { answer: SupportUnread }
  }
}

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
