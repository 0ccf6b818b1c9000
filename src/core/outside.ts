/**
 * Outside services as a seller knows them: where their cabinets are, and how their keys begin.
 * When one of them moves or changes its keys, this is the place.
 */
export const CABINETS = {
  prom: 'https://my.prom.ua',
  rozetka: 'https://seller.rozetka.com.ua',
  kasta: 'https://hub.kasta.ua',
  epicentr: 'https://merchant.epicentrm.com.ua',
  novaPoshta: 'https://new.novaposhta.ua',
  meest: 'https://business.meest.com',
  monobankPersonal: 'https://api.monobank.ua',
  monobankBusiness: 'https://web.monobank.ua',
  monobankPay: 'https://pay.monobank.ua',
  novaPay: 'https://business.novapay.ua',
  liqPay: 'https://www.liqpay.ua',
  vchasnoEdo: 'https://edo.vchasno.ua',
  vchasnoKasa: 'https://kasa.vchasno.ua',
  checkbox: 'https://my.checkbox.ua',
} as const

export const MEEST_API_EMAIL = 'api@meest.com'

export const KEY_PREFIXES = {
  rozetka: 'rz_',
  epicentr: 'epc_',
  wooKey: 'ck_',
  wooSecret: 'cs_',
} as const

/** An address as people read it: without its scheme. */
export const shownAddress = (address: string) => address.replace(/^https?:\/\/(www\.)?/, '').replace(/\/$/, '')
