import { ApiError, isUnanswered, readOnce, sendJson, setRead, useRead } from '@/core/api'
import type { SessionUser } from '@/core/session'
import type { ShopRecord } from '@/core/shop'
import { SYNC_STATE_ADDRESS, type SyncState } from '@/core/sync'
import { createShop, type ShopFields, saveShopFields } from '../shopsData'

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

interface TokenCheck {
  ok?: boolean
  message?: string
}
/** The answer counts whatever its status. */
export const checkPromToken = (token: string) =>
  sendJson<TokenCheck>('POST', '/api/onboarding/check-prom', { token }).catch((problem): TokenCheck => {
    if (problem instanceof ApiError && problem.body) return { ok: false, message: problem.detail, ...problem.body }
    throw problem
  })

export const sendDesktopLink = () => sendJson<{ email?: string }>('POST', '/api/auth/desktop-link')
export const olxConsentPage = (shopId: number) => readOnce<{ url?: string }>(`/api/olx/oauth/start?shop_id=${shopId}`)

/**
 * The shop that one visit to the wizard makes: every later press goes on with it, also where the answer that it was made
 * never came.
 */
export class FirstShop {
  #record: ShopRecord | undefined
  #mayExist = false

  get isBegun() {
    return this.#mayExist || this.#record !== undefined
  }

  async #find() {
    if (this.#record || !this.#mayExist) return this.#record
    this.#record = (await readOnce<{ shops?: ShopRecord[] }>('/api/shops')).shops?.at(-1)
    this.#mayExist = false
    return this.#record
  }

  async #create(fields: ShopFields) {
    this.#mayExist = true
    try {
      this.#record = (await createShop(fields)).shop
    } catch (problem) {
      this.#mayExist = isUnanswered(problem)
      throw problem
    }
    return this.#record
  }

  /** Its id; the name is only for a shop that is not there yet. */
  async id(name: string): Promise<number> {
    const shop = (await this.#find()) ?? (await this.#create({ name }))
    if (!shop) throw new ApiError(200, '')
    return shop.id
  }

  /** The shop with these fields, under the typed name or else `otherwise`. */
  async save(name: string, otherwise: string, fields: ShopFields = {}) {
    const known = await this.#find()
    const change = name ? { name, ...fields } : fields
    if (!known) await this.#create({ name: otherwise, ...change })
    else if (Object.keys(change).length > 0) await saveShopFields(known.id, change)
  }

  /** The workspace sees it at once, not only with the next answer. */
  show() {
    const shop = this.#record
    if (shop)
      void setRead<{ shops: ShopRecord[] }>('/api/shops', (known) => (known?.shops.length ? known : { shops: [shop] }))
  }
}
