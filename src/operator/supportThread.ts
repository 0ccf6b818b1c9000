import type { SupportMessageRecord } from '@/assistant/supportMessage'

export interface SupportClientRecord {
  email: string
  full_name: string
  phone: string
  name: string
  /** Writes to the support bot in Telegram, without an account. */
  anon: boolean
  owner_user_id: number
  tags: string[]
  telegram_linked: boolean
  is_superadmin: boolean
}

export interface SupportThreadRecord
  extends Pick<SupportClientRecord, 'email' | 'full_name' | 'phone' | 'anon' | 'tags'> {
  user_id: number
  last_direction: string
  last_text: string
  last_at: string
  unread: number
}
export interface SupportThreads {
  threads: SupportThreadRecord[]
  unread_total: number
}

export interface SupportDraft {
  id: number
  text: string
  created_at?: string
}

export interface SupportPage {
  /** Oldest first. */
  messages: SupportMessageRecord[]
  has_more: boolean
  user: SupportClientRecord
  draft: SupportDraft | null
}

export interface SupportTemplate {
  id: number
  label: string
  text: string
}

export const LONGEST_TAG = 24
