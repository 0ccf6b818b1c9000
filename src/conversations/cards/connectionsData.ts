/*
 * Holds the reads and writes behind the connection cards. Reads are hooks over an address; most
 * writes pass through `changing`, which waits for the request and then has the affected reads done
 * anew, so cards show what the server holds rather than what was sent. A few writes stay outside
 * it and either patch the cached read or leave the refresh to their caller. Address helpers such
 * as `voip` and `stream` give a hook and its writes the same key, without which a refresh would
 * miss the read on screen.
 */
import { at } from '@/core/api/contract'
import { unlessStored } from '@/core/api/freshReads'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { recordAt } from '@/core/api/sharedRecord'
import { having } from '@/core/merged'
import { safeHref } from '@/core/safeLink'
import { asNoConnection } from '@/shops/noConnection'
import { refreshMissing } from '@/shops/shopsData'
import type { BinotelChange, EchatChannel, SmsProvider } from '../connections'
import '../conversationsContract'
import { leaveForConsent } from '../instagramData'

/** A write ends with its connection and the shops read anew: one whose answer was lost may have been done. */
async function changing<T>(write: Promise<T>, status: string) {
  try {
    // The `await` matters: with a bare `return write`, the finally block would run while the
    // request is still under way and could reread the old state.
    return await write
  } finally {
    // Started but not waited for, so it doesn't hold up the card.
    void refreshMissing()
    // Waited for, so a button's work ends after the reread, on success and on failure alike. The
    // write's own answer or error still goes to the caller afterwards.
    await refreshKeys(status, '/api/shops')
  }
}
/** E-chat's and Stream Telecom's cards have their own words for a lost connection. */
const ofGateway = <T>(write: Promise<T>, status: string) => changing(write.catch(asNoConnection), status)
/**
 * For connections whose state is part of the shop record: the shops' address is also the status to
 * reread.
 */
const ofShop = <T>(write: Promise<T>) => changing(write, '/api/shops')

export const useTelegramPersonal = (id: number) => useRead(at('/api/shops/:id/tg-personal', { id }))
export const sendTelegramCode = (id: number, phone: string) =>
  ofShop(sendJson('POST', at('/api/shops/:id/tg-personal/code', { id }), { phone }))
export const signInToTelegram = (id: number, proof: { code: string } | { password: string }) =>
  ofShop(sendJson('POST', at('/api/shops/:id/tg-personal/sign-in', { id }), proof))
export const disconnectTelegramPersonal = (id: number) =>
  ofShop(sendJson('DELETE', at('/api/shops/:id/tg-personal', { id })))

/**
 * Resolves only after the shops were reread, because ofShop ends with that. A link safeHref turns
 * down is treated like a missing one: it throws, so the caller never navigates to an empty
 * address.
 */
export async function telegramBusinessLink(id: number): Promise<string> {
  const url = safeHref((await ofShop(sendJson('POST', at('/api/shops/:id/tg-business/link', { id })))).url)
  if (!url) throw new Error('Сервер не дав посилання на Telegram')
  return url
}
export const disconnectTelegramBusiness = (id: number) =>
  ofShop(sendJson('DELETE', at('/api/shops/:id/tg-business', { id })))
/**
 * The same refresh as after a write, but without one; the wait for Telegram's confirmation polls
 * with it.
 */
export const rereadShops = () => refreshKeys('/api/shops')

export const connectTelegramBot = (id: number, bot_token: string) =>
  ofShop(sendJson('POST', at('/api/shops/:id/telegram-bot/setup', { id }), { bot_token }))
/**
 * Not wrapped in ofShop: the caller saves through saveForm and reports the change itself.
 */
export const saveTelegramGreeting = (id: number, greeting: string) =>
  sendJson('PATCH', at('/api/shops/:id/telegram-bot/greeting', { id }), { greeting })
export const disconnectTelegramBot = (id: number) =>
  ofShop(sendJson('DELETE', at('/api/shops/:id/telegram-bot', { id })))

export const connectViberBot = (id: number, token: string) =>
  ofShop(sendJson('POST', at('/api/shops/:id/viber-bot/setup', { id }), { token }))
export const disconnectViberBot = (id: number) => ofShop(sendJson('DELETE', at('/api/shops/:id/viber-bot', { id })))

/**
 * The channel is part of the path, so each channel of one shop has its own cached read.
 */
const gateway = (channel: EchatChannel, id: number) => at(`/api/${channel}/shops/:id`, { id })
export const useEchatAccount = (channel: EchatChannel, id: number) => useRead(gateway(channel, id))
export const connectEchatChannel = (channel: EchatChannel, id: number, account: Record<string, string | null>) =>
  ofGateway(sendJson('POST', at(`/api/${channel}/shops/:id/connect`, { id }), account), gateway(channel, id))
export const disconnectEchatChannel = (channel: EchatChannel, id: number) =>
  ofGateway(sendJson('DELETE', gateway(channel, id)), gateway(channel, id))

/**
 * The reading hook and the refresh after each telephony write share this address; change it in one
 * place only.
 */
const voip = (id: number) => at('/api/echat-voip/shops/:id', { id })
export const useEchatTelephony = (id: number) => useRead(voip(id))
export const useEchatExtensions = (id: number) => useRead(at('/api/echat-voip/shops/:id/extensions', { id }))
export const connectEchatTelephony = (id: number, api_key: string, number: string) =>
  ofGateway(sendJson('POST', at('/api/echat-voip/shops/:id', { id }), { api_key, number }), voip(id))
/**
 * Two handlers see a failure in turn. unlessStored comes first, with the my_ext just sent, and can
 * settle the write; only what it still rejects reaches asNoConnection inside ofGateway. A null
 * extension is compared the same way.
 */
export const chooseEchatExtension = (id: number, extension: string | null) =>
  ofGateway(
    sendJson('PATCH', at('/api/echat-voip/shops/:id/my-ext', { id }), { extension }).catch(
      unlessStored(voip(id), having({ my_ext: extension })),
    ),
    voip(id),
  )
export const disconnectEchatTelephony = (id: number) =>
  ofGateway(sendJson('DELETE', at('/api/echat-voip/shops/:id', { id })), voip(id))

const stream = (id: number) => at('/api/stream-telecom/shops/:id', { id })
export const useStreamTelecom = (id: number) => useRead(stream(id))
export const connectStreamTelecom = (id: number, api_key: string | null, number: string | null) =>
  ofGateway(sendJson('POST', at('/api/stream-telecom/shops/:id', { id }), { api_key, number }), stream(id))
/**
 * The request calls the value `line`, but the stored status has it as `my_ext`, so a lost answer
 * for line '12' is checked against my_ext '12'.
 */
export const saveStreamLine = (id: number, line: string | null) =>
  ofGateway(
    sendJson('PATCH', at('/api/stream-telecom/shops/:id/my-ext', { id }), { line }).catch(
      unlessStored(stream(id), having({ my_ext: line })),
    ),
    stream(id),
  )
export const disconnectStreamTelecom = (id: number) =>
  ofGateway(sendJson('DELETE', at('/api/stream-telecom/shops/:id', { id })), stream(id))

const binotel = (id: number) => at('/api/binotel/shops/:id', { id })
export const useBinotelSettings = (id: number) => useRead(binotel(id))
/**
 * A null id passes null in place of an address, so the hook can still be called on each render
 * before a shop is chosen. Returning to the window doesn't ask for the list again.
 */
export const useBinotelEmployees = (id: number | null) =>
  useRead(id === null ? null : at('/api/binotel/shops/:id/employees', { id }), { revalidateOnFocus: false })
/**
 * Uses `changing` directly, so a lost connection keeps its original error instead of the gateways'
 * wording.
 */
export const connectBinotel = (id: number, key: string, secret: string) =>
  changing(sendJson('POST', at('/api/binotel/shops/:id/setup', { id }), { key, secret }), binotel(id))
export const disconnectBinotel = (id: number) =>
  changing(sendJson('DELETE', at('/api/binotel/shops/:id', { id })), binotel(id))

/**
 * Narrows the settings record to its user_ext part, under the same address as useBinotelSettings.
 */
export const binotelNumbers = (id: number) => recordAt(binotel(id), ({ user_ext }) => user_ext)
/** Not read again: with it would go the list of numbers, for which Binotel itself is asked. */
export async function changeBinotel(id: number, chosen: BinotelChange) {
  // If unlessStored rejects, the next line is skipped and the cached settings stay as they were.
  await sendJson('PATCH', binotel(id), chosen).catch(unlessStored(binotel(id), having(chosen)))
  // Merges the change over the cached settings: { a: 1, b: 2 } with { b: 3 } becomes { a: 1, b: 3
  // }. The merge is shallow, so a nested object in `chosen` replaces the old one whole. Where
  // nothing is cached yet, it stays that way rather than holding a partial record.
  await setRead(binotel(id), (known) => known && { ...known, ...chosen })
}

/**
 * Returns the bare request; unlike disconnectSms it rereads nothing, so the caller has to refresh
 * the shop.
 */
export const connectSms = (id: number, account: { provider: SmsProvider; api_token: string; sender_name: string }) =>
  sendJson('POST', at('/api/shops/:id/sms/setup', { id }), account)
export const saveAutoTtnSms = (id: number, enabled: boolean, template: string | null) =>
  sendJson('PATCH', at('/api/shops/:id/sms/auto-ttn', { id }), { enabled, template })
export const disconnectSms = (id: number) => ofShop(sendJson('DELETE', at('/api/shops/:id/sms', { id })))

/**
 * The request is handed to leaveForConsent unawaited, together with the message for a failed
 * start.
 */
export const startOlxOAuth = (id: number) =>
  leaveForConsent(readOnce(at('/api/olx/oauth/start', { shop_id: id })), 'Не вдалось почати авторизацію')
export const disconnectOlx = (id: number) => ofShop(sendJson('DELETE', at('/api/shops/:id/olx', { id })))
/**
 * Its status lives outside the shop record, so the Instagram address is reread along with the
 * shops.
 */
export const disconnectInstagram = (id: number) =>
  changing(sendJson('DELETE', at('/api/instagram', { shop_id: id })), '/api/instagram')
