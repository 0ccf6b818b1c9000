import { readOnce, sendJson, useRead } from '@/core/api'
import type { SessionUser } from '@/core/session'
import { SYNC_STATE_ADDRESS, type SyncState } from '@/core/sync'
import { sendCheck } from '../shopsData'

const ONBOARDING = '/api/onboarding/state'
interface OnboardingState {
  /** Whether the assistant leads this account through its first steps. */
  eligible?: boolean
  steps?: { id: string; done?: boolean; skipped?: boolean }[]
  answers?: { has_shop?: string | null }
  context?: { orders?: number; products?: number }
}
export const useOnboarding = (refreshInterval = 0) =>
  useRead<OnboardingState>(ONBOARDING, { refreshInterval, revalidateOnFocus: refreshInterval > 0 })
export const useAccount = () => useRead<SessionUser>('/api/auth/me', { revalidateOnFocus: false }).data
export const useRunningSyncs = (refreshInterval: number) =>
  useRead<SyncState>(SYNC_STATE_ADDRESS, { refreshInterval }).data?.running ?? []

const UNTIL_SOME = 8_000
/** How many products the shop's marketplaces have brought; asked for again until there are some. `null` asks nothing. */
export const usePulledProducts = (shopId: number | null) =>
  useRead<{ total?: number }>(shopId === null ? null : `/api/products/selection?shop_id=${shopId}&limit=1`, {
    refreshInterval: (latest) => (latest?.total ? 0 : UNTIL_SOME),
  }).data?.total ?? 0

/** Steps that count; the one more marketplace only once it is there. */
const STEPS = ['connect', 'rozetka', 'np', 'np_sender', 'payments', 'automation']
export function onboardingProgress({ steps }: OnboardingState) {
  if (!steps) return null
  const counted = steps.filter(({ id, done }) => STEPS.includes(id) && (id !== 'rozetka' || done))
  return { done: counted.filter((step) => step.done || step.skipped).length, total: counted.length }
}

export const checkPromToken = (token: string) => sendCheck('/api/onboarding/check-prom', { token })
export const sendDesktopLink = () => sendJson<{ email?: string }>('POST', '/api/auth/desktop-link')
export const olxConsentPage = (shopId: number) => readOnce<{ url?: string }>(`/api/olx/oauth/start?shop_id=${shopId}`)
