import { normalizePhoneUa, normKey, parseAmount, toHundredths } from '@/core/format'
import { isHandle, splitName } from '@/core/personName'
import { matches } from '@/core/search'
import type { PAYMENT_OPTIONS } from '@/core/vocab/payments'
import { isNoSkuKey } from '@/stock/stock'
import { type ManualProductRecord, productName, qtyToSell } from './manualProduct'

/** What a chat or a call already knows of the order. */
export interface ManualOrderPrefill {
  /** The conversation that the order is agreed in. */
  thread_id?: number
  /** Whose buyer it is. */
  shop_id?: number
  name?: string | null
  phone?: string | null
  address?: string | null
  items?: readonly { name?: string | null }[] | null
  note?: string | null
}

/** One suggestion of the item search: a product of the catalogue, one of its sizes, or a stock row. */
export interface OrderItemOption {
  key: string
  /** Whose product it is; null for a stock row, which whoever sells it has. */
  shop_id: number | null
  product_id: number | null
  variation_sku: string | null
  stock_sku: string | null
  label: string
  sku: string | null
  catalogPrice: number
  /** Null: nobody counts it. */
  qtyAvail: number | null
}

export interface ManualOrderLine
  extends Pick<
    OrderItemOption,
    'product_id' | 'variation_sku' | 'stock_sku' | 'sku' | 'label' | 'catalogPrice' | 'qtyAvail'
  > {
  price: number
  qty: number
}

export interface NpPlace {
  city_ref: string
  city_name: string
  warehouse_ref: string
  warehouse_name: string
}

export type ManualOrderItem =
  | { sku: string; qty: number; price: number }
  | { product_id: number; qty: number; variation_sku?: string; price: number }

export interface ManualOrderRequest {
  thread_id?: number
  /** 0: the first shop that the person may use. */
  shop_id: number
  customer: { first_name: string; last_name: string; phone: string }
  address: string
  items: ManualOrderItem[]
  payment_option: string
  prepaid?: number
  np_place?: NpPlace
}

export type PaymentChoice = keyof typeof PAYMENT_OPTIONS

/** What waybills call the articles, by their `normKey`. */
type WaybillNames = Readonly<Record<string, string>>
const waybillName = (names: WaybillNames, sku: string | null) =>
  sku && Object.hasOwn(names, normKey(sku)) ? names[normKey(sku)] : undefined

export function catalogueOptions(products: readonly ManualProductRecord[], names: WaybillNames): OrderItemOption[] {
  return products.flatMap((product): OrderItemOption[] => {
    const ofProduct = { shop_id: product.shop_id, product_id: product.id, stock_sku: null }
    if (product.variations.length > 0)
      return product.variations.map(({ size, sku, price, ...counted }) => ({
        ...ofProduct,
        key: `${product.id}:${sku}`,
        variation_sku: sku,
        label: waybillName(names, sku) || `${productName(product)} · ${size}`,
        sku,
        catalogPrice: price ?? product.price ?? 0,
        qtyAvail: qtyToSell(counted),
      }))
    return [
      {
        ...ofProduct,
        key: String(product.id),
        variation_sku: null,
        label: waybillName(names, product.sku) || productName(product),
        sku: product.sku,
        catalogPrice: product.price ?? 0,
        qtyAvail: qtyToSell(product),
      },
    ]
  })
}

interface StockRow {
  sku: string
  name: string | null
  price: number | null
  qty: number | null
  on_order?: boolean
}
/** Own goods without an article are in the catalogue already. */
export const stockOptions = (rows: readonly StockRow[], names: WaybillNames): OrderItemOption[] =>
  rows
    .filter(({ sku }) => !isNoSkuKey(sku))
    .map(({ sku, name, price, qty, on_order }) => ({
      key: `s:${sku}`,
      shop_id: null,
      product_id: null,
      variation_sku: null,
      stock_sku: sku,
      label: waybillName(names, sku) || name || sku,
      sku,
      catalogPrice: price ?? 0,
      // Bought once somebody has ordered them.
      qtyAvail: on_order && (qty ?? 0) <= 0 ? null : qty,
    }))

/**
 * What can be sold by this ФОП. Of the catalogue it offers its own products, and those without an article; all other goods
 * it sells as the stock tells. With none chosen, there are the products of all.
 */
export function offerOf(shopId: number | undefined, products: readonly OrderItemOption[], names: WaybillNames) {
  const catalogue = products.filter(({ shop_id, sku }) => !shopId || shop_id === shopId || !sku)
  return { catalogue, ofStock: (rows: readonly StockRow[]) => asCatalogued(stockOptions(rows, names), catalogue) }
}
export type Offer = ReturnType<typeof offerOf>

/** Goods that the stock has found stand as the products that the catalogue has for them. */
function asCatalogued(stock: readonly OrderItemOption[], catalogue: readonly OrderItemOption[]) {
  const found = new Set(stock.map(({ sku }) => normKey(sku)))
  const known = catalogue.filter(({ sku }) => found.has(normKey(sku)))
  return stock.flatMap((option) => {
    const products = known.filter(({ sku }) => normKey(sku) === normKey(option.sku))
    return products.length > 0 ? products : [option]
  })
}

const USUAL_LIMITS = { ofCatalogue: 30, inAll: 50 }

/**
 * The catalogue's matches, then what the stock found besides them. An article typed whole comes first: Enter takes it, and
 * "KX-1" is no "KX-10".
 */
export function suggestItems(
  text: string,
  catalogue: readonly OrderItemOption[],
  stock: readonly OrderItemOption[],
  limits = USUAL_LIMITS,
) {
  const found = catalogue.filter(({ label, sku }) => matches(text, label, sku))
  const known = new Set(found.map(({ sku }) => normKey(sku)))
  const others = stock.filter(({ sku }) => !known.has(normKey(sku)))
  const named = [...found, ...others].filter(({ sku }) => sku && normKey(sku) === normKey(text))
  return [...new Set([...named, ...found.slice(0, limits.ofCatalogue), ...others])].slice(0, limits.inAll)
}

const goodsOf = ({ product_id, variation_sku, stock_sku, sku, label, catalogPrice, qtyAvail }: OrderItemOption) => ({
  product_id,
  variation_sku,
  stock_sku,
  sku,
  label,
  catalogPrice,
  qtyAvail,
})
export const orderLine = (option: OrderItemOption, price: number, qty: number): ManualOrderLine => ({
  ...goodsOf(option),
  price,
  qty,
})
/** One piece more of the scanned goods. */
export function withScanned(lines: readonly ManualOrderLine[], option: OrderItemOption): ManualOrderLine[] {
  const same = lines.find(
    ({ product_id, variation_sku, stock_sku }) =>
      product_id === option.product_id && variation_sku === option.variation_sku && stock_sku === option.stock_sku,
  )
  if (!same) return [...lines, orderLine(option, option.catalogPrice, 1)]
  return lines.map((line) => (line === same ? { ...line, qty: line.qty + 1 } : line))
}
/** The articles of lines that are no products of the ФОП that sells. */
export const articlesToAsk = (lines: readonly ManualOrderLine[], { catalogue }: Offer) =>
  lines.flatMap(({ sku, product_id }) =>
    sku && !(product_id && catalogue.some((option) => option.product_id === product_id)) ? [sku] : [],
  )
/** The same goods among what another ФОП sells. Those that were asked for may be others by the time of the answer. */
export const sameGoods = ({ sku }: Pick<OrderItemOption, 'sku'>, options: readonly OrderItemOption[]) =>
  sku ? options.find((option) => normKey(option.sku) === normKey(sku)) : undefined
/** The lines as another ФОП sells them, whose goods these are; a price that somebody has typed stays. */
export const linesSoldAs = (lines: readonly ManualOrderLine[], options: readonly OrderItemOption[]) =>
  lines.map((line) => {
    const option = sameGoods(line, options)
    if (!option) return line
    return { ...line, ...goodsOf(option), price: line.price === line.catalogPrice ? option.catalogPrice : line.price }
  })

export const orderTotal = (lines: readonly ManualOrderLine[]) =>
  toHundredths(lines.reduce((sum, { qty, price }) => sum + toHundredths(qty * price), 0))
export const orderPieces = (lines: readonly ManualOrderLine[]) => lines.reduce((sum, { qty }) => sum + qty, 0)

/** How a line's price stands to the usual one. */
export function priceMark({ price, catalogPrice }: ManualOrderLine) {
  if (price === catalogPrice) return null
  if (price > catalogPrice) return { isLower: false, text: 'вище звичайної' }
  return { isLower: true, text: `−${Math.round((1 - price / catalogPrice) * 100)}%` }
}

/** Null where the typed sum leaves nothing to pay before, or nothing to pay at the post office. */
export function partPrepaid(text: string, total: number): number | null {
  const prepaid = parseAmount(text) ?? 0
  return prepaid > 0 && prepaid < total ? prepaid : null
}

/** What a conversation or a call tells of the buyer. */
export const knownBuyer = ({ name, phone }: Pick<ManualOrderPrefill, 'name' | 'phone'> = {}) => ({
  ...splitName(isHandle(name ?? '') ? '' : name),
  phone: phone || '+380',
})

export const orderItems = (lines: readonly ManualOrderLine[]): ManualOrderItem[] =>
  lines.map(({ product_id, variation_sku, stock_sku, qty, price }) =>
    product_id === null
      ? { sku: stock_sku ?? '', qty, price }
      : { product_id, qty, variation_sku: variation_sku ?? undefined, price },
  )

/** The question before goods without any price are given away; empty where all have one, or somebody has typed the 0. */
function unpricedText(lines: readonly ManualOrderLine[]): string {
  const names = lines.filter(({ price, catalogPrice }) => !price && !catalogPrice).map(({ label }) => `«${label}»`)
  return names.length > 0 ? `${names.join(', ')}: ціни немає. Продати за 0 ₴?` : ''
}

/** Who has hung up can't be asked for the missing digit, and the carrier refuses the parcel later. */
function phoneDoubt(typed: string): string {
  const phone = normalizePhoneUa(typed)
  const isWhole = phone.startsWith('+380') ? phone.length === 13 : phone !== ''
  return isWhole || typed.replace(/\D/g, '').length <= 3
    ? ''
    : `У телефоні «${typed.trim()}» бракує цифр або є зайві. Зберегти так?`
}
const isSameArticle = (one: ManualOrderLine, other: ManualOrderLine) =>
  one.sku
    ? normKey(one.sku) === normKey(other.sku)
    : one.product_id === other.product_id && one.variation_sku === other.variation_sku
/** How many lie there of goods that the whole order wants more of; null where they suffice, or nobody counts them. */
export function shortOf(line: ManualOrderLine, lines: readonly ManualOrderLine[]): number | null {
  const wanted = orderPieces(lines.filter((one) => isSameArticle(one, line)))
  return line.qtyAvail !== null && wanted > line.qtyAvail ? Math.max(0, line.qtyAvail) : null
}
/** A piece that exists once would be sold to a second buyer, and both would wait for it. */
function shortageText(lines: readonly ManualOrderLine[]): string {
  const short = lines.flatMap((line) => {
    const left = shortOf(line, lines)
    return left === null ? [] : `«${line.label}»: на складі ${left}`
  })
  return short.length > 0 ? `${[...new Set(short)].join(', ')}. Усе одно продати?` : ''
}
/** What to ask before the order is made; empty where nothing is in doubt. */
export const orderDoubts = (lines: readonly ManualOrderLine[], phone: string): string =>
  [unpricedText(lines), shortageText(lines), phoneDoubt(phone)].filter(Boolean).join('\n\n')

/** Goods that wait in the field, picked or only typed, would be missing from the order without a word. */
export const notAddedText = (typed: string) =>
  typed.trim() &&
  `«${typed.trim()}» ще не в замовленні: оберіть товар зі списку й натисніть «Додати» або приберіть текст із поля`

/** A town without its branch would be missing too. */
export const HALF_ADDRESS_TEXT = 'Адреса неповна: оберіть місто й відділення або приберіть введене'

/** The shop that sells the first line of the catalogue. */
export function sellingShopId(
  lines: readonly { product_id?: number | null }[],
  products: readonly Pick<ManualProductRecord, 'id' | 'shop_id'>[],
) {
  const id = lines.find((line) => line.product_id)?.product_id
  return products.find((product) => product.id === id)?.shop_id
}
