/*
 * Holds the rules for a draft's offer: how stored values and typed texts combine, how the texts
 * are checked before saving, and on which tab a draft belongs. `shownTexts` merges the two
 * sources, `offerOf` reads numbers out of the result, and `changeOf` and `tabOf` build on that.
 * Nothing here keeps state or sends anything.
 */
import { decimalComma, parseAmount } from '@/core/format'
import { isGoingToProm, isOnProm, isSentToRozetka, type ListingDraftRecord } from '../listingDraft'

export type Platform = 'prom' | 'rz'

/** What is typed into a draft's fields and not saved yet. */
export type PendingEdit = Partial<Record<'price' | 'rz_price_old' | 'sku' | 'quantity', string>>

export interface DraftEdit {
  /** The draft as it was when the typing began. */
  opened: ReturnType<typeof offerFields>
  /**
   * Has keys only for the fields that were typed in; an empty string means a cleared field, not an
   * untouched one.
   */
  typed: PendingEdit
}
export const OFFER_NAMES = {
  price: 'Ціна продажу',
  rz_price_old: 'Стара ціна',
  sku: 'Артикул',
  quantity: 'Кількість',
}
/**
 * The keys match those of `PendingEdit` and `OFFER_NAMES`, although the old price is stored under
 * `rozetka`.
 */
export const offerFields = ({ price, rozetka, sku, quantity }: ListingDraftRecord) => ({
  price,
  rz_price_old: rozetka?.price_old ?? null,
  sku,
  quantity,
})

/** Where the typed texts of a draft's Russian version wait. */
export const russianKey = (id: number) => `russian:${id}`

export const shownTexts = (draft: ListingDraftRecord, edit: PendingEdit = {}): Required<PendingEdit> => ({
  price: decimalComma(draft.price ?? ''),
  rz_price_old: decimalComma(draft.rozetka?.price_old ?? ''),
  sku: draft.sku ?? '',
  quantity: String(draft.quantity ?? ''),
  ...edit,
})

/** Prices that are missing or unreadable are 0. */
export function offerOf(draft: ListingDraftRecord, edit?: PendingEdit) {
  // A cleared field hides the stored value: price 250 with the edit { price: '' } counts as 0.
  const texts = shownTexts(draft, edit)
  return {
    price: Math.max(0, parseAmount(texts.price) ?? 0),
    old: parseAmount(texts.rz_price_old) ?? 0,
    hasSku: texts.sku.trim() !== '',
  }
}
export type Offer = ReturnType<typeof offerOf>

/** Fails with the text for the seller. */
export function changeOf(draft: ListingDraftRecord, edit: PendingEdit): Partial<DraftEdit['opened']> {
  const { price, old } = offerOf(draft, edit)
  // '12,' gives 12 and a cleared field 0, while '1,5' becomes NaN and is refused below.
  const quantity = Number(edit.quantity?.trim().replace(/,$/, '') || 0)
  if (edit.price?.trim() && !price) throw new Error('Ціна має бути числом більше 0')
  // Compares with the stored price when only the old one was typed: against 200, an old price of
  // 200 is refused. Unreadable text counts as 0 and is refused as well.
  if (edit.rz_price_old?.trim() && old <= price) throw new Error('Стара ціна має бути більшою за ціну')
  if (!Number.isSafeInteger(quantity) || quantity < 0) throw new Error('Кількість — ціле число від 0')
  return {
    ...('price' in edit && { price: price || null }),
    ...('rz_price_old' in edit && { rz_price_old: old || null }),
    ...('sku' in edit && { sku: edit.sku }),
    ...('quantity' in edit && { quantity }),
  }
}

export const DRAFT_TABS = [
  { key: 'fill', label: 'Заповнити', empty: 'Усі товари заповнені.' },
  { key: 'ready', label: 'Готові', empty: 'Заповнених товарів, які ще ніде не викладені, немає.' },
  { key: 'more', label: 'Викласти ще', empty: 'Немає товарів, викладених лише на одну площадку.' },
  { key: 'all', label: 'Усюди', empty: 'Поки немає товарів, викладених на всі площадки.' },
  { key: 'errors', label: 'Помилки', empty: '' },
] as const
export type DraftTab = (typeof DRAFT_TABS)[number]['key']

export function tabOf(draft: ListingDraftRecord, platforms: readonly Platform[]): DraftTab {
  // For Rozetka an 'unknown' status counts as a failure too.
  const failed = { prom: draft.status === 'failed', rz: ['failed', 'unknown'].includes(draft.rozetka?.status ?? '') }
  // Comes first, so a failure on one platform outweighs a success on the other.
  if (platforms.some((platform) => failed[platform])) return 'errors'
  const placed = { prom: isOnProm(draft) || isGoingToProm(draft), rz: isSentToRozetka(draft) }
  // Only the platforms passed in count: a draft on Prom is 'all' for ['prom'] but 'more' for both.
  const count = platforms.filter((platform) => placed[platform]).length
  if (count > 0) return count === platforms.length ? 'all' : 'more'
  // Uses the stored values without pending edits, so typing alone does not move a draft from
  // 'fill' to 'ready'.
  const { price, hasSku } = offerOf(draft)
  return price && hasSku && !draft.missing?.length ? 'ready' : 'fill'
}
