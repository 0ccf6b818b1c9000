import type { ShopRecord } from '@/core/shop'
import type { ChannelKey } from '@/core/vocab/channels'
import { MARKETPLACE_ORDER } from '../vocab'

export interface PhoneShopEntry {
  /** None for the entry that stands for all shops. */
  id?: number
  name: string
  marketplaces: ChannelKey[]
  isAggregate?: boolean
}
export type ShopEntries = readonly [PhoneShopEntry, ...PhoneShopEntry[]]

type Shop = Pick<ShopRecord, 'id' | 'name'> & Partial<Record<`has_${ChannelKey}`, boolean>>

export function shopEntries(shops: readonly Shop[]): PhoneShopEntry[] {
  const entries = shops.map((shop) => {
    const marketplaces = MARKETPLACE_ORDER.filter((key) => shop[`has_${key}`])
    // Who sells by himself alone can begin before his first product or sale.
    return { id: shop.id, name: shop.name, marketplaces: marketplaces.length > 0 ? marketplaces : ['manual' as const] }
  })
  if (entries.length < 2) return entries
  const isSomewhere = (key: ChannelKey) => entries.some(({ marketplaces }) => marketplaces.includes(key))
  return [{ name: 'Всі ФОПи', marketplaces: MARKETPLACE_ORDER.filter(isSomewhere), isAggregate: true }, ...entries]
}

export interface ShopChoice {
  /** Of the entry: its place changes when a ФОП is added or unlinked elsewhere. */
  shopId: PhoneShopEntry['id']
  mp: ChannelKey | undefined
  isAll: boolean
  /** Of the last step: the card comes in from there. */
  direction: readonly [dx: number, dy: number]
}

/** What a choice comes to with these entries, which may have changed since it was made. */
export function chosenOf(entries: ShopEntries, { shopId, mp: wanted, isAll }: ShopChoice) {
  const entry = entries.find(({ id }) => id === shopId) ?? entries[0]
  const { marketplaces } = entry
  const mp = marketplaces.find((key) => key === wanted) ?? marketplaces[0] ?? 'prom'
  const hasSeveral = marketplaces.length > 1
  const ring: readonly (ChannelKey | 'all')[] = hasSeveral ? ['all', ...marketplaces] : marketplaces
  return { entry, mp, ring, marketplace: isAll && hasSeveral ? ('all' as const) : mp }
}

const clamped = (index: number, list: readonly unknown[]) => Math.max(0, Math.min(index, list.length - 1))

function stepShop(entries: ShopEntries, choice: ShopChoice, step: number): ShopChoice {
  const now = chosenOf(entries, choice)
  const shopId = entries[clamped(entries.indexOf(now.entry) + step, entries)]?.id
  const { mp } = chosenOf(entries, { ...choice, shopId, mp: now.mp })
  return { ...choice, shopId, mp, direction: [0, step] }
}

export function pickMarketplace(entries: ShopEntries, choice: ShopChoice, key: ChannelKey | 'all'): ShopChoice {
  const { ring, marketplace } = chosenOf(entries, choice)
  if (key === marketplace) return choice
  const direction = [Math.sign(ring.indexOf(key) - ring.indexOf(marketplace)), 0] as const
  return key === 'all' ? { ...choice, isAll: true, direction } : { ...choice, mp: key, isAll: false, direction }
}

function stepMarketplace(entries: ShopEntries, choice: ShopChoice, step: number): ShopChoice {
  const { ring, marketplace } = chosenOf(entries, choice)
  return pickMarketplace(entries, choice, ring[clamped(ring.indexOf(marketplace) + step, ring)] ?? marketplace)
}

const SWIPE_TRAVEL = 40
const SWIPE_SPEED = 300

/** Pixels, and pixels a second. */
export interface Swipe {
  x: number
  y: number
  vx: number
  vy: number
}

/** Sideways goes through the marketplaces, up and down through the ФОПи. */
export function afterSwipe(entries: ShopEntries, choice: ShopChoice, { x, y, vx, vy }: Swipe): ShopChoice {
  const isSideways = Math.abs(x) > Math.abs(y)
  const [travel, speed] = isSideways ? [x, vx] : [y, vy]
  const step = isSideways ? stepMarketplace : stepShop
  if (travel < -SWIPE_TRAVEL || speed < -SWIPE_SPEED) return step(entries, choice, 1)
  if (travel > SWIPE_TRAVEL || speed > SWIPE_SPEED) return step(entries, choice, -1)
  return choice
}
