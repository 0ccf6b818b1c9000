/**
 * Outside services as a seller knows them: where their cabinets are, and how their keys begin.
 * When one of them moves or changes its keys, this is the place. Those of marketplaces and carriers stand in their records.
 */
export const CABINETS = {
  monobankPersonal: 'https://api.monobank.ua',
  monobankBusiness: 'https://web.monobank.ua',
  monobankPay: 'https://pay.monobank.ua',
  novaPay: 'https://business.novapay.ua',
  liqPay: 'https://www.liqpay.ua',
  vchasnoEdo: 'https://edo.vchasno.ua',
  vchasnoKasa: 'https://kasa.vchasno.ua',
  checkbox: 'https://my.checkbox.ua',
} as const

export const PROM_SITE = 'https://prom.ua'
export const ROZETKA_SITE = 'https://rozetka.com.ua'
export const INSTAGRAM_SITE = 'https://www.instagram.com'
export const ECHAT_SIGNUP_URL = 'https://e-chat.tech'
export const TURBOSMS_SITE = 'turbosms.ua'
export const SMSFLY_SITE = 'sms-fly.ua'
export const BINOTEL_SUPPORT_EMAIL = 'support@binotel.ua'
export const STREAM_SUPPORT_EMAIL = 'support@streamtele.com'
export const NOTIFY_BOT_USERNAME = 'kordyx_bot'
export const CHAT_ID_BOT_USERNAME = 'userinfobot'
export const BLACKBOX = { cabinet: 'https://blackbox.net.ua', report: 'https://blackbox.net.ua/add' }
export const TELEGRAM_LINK_BASE = 'https://t.me/'
/** Knows people's pictures by the digest of their e-mail. */
export const GRAVATAR = 'https://gravatar.com'

export const MEEST_API_EMAIL = 'api@meest.com'

export const KEY_PREFIXES = {
  rozetka: 'rz_',
  epicentr: 'epc_',
  wooKey: 'ck_',
  wooSecret: 'cs_',
} as const

/** An address as people read it: without its scheme. */
export const shownAddress = (address: string) => address.replace(/^https?:\/\/(www\.)?/, '').replace(/\/$/, '')
