/**
 * Who runs the service and where it is found: a deployment names these when it builds the client.
 * What is not named stays a visible blank, so that nobody takes it for real.
 */
const env = import.meta.env

export const SITE_ORIGIN: string = (env.VITE_SITE_ORIGIN || 'https://example.com').replace(/\/$/, '')
/** For texts that name an address of the service. Without a named origin, the host on which they are read. */
export const SITE_HOST: string = (!env.VITE_SITE_ORIGIN && globalThis.location?.host) || new URL(SITE_ORIGIN).host
export const TELEGRAM_CHANNEL: string = env.VITE_TELEGRAM_CHANNEL || 'https://example.com/telegram'
export const INSTAGRAM_PAGE: string = env.VITE_INSTAGRAM_PAGE || 'https://example.com/instagram'
export const THREADS_PAGE: string = env.VITE_THREADS_PAGE || 'https://example.com/threads'
export const APP_STORE_PAGE: string = env.VITE_APP_STORE_PAGE || 'https://example.com/app-store'
export const IS_APP_IN_STORE = Boolean(env.VITE_APP_STORE_PAGE)

export const SUPPORT_EMAIL: string = env.VITE_SUPPORT_EMAIL || 'support@example.com'
const bot: string = (env.VITE_SUPPORT_BOT || '').replace(/^@/, '')
export const SUPPORT_BOT_HANDLE = `@${bot || '________'}`
export const HAS_SUPPORT_BOT = bot !== ''
/** Where support is written to; without a bot that is the contact form. */
export const SUPPORT_BOT_CHAT = bot ? `https://t.me/${bot}` : '/#contact'

/** An address with `{domain}` and `{size}` in it that answers with a site's icon. Without it no outside service is asked. */
export const FAVICON_SERVICE: string = env.VITE_FAVICON_SERVICE || ''

export interface OperatorDetails {
  name: string
  ipn: string
  email: string
  tg: string
  kveds: string
  address: string
}
export const OPERATOR_DETAILS: OperatorDetails = {
  name: env.VITE_OPERATOR_NAME || 'ФОП ____________',
  ipn: env.VITE_OPERATOR_IPN || '__________',
  email: SUPPORT_EMAIL,
  tg: SUPPORT_BOT_HANDLE,
  kveds: env.VITE_OPERATOR_KVEDS || '__.__',
  address: env.VITE_OPERATOR_ADDRESS || 'Україна, ____________',
}
export const IS_OPERATOR_NAMED = Boolean(env.VITE_OPERATOR_NAME && env.VITE_OPERATOR_IPN && env.VITE_OPERATOR_ADDRESS)
