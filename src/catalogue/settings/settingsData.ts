import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import '../catalogueContract'
import { refreshCatalogue } from '../catalogueData'

const STOREFRONT = '/api/manual/storefront'
const PAYMENTS = '/api/manual/payments'
const CHANNEL = '/api/manual/tg-channel'

export const useStorefrontSettings = () => useRead(STOREFRONT)
export const usePaymentSettings = () => useRead(PAYMENTS)
export const readPaymentSettings = () => readOnce(PAYMENTS)
export const useTelegramChannel = () => useRead(CHANNEL)

/** Ends when the fresh record is there: a choice would else jump back for a moment. */
async function writeStorefront<T>(method: WriteMethod, rest: string, body?: object) {
  const answer = await sendJson<T>(method, `${STOREFRONT}${rest}`, body)
  await refreshKeys(STOREFRONT)
  return answer
}
export const saveStorefrontAddress = (slug: string) => writeStorefront<{ slug: string }>('POST', '', { slug })
export const removeStorefrontAddress = () => writeStorefront('DELETE', '')
export const saveTemplate = (template: string) => writeStorefront('POST', '/template', { template })
export const saveHideOutOfStock = (hide: boolean) => writeStorefront('POST', '/hide-oos', { hide })

export async function savePaymentSettings(settings: {
  provider: string | null
  mono_acquire_token?: string
  wfp_account?: string
  wfp_secret?: string
}) {
  await sendJson('POST', PAYMENTS, settings)
  await refreshKeys(PAYMENTS, '/api/shops')
}

export async function saveTelegramChannel(channel: string) {
  await sendJson('POST', CHANNEL, { channel })
  await refreshKeys(CHANNEL)
}

export async function importYmlFeed(feed_url: string) {
  const result = await sendJson('POST', '/api/manual/import-feed', { feed_url })
  void refreshCatalogue()
  // As with the first product that is typed in, the shop may have got its own channel of sales.
  void refreshKeys('/api/shops')
  return result
}
