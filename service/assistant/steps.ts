import type { OnboardingStep } from '@/assistant/onboarding'
import type { ShopRecord } from '@/core/shop'
import { CONNECTED_KEYS } from '@/core/vocab/channels'
import type { Store } from '../core/facts'
import { inForce, shopRecord } from '../shops/shopFacts'
import type { AssistedFacts } from './assistantFacts'

const MARKETS = [...CONNECTED_KEYS, 'olx'] as const

export const shopRecordsOf = (store: Store): ShopRecord[] =>
  store.shop.all().map((shop) => shopRecord(inForce(store, shop)))
export const hasBank = (shop: ShopRecord) => shop.has_mono || shop.has_novapay
const hasAutomation = (shop: ShopRecord) =>
  shop.sms_auto_ttn || Object.entries(shop).some(([name, value]) => name.startsWith('auto_') && value === true)

export const hasScenario = (store: Store) =>
  Boolean(store.automationRule.find('enabled', true) ?? store.automationPreset.find('on', true))

/** Every step in its order. What is done follows from the account's real connections. */
export function stepsOf(shops: readonly ShopRecord[], { answers, seen, skipped }: AssistedFacts, hasRule: boolean) {
  const hasShop = shops.length > 0
  const markets = MARKETS.filter((market) => shops.some((shop) => shop[`has_${market}`]))
  const sellsAlone = answers.has_shop === 'none' || answers.has_shop === 'want'
  const done: Record<OnboardingStep, boolean> = {
    intro: hasShop || Boolean(answers.has_shop),
    connect: markets.length > 0 || (hasShop && sellsAlone),
    wow: seen.includes('wow'),
    // Who has one of these two is asked for the other by name, anybody else for any second one.
    rozetka: markets.length > 1 && markets.includes('prom') === markets.includes('rozetka'),
    np: shops.some((shop) => shop.has_np),
    np_sender: shops.some((shop) => shop.has_np_sender),
    payments: shops.some(hasBank),
    automation: hasRule || shops.some(hasAutomation),
  }
  // Without a key there is no sender to choose.
  const isSkipped = (id: string) => skipped.includes(id) || (id === 'np_sender' && skipped.includes('np') && !done.np)
  return Object.entries(done).map(([id, isDone]) => ({ id, done: isDone, skipped: !isDone && isSkipped(id) }))
}
