const PLAY_STORE = 'https://play.google.com'

export const BANK_APPS = [
  { name: 'monobank', id: 'com.ftband.mono', color: '#111' },
  { name: 'Приват24', id: 'ua.privatbank.ap24', color: '#5BA41E' },
  { name: 'ПУМБ', id: 'com.fuib.android.spot.online', color: '#D7262C' },
  { name: 'Sense', id: 'ua.alfabank.mobile.android', color: '#E5232F' },
  { name: 'А-Банк', id: 'ua.com.abank', color: '#3BB54A' },
  { name: 'Райффайзен', id: 'ua.raiffeisen.myraif', color: '#E8C300' },
  { name: 'izibank', id: 'ua.izibank.app', color: '#7B3FE4' },
  { name: 'NovaPay', id: 'ua.novapay.novapaymobile', color: '#DA291C' },
  { name: 'ЕКО-банк', id: 'com.ugb.app', color: '#2E8B57' },
  { name: 'ОТП', id: 'ua.otpbank.android', color: '#52AE30' },
  { name: 'Глобус', id: 'com.t18.bone.personal.globus', color: '#1E5AA8' },
  { name: 'Креді Агріколь', id: 'ua.creditagricole.mobile.app', color: '#00845A' },
  { name: 'UKRSIB', id: 'com.ukrsibbank.uso.android', color: '#00A1DE' },
  { name: 'Таскомбанк', id: 'com.tas.tas2u', color: '#0B3B8C' },
  { name: 'Восток', id: 'com.vostok.bv', color: '#1E3A5F' },
] as const

/** Android opens the bank link in this app, or the app's page in the store where it is missing. */
export function intentAddress(bankLink: string, appId: string): string {
  const store = encodeURIComponent(`${PLAY_STORE}/store/apps/details?id=${appId}`)
  const target = bankLink.replace(/^https:\/\//, '')
  return `intent://${target}#Intent;scheme=https;package=${appId};S.browser_fallback_url=${store};end`
}

export type Device = 'android' | 'ios' | 'computer'
export function deviceOf(userAgent: string): Device {
  if (/android/i.test(userAgent)) return 'android'
  return /iphone|ipad|ipod/i.test(userAgent) ? 'ios' : 'computer'
}
