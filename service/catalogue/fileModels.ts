import { mayUseShop } from '@/core/access'
import { normKey } from '@/core/format'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import type { RouteCall } from '../core/route'
import { groupBy } from '../finance/sums'
import { articleNow, cardsOf, codedArticle, isOwnCard, type ListingFacts, toldOwnCard } from '../stock/cardFacts'
import {
  apart,
  articleOfSize,
  asSize,
  labelsOf,
  type Model,
  modelName,
  NO_SIZE,
  parted,
  type Told,
  tellColours,
  tellOthers,
} from '../stock/fileSizes'
import { type FileProduct, merged } from '../stock/productFile'
import { kitBehind, rowNow, rowOf } from '../stock/stockFacts'
import { meaningOf, nameOfSize, says } from '../stock/traits'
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

/** Which column of earlier files has told the sizes of an article. */
export function sizeTitles(call: Importer) {
  const productOf = productFinder(call)
  return (sku: string) => productOf(sku)?.cards.find((card) => card.size_title)?.size_title
}

/** The colour that files have told of a size, unless the seller calls it otherwise by now. */
function colorOf({ color = '', size = '' }: Partial<ListingFacts> = {}, label: string): string {
  const named = parted(label)
  const isOther = size && says(label, size) ? named.size && !says(size, named.color) : named.color
  return isOther ? named.color : color
}

/**
 * Which of a product's sizes each line means: the one that it names, else the one that has its barcode, else all that it may
 * stand for. A new one has none.
 */
function sizesMeant<Line extends Told & { barcodes?: string[] }>(
  store: Store,
  { record, cards }: OwnProduct,
  lines: readonly Line[],
) {
  const withKeys = <One extends Told>(one: One) => {
    const { color, size } = one
    return { ...one, colorKey: meaningOf(color), sizeKey: asSize(size) }
  }
  const known = record.variations.map(({ size: label, sku, qty }, place) => {
    const [card, told] = [cards[place], label === NO_SIZE ? '' : label]
    const name = `${record.name_uk} ${told}`
    return { name, color: colorOf(card, told), size: '', label, sku, qty, isTaken: false, card }
  })
  const sizes = apart(known, lines).map(withKeys)
  const told = apart(lines, known).map((line) => ({ ...withKeys(line), sizes: [] as typeof sizes }))

  type IsMeant = (line: (typeof told)[number], size: (typeof sizes)[number]) => boolean
  const isNamed: IsMeant = (line, size) => line.key === size.key
  // «30/32» and «32/30»
  const isExact: IsMeant = (line, size) => isNamed(line, size) && line.sizeKey === size.sizeKey
  const isCoded: IsMeant = ({ barcodes = [] }, { sku, isTaken }) =>
    !isTaken && barcodes.some((code) => normKey(articleNow(store, codedArticle(store, code) ?? '')) === normKey(sku))
  // The seller calls it otherwise by now, and his file still the same.
  const wasNamed: IsMeant = (line, { card, isTaken }) =>
    Boolean(!isTaken && card?.size) &&
    line.colorKey === meaningOf(card?.color ?? '') &&
    line.sizeKey === asSize(card?.size ?? '')
  const mayBe: IsMeant = (line, size) =>
    (['colorKey', 'sizeKey'] as const).every((key) => !line[key] || line[key] === size[key])
  for (const isMeant of [isExact, isNamed, isCoded, wasNamed, mayBe])
    for (const line of told.filter(({ sizes }) => sizes.length === 0)) {
      line.sizes = sizes.filter((size) => isMeant(line, size))
      const [only, ...others] = line.sizes
      if (only && others.length === 0)
        Object.assign(only, { color: only.color || line.color, size: only.size || line.size, isTaken: true })
    }
  return { told, sizes }
}

/**
 * The sizes that a line means by the article of their product; nothing where it is no product with sizes. One that so far
 * has come in a single size has no other.
 */
export function sizeReader(call: Importer) {
  const { store } = call
  const productOf = productFinder(call)
  return (sku: string, line: Told): readonly { sku: string }[] | undefined => {
    const row = rowNow(store, sku)
    if (row) return tellOthers(toldOwnCard(call, row.id) ?? {}, line) ? [] : undefined
    const known = productOf(sku)
    return known?.record.variations.length ? sizesMeant(store, known, [line]).told[0]?.sizes : undefined
  }
}

/**
 * The lines of a file as the sizes that the product has. A file may name only some of them, each time others, or the product
 * alone: a line that stands for several sizes tells their price, but not how many there are of each.
 */
function asKnownSizes(store: Store, known: OwnProduct, lines: readonly FileProduct[]): FileProduct[] {
  const { name_uk, sku: article } = known.record
  const named = lines.map((line) => ({ ...line, ...line.inFile, name: line.inFile?.name || line.name || name_uk }))
  const { told, sizes } = sizesMeant(store, known, named)
  for (const line of told)
    if (line.sizes.length === 0) {
      line.sizes = [{ ...line, label: '', sku: '', qty: 0, isTaken: true, card: undefined }]
      sizes.push(...line.sizes)
    }
  for (const [place, label] of labelsOf(sizes).entries()) {
    const size = sizes[place]
    if (size) Object.assign(size, { label, sku: size.sku || articleOfSize(article ?? '', label) })
  }
  const [first] = told
  const name = first ? modelName(tellColours(sizes) ? { ...first, color: '' } : first, first.sizes[0]?.label) : name_uk
  const model = {
    sku: article ?? '',
    name,
    isKnown: true,
    labels: new Map(sizes.map(({ sku, label }) => [sku, label])),
  }
  return told.flatMap(({ sizes: meant, ...line }) => {
    const isUncounted = meant.length > 1 && line.qty !== null && line.qty !== sumOf(meant, ({ qty }) => qty)
    const ofAll = meant.length > 1 ? { qty: null, barcodes: [] } : {}
    return meant.map(({ sku, label, color, size }) => ({
      ...{ ...line, ...ofAll, sku, label, name: nameOfSize(name, label) },
      ...{ color: line.color || color, size: line.size || size, model: { ...model, isUncounted } },
    }))
  })
}

/**
 * What the product has been so far, where a file names only other sizes. One line alone may correct what an earlier one has
 * told, unless it plainly means other goods.
 */
function earlierLine(store: Store, { record, cards }: OwnProduct, lines: readonly FileProduct[]): FileProduct[] {
  const [card] = cards
  const row = card && store.stock.get(card.sku)
  const before = { name: record.name_uk, color: card?.color ?? '', size: card?.size ?? '' }
  const [{ color, size } = before] = apart([before], lines)
  if (!row || !(color || size)) return []
  const barcodes = store.scanCode.where('sku', row.id).map(({ id }) => id)
  const [line, ...others] = lines
  const isOther = (one: FileProduct) => (barcodes.length > 0 && one.barcodes.length > 0) || tellOthers(before, one)
  if (line && others.length === 0 && !isOther(line)) return []
  const { sku, price, images: pictures, description } = { ...record, sku: record.sku ?? '' }
  const only = { ...record, sku, size: [color, size].filter(Boolean).join(', ') }
  const { told } = sizesMeant(store, { record: { ...record, variations: [only] }, cards }, lines)
  if (told.some(({ sizes }) => sizes.length > 0)) return []
  const { name, qty, cost_price: cost, category } = row
  return [{ sku, name, color, size, qty, cost, price, barcodes, category, pictures, description: description ?? '' }]
}

/**
 * The sizes by the articles that they have here already. What a marketplace sells under the one article stays one, and so do
 * pieces that the file doesn't spread over the sizes.
 */
export function placeSizes(call: Importer, products: readonly FileProduct[]): FileProduct[] {
  const { store } = call
  const productOf = productFinder(call)
  const nameOf = ({ inFile, name }: FileProduct) => normKey(inFile?.name || name)
  const sameName = groupBy(products, nameOf)
  return byModel(products).flatMap((sizes) => {
    const [first] = sizes
    if (!first) return []
    const { sku, name } = first.model ?? first
    const row = rowOf(store, articleNow(store, sku))
    const whole = row && { ...sizes.reduce(merged), sku: row.id, name, size: '', color: '', model: undefined }
    const isSoldWhole = row && (kitBehind(store, row.id) || !cardsOf(store, row.id).every(isOwnCard))
    const known = productOf(sku)
    const variations = known?.record.variations ?? []
    // One of the sizes may bear the product's article.
    const isSize = !first.model && !first.size && variations.some((one) => normKey(one.sku) === normKey(sku))
    if (known && variations.length > 0 && !isSize)
      return [...asKnownSizes(store, known, sizes), ...(whole && isSoldWhole ? [{ ...whole, price: null }] : [])]
    // Where each size has an article, its only line may correct what it is.
    const isOneSize = sizes.length === 1 && (sameName.get(nameOf(first)) ?? []).length > 1
    const earlier = known && !isSoldWhole && !isOneSize ? earlierLine(store, known, sizes) : []
    const all = known && earlier.length > 0 ? asKnownSizes(store, known, [...sizes, ...earlier]) : sizes
    if (!all[0]?.model) return sizes
    if (whole && (isSoldWhole || (row.qty && sizes.every(({ qty }) => qty === null)))) return whole
    // Somebody may have made a size a product of its own.
    return all.map((one) => ({
      ...one,
      model: cardsOf(store, rowOf(store, one.sku)?.id ?? '').some(isOwnCard)
        ? undefined
        : one.model && { ...one.model, isKnown: Boolean(known) },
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
  { sku, name, labels }: Model,
  sizes: readonly FileProduct[],
  shop_id: number,
  before?: OwnProduct['record'],
): ProductToSave {
  const known = before?.variations ?? []
  const isSame = (one: { sku: string }, other: { sku: string }) => normKey(one.sku) === normKey(other.sku)
  // Who types one price for a new model means all its sizes.
  const prices = new Set(before ? sizes.map(({ price }) => price) : sizes.flatMap(({ price }) => price ?? []))
  const [onlyPrice] = prices
  const [first] = sizes
  // The price of the sizes that the file leaves out stays.
  const isWhole = known.every((one) => sizes.some((size) => isSame(size, one)))
  const price = prices.size === 1 && isWhole ? (onlyPrice ?? before?.price ?? null) : (before?.price ?? null)
  const ownPrice = (told: number | null) => (told === price ? null : told)
  const kept = known.map((was) => {
    const told = sizes.find((one) => isSame(one, was))
    return {
      ...was,
      size: labels?.get(was.sku) ?? was.size,
      price: told ? ownPrice(told.price ?? was.price) : was.price,
    }
  })
  const added = sizes
    .filter((one) => !known.some((was) => isSame(one, was)))
    .map(({ label = '', sku, price: told }) => ({
      ...{ size: label, sku, price: ownPrice(told) },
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
