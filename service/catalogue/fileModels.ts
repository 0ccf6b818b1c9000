import { mayUseShop } from '@/core/access'
import { normKey } from '@/core/format'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import type { RouteCall } from '../core/route'
import { groupBy } from '../finance/sums'
import { articleNow, cardsOf, codedArticle, isOwnCard, type ListingFacts, toldOwnCard } from '../stock/cardFacts'
import {
  articleOfSize,
  cellsOf,
  labelled,
  type Model,
  NO_SIZE,
  partNames,
  type Told,
  toldApart,
} from '../stock/fileSizes'
import { type FileProduct, merged } from '../stock/productFile'
import { kitBehind, rowNow, rowOf } from '../stock/stockFacts'
import { hasSameTraits, meaningOf } from '../stock/traits'
import { type OwnProduct, ownProducts } from './ownProducts'
import { type ProductToSave, saveProduct } from './saveProduct'

/** Models of a file whose one article stands for several sizes: they become own products with sizes. */

type Importer = Pick<RouteCall, 'store' | 'user' | 'shopId' | 'at' | 'need'>

const byModel = (products: readonly FileProduct[]) => [
  ...groupBy(products, ({ sku, model }) => (model ? `model ${normKey(model.sku)}` : normKey(sku))).values(),
]
/** Each model once, with the pieces of all its sizes. */
export const wholeModels = (products: readonly FileProduct[]): FileProduct[] =>
  byModel(products).map(([first, ...others]) => others.reduce(merged, first))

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

const textOf = ({ name, color, size }: Told) => normKey([name, color, size].join('|'))
/** A product's sizes as the last file has told of them; one without sizes is its only one. `keys`: what they are called. */
function sizesOf({ record, cards }: OwnProduct) {
  const sizes = record.variations.length > 0 ? record.variations : [{ ...record, size: '', sku: record.sku ?? '' }]
  return sizes.map(({ size: label, sku, qty }, place) => {
    const { listed_name, color = '', size } = cards[place] ?? {}
    const called = listed_name || label === NO_SIZE ? '' : label
    const told = { name: listed_name ?? record.name_uk, color, size: size ?? called }
    return { ...told, label, sku, qty, text: textOf(told), keys: [label, cellsOf(told)].map(meaningOf) }
  })
}
type Size = ReturnType<typeof sizesOf>[number]

/**
 * Which of a product's sizes each line means: the one that the last file told of in the same words, else the one that has its
 * barcode, else the one that is called so. A line that tells less means all that it may stand for. New ones have none.
 */
function sizesMeant<Line extends Told & { label?: string; barcodes?: string[] }>(
  store: Store,
  known: OwnProduct,
  lines: readonly Line[],
) {
  const sizes = sizesOf(known)
  const hasTraits = (text: string) => !hasSameTraits(text, '')
  const haveOneName = (goods: readonly Told[]) => new Set(goods.map(({ name }) => name)).size < 2
  // «Комплект сімейний» is another size beside «полуторний», but beside S and M «Піжама тепла» is the same product.
  const isWordy = !haveOneName(sizes) || !haveOneName(lines) || !sizes.every(({ label }) => hasTraits(label))
  const told = lines.map((line) => {
    const [missing, rest = ''] = partNames([known.record.name_uk, line.name]).rests
    const more = isWordy || hasTraits(rest) ? rest : ''
    const codes = line.barcodes?.map((code) => normKey(articleNow(store, codedArticle(store, code) ?? '')))
    const key = meaningOf([more, line.color, line.size].join(' '))
    return { line, text: textOf(line), codes, key, label: meaningOf(line.label ?? ''), isWhole: !more, missing }
  })
  type IsMeant = (one: (typeof told)[number], size: Size) => boolean | undefined
  const isListed: IsMeant = ({ text }, size) => text === size.text
  const isCoded: IsMeant = ({ codes }, { sku }) => codes?.includes(normKey(sku))
  const isCalled: IsMeant = ({ key }, { keys }) => key !== '' && keys.includes(key)
  // The file calls the product otherwise by now.
  const isRenamed = !lines.some((line) => sizes.some(({ name }) => name === line.name))
  const isAlike: IsMeant = ({ label, line }, { keys, name }) =>
    isRenamed && label !== '' && keys[0] === label && hasSameTraits(line.name, name)
  // «Кава Преміум Арабіка 250 г» is that of the sizes «250 г» and «1 кг» of «Кава Арабіка», where nothing else names a size.
  const words = new Set(lines.flatMap((line) => meaningOf([line.name, line.color, line.size].join(' ')).split(' ')))
  const named = sizes.filter(({ keys: [key] }) => key?.split(' ').every((word) => words.has(word)))
  const isNamed: IsMeant = ({ missing }, size) =>
    Boolean(missing) && lines.length + named.length === 2 && named[0] === size
  const mayBe: IsMeant = ({ line, isWhole }, size) =>
    isWhole && (['color', 'size'] as const).every((key) => !line[key] || meaningOf(line[key]) === meaningOf(size[key]))

  const meant = new Map<Line, readonly Size[]>()
  const left = new Set(sizes)
  for (const isMeant of [isListed, isCoded, isCalled, isAlike, isNamed, mayBe])
    for (const one of told.filter(({ line }) => !meant.has(line))) {
      const these = sizes.filter((size) => (left.has(size) || isMeant === mayBe) && isMeant(one, size))
      if (these.length > 0) meant.set(one.line, these)
      for (const size of these) left.delete(size)
    }
  return { sizes, meant }
}

/** The sizes that a line means by the article of their product; nothing where it is no product with sizes. */
export function sizeReader(call: Importer) {
  const { store } = call
  const productOf = productFinder(call)
  return (sku: string, line: Told): readonly { sku: string }[] | undefined => {
    const row = rowNow(store, sku)
    if (row) return isOther(toldOwnCard(call, row.id), line) ? [] : undefined
    const known = productOf(sku)
    return known?.record.variations.length ? (sizesMeant(store, known, [line]).meant.get(line) ?? []) : undefined
  }
}
/** One that so far has come in a single size has no other. */
const isOther = ({ color = '', size = '' }: Partial<ListingFacts> = {}, line: Told) =>
  [color + size, cellsOf(line)].every(Boolean) && meaningOf(`${color} ${size}`) !== meaningOf(cellsOf(line))

/** As its line has it. */
const asListed = (line: FileProduct): FileProduct => ({ ...line, name: line.listed_name ?? line.name })

/**
 * The lines of a file as the sizes that the product has. A line that stands for several tells their price, but not how many
 * there are of each. Product and sizes keep their names, unless new ones beside them need more, as «бордо» beside «чорний».
 */
function asKnownSizes(store: Store, known: OwnProduct, products: readonly FileProduct[]): FileProduct[] {
  const { name_uk, sku: article } = known.record
  const lines = products.map(asListed)
  const { sizes, meant } = sizesMeant(store, known, lines)
  const added = lines.filter((line) => !meant.has(line))
  const [before, now] = [labelled(sizes), labelled([...sizes, ...added])]
  // Else the seller has called them otherwise.
  const isAsTold = name_uk === before.name && sizes.every(({ label }, place) => label === before.labels[place])
  const name = isAsTold ? now.name : name_uk
  const labels = new Map(sizes.map(({ sku, label }, place) => [sku, (isAsTold && now.labels[place]) || label]))
  const model = { sku: article ?? '', name, isKnown: true, labels }
  return lines.flatMap((line) => {
    const label = now.labels[sizes.length + added.indexOf(line)] || NO_SIZE
    const these: readonly Pick<Size, 'sku' | 'qty'>[] = meant.get(line) ?? [
      { sku: articleOfSize(article ?? '', label), qty: 0 },
    ]
    const isUncounted = these.length > 1 && line.qty !== null && line.qty !== sumOf(these, ({ qty }) => qty ?? 0)
    const ofAll = these.length > 1 && { qty: null, barcodes: [], listed_name: '' }
    return these.map(({ sku }) => {
      const called = labels.get(sku) ?? label
      return { ...line, ...ofAll, sku, label: called, name: `${name}, ${called}`, model: { ...model, isUncounted } }
    })
  })
}

/** What the product has been so far, where a file names only other sizes. One line alone may correct what it is. */
function earlierLine(store: Store, known: OwnProduct, products: readonly FileProduct[]): FileProduct[] {
  const { record, cards } = known
  const lines = products.map(asListed)
  const { sizes, meant } = sizesMeant(store, known, lines)
  const [size] = sizes
  const row = cards[0] && store.stock.get(cards[0].sku)
  if (!size || !row || meant.size > 0) return []
  const barcodes = store.scanCode.where('sku', row.id).map(({ id }) => id)
  const isOtherGoods = (line: FileProduct) => isOther(size, line) || (barcodes.length > 0 && line.barcodes.length > 0)
  if (lines.length > 1 ? !labelled([size, ...lines]).labels[0] : !lines.some(isOtherGoods)) return []
  const { price, images: pictures, description } = record
  const { qty, cost_price: cost, category } = row
  return [{ ...size, qty, cost, price, barcodes, category, pictures, description: description ?? '' }]
}

/**
 * The sizes by the articles that they have here already. What a marketplace sells under the one article stays one, and so do
 * pieces that the file doesn't spread over the sizes.
 */
export function placeSizes(call: Importer, products: readonly FileProduct[]): FileProduct[] {
  const { store } = call
  const productOf = productFinder(call)
  const nameOf = ({ listed_name, name }: FileProduct) => normKey(listed_name || name)
  const sameName = groupBy(products, nameOf)
  return byModel(products).flatMap((sizes) => {
    const [first] = sizes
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
    const all = earlier.length > 0 ? toldApart([...sizes.map((one) => ({ ...asListed(one), sku })), ...earlier]) : sizes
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
  const models = byModel(products).filter(([first]) => first.model)
  if (models.length === 0) return
  const productOf = productFinder(call)
  const mayUse = (shop: number) => mayUseShop(user, shop)
  // All articles of the file have been read at once.
  const saver = { store, at, need, seesCosts: true, mayUse, readArticle: (sku: string) => sku }
  for (const sizes of models) {
    const [first] = sizes
    if (!first.model) continue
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
