import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { sendJson, type WriteMethod } from '@/core/api/requests'
import { safeHref } from '@/core/safeLink'
import type {
  BinotelChange,
  BinotelEmployeeList,
  BinotelSettings,
  EchatAccountStatus,
  EchatChannel,
  EchatExtensionList,
  EchatTelephonyStatus,
  SmsProvider,
  StreamTelecomStatus,
  TelegramPersonalStatus,
} from '../connections'
import { leaveForConsent } from '../instagramData'

/** Each write ends with its connection and the shops read anew: one whose answer was lost may have been done. */
async function write<T = unknown>(method: WriteMethod, status: string, rest = '', body?: object) {
  try {
    return await sendJson<T>(method, status + rest, body)
  } finally {
    await refreshKeys(status, '/api/shops')
  }
}
const ofShop = (id: number) => `/api/shops/${id}`

export const useTelegramPersonal = (id: number) => useRead<TelegramPersonalStatus>(`${ofShop(id)}/tg-personal`)
export const sendTelegramCode = (id: number, phone: string) => write('POST', ofShop(id), '/tg-personal/code', { phone })
export const signInToTelegram = (id: number, proof: { code: string } | { password: string }) =>
  write('POST', ofShop(id), '/tg-personal/sign-in', proof)
export const disconnectTelegramPersonal = (id: number) => write('DELETE', ofShop(id), '/tg-personal')

export async function telegramBusinessLink(id: number): Promise<string> {
  const url = safeHref((await write<{ url?: string }>('POST', ofShop(id), '/tg-business/link')).url)
  if (!url) throw new Error('Сервер не дав посилання на Telegram')
  return url
}
export const disconnectTelegramBusiness = (id: number) => write('DELETE', ofShop(id), '/tg-business')
export const rereadShops = () => refreshKeys('/api/shops')

export const connectTelegramBot = (id: number, bot_token: string) =>
  write('POST', ofShop(id), '/telegram-bot/setup', { bot_token })
export const saveTelegramGreeting = (id: number, greeting: string) =>
  write('PATCH', ofShop(id), '/telegram-bot/greeting', { greeting })
export const disconnectTelegramBot = (id: number) => write('DELETE', ofShop(id), '/telegram-bot')

export interface ViberBot {
  name: string
  uri?: string
}
export const connectViberBot = (id: number, token: string) =>
  write<ViberBot>('POST', ofShop(id), '/viber-bot/setup', { token })
export const disconnectViberBot = (id: number) => write('DELETE', ofShop(id), '/viber-bot')

const gateway = (channel: EchatChannel, id: number) => `/api/${channel}/shops/${id}`
export const useEchatAccount = (channel: EchatChannel, id: number) => useRead<EchatAccountStatus>(gateway(channel, id))
export const connectEchatChannel = (channel: EchatChannel, id: number, account: Record<string, string | null>) =>
  write('POST', gateway(channel, id), '/connect', account)
export const disconnectEchatChannel = (channel: EchatChannel, id: number) =>
  write<{ warning?: string }>('DELETE', gateway(channel, id))

const voip = (id: number) => `/api/echat-voip/shops/${id}`
export const useEchatTelephony = (id: number) => useRead<EchatTelephonyStatus>(voip(id))
export const useEchatExtensions = (id: number) => useRead<EchatExtensionList>(`${voip(id)}/extensions`)
export const connectEchatTelephony = (id: number, api_key: string, number: string) =>
  write('POST', voip(id), '', { api_key, number })
export const chooseEchatExtension = (id: number, extension: string | null) =>
  write('PATCH', voip(id), '/my-ext', { extension })
export const disconnectEchatTelephony = (id: number) => write('DELETE', voip(id))

const stream = (id: number) => `/api/stream-telecom/shops/${id}`
export const useStreamTelecom = (id: number) => useRead<StreamTelecomStatus>(stream(id))
export const connectStreamTelecom = (id: number, api_key: string | null, number: string | null) =>
  write('POST', stream(id), '', { api_key, number })
export const saveStreamLine = (id: number, line: string | null) => write('PATCH', stream(id), '/my-ext', { line })
export const disconnectStreamTelecom = (id: number) => write('DELETE', stream(id))

const binotel = (id: number) => `/api/binotel/shops/${id}`
export const useBinotelSettings = (id: number) => useRead<BinotelSettings>(binotel(id))
export const useBinotelEmployees = (id: number | null) =>
  useRead<BinotelEmployeeList>(id === null ? null : `${binotel(id)}/employees`, { revalidateOnFocus: false }).data
export const connectBinotel = (id: number, key: string, secret: string) =>
  write('POST', binotel(id), '/setup', { key, secret })
export const disconnectBinotel = (id: number) => write('DELETE', binotel(id))

/** Shown at once; a refusal takes it back. */
export async function changeBinotel(id: number, before: BinotelSettings, change: BinotelChange) {
  void setRead(binotel(id), { ...before, ...change })
  try {
    await setRead(binotel(id), await sendJson<BinotelSettings>('PATCH', binotel(id), change))
  } catch (problem) {
    await setRead(binotel(id), before)
    void refreshKeys(binotel(id))
    throw problem
  }
}

export const connectSms = (id: number, account: { provider: SmsProvider; api_token: string; sender_name: string }) =>
  write<{ balance?: number }>('POST', ofShop(id), '/sms/setup', account)
export const saveAutoTtnSms = (id: number, enabled: boolean, template: string | null) =>
  write<{ seeded?: number }>('PATCH', ofShop(id), '/sms/auto-ttn', { enabled, template })
export const disconnectSms = (id: number) => write('DELETE', ofShop(id), '/sms')

export const startOlxOAuth = (id: number) =>
  leaveForConsent(`/api/olx/oauth/start?shop_id=${id}`, 'Не вдалось почати авторизацію')
export const disconnectOlx = (id: number) => write('DELETE', ofShop(id), '/olx')
export const disconnectInstagram = (id: number) => write('DELETE', '/api/instagram', `?shop_id=${id}`)
