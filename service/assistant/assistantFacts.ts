import type { AssistantFollowup } from '@/assistant/advice'
import type { OnboardingState } from '@/assistant/onboarding'
import type { RouteCall } from '../core/route'

/** What the assistant remembers of one person. */
export interface AssistedFacts extends Required<Pick<OnboardingState, 'eligible' | 'answers' | 'seen' | 'hidden'>> {
  /** The person's id. */
  id: number
  created_at: string
  tour?: 'done' | 'later'
  skipped: string[]
  has_app_ios: boolean
  has_app_android?: boolean
  /** By alert, the events that the person has heard of; nothing before the first look. */
  told?: Record<string, string[]>
  /** By alert, the events that they were shown last: a press means these, not what has come since. */
  shown?: Record<string, string[]>
  /** By alert, the events that the person has marked as handled. */
  checked: Record<string, string[]>
  /** By tip, the time until which it rests. */
  tips_off: Record<string, string>
}

export interface AssistantTalkFacts {
  id: number
  user_id: number
  created_at: string
  question: string
  answer: string
  status: 'ok' | 'fallback' | 'fallback_done' | 'escalate' | 'blocked' | 'followup' | 'followup_seen'
  /** The data that the answer used, comma-separated; for a follow-up, JSON with its `kind`. */
  tools: string
  page: string
  is_file?: boolean
  /** What waits for the person while the status is `followup`. */
  followup?: Pick<AssistantFollowup, 'kind' | 'actions'>
}

declare module '../core/facts' {
  interface Facts {
    assisted: AssistedFacts
    assistantTalk: AssistantTalkFacts
    assistantEvent: { id: number; user_id: number; created_at: string; step: string; action: string; device: string }
    assistantCallback: {
      id: number
      user_id: number
      created_at: string
      phone: string
      topic: string
      call_at: string
      called_at?: string | null
      admin_note?: string | null
    }
  }
}

type Call = Pick<RouteCall, 'store' | 'user' | 'at' | 'session'>

/** Nothing is remembered of an operator who acts as the person. */
const remember = ({ store, session }: Call, assisted: AssistedFacts) =>
  session.acting_operator ? assisted : store.assisted.put(assisted)

/** Only an owner who has no shop at the first meeting is led through the steps. */
export const newAssisted = ({ store, user, at }: Omit<Call, 'session'>): AssistedFacts => ({
  id: user.id,
  created_at: at,
  eligible: !user.is_sub && !user.is_superadmin && store.shop.all().length === 0,
  answers: {},
  seen: [],
  hidden: false,
  skipped: [],
  has_app_ios: false,
  checked: {},
  tips_off: {},
})

export const assistedOf = (call: Call): AssistedFacts =>
  call.store.assisted.get(call.user.id) ?? remember(call, newAssisted(call))

export const changeAssisted = (call: Call, change: Partial<AssistedFacts>) =>
  remember(call, { ...assistedOf(call), ...change })
