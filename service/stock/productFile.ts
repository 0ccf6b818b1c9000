import { entryOf } from '@/core/collections'
import { normKey } from '@/core/format'
import { isMarketplace } from '@/core/vocab/channels'
import { ownSku } from '@/stock/stock'
import { roundedRate, sumOf } from '../core/money'
import { MOST_PIECES } from './asked'
import {
  addsUp,
  type Columns,
  codeAt,
  goodsLines,
  type Line,
  numberAt,
  piecesAt,
  sumReader,
  textAt,
  withMergedCells,
} from './columns'
import { type Sized, toldApart } from './fileSizes'
import { hasSameTraits } from './traits'

/** The fields of a file of products, in the order in which the seller sees them. */
export const PRODUCT_FIELDS = {
  name: 'Назва',
  sku: 'Артикул',
  size: 'Розмір',
  color: 'Колір',
  qty: 'Кількість',
  cost: 'Собівартість',
  cost_total: 'Сума (собівартість усього залишку)',
  price: 'Ціна',
  barcode: 'Штрих-код',
  category: 'Категорія',
  pictures: 'Фото',
  description: 'Опис',
}
export type ProductField = keyof typeof PRODUCT_FIELDS

export interface FileProduct extends Sized {
  sku: string
  name: string
  size: string
  color: string
  /** Null: the file does not say. Below 0: so many are owed to orders. */
  qty: number | null
  cost: number | null
  price: number | null
  barcodes: string[]
  category: string
  pictures: string[]
  description: string
  /** That of the column which tells the size. */
  size_title?: string
}

const positive = (sum: number) => (sum > 0 ? roundedRate(sum) : null)

export const picturesIn = (cell: string) =>
  cell
    .split(/[\s,;|]+/)
    .filter((address) => /^(https?:\/\/|\/api\/)/i.test(address))
    .slice(0, 10)

const SIGNS: Readonly<Record<string, string>> = {
  nbsp: ' ',
  amp: '&',
  quot: '"',
  lt: '<',
  gt: '>',
  laquo: '«',
  raquo: '»',
}
/** Marketplaces export descriptions as web pages; here they are texts, which also go into posts. */
const withoutMarkup = (page: string) =>
  /<\/?(p|br|div|span|ul|ol|li|b|strong|table|h\d)\b/i.test(page)
    ? page
        .replace(/\s+/g, ' ')
        .replace(/<(br|\/(p|div|li|tr|h\d))\b[^>]*>\s*/gi, '\n')
        .replace(/<[^>]*>/g, '')
        .replace(/&(\w+);/g, (sign, name) => entryOf(SIGNS, name) ?? sign)
        .replace(/\n{3,}/g, '\n\n')
        .trim()
    : page

function readProduct(
  line: Line,
  columns: Columns<ProductField>,
  { takesBarcode, sumAt }: { takesBarcode: boolean; sumAt: ReturnType<typeof sumReader> },
): FileProduct {
  const text = (key: ProductField, most = 200) => textAt(line, columns[key]).slice(0, most)
  const sum = (key: ProductField) => sumAt(line, columns[key])
  const pieces = piecesAt(line, columns.qty)
  const qty = pieces === null ? null : Math.min(MOST_PIECES, Math.floor(pieces))
  const barcode = codeAt(line, columns.barcode)
  const sku = codeAt(line, columns.sku) || (takesBarcode ? barcode : '')
  const price = positive(sum('price'))
  const ofOnePiece = pieces ? positive(sum('cost_total') / pieces) : null
  return {
    sku: ownSku(sku),
    name: text('name', 300),
    size: text('size', 40),
    color: text('color', 40),
    qty,
    // What adds up the prices tells of no cost.
    cost: positive(sum('cost')) ?? (ofOnePiece === price ? null : ofOnePiece),
    price,
    barcodes: barcode ? [barcode] : [],
    category: text('category'),
    pictures: picturesIn(text('pictures', 10_000)),
    description: withoutMarkup(text('description', 50_000)),
  }
}

/** The same goods in several warehouses: the pieces add up, and their cost is the average. */
export function merged(first: FileProduct, next: FileProduct): FileProduct {
  const qty = first.qty === null && next.qty === null ? null : (first.qty ?? 0) + (next.qty ?? 0)
  const held = (one: FileProduct) => Math.max(0, one.qty ?? 0)
  const worth = (one: FileProduct) => held(one) * (one.cost ?? 0)
  const pieces = held(first) + held(next)
  const cost =
    first.cost && next.cost && pieces ? roundedRate((worth(first) + worth(next)) / pieces) : (first.cost ?? next.cost)
  const barcodes = [...new Set([...first.barcodes, ...next.barcodes])]
  return { ...first, name: first.name || next.name, price: first.price ?? next.price, qty, cost, barcodes }
}

/** Two warehouses may call the same goods otherwise: by article and barcode they are one, and the first names them. */
function namedByBarcode(products: readonly FileProduct[]): FileProduct[] {
  const named = new Map<string, string>()
  return products.map((product) => {
    const { sku, name, color, size, barcodes } = product
    const goods = [normKey(sku), ...barcodes, color, size].join('|')
    const before = named.get(goods) ?? name
    named.set(goods, before)
    // Who copies a code from size to size still means several.
    return barcodes.length > 0 && hasSameTraits(before, name) ? { ...product, name: before } : product
  })
}

/** A code that several goods bear would sell one of them for all: unknown, it lets the seller choose. */
function withOwnBarcodes(products: readonly FileProduct[]): FileProduct[] {
  const uses = new Map<string, number>()
  for (const code of products.flatMap(({ barcodes }) => barcodes)) uses.set(code, (uses.get(code) ?? 0) + 1)
  return products.map((product) => ({ ...product, barcodes: product.barcodes.filter((code) => uses.get(code) === 1) }))
}

/**
 * 1C means by «Собівартість» that of all pieces, and adds it up in the last line. Under costs of one piece, that line may
 * tell what the whole stock is worth.
 */
export function withTotalCost(lines: readonly Line[], columns: Columns<ProductField>): Columns<ProductField> {
  const { cost, ...others } = columns
  const costAt = (line: Line) => numberAt(line, cost) ?? 0
  const total = lines.findLast(addsUp)
  if (!total || columns.qty === undefined || columns.cost_total !== undefined) return columns
  const goods = goodsLines(lines)
  const worth = sumOf(goods, (line) => costAt(line) * (piecesAt(line, columns.qty) ?? 0))
  const isAdded = costAt(total) > 0 && goods.every((line) => costAt(line) <= costAt(total))
  return isAdded && Math.abs(worth - costAt(total)) > 1 ? { ...others, cost_total: cost } : columns
}

/** Several lines come of one row where each size has a column. */
const rowsOf = (lines: readonly Line[]) => new Set(lines.map(({ row }) => row)).size

export function readProducts(
  { header, lines }: { header: readonly string[]; lines: readonly Line[] },
  columns: Columns<ProductField>,
  takesBarcode: boolean,
) {
  // Our own list of products has a line for each card of the same pieces, with the name and price that its marketplace shows.
  const marketplace = header.indexOf('Маркетплейс')
  const isElsewhere = (line: Line) => isMarketplace(textAt(line, marketplace))
  const sumAt = sumReader(header)
  const ownFirst = withMergedCells(goodsLines(lines), columns).sort(
    (a, b) => Number(isElsewhere(a)) - Number(isElsewhere(b)),
  )
  const size_title = header[columns.size ?? -1]
  const read = ownFirst.map((line) => {
    const product = { ...readProduct(line, columns, { takesBarcode, sumAt }), size_title }
    return isElsewhere(line) ? { ...product, price: null } : product
  })
  const articled = read.filter(({ sku }) => sku)
  const named = marketplace < 0 ? toldApart(namedByBarcode(articled)) : articled
  const bySku = new Map<string, FileProduct>()
  for (const product of named) {
    const { sku, qty, price } = product
    const known = bySku.get(normKey(sku))
    if (!known) bySku.set(normKey(sku), product)
    else if (marketplace < 0) bySku.set(normKey(sku), merged(known, product))
    else bySku.set(normKey(sku), { ...known, qty: known.qty ?? qty, price: known.price ?? price })
  }
  return {
    products: withOwnBarcodes([...bySku.values()]),
    rows: rowsOf(ownFirst),
    merged: marketplace < 0 ? named.length - bySku.size : 0,
    no_sku: rowsOf(ownFirst.filter((_, place) => !read[place]?.sku)),
  }
}
