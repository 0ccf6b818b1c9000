/** What the server says of a shop's messengers and telephony. No key is ever among it. */

export interface TelegramPersonalStatus {
  available: boolean
  account: { status: string; name: string | null; phone: string; error: string | null } | null
}

export const ECHAT_CHANNELS = ['viber-number', 'whatsapp-number', 'tiktok'] as const
export type EchatChannel = (typeof ECHAT_CHANNELS)[number]

interface EchatAccount {
  /** "active" while it is connected. */
  status: string
  number?: string
  username?: string
  tiktok_user_id?: string
  webhook_url?: string
  last_event_at: string | null
  error: string | null
}
export interface EchatAccountStatus {
  account: EchatAccount | null
  signup_url?: string
}

export interface TelephonyStatus {
  connected: boolean
  number: string | null
  last_event_at: string | null
  last_error: string | null
  /** The line of the person who asks. */
  my_ext: string | null
}
export interface EchatTelephonyStatus extends TelephonyStatus {
  signup_url?: string
}
export interface EchatExtensionList {
  items: { extension: string; name: string }[]
  my_ext: string | null
}
export interface StreamTelecomStatus extends TelephonyStatus {
  webhook_url: string | null
  support_email?: string
}

export interface BinotelSettings {
  webhook_url: string | null
  synced_at: string | null
  /** On unless it says false. */
  missed_alerts?: boolean
  auto_ai: boolean
  /** By the person's id. */
  user_ext: Record<string, string | null>
}
export type BinotelChange = Partial<Pick<BinotelSettings, 'missed_alerts' | 'auto_ai' | 'user_ext'>>
export interface BinotelEmployeeList {
  team: { id: number; name: string; is_owner: boolean }[]
  items: { internal_number: string; name: string }[]
  error: string | null
}

export type SoftphoneAccount =
  | { available: boolean; enabled: false }
  | { available: true; enabled: true; ws_url: string; extension: string; domain: string; password: string }

export interface ViberBot {
  name: string
  uri?: string
}

export const SMS_PROVIDERS = {
  turbosms: { name: 'TurboSMS', brand: 'turbosms' },
  smsfly: { name: 'SMS-fly', brand: 'sms-fly' },
} as const
export type SmsProvider = keyof typeof SMS_PROVIDERS
export const smsProviderOf = (key: string | null): SmsProvider => (key === 'smsfly' ? 'smsfly' : 'turbosms')
export const LONGEST_SMS_SENDER = 11
/** For a shop that has registered no name of its own. */
export const COMMON_SMS_SENDER = 'Kordyx'
export const STANDARD_TTN_SMS = 'Вітаємо{name}! Ваша ТТН: {ttn}'
