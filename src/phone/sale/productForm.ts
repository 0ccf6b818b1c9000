/*
 * Defines the hand-entered product as typed text and turns it into a request body. Nothing is
 * parsed while typing; productRequest does it all at once and throws the first problem it meets as
 * a text for the user.
 */
import { sizeProblem } from '@/catalogue/sizeProblem'
import { parseAmount } from '@/core/format'
import { parseWhole } from '@/stock/typed'

export interface SizeRow {
  key: number
  size: string
  sku: string
  price: string
  qty: string
}
export const emptySize = (key: number): SizeRow => ({ key, size: '', sku: '', price: '', qty: '' })

export const EMPTY_PRODUCT = { name: '', sku: '', price: '', qty: '', hasSizes: false, sizes: [emptySize(0)] }
export type ProductForm = typeof EMPTY_PRODUCT

/** A figure that can't be read would be stored as none. */
function figureIn(text: string, parse: (text: string) => number | null): number | null {
  const figure = parse(text)
  if (figure === null && text.trim()) throw new Error(`Вкажіть число замість «${text.trim()}»`)
  return figure
}
const priceIn = (text: string) => figureIn(text, parseAmount)
/**
 * A blank quantity becomes 0, whereas a blank price stays null.
 */
const countIn = (text: string) => figureIn(text, parseWhole) ?? 0

/** The request; throws what is wrong with the form. */
export function productRequest({ name, sku, price, qty, hasSizes, sizes }: ProductForm, images: string[]) {
  if (!name.trim()) throw new Error('Вкажіть назву')
  const common = { name_uk: name.trim(), price: priceIn(price), images, image_url: images[0] ?? null }
  if (!hasSizes) return { ...common, sku: sku.trim() || null, qty: countIn(qty), variations: null }
  // Figures are parsed before incomplete rows are filtered out, so a price of '?' throws even in a
  // row without size or article. An untouched row parses and is then dropped.
  const variations = sizes
    .map((row) => ({
      size: row.size.trim(),
      sku: row.sku.trim(),
      price: priceIn(row.price),
      qty: countIn(row.qty),
    }))
    .filter((row) => row.size && row.sku)
  if (variations.length === 0) throw new Error('Додай хоча б один розмір з артикулом')
  // Takes the rows as typed, since the half-filled ones are already gone from the variations.
  const problem = sizeProblem(sizes, price)
  if (problem) throw new Error(problem)
  return { ...common, sku: null, variations }
}
