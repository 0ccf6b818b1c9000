import { normKey } from '@/core/format'
import { withLatinTwins } from '@/core/search'
import { latin } from '../core/latin'
import { sumOf } from '../core/money'
import { hasSameKind, meaningOf, nameOfSize, nameWith, says, tellsColour, traitsOf, withWholeSizes } from './traits'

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
  /** Without size and colour. */
  nameInFile?: string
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

/** «42,5» is one word. */
const wordsIn = (text: string) => text.split(/(?:[\s;]|,(?!\d))+/).filter(Boolean)

/**
 * What tells these goods of one article from each other and from those beside them, in columns or else in their names:
 * `words` are the colour and those that only some have, as «36-38» of «Шкарпетки 36-38» and «50 мл» of «Крем 50 мл».
 */
export function apart<Goods extends Told>(goods: readonly Goods[], beside: readonly Told[] = []) {
  const [first, ...names] = [...goods, ...beside].map(({ name }) => new Set(wordsIn(name).map(meaningOf)))
  const shared = new Set([...(first ?? [])].filter((word) => names.every((words) => words.has(word))))
  const isOwn = (word = '') => traitsOf(word).size > 0 && !shared.has(meaningOf(word))
  return goods.map((one) => {
    const words = wordsIn(one.name)
    const colors = words.filter(tellsColour)
    const sizes = words.filter(
      (word, place) => !tellsColour(word) && (isOwn(word) || (UNIT.test(word) && isOwn(words[place - 1]))),
    )
    const [color, size] = [one.color || colors.join(' '), one.size || sizes.join(' ')]
    return { ...one, color, size, words: [...colors, ...sizes] }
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
  return goods.map(({ color, size, label = '' }) =>
    [isColored && !says(label, color) && color, label, !says(label, size) && size].filter(Boolean).join(', '),
  )
}
/** `label`: what one of the model's sizes is called. */
export function modelName({ name, color, words }: ReturnType<typeof apart>[number], label = ''): string {
  const isTold = (word: string) => words.includes(word.replace(/[,;]$/, '')) && says(label, word)
  const ownWords = name.split(/\s+/).filter((word) => !isTold(word))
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
/** The same for «50×90 см» and «50х90», «37.5» and «37,5», «XXL» and «2XL», «36–38» and «36-38». */
export function asSize(text: string): string {
  const plain = withWholeSizes(text)
    .replace(/(?<=\d)\s*[*×xх]\s*(?=\d)/gi, 'x')
    .replace(/(?<=\d)\.(?=\d)/g, ',')
    .replace(/(?<=\d)\s*(см|cm)\.?$/i, '')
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

function sizesOf<Goods extends ListedGoods>(lines: readonly Goods[]): (Goods & Sized)[] {
  const told = apart(lines)
  const labels = labelsOf(told)
  const [first] = told
  if (!first || new Set(labels.map(normKey).filter(Boolean)).size < 2)
    return lines.map((line) => {
      const { name, color, size } = line
      return { ...line, nameInFile: name, name: nameWith(name, color, size) }
    })

  const model = { sku: first.sku, name: modelName(first, labels[0]) }
  // The model's own line adds up those of its sizes.
  const ofSizes = sumOf([...lines.entries()], ([place, { qty }]) => (labels[place] ? (qty ?? 0) : 0))
  return lines.flatMap((line, place) => {
    const { name: nameInFile, color, size } = told[place] ?? line
    const label = labels[place] || (line.qty && line.qty !== ofSizes ? 'без розміру' : '')
    const sku = articleOfSize(line.sku, label)
    return label ? { ...line, color, size, sku, label, nameInFile, name: nameOfSize(model.name, label), model } : []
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
