import {
  ECHAT_CHANNELS,
  type EchatAccountStatus,
  type EchatChannel,
  LONGEST_SMS_SENDER,
  type TelegramPersonalStatus,
} from '@/conversations/connections'
import { normalizePhoneUa } from '@/core/format'
import { notePause } from '../automations/automations'
import { field } from '../core/fields'
import { sendOut } from '../core/outbox'
import { playedAnswer, playsIn } from '../core/played'
import { refuse, route } from '../core/route'
import { hashOf, randomCode, randomDigits } from '../core/secrets'
import { checkSecret, KEY } from '../shops/keyChecks'
import { askedShop, type ShopFacts, type ShopSecret, withSecrets } from '../shops/shopFacts'
import { gatewayId } from './messengerFacts'

const SETTINGS = { right: 'settings' } as const

/** A typed key is checked and takes the stored one's place; without one the stored key must be there. */
export function withKey(shop: ShopFacts, name: ShopSecret, typed: string): ShopFacts {
  if (!typed) return shop.secrets[name] ? shop : refuse(400, 'Вставте API-ключ')
  checkSecret(name, typed)
  return withSecrets(shop, { [name]: typed })
}
/** Digits with the country's code. */
export function phoneDigits(typed: string): string {
  const digits = normalizePhoneUa(typed).slice(1)
  return /^\d{11,15}$/.test(digits) ? digits : refuse(400, 'Вкажіть номер з кодом країни: 380XXXXXXXXX')
}

const personalTelegram = [
  route('GET /api/shops/:id/tg-personal', { right: 'member' }, (call): TelegramPersonalStatus => {
    const login = call.store.telegramLogin.get(askedShop(call).id)
    return {
      available: true,
      account: login ? { status: login.status, name: login.name, phone: login.phone, error: null } : null,
    }
  }),
  route(
    'POST /api/shops/:id/tg-personal/code',
    { ...SETTINGS, body: { phone: field.text(40).default('') } },
    (call) => {
      const { id, secrets } = askedShop(call)
      if (secrets.telegram_session) refuse(409, 'Особистий Telegram уже підключено')
      const phone = `+${phoneDigits(call.body.phone)}`
      const code = randomDigits(5)
      call.store.telegramLogin.put({ id, status: 'code_sent', phone, name: null, code_hash: hashOf(code) })
      sendOut(call.common, call.now, { kind: 'sms', to: phone, subject: 'Telegram', text: `Код для входу: ${code}` })
    },
  ),
  route(
    'POST /api/shops/:id/tg-personal/sign-in',
    { ...SETTINGS, body: { code: field.text(40).default(''), password: field.exact().default('') } },
    (call) => {
      const { store, body, user } = call
      const shop = askedShop(call)
      const login = store.telegramLogin.get(shop.id)
      if (!login || login.status === 'active') return refuse(409, 'Спершу надішліть код')
      if (login.status === 'code_sent') {
        if (hashOf(body.code) !== login.code_hash) refuse(400, 'Невірний код')
        // Played: the accounts whose number ends in 2 have a cloud password.
        if (login.phone.endsWith('2'))
          return void store.telegramLogin.put({ ...login, status: 'password_needed', code_hash: null })
      } else if (!body.password || playsIn('refused', body.password)) refuse(400, 'Невірний хмарний пароль')
      store.telegramLogin.put({ ...login, status: 'active', code_hash: null, name: user.full_name })
      store.shop.put(withSecrets(shop, { telegram_session: randomCode() }))
    },
  ),
  route('DELETE /api/shops/:id/tg-personal', SETTINGS, (call) => {
    const { id } = call.store.shop.put(withSecrets(askedShop(call), { telegram_session: null }))
    call.store.telegramLogin.remove(id)
  }),
]

const bots = [
  route('POST /api/shops/:id/telegram-bot/setup', { ...SETTINGS, body: { bot_token: KEY } }, (call) => {
    const token = call.body.bot_token || refuse(400, 'Вставте токен бота')
    const shop = withKey(askedShop(call), 'telegram_bot_token', token)
    call.store.shop.put({ ...shop, telegram_bot_username: `shop${hashOf(token).slice(0, 5)}_bot` })
    return playedAnswer({ ok: true }, token)
  }),
  route('DELETE /api/shops/:id/telegram-bot', SETTINGS, (call) => {
    call.store.shop.put({ ...withSecrets(askedShop(call), { telegram_bot_token: null }), telegram_bot_username: null })
  }),
  route(
    'PATCH /api/shops/:id/telegram-bot/greeting',
    { ...SETTINGS, body: { greeting: field.text(2_000) } },
    (call) => {
      call.store.shop.put({ ...askedShop(call), telegram_greeting: call.body.greeting || null })
    },
  ),
  route('POST /api/shops/:id/viber-bot/setup', { ...SETTINGS, body: { token: KEY } }, (call) => {
    const token = call.body.token || refuse(400, 'Вставте auth_token бота')
    const shop = withKey(askedShop(call), 'viber_bot_token', token)
    const [name, uri] = [shop.viber_bot_name ?? shop.name, `shop${hashOf(token).slice(0, 5)}`]
    call.store.shop.put({ ...shop, viber_bot_name: name, viber_bot_uri: uri })
    return playedAnswer({ name, uri }, token)
  }),
  route('DELETE /api/shops/:id/viber-bot', SETTINGS, (call) => {
    const shop = withSecrets(askedShop(call), { viber_bot_token: null })
    call.store.shop.put({ ...shop, viber_bot_name: null, viber_bot_uri: null })
  }),
]

const GATEWAYS: Record<EchatChannel, { channel: string; key: ShopSecret }> = {
  'viber-number': { channel: 'viber_number', key: 'viber_number_key' },
  'whatsapp-number': { channel: 'whatsapp', key: 'whatsapp_key' },
  tiktok: { channel: 'tiktok', key: 'tiktok_key' },
}
const GATEWAY_BODY = { api_key: KEY, number: field.text(40).default(''), tiktok_user_id: field.text(80).default('') }

function gatewayRoutes(path: EchatChannel) {
  const { channel, key } = GATEWAYS[path]
  const isTikTok = path === 'tiktok'
  return [
    route(`GET /api/${path}/shops/:id`, SETTINGS, (call): EchatAccountStatus => {
      const shop = askedShop(call)
      const gateway = call.store.gateway.get(gatewayId(channel, shop.id))
      if (!gateway) return { account: null }
      const { address, hook, last_event_at } = gateway
      const who = isTikTok
        ? { tiktok_user_id: address, username: `shop_${address.slice(-4)}` }
        : { number: address, webhook_url: `${call.origin}/api/${path}/webhook/${hook}` }
      return {
        account: {
          ...who,
          status: shop.secrets[key] ? (gateway.state ?? 'active') : 'disconnected',
          last_event_at,
          error: null,
        },
      }
    }),
    route(`POST /api/${path}/shops/:id/connect`, { ...SETTINGS, body: GATEWAY_BODY }, (call) => {
      const { store, body } = call
      const shop = store.shop.put(withKey(askedShop(call), key, body.api_key))
      const address = isTikTok
        ? body.tiktok_user_id || refuse(400, 'Вкажіть TikTok ID акаунта')
        : phoneDigits(body.number)
      const id = gatewayId(channel, shop.id)
      store.gateway.put({
        id,
        shop_id: shop.id,
        hook: randomCode(),
        last_event_at: null,
        ...store.gateway.get(id),
        state: undefined,
        address,
      })
      return playedAnswer({ ok: true }, body)
    }),
    route(`DELETE /api/${path}/shops/:id`, SETTINGS, (call) => {
      call.store.shop.put(withSecrets(askedShop(call), { [key]: null }))
    }),
  ]
}

const SMS_SETUP = {
  provider: field.oneOf(['turbosms', 'smsfly'], 'Невідомий провайдер'),
  api_token: KEY,
  sender_name: field.text(LONGEST_SMS_SENDER).default(''),
}
const SMS_CREDIT = 500
const SMS_PRICE = 1.25

const sms = [
  route('POST /api/shops/:id/sms/setup', { ...SETTINGS, body: SMS_SETUP }, (call) => {
    const { store, body } = call
    const shop = withKey(askedShop(call), 'sms_api_token', body.api_token || refuse(400, 'Вставте API-ключ'))
    store.shop.put({ ...shop, sms_provider: body.provider, sms_sender_name: body.sender_name || null })
    const balance = Math.max(0, SMS_CREDIT - SMS_PRICE * store.sms.where('shop_id', shop.id).length)
    return playedAnswer({ balance }, body)
  }),
  route(
    'PATCH /api/shops/:id/sms/auto-ttn',
    { ...SETTINGS, body: { enabled: field.flag(), template: field.maybe(field.text(600)) } },
    (call) => {
      const shop = askedShop(call)
      const { enabled, template = shop.sms_ttn_template } = call.body
      if (enabled && !shop.secrets.sms_api_token) refuse(400, 'Спершу підключіть SMS-провайдера')
      const isTurnedOn = enabled && !shop.sms_auto_ttn
      const details = isTurnedOn ? { ...shop.details, sms_since: call.at } : shop.details
      call.store.shop.put({ ...shop, sms_auto_ttn: enabled, sms_ttn_template: template || null, details })
      notePause(call.store, 'routine:sms_ttn', [shop.sms_auto_ttn, enabled], call.at, shop.id)
      const sent = call.store.order.where('shop_id', shop.id).filter(({ ttn }) => ttn)
      return { ok: true, ...(isTurnedOn && { seeded: sent.length }) }
    },
  ),
  route('DELETE /api/shops/:id/sms', SETTINGS, (call) => {
    const shop = withSecrets(askedShop(call), { sms_api_token: null })
    call.store.shop.put({ ...shop, sms_provider: null })
  }),
]

export default [...personalTelegram, ...bots, ...ECHAT_CHANNELS.flatMap(gatewayRoutes), ...sms]
