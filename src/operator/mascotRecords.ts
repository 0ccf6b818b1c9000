/**
 * Describes the assistant's data as the operator's screens read it. The exchange record is the
 * shared piece: it fills both the list of talks and the card of one account, while the other types
 * cover the account list, the funnel and the rest of that card. Apart from one length limit for
 * the composer, there are only types here.
 */
export interface AssistantConversationRecord {
  id: number
  /**
   * Records with `null` here are left out when conversations are grouped.
   */
  user_id: number | null
  name: string
  email: string
  created_at: string
  /** In the card of one account it may stand in place of `created_at`. */
  at?: string
  question: string
  answer: string
  /**
   * Looked up in `REPLY_OUTCOMES`, but typed as a plain string, so a reader must handle a status
   * that the table lacks.
   */
  status: string
  /** Comma-separated data tools, or JSON with the `kind` of a special answer. */
  tools: string
  page: string
}
export interface AssistantChats {
  total: number
  users: number
  by_status: { fallback: number; escalate: number }
  items: AssistantConversationRecord[]
}

export interface AssistantAccountRecord {
  user_id: number
  name: string
  email: string
  current: string | null
  eligible: boolean
  done: number
  skipped: number
  tour: string
  questions: number
  events: number
  callback: boolean
  hidden: boolean
  last_at: string
}

export interface AssistantFunnel {
  users: number
  finished: number
  callbacks: number
  asked: number
  hidden: number
  devices: { mobile: number }
  steps: { id: string; label: string; shown: number; done: number; skipped: number; stuck: number }[]
}

export interface AssistantUserRecord {
  user: { name: string; email: string; phone: string; status: string }
  state: {
    steps: { id: string; done: boolean; skipped: boolean }[]
    current: string | null
    eligible: boolean
    answers: { has_shop: string; mode: string }
    tour: string
    hidden: boolean
    context: { orders: number; products: number }
  }
  tips: { date: string; items: { id: string; title: string }[] }
  tips_off: Record<string, string>
  callbacks: { label: string; phone: string; call_at: string; done_at?: string | null }[]
  chats: AssistantConversationRecord[]
  events: { at: string; step: string; action: string; device: string }[]
}

/**
 * Given to the composer as `maxLength`, so it bounds the typed text before that is trimmed.
 */
export const LONGEST_SAYING = 2_000
