import { decimalComma, dotted, parseAmount } from '@/core/format'
import { isSameValue } from '@/core/merged'
import type { ManualProductBody, ManualProductRecord, ProductVariation } from '../manualProduct'
import { BLANK_SIZE, sizeProblem } from '../sizeProblem'

export interface SizeRow extends Record<keyof ProductVariation, string> {
  /** Tells the rows apart while their texts change. */
  id: number
  /** Its pieces in the stock; a new size has no such number. */
  held?: number
}
/** What stands in the editor's fields. */
export interface ProductForm
  extends Record<'name_uk' | 'name_ru' | 'price' | 'cost_price' | 'qty' | 'sku' | 'description', string> {
  hasSizes: boolean
  sizes: SizeRow[]
  images: string[]
}

const textOf = (value: number | null | undefined) => decimalComma(value ?? '')
const wholeOf = (text: string) => Math.trunc(parseAmount(text) ?? 0)

export function emptySizeRow(beside: readonly SizeRow[]): SizeRow {
  const id = Math.max(-1, ...beside.map((row) => row.id)) + 1
  return { id, ...BLANK_SIZE }
}

export function startProductForm(product: Partial<ManualProductRecord>): ProductForm {
  const sizes = (product.variations ?? []).map(({ size, sku, price, cost_price, qty }, id) => ({
    id,
    held: qty ?? 0,
    size,
    sku,
    price: textOf(price),
    cost_price: textOf(cost_price),
    qty: textOf(qty ?? 0),
  }))
  const mainPhoto = product.image_url ? [product.image_url] : []
  return {
    name_uk: product.name_uk ?? '',
    name_ru: product.name_ru ?? '',
    price: textOf(product.price),
    cost_price: textOf(product.cost_price),
    qty: textOf(product.qty ?? 0),
    sku: product.sku ?? '',
    description: product.description ?? '',
    hasSizes: sizes.length > 0,
    sizes: sizes.length > 0 ? sizes : [emptySizeRow([])],
    images: product.images?.length ? product.images : mainPhoto,
  }
}

/** Whether the goods themselves get another article, or get or lose their sizes. */
export const isRenamed = (form: ProductForm, opened: ProductForm) =>
  form.hasSizes !== opened.hasSizes ||
  (form.hasSizes
    ? form.sizes.some(
        (row) => row.held !== undefined && opened.sizes.some(({ id, sku }) => id === row.id && sku !== row.sku),
      )
    : form.sku !== opened.sku)

type SizeTexts = Record<keyof ProductVariation, string>
type Sized = Pick<ProductForm, 'hasSizes'> & { sizes: readonly SizeTexts[] }
const completeSizes = ({ hasSizes, sizes }: Sized) =>
  hasSizes ? sizes.filter(({ size, sku }) => size.trim() && sku.trim()) : []

export function productProblem(form: ProductForm, mayPrice: (row: SizeRow) => boolean): string | null {
  if (!form.name_uk.trim()) return 'Вкажіть назву (укр)'
  if (!form.hasSizes) return null
  return completeSizes(form).length === 0
    ? 'Додайте хоча б один розмір із артикулом'
    : sizeProblem(form.sizes, form.price, mayPrice)
}

export const productBody = (form: Omit<ProductForm, 'sizes'> & Sized, shop_id: number): ManualProductBody => ({
  shop_id,
  name_uk: form.name_uk.trim(),
  name_ru: form.name_ru.trim() || null,
  sku: form.sku.trim() || null,
  price: parseAmount(form.price),
  cost_price: parseAmount(form.cost_price),
  qty: wholeOf(form.qty),
  description: form.description.trim() || null,
  images: form.images,
  variations: completeSizes(form).map((row) => ({
    size: row.size.trim(),
    sku: row.sku.trim(),
    price: parseAmount(row.price),
    cost_price: parseAmount(row.cost_price),
    qty: wholeOf(row.qty),
  })),
})

export const FIELD_NAMES = {
  name_uk: 'Назва (укр)',
  name_ru: 'Назва (рос)',
  price: 'Ціна, ₴',
  cost_price: 'Собівартість, ₴',
  qty: 'Залишок',
  sku: 'Артикул (SKU)',
  description: 'Опис',
  images: 'Фото',
  hasSizes: 'Товар з розмірами',
  sizes: 'Розміри',
}
type Sizes = Record<string, SizeTexts>
/** Those of the sizes that are others there, or that they are gone. */
export const fieldText = (field: string, value: unknown, other: unknown) =>
  field === 'sizes'
    ? Object.entries(value as Sizes)
        .filter(([key, size]) => !isSameValue(size, (other as Sizes)[key]))
        .map(([, { size, sku, price, qty }]) => dotted(size, sku, price && `${price} ₴`, `${qty} шт`))
        .join('; ') || 'прибрано'
    : undefined

/** The form with each size as a field of its own, so that two people can change two of them. */
export const productFields = ({ sizes, ...form }: ProductForm, keyOf = ({ id }: SizeRow) => String(id)) => ({
  ...form,
  sizes: Object.fromEntries(
    sizes.map((row): [string, SizeTexts] => {
      const { size, sku, price, cost_price, qty } = row
      return [keyOf(row), { size, sku, price, cost_price, qty }]
    }),
  ),
})
/**
 * What is to be saved one after the other. A size is known by its article or its name: where both are new, or two sizes
 * exchange their articles, it would be other goods, without the barcodes, orders and purchases of the earlier ones.
 */
export function sizesInTurn(sizes: Sizes, opened: Sizes): Sizes[] {
  const rows = Object.entries(sizes)
  const isGivenUp = (sku: string) => rows.some(([key, size]) => opened[key]?.sku === sku && size.sku !== sku)
  /** Until another size has given up the article that this one takes over, this one gets a makeshift. */
  const freeArticle = ({ sku }: SizeTexts) => (isGivenUp(sku) ? `${sku}~` : sku)
  const withArticles = (articleOf: (size: SizeTexts, before?: SizeTexts) => string): Sizes =>
    Object.fromEntries(rows.map(([key, size]) => [key, { ...size, sku: articleOf(size, opened[key]) }]))
  // Names come first: pieces that a marketplace goes on selling stay under the earlier article, and what the form says of
  // them would be counted once more under the new one.
  const renamed = withArticles((size, before) => (before && before.size !== size.size ? before.sku : freeArticle(size)))
  const first = [renamed, withArticles(freeArticle)]
  return [...first.filter((step, place) => !isSameValue(step, first[place + 1] ?? sizes)), sizes]
}
/** The product as it is stored now. A size that has got another article or name since it was `opened` is the same goods. */
export function fieldsNow(product: ManualProductRecord, opened: ProductForm) {
  const now = startProductForm(product)
  const isLeft = ({ sku }: SizeRow) => now.sizes.some((row) => row.sku === sku)
  const before = ({ size, sku }: SizeRow) =>
    opened.sizes.find((row) => row.sku === sku) ?? opened.sizes.find((row) => row.size === size && !isLeft(row))
  return productFields(now, (row) => String(before(row)?.id ?? `+${row.sku}`))
}

export const withMainPhoto = (images: readonly string[], place: number) => [
  ...images.slice(place, place + 1),
  ...images.filter((_, other) => other !== place),
]
