import { thenRefreshed } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { recordAt } from '@/core/api/sharedRecord'
import '../catalogueContract'
import { refreshCatalogue } from '../catalogueData'
import type { StorefrontPaymentSettings } from '../storefront'

const STOREFRONT = '/api/manual/storefront'
const PAYMENTS = '/api/manual/payments'
const CHANNEL = '/api/manual/tg-channel'

export const useStorefrontSettings = () => useRead(STOREFRONT)
export const usePaymentSettings = () => useRead(PAYMENTS)
export const useTelegramChannel = () => useRead(CHANNEL)

export const STOREFRONT_ADDRESS = recordAt(STOREFRONT, ({ slug }) => ({ slug: slug ?? '' }))
export const saveStorefrontAddress = ({ slug }: { slug: string }) => sendJson('POST', STOREFRONT, { slug })
export const removeStorefrontAddress = () => sendJson('DELETE', STOREFRONT)
export const saveTemplate = (template: string) =>
  thenRefreshed(sendJson('POST', '/api/manual/storefront/template', { template }), STOREFRONT)
export const saveHideOutOfStock = (hide: boolean) =>
  thenRefreshed(sendJson('POST', '/api/manual/storefront/hide-oos', { hide }), STOREFRONT)

/** What is stored of a key stays with the server. */
export const paymentForm = ({ provider, wfp_account }: StorefrontPaymentSettings) => ({
  provider: provider ?? '',
  account: wfp_account ?? '',
  token: '',
  secret: '',
})
export const PAYMENT_SETTINGS = recordAt(PAYMENTS, paymentForm, '/api/shops')
export const savePaymentSettings = ({ provider, account, token, secret }: ReturnType<typeof paymentForm>) =>
  sendJson('POST', PAYMENTS, {
    provider: provider || null,
    mono_acquire_token: token || undefined,
    ...(provider === 'wayforpay' && { wfp_account: account, wfp_secret: secret || undefined }),
  })

export const TELEGRAM_CHANNEL = recordAt(CHANNEL, ({ channel }) => ({ channel: channel ?? '' }))
export const saveTelegramChannel = ({ channel }: { channel: string }) => sendJson('POST', CHANNEL, { channel })

export async function importYmlFeed(feed_url: string) {
  const result = await sendJson('POST', '/api/manual/import-feed', { feed_url })
  void refreshCatalogue()
  // As with the first product that is typed in, the shop may have got its own channel of sales.
  void refreshKeys('/api/shops', '/api/auth/me')
  return result
}
