import { normKey } from '@/core/format'
import { withLatinTwins } from '@/core/search'
import { latin } from '../core/latin'
import { sumOf } from '../core/money'
import { hasSameKind, isColourAlone, nameOfSize, nameWith, says, tellsColour, traitsOf } from './traits'

/** Goods as a line of a file tells of them. */
interface ListedGoods {
  sku: string
  name: string
  size: string
  color: string
  qty: number | null
}
/** The goods that one article of the file stands for in several sizes or colours. */
export interface Model {
  sku: string
  /** Where all its sizes in the file have one colour, this says so. */
  name: string
  /** Without it. */
  plainName: string
  /** There is an own product of it. */
  isKnown?: boolean
  /** The colour that its name has told so far: now that there are others, each of its sizes says it. */
  color?: string
  /** The file counts several of its sizes together. */
  isUncounted?: boolean
}
type Sized<Goods> = Goods & { model?: Model }

/** In a cell that lists several sizes the line is of all of them. 1C writes one as «Червоний, S». */
function single(cell: string): string {
  const [first = '', ...others] = cell.split(/[|;]|, /)
  const isOne = others.every((part) => !hasSameKind(first, part))
  return isOne && !/[|;]/.test(cell) ? cell : ''
}

/** «42,5» is one word. */
const wordsIn = (text: string) => text.split(/(?:[\s;]|,(?!\d))+/).filter(Boolean)

const UNIT = /^(мл|л|гр?|кг|мм|см|м|шт|ml|g|kg|mm|cm)\.?$/i
/** The words that only some of these goods have in their names: «36-38» of «Шкарпетки 36-38», «50 мл» of «Крем 50 мл». */
function ownWordsOf(lines: readonly ListedGoods[]): string[][] {
  const traits = lines.map(({ name }) => traitsOf(name))
  const isShared = (trait: string) => traits.every((known) => known.has(trait))
  const isOwn = (word = '') => [...traitsOf(word)].some((trait) => !isShared(trait))
  return lines.map(({ name }) =>
    wordsIn(name).filter((word, place, words) => isOwn(word) || (UNIT.test(word) && isOwn(words[place - 1]))),
  )
}

/** What tells the lines of one article apart. Where no column does, their names may. */
function labelsOf(lines: readonly ListedGoods[], ownWords: readonly string[][]): string[] {
  const colors = new Set(lines.map(({ color }) => normKey(color)))
  const labelOf = ({ color, size }: ListedGoods, inName = '') =>
    [colors.size > 1 && color, inName, size].filter(Boolean).join(', ')
  const told = lines.map((line) => labelOf(line))
  const named = ownWords.map((words) => words.join(' '))
  if (!told.some(Boolean)) return named.every(Boolean) ? named : told
  // «Футболка біла» and «Футболка чорна» may have the same sizes.
  const isEnough = told.every((label, place) => named[told.indexOf(label)] === named[place])
  return lines.map((line, place) => {
    const isTold = (word: string) => says(told[place] ?? '', word)
    const more = (ownWords[place] ?? []).filter((word) => !isTold(word) && (tellsColour(word) || !isEnough))
    return labelOf(line, more.join(' '))
  })
}

const CYRILLIC = /\p{Script=Cyrillic}/u
/** «ХL» and «50х70» as the Latin letters that they look like, «чорний» as it sounds. */
function inLatin(word: string): string {
  const isCapital = word === word.toUpperCase()
  const seen = withLatinTwins(word.toLowerCase())
  const text = (isCapital || /\d/.test(word)) && !CYRILLIC.test(seen) ? seen : latin(word)
  return isCapital ? text.toUpperCase() : text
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

/** Whether their colour tells these goods from others in stock, which without it are called the same. */
export type IsToldByColor = (goods: Pick<ListedGoods, 'sku' | 'color'>, name: string) => boolean

/** `isShared`: whether other goods of the file are called the same. */
function sizesOf<Goods extends ListedGoods>(
  lines: readonly Goods[],
  isShared: (name: string) => boolean,
  isToldByColor: IsToldByColor,
): Sized<Goods>[] {
  const named = ownWordsOf(lines)
  const labels = labelsOf(lines, named)
  const [first] = lines
  if (!first || new Set(labels.map(normKey).filter(Boolean)).size < 2)
    return lines.map((line) => {
      const plain = nameWith(line.name, line.size)
      const needsColor = isShared(line.name) || isToldByColor(line, plain)
      return { ...line, name: needsColor ? nameWith(line.name, line.color, line.size) : plain }
    })

  const ownWords = [...wordsIn(labels[0] ?? ''), ...(named[0] ?? [])]
  const shared = first.name.split(/\s+/).filter((word) => !ownWords.includes(word.replace(/[,;]$/, '')))
  const color = lines.every((line) => normKey(line.color) === normKey(first.color)) ? first.color : ''
  // In a name the next file finds only the colours that we know: of another one each size tells.
  const isFound = isColourAlone(color)
  const plainName = shared.join(' ').replace(/[\s,;·-]+$/, '')
  const model = { sku: first.sku, name: nameWith(plainName, isFound ? color : ''), plainName }
  // The model's own line adds up those of its sizes.
  const ofSizes = sumOf([...lines.entries()], ([place, { qty }]) => (labels[place] ? (qty ?? 0) : 0))
  return lines.flatMap((line, place) => {
    const label = labels[place] || (line.qty && line.qty !== ofSizes ? 'без розміру' : '')
    const size = label && color && !isFound ? `${color}, ${label}` : label
    return size ? { ...line, sku: articleOfSize(line.sku, size), size, name: nameOfSize(model.name, size), model } : []
  })
}

/**
 * Goods of another size or colour are other goods. Where each has an article, its name says which it is; where one stands for
 * several, each size gets its own.
 */
export function toldApart<Goods extends ListedGoods>(
  listed: readonly Goods[],
  isToldByColor: IsToldByColor = () => false,
): Sized<Goods>[] {
  const bySku = new Map<string, Goods[]>()
  for (const [place, one] of listed.entries()) {
    const line = { ...one, size: single(one.size), color: single(one.color) }
    const key = normKey(one.sku) || `#${place}`
    const same = bySku.get(key)
    if (same) same.push(line)
    else bySku.set(key, [line])
  }
  const articles = new Map<string, number>()
  for (const name of [...bySku.values()].flatMap((same) => [...new Set(same.map(({ name }) => normKey(name)))]))
    articles.set(name, (articles.get(name) ?? 0) + 1)
  return [...bySku.values()].flatMap((same) =>
    sizesOf(same, (name) => (articles.get(normKey(name)) ?? 0) > 1, isToldByColor),
  )
}
