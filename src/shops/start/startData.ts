/*
 * Binds the start screens to their server endpoints: hooks for what is read and refreshed, plain
 * functions for requests made once on demand.
 */
import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { SYNC_STATE_ADDRESS } from '@/core/sync'
import { checkAnswer } from '../shopsData'

export const useAccount = () => useRead('/api/auth/me', { revalidateOnFocus: false }).data
export const useRunningSyncs = (refreshInterval: number) =>
  useRead(SYNC_STATE_ADDRESS, { refreshInterval }).data?.running ?? []

const UNTIL_SOME = 8_000
/** How many products the shop's marketplaces have brought; asked for again until there are some. `null` asks nothing. */
export const usePulledProducts = (shopId: number | null) =>
  useRead(shopId === null ? null : at('/api/products/selection', { shop_id: shopId, limit: 1 }), {
    // A total of 3 gives an interval of 0, which ends the asking; a total of 0 or no answer yet
    // gives 8000 ms.
    refreshInterval: (latest) => (latest?.total ? 0 : UNTIL_SOME),
  }).data?.total ?? 0

export const checkPromToken = (token: string) => checkAnswer(sendJson('POST', '/api/onboarding/check-prom', { token }))
export const sendDesktopLink = () => sendJson('POST', '/api/auth/desktop-link')
export const olxConsentPage = (shopId: number) => readOnce(at('/api/olx/oauth/start', { shop_id: shopId }))
