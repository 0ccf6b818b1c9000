/*
 * Converts a dropper link between its saved record, the form and the request body. `linkFormOf`
 * opens a record as texts, and `linkBodyOf` parses or trims them again, choosing the fields by
 * ship mode. SKUs are matched through `normKey` on both ways, so letter case does not part a price
 * from its goods. The rest are pure helpers for the form: missing prices, payee choices and
 * merging of SKUs.
 */
import { normKey, parseAmount } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { plainIban } from '@/core/taxCodes'
import { digitsOf, type IbanTemplateRecord } from '@/payments/paymentLink'
import { DROPSHIP_DEFAULTS, type DropperLinkRecord, type DropperPayee, type ShipMode } from '../dropper'

/**
 * These amounts are kept as text while they are edited, so that an emptied field can be told from
 * a typed zero.
 */
export type TypedTerm = 'seller_prepay' | 'hold_days' | 'debt_limit' | 'refusal_fee' | 'cod_fee_pct'

/** How a link's money flows, as it stands in the form. */
export interface PaySettings extends DropperPayee, Record<TypedTerm, string> {
  prepay_required: boolean
  ship_mode: ShipMode
  ship_shop_id: number | null
}
/** By the SKU's `normKey`. */
export type TypedPrices = ReadonlyMap<string, string>

/**
 * A saved 0 stays "0" wherever `??` is used, so zero hold days do not turn into the default. The
 * COD fee uses `||`, so its 0 opens as an empty field.
 */
export const dropshipSettingsOf = (link: Partial<DropperLinkRecord> = {}): PaySettings => ({
  prepay_required: Boolean(link.prepay_required),
  pay_iban: link.pay_iban ?? '',
  pay_card: link.pay_card ?? '',
  pay_recipient: link.pay_recipient ?? '',
  pay_code: link.pay_code ?? '',
  ship_mode: link.ship_mode || DROPSHIP_DEFAULTS.ship_mode,
  ship_shop_id: link.ship_shop_id ?? null,
  seller_prepay: String(link.seller_prepay ?? ''),
  hold_days: String(link.hold_days ?? DROPSHIP_DEFAULTS.hold_days),
  debt_limit: String(link.debt_limit ?? DROPSHIP_DEFAULTS.debt_limit),
  refusal_fee: String(link.refusal_fee ?? ''),
  cod_fee_pct: String(link.cod_fee_pct || ''),
})

export const typedPricesOf = ({ prices }: DropperLinkRecord): TypedPrices =>
  new Map(Object.entries(prices).map(([sku, price]) => [normKey(sku), String(price ?? '')]))

export const withoutPrice = (skus: readonly string[], prices: TypedPrices) =>
  skus.filter((sku) => !prices.get(normKey(sku))?.trim())

export function buildDropperLinkPayload(skus: readonly string[], typed: TypedPrices, pay: PaySettings) {
  // The list of SKUs leads, so prices of removed goods are left out. "1 200,50" becomes 1200.5,
  // while a zero, negative or unreadable text gives no entry at all.
  const prices = skus.map(normKey).flatMap((key) => {
    const price = parseAmount(typed.get(key)) ?? 0
    return price > 0 ? [[key, price] as const] : []
  })
  const { prepay_required, pay_iban, pay_card, pay_recipient, ship_mode } = pay
  const payee = { pay_iban, pay_card, pay_recipient, pay_code: digitsOf(pay.pay_code) }
  const common = { prices: Object.fromEntries(prices), prepay_required, ...payee, ship_mode }
  // Outside the seller's mode the seller's terms are absent from the body, not sent as blanks.
  if (ship_mode !== 'seller') return common
  // `prepay_required` has to follow the spread to override the form's value. An emptied deposit or
  // refusal fee goes out as an empty string, hold days and debt limit fall back to their defaults,
  // and a blank COD fee becomes 0.
  return {
    ...common,
    prepay_required: false,
    ship_shop_id: pay.ship_shop_id,
    seller_prepay: pay.seller_prepay.trim(),
    hold_days: parseAmount(pay.hold_days) ?? DROPSHIP_DEFAULTS.hold_days,
    debt_limit: parseAmount(pay.debt_limit) ?? DROPSHIP_DEFAULTS.debt_limit,
    refusal_fee: pay.refusal_fee.trim(),
    cod_fee_pct: pay.cod_fee_pct.trim() || 0,
  }
}
export type DropperLinkPayload = ReturnType<typeof buildDropperLinkPayload>

/** Everything that the editor holds, also what its ship mode hides: which fields are sent depends on the mode. */
export interface LinkForm extends PaySettings {
  name: string
  sku_list: readonly string[]
  /** As typed, by the SKU's `normKey`. */
  prices: Readonly<Record<string, string>>
}
export const linkFormOf = (link: DropperLinkRecord): LinkForm => ({
  name: link.name,
  sku_list: link.sku_list,
  prices: Object.fromEntries(typedPricesOf(link)),
  ...dropshipSettingsOf(link),
})
/**
 * What remains in `pay` after the three named fields is the pay settings, so a new setting reaches
 * the builder without a change here.
 */
export const linkBodyOf = ({ name, sku_list, prices, ...pay }: LinkForm) => ({
  name,
  sku_list,
  ...buildDropperLinkPayload(sku_list, new Map(Object.entries(prices)), pay),
})

/** Whether the dropper pays anything before the waybill. */
export const needsPayee = (pay: PaySettings) =>
  pay.ship_mode === 'seller' ? (parseAmount(pay.seller_prepay) ?? 0) > 0 : pay.prepay_required

type PayeeOption = Pick<IbanTemplateRecord, 'name' | 'iban' | 'code'>

/** Each account once: a shop wins over a saved receiver. */
export function payeeOptions(
  shops: readonly Pick<ShopRecord, 'name' | 'legal_name' | 'iban' | 'edrpou'>[],
  saved: readonly PayeeOption[],
): PayeeOption[] {
  // `||` lets an empty legal name give way to the shop's name.
  const ofShops = shops.map((shop) => ({
    name: shop.legal_name || shop.name,
    iban: shop.iban ?? '',
    code: shop.edrpou ?? '',
  }))
  const all = [...ofShops, ...saved].filter(({ iban }) => iban)
  // Keeps an entry only if it is the first with its account, which is why the shops are put first.
  // "UA12 34" and "UA1234" count as one account.
  return all.filter(({ iban }, place) => all.findIndex((one) => plainIban(one.iban) === plainIban(iban)) === place)
}

/** What is not in the list yet comes to its end, in lower case. */
export function withSkus(list: readonly string[], more: readonly { sku: string }[]): string[] {
  const known = new Set(list.map(normKey))
  // The existing entries keep their spelling and order. A list of A-1 with a-1, B-2 and "b-2 "
  // added gives A-1, b-2: the first is known, and the last two share one key.
  return [...list, ...new Set(more.map(({ sku }) => normKey(sku)).filter((key) => !known.has(key)))]
}

export const NO_NAME_TEXT = 'Вкажіть назву дропера'
