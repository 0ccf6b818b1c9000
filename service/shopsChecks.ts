import { setTimeout as wait } from 'node:timers/promises'
import { KEY_PREFIXES } from '@/core/outside'
import { foreignKeyText } from '@/shops/credentials'
import { SpecialAnswer, sendJson } from './answers'
import { refuse } from './route'
import type { ShopSecret } from './shopFacts'

/**
 * The outside services as this service plays them. Any key of the right form works; one with "refused" in it is refused,
 * and one with "slow" in it makes the answer take its time.
 */
const isRefused = (text: string) => /refused/i.test(text)
const SLOW_MS = 4_000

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
const password = (refusal: string): Check => ({ form: /./, refusal })
const WHOLE = 'Перевірте, чи скопійовано його повністю.'

const CHECKS: Partial<Record<ShopSecret, Check>> = {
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
  vchasno_edo_token: key(16, `Вчасно.ЕДО не прийняв токен. ${WHOLE}`),
  vchasno_token: key(16, 'Вчасно.Каса не знайшла касу за цим токеном.'),
  checkbox_license_key: key(12, 'Checkbox не знайшов касу за цим ключем ліцензії.'),
  checkbox_pin_code: { form: /^\d{4,10}$/, refusal: 'Checkbox не прийняв PIN касира.' },
  woo_consumer_key: key(8, 'Сайт не прийняв Consumer Key.', KEY_PREFIXES.wooKey),
  woo_consumer_secret: key(8, 'Сайт не прийняв Consumer Secret.', KEY_PREFIXES.wooSecret),
  magento_api_key: key(4, 'Сайт не прийняв імʼя користувача або ключ.'),
  horoshop_password: password('Horoshop не прийняв логін або пароль адміністратора.'),
}

/** What the service says to this key; nothing when it takes it. */
export function refusalOf(name: ShopSecret, text: string): string | null {
  const check = CHECKS[name]
  if (!check) return null
  const foreign = name.endsWith('_password') ? null : foreignKeyText(text, check.prefix)
  return foreign ?? (check.form.test(text) && !isRefused(text) ? null : check.refusal)
}
export function checkSecret(name: ShopSecret, text: string) {
  const refusal = refusalOf(name, text)
  if (refusal) refuse(400, refusal)
}

/** A site that this service would have to reach. */
export function checkSite(address: string) {
  if (!/^(https?:\/\/)?[^\s/]+\.[^\s/]+/i.test(address))
    refuse(400, 'Адреса сайту має бути такою: https://myshop.com.ua')
  if (isRefused(address)) refuse(400, 'Сайт не відповідає — перевірте адресу.')
}

/** The answer, at the pace of the outside service that was asked with `body`. */
export function askedSlowly(body: object, answer: unknown) {
  const isSlow = Object.values(body).some((value) => typeof value === 'string' && /slow/i.test(value))
  if (!isSlow) return answer
  return new SpecialAnswer(async (reply) => {
    await wait(SLOW_MS)
    return sendJson(reply, answer)
  })
}
