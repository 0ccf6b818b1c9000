/*
 * Turns the rows of a supplier's price file into priced items and a preview of them. readPriceFile
 * finds the columns, or takes the ones chosen by hand, and has itemOf read each goods line. It
 * then tells apart rows that share an article, drops duplicates and cuts the list. The statistics
 * come from different stages of that path, so moving a step changes what they count.
 */
import type { PriceFileItem, PriceFilePreview } from '@/ai_cards/priceBatch'
import { normKey } from '@/core/format'
import { field, type Input, readInput } from '../core/fields'
import { rounded } from '../core/money'
import { refuse } from '../core/route'
import { MOST_PIECES } from '../stock/asked'
import {
  type Columns,
  codeAt,
  goodsLines,
  isEmptySize,
  type Line,
  piecesAt,
  splitTable,
  sumReader,
  textAt,
  withMergedCells,
} from '../stock/columns'
import { toldApart } from '../stock/fileSizes'
import { picturesIn } from '../stock/productFile'
import { PRODUCT_TITLES, RETAIL_TITLE, SUPPLIER_PRICE_TITLES } from '../stock/titles'

const MOST_ITEMS = 2_000
const SAMPLE_SIZE = 5

const FIELDS = {
  name: 'Назва',
  sku: 'Артикул',
  price: 'Ціна постачальника',
  rrp: 'РРЦ',
  qty: 'Кількість',
  pictures: 'Фото',
  brand: 'Бренд',
  color: 'Колір',
  size: 'Розмір',
  description: 'Опис',
  category: 'Категорія',
  barcode: 'Штрих-код',
}
type PriceField = keyof typeof FIELDS

const { barcode, sku, category, name, size, color, qty, pictures, description } = PRODUCT_TITLES
const TITLES: Record<PriceField, readonly RegExp[]> = {
  barcode,
  sku,
  category,
  name,
  rrp: [RETAIL_TITLE],
  price: SUPPLIER_PRICE_TITLES,
  qty,
  pictures,
  brand: [/бренд|виробник|производитель|brand/],
  color,
  size,
  description,
}

/**
 * The lower bound of -99 keeps the markup factor at 0.01 or more, so a markup can't turn a price
 * negative. An empty mapping stands for the guessed columns.
 */
export const PRICING = {
  markup_pct: field.number(-99, 10_000).default(0),
  round_mode: field.oneOf(['1', '10', '9', 'none']).default('9'),
  use_rrp: field.flag().default(true),
  mapping: field.text(2_000).default(''),
}
type Pricing = Input<typeof PRICING>

export interface PricedItem extends PriceFileItem {
  description: string
  specs: Record<string, string>
}

/**
 * Mode '9' goes up to the next whole sum ending in 9, never down: 641 gives 649, 649 stays, 649.5
 * gives 659. Mode '10' goes to the nearest ten, so 644 gives 640, but at least 10.
 */
const ROUNDINGS = {
  '1': (sum: number) => Math.max(1, Math.round(sum)),
  '10': (sum: number) => Math.max(10, Math.round(sum / 10) * 10),
  '9': (sum: number) => Math.ceil((sum + 1) / 10) * 10 - 1,
  none: (sum: number) => sum,
}

function itemOf(
  line: Line,
  columns: Columns<PriceField>,
  pricing: Pricing,
  sumAt: ReturnType<typeof sumReader>,
): PricedItem & { size: string; color: string } {
  const text = (key: PriceField, most = 200) => textAt(line, columns[key]).slice(0, most)
  // Zero and negative sums become null, so a price is either above zero or absent.
  const sum = (key: PriceField) => Math.max(0, rounded(sumAt(line, columns[key]))) || null
  const price = sum('price')
  // A missing price stays null. With 415 and a markup of 20 the sum is 498, which mode '9' turns
  // into 499.
  const marked = price && ROUNDINGS[pricing.round_mode](rounded(price * (1 + pricing.markup_pct / 100)))
  const pieces = piecesAt(line, columns.qty)
  const [size, color] = [text('size', 40), text('color', 40)]
  const specs = Object.entries({ Бренд: text('brand'), Колір: color, Розмір: size }).filter(([, value]) => value)
  // A quantity that couldn't be read stays null, which differs from 0; others are floored and held
  // between 0 and MOST_PIECES. The retail price goes out as it was read, without markup or
  // rounding, and the marked-up price steps in if it is absent or switched off.
  return {
    name: text('name', 300),
    size,
    color,
    sku: codeAt(line, columns.sku),
    qty: pieces === null ? null : Math.min(MOST_PIECES, Math.max(0, Math.floor(pieces))),
    price,
    sale_price: (pricing.use_rrp && sum('rrp')) || marked,
    pictures: picturesIn(text('pictures', 10_000)),
    description: text('description', 5_000),
    specs: Object.fromEntries(specs),
  }
}

/**
 * Reads the columns picked by hand, sent as JSON text that maps a field to a column number. Text
 * that doesn't parse is refused with 422 before its contents are checked.
 */
function chosenColumns(mapping: string): Columns<PriceField> {
  let parsed: unknown
  try {
    parsed = JSON.parse(mapping)
  } catch {
    refuse(422, 'Некоректний вибір колонок')
  }
  return readInput(field.record(field.whole(0, 20_000), 50), parsed, 'body')
}

interface PriceFile {
  items: PricedItem[]
  preview: PriceFilePreview
}
/** Preview, test card and batch all take their items from here, so they price alike. `carded`: articles that need no card. */
export function readPriceFile(table: string[][], pricing: Pricing, carded: ReadonlySet<string> = new Set()): PriceFile {
  // A mapping made by hand replaces the guess as a whole, so a field left out of it is not filled
  // in from the guess.
  const { header, lines, columns: guessed } = splitTable(table, TITLES)
  const mapping = pricing.mapping ? chosenColumns(pricing.mapping) : guessed
  const sumAt = sumReader(header)
  const goods = withMergedCells(goodsLines(lines), mapping).filter((line) => !isEmptySize(header, line, mapping.qty))
  const rows = goods.map((line) => itemOf(line, mapping, pricing, sumAt))
  // Rows without a name are dropped here but still counted in no_name. Telling apart must precede
  // the keys below: KURT-1 in size S becomes KURT-1-S, and its sizes no longer collide.
  const named = toldApart(rows.filter((item) => item.name))
  const unique = new Map<string, PricedItem>()
  // The first row with a key wins. The name is the key only where there is no article, and goods
  // that have a card already are passed over.
  for (const item of named) {
    const key = normKey(item.sku || item.name)
    if (!unique.has(key) && !carded.has(key)) unique.set(key, item)
  }
  const items = [...unique.values()].slice(0, MOST_ITEMS)
  // dupes counts the carded goods too, since it is whatever did not reach the map. truncated looks
  // at the number before the cut to MOST_ITEMS.
  const stats = {
    rows: rows.length,
    items: items.length,
    with_photo: items.filter((item) => item.pictures.length > 0).length,
    with_price: items.filter((item) => item.sale_price).length,
    dupes: named.length - unique.size,
    no_name: rows.filter((item) => !item.name).length,
    truncated: unique.size > MOST_ITEMS,
  }
  const fields = Object.entries(FIELDS).map(([key, label]) => ({ key, label }))
  return { items, preview: { mapping, fields, header, stats, sample: items.slice(0, SAMPLE_SIZE) } }
}
