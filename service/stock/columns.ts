import { parseAmount } from '@/core/format'
import { withLatinTwins } from '@/core/search'
import { sumOf } from '../core/money'
import { NBU_RATES, type RatedCurrency } from './rates'
import { KIND_TITLE, PRODUCT_TITLES } from './titles'

/** Reading the tables that other programs export. */

/** For each field, how its column may be titled; the first pattern that fits any column wins. */
type ColumnTitles<Key extends string> = Record<Key, readonly RegExp[]>
export type Columns<Key extends string> = Partial<Record<Key, number>>

/** A narrow column's title is broken into lines, and some programs write «Характеристика:Розмір». */
const plainTitle = (title: string) =>
  title
    .trim()
    .toLowerCase()
    .replace(/\s+/g, ' ')
    .replace(/^(характеристик|параметр|властив|свойств|атрибут)[^\s:]*: ?/, '')

function guessColumns<Key extends string>(header: readonly string[], titles: ColumnTitles<Key>): Columns<Key> {
  const plain = header.map(plainTitle)
  const columns: Columns<Key> = {}
  const taken = new Set<number>()
  for (const key of Object.keys(titles) as Key[])
    for (const pattern of titles[key]) {
      const places = plain.flatMap((title, column) => (!taken.has(column) && pattern.test(title) ? column : []))
      // «Ціна, грн» beside «Ціна, $» is what the goods cost here.
      const place = places.find((column) => (rateIn(plain[column]) ?? 1) === 1) ?? places[0]
      if (place === undefined) continue
      columns[key] = place
      taken.add(place)
      break
    }
  return columns
}

const MOST_LINES_ABOVE = 30

export interface Line {
  /** As a spreadsheet numbers it. */
  row: number
  cells: readonly string[]
}
/** Under a title that several columns share: «Сальдо на кінець» above «Дебет» and «Кредит». */
const LOWER_TITLE = /^(дебет|кредит|дт|кт|кін\S* залишок|кон\S* остаток)$/i
/** «Кінцевий залишок» above «Кількість» and «Сума», «Ціна» above «Опт» and «Роздріб»: below it, the line names nothing else. */
const MEASURE =
  /^(кількість|к(іл)?-с?ть|кіл\.|количество|кол(-во|\.)|сумм?а|(соб[іи])?вартість|(себе)?стоимость|ціна|цена|[оє]д\.|ед\.|опт|гурт|дроп|роздр|розн|ррц|закуп|продаж|грн|uah|usd|eur|[$€₴]|дол|євро|у\. ?[ое])/i
const lowerTitle = (line: readonly string[]) =>
  line.some(Boolean) && line.every((cell) => !cell || MEASURE.test(cell)) ? MEASURE : LOWER_TITLE
const isLowerHeader = (line: readonly string[] = []) => line.some((cell) => lowerTitle(line).test(cell))

function wholeTitles(line: string[], above: readonly string[] = []): string[] {
  if (!isLowerHeader(line)) return line
  const lower = lowerTitle(line)
  let shared = ''
  return line.map((cell, column) => {
    shared = above[column] || shared
    return !cell || lower.test(cell) ? `${shared} ${cell}`.trim() : cell
  })
}

const ATTRIBUTE_NAME = /^(назв(а|ание)_характеристики|(attribute |option)\d+ name)$/i
const ATTRIBUTE_VALUE = /^(значен(ня|ие)_характеристики|(attribute |option)\d+ value.*)$/i
const ATTRIBUTES = [
  ['Розмір', PRODUCT_TITLES.size],
  ['Колір', PRODUCT_TITLES.color],
] as const
interface Table {
  header: string[]
  lines: Line[]
}
function withColumns({ header, lines }: Table, titles: readonly string[], told: (line: Line) => string[]): Table {
  const cellsOf = (line: Line) => [...header.map((_, at) => line.cells[at] ?? ''), ...told(line)]
  return { header: [...header, ...titles], lines: lines.map((line) => ({ ...line, cells: cellsOf(line) })) }
}
/** Prom and WooCommerce write «Розмір» into one column and «M» into a later one: each line may name others there. */
function withAttributes(table: Table): Table {
  const { header } = table
  const places = header.flatMap((title, place) => (ATTRIBUTE_NAME.test(title) ? place : []))
  if (places.length === 0) return table
  const valueAfter = (place: number) => header.findIndex((title, at) => at > place && ATTRIBUTE_VALUE.test(title))
  const told = ({ cells }: Line) =>
    ATTRIBUTES.map(([, titles]) => {
      const place = places.find((at) => titles.some((title) => title.test((cells[at] ?? '').toLowerCase())))
      return (place !== undefined && cells[valueAfter(place)]) || ''
    })
  const titles = ATTRIBUTES.map(([title]) => title)
  return withColumns(table, titles, told)
}

/** «Залишок Київ» and «Склад 2» are called by their names, not so «Залишок на початок» and «Залишок факт». */
const WAREHOUSE =
  /^([Зз]алиш|[Оо]стат)\S* (на складі |[ву] )?["«(]?\p{Lu}\p{Ll}|^[Сс]клад (№ ?)?["«(]?(\d|\p{Lu}\p{Ll})/u
/** The same pieces, offered there. */
const OFFERED = /prom|пром|rozetka|розетк|[еэ]піцентр|эпицентр|kasta|сайт|olx|shop/i
/** Where each warehouse has a column, and none tells their total, one more adds them up. */
function withWarehouses(table: Table, columns: Columns<string>) {
  const { header, lines } = table
  const places = header.flatMap((title, place) => (WAREHOUSE.test(title) && !OFFERED.test(title) ? place : []))
  const isCount = (line: Line) => places.every((place) => !textAt(line, place) || piecesAt(line, place) !== null)
  if (places.length < 2 || !places.includes(columns.qty ?? places[0] ?? -1) || !lines.every(isCount))
    return { ...table, columns }
  const told = (line: Line) => {
    const counts = places.flatMap((place) => piecesAt(line, place) ?? [])
    return [counts.length > 0 ? String(sumOf(counts, Number)) : '']
  }
  const title = places.map((place) => header[place]).join(' + ')
  return { ...withColumns(table, [title], told), columns: { ...columns, qty: header.length } }
}

/** «S», «2XL», «42», «42-44», «116», but no month; also with letters that only look Latin. */
const SIZE_NAME = /^(x{0,5}[sml]|[2-9]xl|(1[6-9]|[2-9]\d|1[0-7]\d)([-/]\d\d\d?)?)$/
const SIZE_QTY = 'Кількість за розміром'
/** Of the columns for sizes, the empty ones are neither bought nor need a card. */
export const isEmptySize = (header: readonly string[], line: Line, qty: number | undefined) =>
  header[qty ?? -1] === SIZE_QTY && textAt(line, qty) === '0'
/** Where each size has a column, every one becomes a line: an empty cell says that none are left. */
function withSizeLines({ header, lines, columns }: Table & { columns: Columns<string> }, titleBefore: SizeTitle) {
  const places = header.flatMap((title, place) => (SIZE_NAME.test(withLatinTwins(title.toLowerCase())) ? place : []))
  const isCount = (line: Line) => places.every((place) => !textAt(line, place) || piecesAt(line, place) !== null)
  if (places.length < 2 || columns.size !== undefined || !lines.every(isCount)) return { header, lines, columns }
  const { qty, cost_total: _ofAll, ...others } = columns
  const sized = lines.flatMap((line) => {
    const cells = header.map((_, at) => line.cells[at] ?? '')
    // A line that names no goods only adds up the others.
    const namesGoods = [columns.sku, columns.name, columns.color].some((place) => textAt(line, place))
    const hasSizes = places.some((place) => textAt(line, place)) || titleBefore(textAt(line, columns.sku)) !== undefined
    const isSized = namesGoods && hasSizes
    const told = isSized ? places.map((place) => [header[place] ?? '', cells[place] || '0']) : [['', textAt(line, qty)]]
    return told.map((more) => ({ ...line, cells: [...cells, ...more] }))
  })
  const found = { ...others, size: header.length, qty: header.length + 1 }
  return { header: [...header, 'Розмір', SIZE_QTY], lines: sized, columns: found }
}

const SIZE_TITLES = [...PRODUCT_TITLES.size, KIND_TITLE]
/**
 * Beside the `known` columns of sizes those without which lines of one article would be the same goods: «Вага» beside «Смак»,
 * but not where it only tells what each size weighs.
 */
function sizeColumns(table: Table, columns: Columns<string>, known: readonly number[]): readonly number[] {
  const { header, lines } = table
  const plain = header.map(plainTitle)
  const kinds = [...header.keys()].filter((column) => SIZE_TITLES.some((title) => title.test(plain[column] ?? '')))
  const seen = new Map<string, Line>()
  for (const line of lines.filter((one) => textAt(one, columns.sku))) {
    const goods = [columns.sku, columns.name, columns.color, ...known].map((column) => textAt(line, column)).join('|')
    const other = seen.get(goods) ?? line
    const more = kinds.find((column) => textAt(line, column) !== textAt(other, column))
    if (more !== undefined) return sizeColumns(table, columns, [...known, more])
    seen.set(goods, line)
  }
  return known
}

/** Whatever differs between the sizes of a model. */
const OF_ONE_SIZE = ['qty', 'barcode', 'cost_total']
/**
 * Cells that are merged over several lines hold their text in the first: below it, a line tells little more than its size.
 * Where that has an article of its own, only the name is shared.
 */
export function withMergedCells(lines: readonly Line[], columns: Columns<string>): Line[] {
  const { name, sku, size, color } = columns
  const own = new Set(OF_ONE_SIZE.map((key) => columns[key]))
  let above: Line | undefined
  return lines.map((line) => {
    const isMore = name !== undefined && !textAt(line, name) && (textAt(line, size) || textAt(line, color))
    const isShared = (place: number) => (textAt(line, sku) ? place === name : !own.has(place))
    const cells = above?.cells.map((cell, place) => line.cells[place] || (isShared(place) ? cell : ''))
    above = isMore && cells ? { ...line, cells } : line
    return above
  })
}

/** Between the titles of columns that tell the sizes together. */
const AND = ' · '
type SizeTitle = (sku: string) => string | undefined
/**
 * Finds the column that tells the sizes. Several become one: «Смак · Вага» with «Ваніль 1 кг». Those of earlier files remain,
 * lest the sizes that are there get others beside them.
 */
function withSizes({ columns, ...table }: Table & { columns: Columns<string> }, titleBefore: SizeTitle) {
  const { header, lines } = table
  const before = [...new Set(lines.map((line) => titleBefore(textAt(line, columns.sku))))]
    .map((title) => title?.split(AND).map((one) => header.indexOf(one)) ?? [-1])
    .find((places) => !places.includes(-1))
  const sizes = before ?? sizeColumns(table, columns, columns.size === undefined ? [] : [columns.size])
  const [size] = sizes
  if (size === undefined) return { ...table, columns }
  if (sizes.length === 1) return { ...table, columns: { ...columns, size } }
  const title = sizes.map((column) => header[column]).join(AND)
  const told = (line: Line) => [sizes.flatMap((column) => textAt(line, column) || []).join(' ')]
  return { ...withColumns(table, [title], told), columns: { ...columns, size: header.length } }
}

/** Most of its cells name a column, one of them as in another table of the sheet: goods are called «Колір» or «Цінник» too. */
function isTitleLine<Key extends string>(
  cells: readonly string[],
  titles: ColumnTitles<Key>,
  other: readonly string[] = [],
): boolean {
  if (cells.some(isFigure) || !cells.some((cell) => cell && other.includes(cell))) return false
  const known = Object.keys(guessColumns(cells, titles)).length
  return known > 1 && 2 * known > cells.filter(Boolean).length
}

/**
 * Reports of several pages repeat the `repeated` titles on each, and below one table there may be another, whose columns stand
 * in another order: its cells go where the first has theirs, and what only it tells into columns of its own.
 */
function withLaterTitles<Key extends string>(
  { header, lines }: Table,
  titles: ColumnTitles<Key>,
  repeated: readonly string[],
): Table {
  const first = guessColumns(header, titles)
  const whole = [...header]
  let places: readonly number[] | undefined
  const read = lines.flatMap((line) => {
    const { cells } = line
    const isRepeated = cells.join('|') === repeated.join('|')
    if (!isRepeated && !isTitleLine(cells, titles, header))
      return places ? { ...line, cells: whole.map((_, at) => cells[places?.indexOf(at) ?? at] ?? '') } : line
    const own = guessColumns(cells, titles)
    places = isRepeated
      ? undefined
      : cells.map((title, at) => {
          const key = (Object.keys(own) as Key[]).find((one) => own[one] === at)
          const place = (key && first[key]) ?? whole.indexOf(title)
          return place < 0 ? whole.push(title) - 1 : place
        })
    return []
  })
  return { header: whole, lines: read }
}

/**
 * Reports begin with a title and a period: the header is the line that names the most fields. `sizeTitleOf`: which column has
 * told the sizes of an article before.
 */
export function splitTable<Key extends string>(
  table: readonly string[][],
  titles: ColumnTitles<Key>,
  sizeTitleOf: SizeTitle = () => undefined,
) {
  const headers = table.slice(0, MOST_LINES_ABOVE).map((line, place) => wholeTitles(line, table[place - 1]))
  const known = headers.map((line) => Object.keys(guessColumns(line, titles)).length)
  const most = Math.max(...known)
  const fullest = Math.max(0, known.indexOf(most))
  // Goods above it belong to a table before it, whose titles name fewer.
  const best = headers.findIndex(
    (line, place) =>
      place === fullest ||
      (2 * (known[place] ?? 0) >= most &&
        isTitleLine(line, titles, headers[fullest]) &&
        table.slice(place + 1, fullest).some((cells) => cells.some(isFigure))),
  )
  const top = isLowerHeader(table[best + 1]) ? best + 1 : best
  const below = table
    .map((cells, place): Line => ({ row: place + 1, cells }))
    .filter(({ row, cells }) => row > top + 1 && cells.some((cell) => cell.trim()))
  const read = withAttributes(withLaterTitles({ header: headers[top] ?? [], lines: below }, titles, table[top] ?? []))
  const columns = guessColumns(read.header, titles)
  const found =
    'size' in titles
      ? withSizes(withSizeLines(withWarehouses(read, columns), sizeTitleOf), sizeTitleOf)
      : { ...read, columns }
  return { ...found, columns: found.columns as Columns<Key> }
}

export const textAt = ({ cells }: Line, column: number | undefined) =>
  column === undefined ? '' : (cells[column] ?? '').trim()

/**
 * An article or a barcode. Excel saves a long one in a CSV as "4,82E+12", and where there is none, some write a dash or «б/н»:
 * whatever has the same would become one product.
 */
export function codeAt(line: Line, column: number | undefined): string {
  const code = textAt(line, column).slice(0, 200)
  return /^(\d([.,]\d+)?E\+\d+|[^\p{L}\d]*|б\/[на]|без арт.*|нема[єе]|нет)$/iu.test(code) ? '' : code
}

/** Null where the cell holds no number, or one that no shop deals in. */
function numberIn(text: string): number | null {
  const number = parseAmount(text)
  return number !== null && Math.abs(number) <= 1e9 ? number : null
}
export const numberAt = (line: Line, column: number | undefined) => numberIn(textAt(line, column))

/** Some programs say in words whether goods are there. That they are is no number of them. */
const SOLD_OUT = /^(-$|ні$|нема|нет|не [ву]|відсутн|отсутств|зак[іо]нч|очіку|ожида|out)/i
/** ">10" tells of 10 at least. */
const AT_LEAST = /^(>|більше|больше)\s*/i
export function piecesAt(line: Line, column: number | undefined): number | null {
  const told = textAt(line, column)
  return SOLD_OUT.test(told) ? 0 : numberIn(told.replace(AT_LEAST, ''))
}

const CURRENCIES = [
  [/грн|гривн|uah|₴/i, 'UAH'],
  [/\$|usd|дол(л|ар|[\s.,)]|$)|(^|[^a-zа-яіїєґ])[уy]\.? ?[оеєoe](?![a-zа-яіїєґ])/i, 'USD'],
  [/€|eur|євро|евро/i, 'EUR'],
  [/zł|pln|злот/i, 'PLN'],
  [/¥|cny|rmb|юан/i, 'CNY'],
] as const
export const currencyIn = (text = ''): RatedCurrency | undefined => CURRENCIES.find(([mark]) => mark.test(text))?.[1]
const rateIn = (text?: string) => {
  const currency = currencyIn(text)
  return currency && NBU_RATES[currency]
}
/** "USD 12.50", "від 120 грн", "¥15". */
const WORD_BEFORE = /^([a-zа-яіїєґ]+\.?|¥)\s*(?=\d)/i
export const priceAt = (line: Line, column: number | undefined) =>
  numberIn(textAt(line, column).replace(WORD_BEFORE, '')) ?? 0
/** Reads sums in hryvnias: a price may name its currency itself, in its column's title, or in a column beside it. */
export function sumReader(header: readonly string[]) {
  const currency = header.findIndex((title) => /^(валюта|currency)$/i.test(title))
  return (line: Line, column: number | undefined): number => {
    const titled = column === undefined ? '' : header[column]
    const rate = rateIn(textAt(line, column)) ?? rateIn(titled) ?? rateIn(textAt(line, currency)) ?? 1
    return priceAt(line, column) * rate
  }
}

/** The last line of a report, which only adds up the others, and that of the tax in it. */
export const isTotalsLine = (text: string) =>
  /^((разом|всього|усього|підсумок|итого|всего|total)( (без|[зсв]) (пдв|ндс))?|(пдв|ндс)( \d+ ?%)?)\s*:?$/i.test(text)

const filledCells = ({ cells }: Line) => cells.filter((cell) => cell.trim())
const isFigure = (cell: string) => /^-?\d[\d\s]*([.,]\d+)?$/.test(cell.trim())
/** «Склав: Іваненко», «Директор ________», «(підпис)»: who answers for the list, below it. */
const SIGNATURE =
  /^(склав|склала|перевіри(в|ла)|затвердив|затверджую|погоджено|здав|здала|прийня(в|ла)|отрима(в|ла)|видав|видала|відпусти(в|ла)|відповідальн\S+|керівник|директор|(головний )?бухгалтер|комірник|составила?|проверила?|утверждаю|сдала?|приняла?|руководитель|кладовщик|дата|\(?(підпис|подпись)\)?)\s*([:_(/].*)?$|^_{3}/i
const isSigned = (line: Line) => SIGNATURE.test(filledCells(line)[0]?.trim() ?? '') && !line.cells.some(isFigure)
export const addsUp = (line: Line) => isTotalsLine(filledCells(line)[0]?.trim() ?? '')
/** Without totals and signatures, and without the headings of groups: among lines of many cells, those of only one. */
export function goodsLines(lines: readonly Line[]) {
  const fewest = lines.some((line) => filledCells(line).length > 2) ? 2 : 1
  return lines.filter((line) => filledCells(line).length >= fewest && !addsUp(line) && !isSigned(line))
}
