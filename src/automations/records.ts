import type { FixedDelay, RatingFilter, WaybillOptions } from './rule'

export type PresetKey =
  | 'buyer_ttn'
  | 'arrived_3d'
  | 'prepay_qr'
  | 'thanks'
  | 'refused_alert'
  | 'returned_alert'
  | 'canceled_alert'
  | 'auto_ttn'

export interface PresetSettings {
  text?: string
  delay?: FixedDelay
  percent?: number
  filters?: RatingFilter
  ttn?: WaybillOptions
}
export interface StandardPresetRecord extends PresetSettings {
  on: boolean
  done_7d: number
  pending: number
  next_run_at: string | null
  failed_7d: number
}
export interface StandardAutomationsStatus {
  presets: Partial<Record<PresetKey, StandardPresetRecord>>
  builtin_7d: Record<string, number>
  failed_7d: number
}

export type RunStatus = 'done' | 'pending' | 'skipped' | 'failed'
export interface AutomationRunRecord {
  id: number
  status: RunStatus
  rule: string
  marketplace: string
  order_id: string
  event: string
  /** One step a line; "✓ " begins one that was done, "✗ " one that failed. */
  detail: string
  run_at: string
  finished_at: string | null
  created_at: string
  /** It was left out while its automation was off, which is on by now. */
  is_missed?: boolean
}

export interface BlackBoxSettingsRecord {
  on: boolean
  has_key: boolean
  key_mask: string
  add_url: string
}

export const NOTIFY_KEYS = [
  'notify_new_orders',
  'notify_new_chat_messages',
  'notify_out_of_stock',
  'notify_low_stock_digest',
  'notify_daily_report',
  'notify_sync_errors',
  'notify_low_balance',
] as const
export type NotifyKey = (typeof NOTIFY_KEYS)[number]
export type NotifyPrefs = { telegram_configured?: boolean } & Partial<Record<NotifyKey, boolean>>

export interface TelegramChatRecord {
  id: string
  /** As Telegram calls it, if it does. */
  name: string
  /** Who has connected it: it hears what they may see. Nobody knows of an old one. */
  user: number | null
}
export interface TelegramStatus {
  /** Separated by commas. */
  telegram_chat_id: string | null
  chats: number
  connected: TelegramChatRecord[]
  push_devices: number
}
export interface TelegramLink {
  url: string
  group_url: string
}
