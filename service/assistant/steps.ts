import type { OnboardingStep } from '@/assistant/onboarding'
import type { ShopRecord } from '@/core/shop'
import { CONNECTED_KEYS } from '@/core/vocab/channels'
import type { Store } from '../core/facts'
import { inForce, shopRecord } from '../shops/shopFacts'
import type { AssistedFacts } from './assistantFacts'

const MARKETS = [...CONNECTED_KEYS, 'olx'] as const

export const shopRecordsOf = (store: Store): ShopRecord[] =>
  store.shop.all().map((shop) => shopRecord(inForce(store, shop)))
const hasMarket = (shop: ShopRecord) => MARKETS.some((market) => shop[`has_${market}`])
export const hasBank = (shop: ShopRecord) => shop.has_mono || shop.has_novapay
const hasAutomation = (shop: ShopRecord) =>
  shop.sms_auto_ttn || Object.entries(shop).some(([name, value]) => name.startsWith('auto_') && value === true)

export const hasScenario = (store: Store) =>
  Boolean(store.automationRule.find('enabled', true) ?? store.automationPreset.find('on', true))

/** Every step in its order. What is done follows from the account's real connections. */
export function stepsOf(shops: readonly ShopRecord[], { answers, seen, skipped }: AssistedFacts, hasRule: boolean) {
  const hasShop = shops.length > 0
  const sellsAlone = answers.has_shop === 'none' || answers.has_shop === 'want'
  const done: Record<OnboardingStep, boolean> = {
    intro: hasShop || Boolean(answers.has_shop),
    connect: shops.some(hasMarket) || (hasShop && sellsAlone),
    wow: seen.includes('wow'),
    rozetka: shops.some((shop) => shop.has_prom) && shops.some((shop) => shop.has_rozetka),
    np: shops.some((shop) => shop.has_np),
    np_sender: shops.some((shop) => shop.has_np_sender),
    payments: shops.some(hasBank),
    automation: hasRule || shops.some(hasAutomation),
  }
  // Without a key there is no sender to choose.
  const isSkipped = (id: string) => skipped.includes(id) || (id === 'np_sender' && skipped.includes('np') && !done.np)
  return Object.entries(done).map(([id, isDone]) => ({ id, done: isDone, skipped: !isDone && isSkipped(id) }))
}
