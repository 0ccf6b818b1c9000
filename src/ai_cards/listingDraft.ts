import type { CategoryRecord } from '@/catalogue/marketCategories'

export interface RozetkaPublication {
  status?: 'queued' | 'creating' | 'created' | 'failed' | 'unknown'
  /** There once moderation is over. */
  card?: { price: number; active: boolean } | null
  /** The crossed-out price, for Prom as well. */
  price_old?: number | null
  problems?: string[]
  error?: string | null
  promo_at?: string | null
  promo_error?: string | null
  category?: CategoryRecord | null
  /** Whether the draft's texts or photos are others by now. Only some servers tell. */
  is_outdated?: boolean
}

export interface ListingDraftRecord {
  id: number
  title: string
  titles: string[]
  description: string
  characteristics: Record<string, string> | { name?: string; value?: string | number; unit?: string }[] | null
  keywords: string[]
  photos: string[]
  source_url: string | null
  price: number | null
  currency: string
  sku: string
  quantity: number
  /** What Prom requires and the draft lacks. */
  missing: string[]
  title_ru: string
  description_ru: string
  keywords_ru: string[]
  /** At Prom. */
  status: 'draft' | 'queued' | 'publishing' | 'published' | 'partial' | 'failed' | 'exported'
  prom_import_id: string | null
  prom_import_error: string | null
  published_at: string | null
  /** The one that it was last sent to. */
  published_shop_id: number | null
  /** All that have it. Only some servers tell. */
  prom_shops?: number[]
  prom_category: CategoryRecord | null
  /** What the buyer pays there; a server that leaves it out sells at the draft's price. */
  prom_price?: number
  prom_discount: { base?: number; value?: number; until?: string; pending?: boolean; error?: string } | null
  rozetka: RozetkaPublication | null
}

export function specsOf({ characteristics }: Pick<ListingDraftRecord, 'characteristics'>): Record<string, string> {
  if (!Array.isArray(characteristics)) return characteristics ?? {}
  const entries = characteristics.flatMap(({ name, value, unit }) =>
    name ? [[name, `${value ?? ''} ${unit ?? ''}`.trim()]] : [],
  )
  return Object.fromEntries(entries)
}

const PROM_STATES = ['queued', 'publishing', 'published', 'partial', 'failed', 'exported']
const ROZETKA_STATES = ['queued', 'creating', 'created', 'failed', 'unknown']
/** Servers have several words for it, so it is what none of the known states is. */
export const isNeverSent = ({ status, rozetka }: ListingDraftRecord) =>
  !PROM_STATES.includes(status) && !ROZETKA_STATES.includes(rozetka?.status ?? '')

export const isOnProm = ({ status }: ListingDraftRecord) => status === 'published' || status === 'partial'
/** The shops at Prom that are known to have it. */
export const isInPromShop = (
  { prom_shops, published_shop_id }: Pick<ListingDraftRecord, 'prom_shops' | 'published_shop_id'>,
  shopId: number,
) => prom_shops?.includes(shopId) ?? published_shop_id === shopId
export const isGoingToProm = ({ status }: Pick<ListingDraftRecord, 'status'>) =>
  status === 'queued' || status === 'publishing'
export const isGoingToRozetka = ({ rozetka }: ListingDraftRecord) =>
  rozetka?.status === 'queued' || rozetka?.status === 'creating'
export const isSentToRozetka = (draft: ListingDraftRecord) =>
  draft.rozetka?.status === 'created' || isGoingToRozetka(draft)
export const isOnSale = (draft: ListingDraftRecord) => isOnProm(draft) || isGoingToProm(draft) || isSentToRozetka(draft)

export function rozetkaSkipReason(draft: ListingDraftRecord): string | null {
  if (draft.rozetka?.status === 'created') return 'вже створено на Rozetka'
  if (isGoingToRozetka(draft)) return 'вже відправляється'
  return draft.rozetka?.problems?.length ? `бракує: ${draft.rozetka.problems.join(', ')}` : null
}

export const countedGoods = (count: number) => `${count} ${count === 1 ? 'товар' : 'товарів'}`
