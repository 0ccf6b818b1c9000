import { normKey } from '@/core/format'
import { withLatinTwins } from '@/core/search'
import { latin } from '../core/latin'
import { sumOf } from '../core/money'
import {
  hasSameKind,
  isTrait,
  meaningOf,
  meaningsOf,
  nameOfSize,
  nameWith,
  says,
  tellsColour,
  traitsOf,
  withWholeSizes,
} from './traits'

/** What a line of a file tells of its goods. */
export interface Told {
  name: string
  color: string
  size: string
}
interface ListedGoods extends Told {
  sku: string
  qty: number | null
}
/** The goods that one article of the file stands for in several sizes or colours. */
export interface Model {
  sku: string
  /** Where all its sizes have one colour, this says so. */
  name: string
  /** There is an own product of it. */
  isKnown?: boolean
  /** What its sizes so far are called from now on, by their articles. */
  labels?: ReadonlyMap<string, string>
  /** The file counts several of its sizes together. */
  isUncounted?: boolean
}
export interface Sized {
  model?: Model
  /** What its model calls this size: «чорний, S». */
  label?: string
  /** As its line has it. */
  inFile?: Told
}

/** In a cell that lists several sizes the line is of all of them. 1C writes one as «Червоний, S». */
function single(cell: string): string {
  const [first = '', ...others] = cell.split(/[|;]|, /)
  const isOne = others.every((part) => !hasSameKind(first, part))
  return isOne && !/[|;]/.test(cell) ? cell : ''
}

const UNIT = /^(мл|л|гр?|кг|мм|см|м|шт|рік|рок(и|ів)|міс|года?|лет|мес|ml|g|kg|mm|cm)\.?$/i
/** What a size is called may tell its colour too: «Червоний, S», «чорна/S». So does a cell of 1C. */
export function parted(label: string): Omit<Told, 'name'> {
  const isSize = (text: string) => UNIT.test(text) || (traitsOf(text).size > 0 && !tellsColour(text))
  const parts = label.split(', ')
  if (parts.length === 1 && tellsColour(label)) {
    const words = label.split(/[\s/]+/)
    return { color: words.filter((word) => !isSize(word)).join(' '), size: words.filter(isSize).join(' ') }
  }
  const color = parts.find((part) => !isSize(part)) ?? ''
  return { color, size: parts.filter((part) => part !== color).join(', ') }
}

/** «жін.» means «жіноча» where another of the names has it. */
function meaningsAmong(goods: readonly Told[]) {
  const words = goods.flatMap(({ name }) => name.toLowerCase().match(/\p{L}+/gu) ?? [])
  const whole = (short: string, start: string) =>
    words.find((word) => word.length > start.length && word.startsWith(start.toLowerCase())) ?? short
  return (text: string) => meaningsOf(text.replace(/(\p{L}{2,})\.(?!\S)/gu, whole))
}

/** How many of the names have a word, from 0 to 1. Names without a common word are taken for one in two languages. */
function shareAmong(goods: readonly Told[], read: (text: string) => string[]) {
  const uses = new Map<string, number>()
  for (const { name } of goods) for (const word of new Set(read(name))) uses.set(word, (uses.get(word) ?? 0) + 1)
  const areAlike = [...uses].some(([word, times]) => times === goods.length && !isTrait(word))
  return (word: string) => (areAlike || isTrait(word) ? (uses.get(word) ?? 0) / goods.length : Number(uses.has(word)))
}

/**
 * Finds in a text what tells these goods of one article from each other and from those beside them: the words that only some
 * have. What all have here and none there is how their model is called by now, unless it is a number, a size or a colour.
 */
function distinguisher(goods: readonly Told[], beside: readonly Told[]) {
  const read = meaningsAmong([...goods, ...beside])
  const shares = [goods, beside].filter(({ length }) => length > 0).map((side) => shareAmong(side, read))
  const inColumns = new Set([...goods, ...beside].flatMap(({ color, size }) => read(`${color} ${size}`)))
  return (text: string) =>
    read(text).filter((word) => {
      const isTold = isTrait(word) || inColumns.has(word)
      return shares.some((shareOf) => shareOf(word) < 1 && (isTold || shareOf(word) > 0))
    })
}

/** What sellers add to the name of the same goods. */
const REMARK =
  /(?<!\p{L})(акці[яй]|sale|розпродаж|распродажа|знижка|скидка|новинка|вітрина|витрина|магазин)(?!\p{L})/giu
const withoutRemark = <One extends Told>(one: One): One => ({ ...one, name: one.name.replace(REMARK, '') })

/** «42,5» is one word. */
const wordsIn = (text: string) => text.split(/\s+|(?<=[,;])(?!\d)/)
const joined = (words: readonly string[]) => words.map((word) => word.replace(/[,;]$/, '')).join(' ')

/** With the number of a name that has no word of a size: beside «iPhone 13 Pro», «iPhone 13» is «13». */
function withBareNumber(sizes: ReadonlySet<string>, names: readonly string[][]): ReadonlySet<string> {
  const bare = names.find((name) => !name.some((word) => sizes.has(word)))
  const number = bare?.findLast((word) => /\d/.test(word))
  if (!number || sizes.size === 0) return sizes
  return new Set([...sizes, ...names.flat().filter((word) => meaningOf(word) === meaningOf(number))])
}

/**
 * Tells these goods of one article from each other and from those `beside` them. `key` is all that does so, for comparing;
 * `color` and `size` are what people read: what the columns say, else what the names do.
 *
 * «Плед євро 200х220» and «Плед дитячий 110х140» share «Плед», so «євро 200х220» and «дитячий 110х140» are their sizes. Where
 * the columns are enough to tell all goods apart, plain words of the names aren't read: they may call M «Сукня нова».
 */
export function apart<Goods extends Told>(goods: readonly Goods[], beside: readonly Told[] = []) {
  const plain = goods.map(withoutRemark)
  const distinguish = distinguisher(plain, beside.map(withoutRemark))
  const keys = plain.map(({ name, color, size }) => [...new Set(distinguish(`${name} ${color} ${size}`))].sort().join())
  const toldByColumns = new Set(goods.map(({ color, size }) => meaningOf(`${color} ${size}`)))
  const areNamesNeeded = toldByColumns.size < new Set(keys).size

  const names = plain.map(({ name }) => wordsIn(name))
  const words = [...new Set(names.flat())]
  const colors = new Set(words.filter(tellsColour))
  const tellsSize = (word: string) => distinguish(word).some((meaning) => areNamesNeeded || isTrait(meaning))
  const sizeWords = new Set(words.filter((word) => !colors.has(word) && tellsSize(word)))
  const sizes = withBareNumber(
    sizeWords,
    names.filter((_, place) => !goods[place]?.size),
  )
  // «den» of «20 den», though all names have it
  const isUnit = (word: string, before = '') => /\d$/.test(before) && sizes.has(before) && !colors.has(word)

  return goods.map((one, place) => {
    const { color, size } = one
    const name = names[place] ?? []
    const isMore = (word: string, at: number) =>
      (sizes.has(word) || isUnit(word, name[at - 1])) && !says(`${color} ${size}`, word)
    return {
      ...one,
      color: color || joined(name.filter((word) => colors.has(word))),
      size: [size && !areNamesNeeded ? '' : joined(name.filter(isMore)), size].filter(Boolean).join(' '),
      key: keys[place] ?? '',
    }
  })
}
/** «S» and «M» tell of other goods; «42» and «42-44» may be one size that is written in two ways. */
export const tellOthers = (one: Partial<Told>, other: Partial<Told>): boolean =>
  (['color', 'size'] as const).some((key) => {
    const [here = '', there = ''] = [one[key], other[key]]
    return hasSameKind(here, there) && !says(here, there) && !says(there, here)
  })
type Labelled = Omit<Told, 'name'> & { label?: string }
/** Whether a model's sizes say which colour they have; else its name does. */
export const tellColours = (goods: readonly Labelled[]): boolean =>
  new Set(goods.map(({ color }) => meaningOf(color))).size > 1 ||
  goods.some(({ color, label = '' }) => color && says(label, color))
/** What each of a model's sizes is called. */
export function labelsOf(goods: readonly Labelled[]): string[] {
  const isColored = tellColours(goods)
  return goods.map(({ color, size, label = '' }) => {
    const more = size.split(' ').filter((word) => !says(label, word))
    return [isColored && !says(label, color) && color, label, more.join(' ')].filter(Boolean).join(', ')
  })
}
/** `label`: what one of the model's sizes is called. */
export function modelName({ name, color }: Told, label = ''): string {
  const ownWords = name.split(/\s+/).filter((word) => !meaningOf(word) || !says(label, word))
  return nameWith(ownWords.join(' ').replace(/[\s,;·-]+$/, ''), says(label, color) ? '' : color)
}

const CYRILLIC = /\p{Script=Cyrillic}/u
/** «ХL» and «50х70» as the Latin letters that they look like, «чорний» as it sounds. */
function inLatin(word: string): string {
  const isCapital = word === word.toUpperCase()
  const seen = withLatinTwins(word.toLowerCase())
  const text = (isCapital || /\d/.test(word)) && !CYRILLIC.test(seen) ? seen : latin(word)
  return isCapital ? text.toUpperCase() : text
}
/** The same for «50×90 см» and «50х90», «1,7 л» and «1.7л», «XXL» and «2XL», «36–38» and «36-38». */
export function asSize(text: string): string {
  const plain = withWholeSizes(text)
    .replace(/(?<=\d)\s*[*×xх]\s*(?=\d)/gi, 'x')
    .replace(/(?<=\d)\.(?=\d)/g, ',')
    .replace(/(?<=\d)\s*(см|cm)\.?$/i, '')
    .replace(/(?<=\d)\s+(?=\p{L})/gu, '')
  return text && withLatinTwins(normKey(articleOfSize('', plain)))
}
/**
 * A label's barcode holds no Cyrillic letters. The seller's own article gets only those that look the same: «ПЛ-5» and
 * «PL-5» are different goods.
 */
export function articleOfSize(sku: string, size: string): string {
  const seen = withLatinTwins(sku.toLowerCase()).toUpperCase()
  const label = size
    .replace(/[\s,;/–—-]+/g, '-')
    .replace(/(?<=\p{L})['’ʼ](?=\p{L})/gu, '')
    .replace(/[\p{L}\d]*\p{Script=Cyrillic}[\p{L}\d]*/gu, inLatin)
  return `${CYRILLIC.test(sku) && !CYRILLIC.test(seen) ? seen : sku}-${label}`
}

/** What pieces are called whose line tells less than those of the model's sizes. */
export const NO_SIZE = 'без розміру'

function sizesOf<Goods extends ListedGoods>(lines: readonly Goods[]): (Goods & Sized)[] {
  const told = apart(
    lines.map((line) => ({ ...line, inFile: { name: line.name, color: line.color, size: line.size } })),
  )
  const labels = labelsOf(told)
  // The model's own line adds up those of its sizes.
  const ofSizes = sumOf([...lines.entries()], ([place, { qty }]) => (labels[place] ? (qty ?? 0) : 0))
  const isSized = labels.some(Boolean)
  const sizes = told.flatMap((line, place) => {
    const label = labels[place] || (isSized && line.qty && line.qty !== ofSizes ? NO_SIZE : '')
    return label ? { ...line, label } : []
  })
  const called = new Map(sizes.toReversed().map(({ label }) => [asSize(label), label]))
  const [first] = sizes
  if (!first || called.size < 2)
    return (first ? sizes : told).map((line) => {
      const { name, color, size } = line.inFile
      return { ...line, color, size, name: nameWith(name, color, size) }
    })
  const model = { sku: first.sku, name: modelName(first, first.label) }
  return sizes.map((line) => {
    const label = called.get(asSize(line.label)) ?? line.label
    return { ...line, label, sku: articleOfSize(line.sku, label), name: nameOfSize(model.name, label), model }
  })
}

/**
 * Goods of another size or colour are other goods. Where each has an article, its name says which it is; where one stands for
 * several, each size gets its own.
 */
export function toldApart<Goods extends ListedGoods>(listed: readonly Goods[]): (Goods & Sized)[] {
  const bySku = new Map<string, Goods[]>()
  for (const [place, one] of listed.entries()) {
    const [color, size] = [single(one.color), single(one.size)]
    const line = { ...one, ...(!color && size.includes(', ') ? parted(size) : { color, size }) }
    const key = normKey(one.sku) || `#${place}`
    const same = bySku.get(key)
    if (same) same.push(line)
    else bySku.set(key, [line])
  }
  return [...bySku.values()].flatMap(sizesOf)
}
