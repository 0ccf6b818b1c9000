/*
 * Judges a shop's secret or site address by its text alone, with no call to the service itself.
 * Each secret's name leads to an entry in one table, which holds the pattern the text must match
 * and the Ukrainian message for when it doesn't. refusalOf works out that message or null, and
 * checkSecret turns a message into a 400 answer. checkSite does the same for addresses with a
 * pattern of its own. Both paths also consult playsIn, so that a refusal can be played out on
 * purpose.
 */
import { KEY_PREFIXES } from '@/core/outside'
import type { MarketKey } from '@/core/vocab/channels'
import { foreignKeyText } from '@/shops/credentials'
import { field } from '../core/fields'
import { playsIn } from '../core/played'
import { refuse } from '../core/route'
import type { ShopSecret } from './shopFacts'

/** The key of an outside service in a request. Any one of the right form works, unless it says "refused". */
export const KEY = field.text(4_000).default('')

/**
 * The prefix does two jobs: key() builds it into the form, and refusalOf hands it to
 * foreignKeyText. The minimum length counts only what follows it, so a Rozetka token needs its
 * prefix and then at least 20 characters without a space. The patterns carry no g flag, so these
 * shared objects keep no position from one test to the next.
 */
interface Check {
  form: RegExp
  refusal: string
  /** How the service's keys begin: another one's are told apart by it. */
  prefix?: (typeof KEY_PREFIXES)[keyof typeof KEY_PREFIXES]
}
/** A key that was not copied whole is refused as well. */
const key = (least: number, refusal: string, prefix?: Check['prefix']): Check => ({
  form: new RegExp(`^${prefix ?? ''}\\S{${least},}$`),
  refusal,
  prefix,
})
/**
 * One character other than a line break is enough, as a password has no form to hold it to; an
 * empty one still fails.
 */
const password = (refusal: string): Check => ({ form: /./, refusal })
const WHOLE = 'Перевірте, чи скопійовано його повністю.'

/**
 * The Record half makes the compiler demand an entry for each marketplace's API token, while other
 * secrets may be left out. The certificate has a form of its own because it spans several lines,
 * which the \S of key() would refuse.
 */
const CHECKS: Record<`${MarketKey}_api_token`, Check> & Partial<Record<ShopSecret, Check>> = {
  prom_api_token: key(20, `Prom не прийняв токен. ${WHOLE}`),
  prom_password: password('Prom не прийняв логін або пароль.'),
  rozetka_api_token: key(20, `Розетка не прийняла токен. ${WHOLE}`, KEY_PREFIXES.rozetka),
  rozetka_password: password('Розетка не прийняла логін або пароль.'),
  rz_delivery_api_token: key(16, `ROZETKA Delivery не прийняла токен. ${WHOLE}`),
  epicentr_api_token: key(8, `Епіцентр не прийняв ключ. ${WHOLE}`, KEY_PREFIXES.epicentr),
  kasta_api_token: key(10, `Kasta не прийняла токен. ${WHOLE}`),
  np_api_key: key(16, `Нова Пошта не прийняла ключ. ${WHOLE}`),
  ukrposhta_bearer: key(8, 'Укрпошта не прийняла Bearer eCom.'),
  ukrposhta_bearer_status: key(8, 'Укрпошта не прийняла Bearer StatusTracking.'),
  ukrposhta_counterparty: key(8, 'Укрпошта не прийняла Counterparty token.'),
  meest_password: password('Meest не прийняв логін або пароль.'),
  meest_api_token: key(8, `Meest не прийняв токен. ${WHOLE}`),
  mono_acquire_token: key(16, `Monobank не прийняв X-Token. ${WHOLE}`),
  mono_token: key(16, `Monobank не прийняв токен. ${WHOLE}`),
  novapay_refresh_token: key(16, 'NovaPay не прийняв Refresh Token: згенеруйте новий.'),
  novapay_certificate: {
    form: /^[\s\S]{20,}$/,
    refusal: 'NovaPay не прийняв сертифікат: скопіюйте його разом із першим і останнім рядком.',
  },
  liqpay_private_key: key(16, 'LiqPay не прийняв ключі: обидва мають бути з одного магазину.'),
  wfp_secret: key(16, `WayForPay не прийняв secret key. ${WHOLE}`),
  vchasno_edo_token: key(16, `Вчасно.ЕДО не прийняв токен. ${WHOLE}`),
  vchasno_token: key(16, 'Вчасно.Каса не знайшла касу за цим токеном.'),
  checkbox_license_key: key(12, 'Checkbox не знайшов касу за цим ключем ліцензії.'),
  checkbox_pin_code: { form: /^\d{4,10}$/, refusal: 'Checkbox не прийняв PIN касира.' },
  woo_consumer_key: key(8, 'Сайт не прийняв Consumer Key.', KEY_PREFIXES.wooKey),
  woo_consumer_secret: key(8, 'Сайт не прийняв Consumer Secret.', KEY_PREFIXES.wooSecret),
  magento_api_key: key(4, 'Сайт не прийняв імʼя користувача або ключ.'),
  horoshop_password: password('Horoshop не прийняв логін або пароль адміністратора.'),
  telegram_bot_token: { form: /^\d{5,}:[\w-]{10,}$/, refusal: `Telegram не прийняв токен бота. ${WHOLE}` },
  viber_bot_token: key(16, `Viber не прийняв токен бота. ${WHOLE}`),
  viber_number_key: key(8, `E-chat не прийняв API-ключ. ${WHOLE}`),
  whatsapp_key: key(8, `E-chat не прийняв API-ключ. ${WHOLE}`),
  tiktok_key: key(8, `E-chat не прийняв API-ключ. ${WHOLE}`),
  echat_voip_key: key(8, `E-chat не прийняв API KEY номера. ${WHOLE}`),
  stream_key: key(8, `Stream Telecom не прийняв ключ. ${WHOLE}`),
  binotel_key: key(6, 'Binotel не прийняв API Key або API Secret.'),
  binotel_secret: key(8, 'Binotel не прийняв API Key або API Secret.'),
  sms_api_token: key(8, `SMS-провайдер не прийняв ключ. ${WHOLE}`),
}

/** What the service says to this key; nothing when it takes it. */
export function refusalOf(name: ShopSecret, text: string): string | null {
  const check = CHECKS[name]
  // A secret with no entry, such as magento_api_user or telegram_session, is accepted as it is,
  // even when empty.
  if (!check) return null
  // Looked up first, so that a key of another service gets that more telling message instead of
  // the general one. Passwords are left out: they are free text.
  const foreign = name.endsWith('_password') ? null : foreignKeyText(text, check.prefix)
  // Null means accepted, so both conditions must hold: the form matches and the text does not play
  // a refusal.
  return foreign ?? (check.form.test(text) && !playsIn('refused', text) ? null : check.refusal)
}
export function checkSecret(name: ShopSecret, text: string) {
  const refusal = refusalOf(name, text)
  if (refusal) refuse(400, refusal)
}

/** A site that this service would have to reach. */
export function checkSite(address: string) {
  if (!/^(https?:\/\/)?[^\s/]+\.[^\s/]+/i.test(address))
    refuse(400, 'Адреса сайту має бути такою: https://myshop.com.ua')
  if (playsIn('refused', address)) refuse(400, 'Сайт не відповідає — перевірте адресу.')
}
