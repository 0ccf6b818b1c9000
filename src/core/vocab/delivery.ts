/*
 * Holds the wording, colours and icons that describe parcels, their returns and their buyers, and
 * picks the size to start a parcel with. The delivery category is the shared key: labels and
 * filter choices are typed by it, and the outcome icons use its final values. Both functions
 * accept absent input and answer with a fallback, so callers need no check of their own.
 */
import type { PillTone } from './orderStatuses'

interface DeliveryLabel {
  readonly label: string
  readonly colour: string
  readonly background: string
}
export type DeliveryCategory = 'created' | 'in_transit' | 'arrived' | 'delivered' | 'refused' | 'returned'

/** The buyer has not taken the parcel: it is on its way back to the seller, or has come back. */
export const isSentBack = (category: string | null | undefined): boolean =>
  category === 'refused' || category === 'returned'

/**
 * The record's type demands an entry for each category, so a new one does not compile until it has
 * a label. `unknown` is the fallback and not a category, which keeps it out of the filter choices.
 */
export const DELIVERY_STATUS_LABELS: Readonly<Record<DeliveryCategory | 'unknown', DeliveryLabel>> = {
  created: { label: 'Створено', colour: '#8b8b93', background: 'rgba(139,139,147,0.14)' },
  in_transit: { label: 'В дорозі', colour: '#3b82f6', background: 'rgba(59,130,246,0.14)' },
  arrived: { label: 'У відділенні', colour: '#d97706', background: 'rgba(217,119,6,0.16)' },
  delivered: { label: 'Отримано', colour: '#16a34a', background: 'rgba(22,163,74,0.16)' },
  refused: { label: 'Відмова', colour: '#dc2626', background: 'rgba(220,38,38,0.16)' },
  returned: { label: 'Повернення', colour: '#dc2626', background: 'rgba(220,38,38,0.14)' },
  unknown: { label: 'Невідомо', colour: '#8b8b93', background: 'rgba(139,139,147,0.12)' },
}
export function deliveryLabel(category: string | null | undefined): DeliveryLabel {
  // Null, an empty string and a category outside the table all end at `unknown`. Checking for an
  // own key keeps inherited names such as "constructor" from passing as labels.
  return category && Object.hasOwn(DELIVERY_STATUS_LABELS, category)
    ? DELIVERY_STATUS_LABELS[category as DeliveryCategory]
    : DELIVERY_STATUS_LABELS.unknown
}

/** By what lists of orders are filtered. */
export const DELIVERY_CHOICES: readonly (readonly [category: DeliveryCategory, label: string])[] = [
  ['created', 'На відправку'],
  ['in_transit', 'В дорозі'],
  ['arrived', 'У відділенні'],
  ['delivered', 'Отримано'],
  ['refused', 'Відмова'],
  ['returned', 'Повернення'],
]

export type ReturnState = 'back_in_transit' | 'at_branch' | 'received_back' | 'handed_over'
/**
 * Only goods that are back with the seller get the success tone; a parcel that is merely at the
 * branch still warns.
 */
export const RETURN_STATE_LABELS: Readonly<Record<ReturnState, { readonly label: string; readonly tone: PillTone }>> = {
  back_in_transit: { label: 'їде назад', tone: 'warn' },
  at_branch: { label: 'у відділенні', tone: 'warn' },
  received_back: { label: 'отримано назад', tone: 'success' },
  handed_over: { label: 'посилку вручено', tone: 'warn' },
}

/** How a parcel ended, for a customer's history; any other category takes the general delivery icon. */
export const PARCEL_OUTCOME_ICONS: Readonly<
  Record<string, { readonly icon: 'received' | 'refused' | 'returned'; readonly colour: string }>
> = {
  delivered: { icon: 'received', colour: 'var(--positive)' },
  refused: { icon: 'refused', colour: 'var(--negative)' },
  returned: { icon: 'returned', colour: '#f59e0b' },
}

export const UKRPOSHTA_LOGO_URL = '/brands/ukrposhta.svg'
export const CARRIER_ICONS = {
  NP: { src: '/brands/nova-poshta.svg', alt: 'Нова Пошта', size: 18 },
  UP: { src: UKRPOSHTA_LOGO_URL, alt: 'Укрпошта', size: 20 },
  Kasta: { src: '/brands/kasta.svg', alt: 'Kasta', size: 20 },
} as const

interface BuyerRating {
  readonly label: string
  /** Share of parcels that such buyers collect. */
  readonly percent: number
  readonly tone: PillTone
  readonly hint: string
}
/**
 * The share collected and the refusals quoted in the hint add up to 100, as 72 and 28 do for
 * rating 2, so change them together. Only 1 to 3 have entries: another number yields undefined,
 * although the type accepts it as a key.
 */
export const BUYER_RATING: Readonly<Record<number, BuyerRating>> = {
  1: { label: 'Високий викуп', percent: 97, tone: 'success', hint: 'майже завжди забирає посилки (відмов ~3%)' },
  2: {
    label: 'Середній викуп',
    percent: 72,
    tone: 'warn',
    hint: 'приблизно кожна четверта посилка — відмова (~28%)',
  },
  3: {
    label: 'Низький викуп',
    percent: 34,
    tone: 'danger',
    hint: 'частіше відмовляється, ніж забирає (~66%) — краще взяти передоплату',
  },
}

export type ParcelDims = readonly [length: number, width: number, height: number]
/**
 * The weight comes first and is a string, followed by the numeric length, width and height: '5'
 * goes with 40 × 25 × 20.
 */
export const PARCEL_PRESETS: readonly (readonly [weight: string, ...dims: ParcelDims])[] = [
  ['0.1', 10, 10, 4],
  ['0.25', 10, 10, 10],
  ['0.5', 20, 10, 10],
  ['1', 20, 20, 10],
  ['2', 20, 20, 20],
  ['5', 40, 25, 20],
]
export function defaultParcelDims(
  settings?: {
    default_length?: string | number | null
    default_width?: string | number | null
    default_height?: string | number | null
  } | null,
): ParcelDims {
  // `Number` turns '20' into 20, null into 0 and undefined into NaN. Neither 0 nor NaN is greater
  // than 0, so an absent side fails the test below just as a zero one does.
  const dims = [settings?.default_length, settings?.default_width, settings?.default_height].map(Number)
  const [length = 0, width = 0, height = 0] = dims
  // All three sides or none: 30 × 20 × 0 becomes 10 × 10 × 10, so a measured side is never mixed
  // with an assumed one.
  return dims.every((side) => side > 0) ? [length, width, height] : [10, 10, 10]
}
