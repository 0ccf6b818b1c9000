import { decimalComma, parseAmount } from '@/core/format'
import { isSameValue } from '@/core/merged'
import type { ManualProductBody, ManualProductRecord, ProductVariation } from '../manualProduct'
import { BLANK_SIZE, sizeProblem } from '../sizeProblem'

export interface SizeRow extends Record<keyof ProductVariation, string> {
  /** Tells the rows apart while their texts change. */
  id: number
  /** Stored already: its figures are those of goods on sale. */
  isStored?: boolean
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
    isStored: true,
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

const completeSizes = ({ hasSizes, sizes }: ProductForm) =>
  hasSizes ? sizes.filter(({ size, sku }) => size.trim() && sku.trim()) : []

export function productProblem(form: ProductForm): string | null {
  if (!form.name_uk.trim()) return 'Вкажіть назву (укр)'
  if (!form.hasSizes) return null
  return completeSizes(form).length === 0 ? 'Додайте хоча б один розмір із артикулом' : sizeProblem(form.sizes)
}

export const productBody = (form: ProductForm, shop_id: number): ManualProductBody => ({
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

/** What only people change; figures also change by themselves, with every sale. */
export const WORDS = {
  name_uk: 'Назва (укр)',
  name_ru: 'Назва (рос)',
  price: 'Ціна, ₴',
  sku: 'Артикул (SKU)',
  description: 'Опис',
  images: 'Фото',
}
export const wordsOf = ({ name_uk, name_ru, price, sku, description, images }: ProductForm) => ({
  name_uk,
  name_ru,
  price,
  sku,
  description,
  images,
})

type Figures = Pick<ProductVariation, 'qty' | 'cost_price'>
function freshen<T extends Figures>(typed: T, opened: Partial<Figures> | undefined, fresh: Figures | undefined): T {
  if (!opened || !fresh) return typed
  return {
    ...typed,
    qty: typed.qty === opened.qty ? fresh.qty : typed.qty,
    cost_price: typed.cost_price === opened.cost_price ? fresh.cost_price : typed.cost_price,
  }
}

/** Goods are sold and bought while the editor is open: a figure that nobody touched must not go back to the old one. */
export function withFreshFigures(
  body: ManualProductBody,
  opened: Partial<ManualProductRecord>,
  fresh: ManualProductRecord | undefined,
): ManualProductBody {
  const openedSizes = opened.variations ?? []
  const stored = fresh?.variations ?? openedSizes
  const isIn = (sizes: readonly ProductVariation[], sku: string) => sizes.some((one) => one.sku === sku)
  // A size that has got another article, here or meanwhile, is still the same goods.
  const beforeOf = (typed: ProductVariation) =>
    openedSizes.find(({ sku }) => sku === typed.sku) ?? openedSizes.find(({ size }) => size === typed.size)
  const nowOf = (before: ProductVariation | undefined) =>
    before &&
    (stored.find(({ sku }) => sku === before.sku) ??
      stored.find(({ size, sku }) => size === before.size && !isIn(openedSizes, sku)))
  function freshenSize(typed: ProductVariation) {
    const before = beforeOf(typed)
    const now = nowOf(before)
    const price = now && typed.price === before?.price ? now.price : typed.price
    const sku = now && typed.sku === before?.sku ? now.sku : typed.sku
    return { ...freshen(typed, before, now), price, sku }
  }
  /** Somebody has removed it or given it another article: written back, its pieces would count again. */
  function isTakenAway(typed: ProductVariation) {
    const before = openedSizes.find(({ sku }) => sku === typed.sku)
    return before !== undefined && !isIn(stored, typed.sku) && isSameValue({ ...before, ...typed }, before)
  }
  const kept = body.variations.filter((typed) => !isTakenAway(typed))
  const known = kept.map((typed) => nowOf(beforeOf(typed)))
  const added = stored.filter((one) => !isIn(openedSizes, one.sku) && !isIn(kept, one.sku) && !known.includes(one))
  return { ...freshen(body, opened, fresh), variations: [...kept.map(freshenSize), ...added] }
}

export const withMainPhoto = (images: readonly string[], place: number) => [
  ...images.slice(place, place + 1),
  ...images.filter((_, other) => other !== place),
]
