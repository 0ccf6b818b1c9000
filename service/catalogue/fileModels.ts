import { mayUseShop } from '@/core/access'
import { normKey } from '@/core/format'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import type { RouteCall } from '../core/route'
import { articleNow, asSeen, cardsOf, codedArticle, isOwnCard } from '../stock/cardFacts'
import { articleOfSize } from '../stock/fileSizes'
import { type FileProduct, merged } from '../stock/productFile'
import { kitBehind, rowOf } from '../stock/stockFacts'
import { isColourAlone, nameOfSize, nameWith, renamed, says, saysSame, tellsColour } from '../stock/traits'
import { type OwnProduct, ownProducts } from './ownProducts'
import { type ProductToSave, saveProduct } from './saveProduct'

/** Models of a file whose one article stands for several sizes: they become own products with sizes. */

type Importer = Pick<RouteCall, 'store' | 'user' | 'shopId' | 'at' | 'need'>

function byModel(products: readonly FileProduct[]): FileProduct[][] {
  const groups = new Map<string, FileProduct[]>()
  for (const one of products) {
    const key = one.model ? `model ${normKey(one.model.sku)}` : normKey(one.sku)
    const group = groups.get(key)
    if (group) group.push(one)
    else groups.set(key, [one])
  }
  return [...groups.values()]
}
/** Each model once, with the pieces of all its sizes. */
export const wholeModels = (products: readonly FileProduct[]): FileProduct[] =>
  byModel(products).flatMap(([first, ...others]) => (first ? others.reduce(merged, first) : []))

/** Finds the own product of an article, that with sizes first. */
function productFinder({ store, user, shopId }: Importer) {
  const isTheirs = (shop: number) => (shopId ? shop === shopId : mayUseShop(user, shop))
  const found = ownProducts(store).filter(({ record }) => record.sku && isTheirs(record.shop_id))
  const withSizes = found.filter(({ record }) => record.variations.length > 0)
  const byArticle = new Map([...found, ...withSizes].map((one) => [normKey(one.record.sku), one]))
  return (sku: string) => byArticle.get(normKey(sku))
}

/** Whether a product that is called so has this colour: «Кофта, чорно-білий» isn't «чорний». */
function isOfColor(name: string, color: string): boolean {
  const { color: known = '' } = partedColor(name)
  return color && isColourAlone(known) ? saysSame(known, color) : says(name, color)
}

type ToldSize = Pick<FileProduct, 'name' | 'size' | 'color'>

/** What a line tells of its size, which of the product's sizes it names exactly, and which it may stand for: those, if any. */
function sizesMeant({ name_uk, variations }: OwnProduct['record'], told: ToldSize, isOneColor = true) {
  const { name, color } = told
  const size = told.size.startsWith(color) ? told.size.slice(color.length).replace(/^, /, '') : told.size
  const haveColors = variations.some(
    (one) => one.size.includes(', ') || tellsColour(one.size) || saysSame(one.size, color),
  )
  const isNamed = isOfColor(name_uk, color) || (isOneColor && !tellsColour(name_uk))
  const toldColor = haveColors || !isNamed ? color : ''
  const label = [toldColor, size].filter(Boolean).join(', ')
  // «36–38» gets the article of «36-38».
  const keyOf = (text: string) => asSeen(articleOfSize('', text))
  const key = keyOf(label)
  const same = variations.filter((one) => keyOf(one.size) === key)
  // «Футболка біла S» names a size where no column does.
  const whole = nameWith(name, toldColor)
  const isCalled = (one: string) => says(one, toldColor) && says(whole, one) && says(nameOfSize(name_uk, one), whole)
  const called = same.length > 0 ? [] : variations.filter((one) => isCalled(one.size))
  const exact = [...same, ...called]
  const isAlike = (one: string) => {
    const parts = one.split(', ')
    const isColor = !toldColor || parts.some((part) => saysSame(part, toldColor))
    return isColor && (!size || parts.some((part) => keyOf(part) === keyOf(size)))
  }
  const alike = exact.length > 0 ? exact : variations.filter((one) => isAlike(one.size))
  return { label, toldColor, exact, alike, isCalledSo: called.length > 0 }
}

/** The sizes that a line means by the article of their product; nothing where it is no product with sizes. */
export function sizeReader(call: Importer) {
  const productOf = productFinder(call)
  return (sku: string, told: ToldSize) => {
    const known = productOf(sku)?.record
    if (!known || known.variations.length === 0) return undefined
    return sizesMeant(known, { ...told, name: nameWith(told.name, told.size) }).alike
  }
}

/** «Кофта, чорний» is «Кофта» and «чорний», «Кофта чорна» is «Кофта» and «чорна». */
function partedColor(whole: string, known = ''): { name: string; color?: string } {
  if (known && normKey(whole).endsWith(`, ${normKey(known)}`))
    return { name: whole.slice(0, -known.length - 2), color: known }
  const [, name = '', color = ''] = /^(.+?),? ((?<=, )[^,]+|[^\s,]+)$/.exec(whole) ?? []
  return tellsColour(color) ? { name, color } : { name: whole }
}
const sizeIn = (size: string, color?: string) => (color && !tellsColour(size) ? `${color}, ${size}` : size)

/**
 * The lines of a file as the sizes that the product has. A file may name only some of them, each time others, or the product
 * alone: a line that stands for several sizes tells their price, but not how many there are of each. One that it calls
 * otherwise than before is known by its barcode.
 */
function asKnownSizes(store: Store, known: OwnProduct['record'], lines: readonly FileProduct[]): FileProduct[] {
  const { variations } = known
  const isOneColor = new Set(lines.map(({ color }) => normKey(color))).size === 1
  const told = lines.map((line) => ({ line, ...sizesMeant(known, line, isOneColor) }))
  const named = new Set(told.flatMap(({ exact }) => exact))
  const placed = told.map(({ exact, alike, ...one }) => {
    const codes = new Set(one.line.barcodes.map((code) => normKey(articleNow(store, codedArticle(store, code) ?? ''))))
    const coded = variations.filter((size) => codes.has(normKey(size.sku)) && !named.has(size))
    return { ...one, meant: [exact, coded, alike].find((sizes) => sizes.length > 0) ?? [] }
  })
  const colorOf = ({ color, size }: FileProduct) => color || (tellsColour(size) ? size : '')
  const isNewColor = placed.some(({ line, meant }) => meant.length === 0 && !isOfColor(known.name_uk, colorOf(line)))
  const colorSoFar = lines.find((line) => line.color && says(known.name_uk, line.color))?.color
  const { name: name_uk, color } = isNewColor ? partedColor(known.name_uk, colorSoFar) : { name: known.name_uk }
  // Where each size says its colour, the one in a file's name is of that file's sizes alone.
  const saysColors = !tellsColour(name_uk) && (color || variations.some(({ size }) => tellsColour(size)))
  return placed.flatMap(({ line, label, toldColor, meant, isCalledSo }) => {
    const isSize = isCalledSo || line.size || line.color
    const told = (!isCalledSo && line.model?.plainName) || (isSize ? name_uk : line.name)
    const name = saysColors ? partedColor(told).name : nameWith(told, says(name_uk, line.color) ? line.color : '')
    const model = { sku: known.sku ?? line.sku, name: renamed(name_uk, name), plainName: name, isKnown: true, color }
    const isUncounted = meant.length > 1 && line.qty !== null && line.qty !== sumOf(meant, ({ qty }) => qty)
    const ofAll = meant.length > 1 ? { qty: null, barcodes: [] } : {}
    const sizes = meant.length > 0 ? meant : [{ size: label, sku: articleOfSize(model.sku, label) }]
    return sizes.map((one) => {
      const size = meant.length === 0 && toldColor ? label : sizeIn(one.size, color)
      const name = nameOfSize(model.name, size)
      return { ...line, ...ofAll, name, size, sku: one.sku, model: { ...model, isUncounted } }
    })
  })
}

/**
 * The sizes by the articles that they have here already. What a marketplace sells under the one article stays one, and so do
 * pieces that the file doesn't spread over the sizes.
 */
export function placeSizes(call: Importer, products: readonly FileProduct[]): FileProduct[] {
  const { store } = call
  const productOf = productFinder(call)
  return byModel(products).flatMap((sizes) => {
    const [first] = sizes
    if (!first) return []
    const { sku, name } = first.model ?? first
    const row = rowOf(store, articleNow(store, sku))
    const whole = row && { ...sizes.reduce(merged), sku: row.id, name, size: '', model: undefined }
    const isSoldWhole = row && (kitBehind(store, row.id) || !cardsOf(store, row.id).every(isOwnCard))
    const known = productOf(sku)?.record
    // One of the sizes may bear the product's article.
    const isSize = !first.size && known?.variations.some((one) => normKey(one.sku) === normKey(sku))
    if (known && known.variations.length > 0 && !isSize)
      return [...asKnownSizes(store, known, sizes), ...(whole && isSoldWhole ? [{ ...whole, price: null }] : [])]
    if (!first.model) return sizes
    if (whole && (isSoldWhole || (row.qty && sizes.every(({ qty }) => qty === null)))) return whole
    const model = { ...first.model, isKnown: Boolean(known) }
    // Somebody may have made a size a product of its own.
    return sizes.map((one) => ({
      ...one,
      model: cardsOf(store, rowOf(store, one.sku)?.id ?? '').some(isOwnCard) ? undefined : model,
    }))
  })
}

export function saveModels(call: Importer, products: readonly FileProduct[], shop_id: number) {
  const { store, at, user, need } = call
  const models = byModel(products).filter(([first]) => first?.model)
  if (models.length === 0) return
  const productOf = productFinder(call)
  const mayUse = (shop: number) => mayUseShop(user, shop)
  // All articles of the file have been read at once.
  const saver = { store, at, need, seesCosts: true, mayUse, readArticle: (sku: string) => sku }
  for (const sizes of models) {
    const [first] = sizes
    if (!first?.model) continue
    const before = productOf(first.model.sku)
    saveProduct(saver, modelBody(first.model, sizes, shop_id, before?.record), before)
  }
}

function modelBody(
  { sku, name, color }: NonNullable<FileProduct['model']>,
  sizes: readonly FileProduct[],
  shop_id: number,
  before?: OwnProduct['record'],
): ProductToSave {
  const known = before?.variations ?? []
  const isSame = (one: { sku: string }, other: { sku: string }) => normKey(one.sku) === normKey(other.sku)
  const prices = new Set(sizes.map(({ price }) => price))
  const [first] = sizes
  // The price of the sizes that the file leaves out stays.
  const isWhole = known.every((one) => sizes.some((size) => isSame(size, one)))
  const price = prices.size === 1 && isWhole ? (first?.price ?? before?.price ?? null) : (before?.price ?? null)
  const ownPrice = (told: number | null) => (told === price ? null : told)
  const kept = known.map((was) => {
    const told = sizes.find((one) => isSame(one, was))
    return { ...was, size: sizeIn(was.size, color), price: told ? ownPrice(told.price ?? was.price) : was.price }
  })
  const added = sizes
    .filter((one) => !known.some((was) => isSame(one, was)))
    .map(({ size, sku, price: told }) => ({
      ...{ size, sku, price: ownPrice(told) },
      cost_price: before?.cost_price ?? null,
      // Uncounted until a file tells, as other goods.
      qty: null,
    }))
  return {
    shop_id: before?.shop_id ?? shop_id,
    name_uk: name || before?.name_uk || sku,
    name_ru: before?.name_ru ?? null,
    sku: before?.sku ?? sku,
    price,
    cost_price: null,
    qty: 0,
    description: first?.description || before?.description || null,
    images: first?.pictures.length ? first.pictures : (before?.images ?? []),
    variations: [...kept, ...added],
  }
}
