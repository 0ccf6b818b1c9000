import { normKey } from '@/core/format'
import { latin } from '@/core/latin'
import { withLatinTwins } from '@/core/search'
import { sumOf } from '../core/money'
import { groupBy } from '../finance/sums'
import { nameWith } from './traits'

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
  listed_name?: string
}

/** What the columns of colour and size say. */
export const cellsOf = ({ color, size }: Told) => [color, size].filter(Boolean).join(', ')

/** How many words all of these begin with, up to a number. */
function sharedWords([first = [], ...others]: readonly string[][]): number {
  const end = first.findIndex((word, at) => /\d/.test(word) || others.some((words) => words[at] !== word))
  return end < 0 ? first.length : end
}
/** «Футболка (чорна, M)» */
const joined = (words: readonly string[]) => words.join(' ').replace(/^\((.*)\)$/, '$1')
/**
 * What these goods are called together, which is what all names begin with, else what all end with, and what each has besides:
 * «Чохол iPhone» with «13» and «13 Pro».
 */
export function partNames(names: readonly string[]) {
  const [first = ''] = names
  if (new Set(names).size < 2) return { name: first, rests: names.map(() => '') }
  const words = names.map((name) => name.split(/[,;]?\s+/))
  const begin = sharedWords(words)
  const end = begin ? 0 : sharedWords(words.map((one) => one.toReversed()))
  const [shared = []] = words
  return {
    name: joined(begin ? shared.slice(0, begin) : shared.slice(shared.length - end)) || first,
    rests: words.map((one) => joined(one.slice(begin, one.length - end))),
  }
}

/**
 * What goods of one article are called: each size by its columns. Where these don't tell all of them apart, also by what its
 * name has beyond the others'.
 */
export function labelled(goods: readonly Told[]) {
  const { name, rests } = partNames(goods.map((one) => one.name))
  const cells = goods.map(cellsOf)
  const whole = goods.map((_, place) => [rests[place], cells[place]].filter(Boolean).join(', '))
  const areFilled = (['color', 'size'] as const).every((key) => new Set(goods.map((one) => !one[key])).size < 2)
  const areEnough = areFilled && new Set(cells).size === new Set(whole).size
  return { name, labels: whole.map((label, place) => (areEnough && cells[place]) || label) }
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

/** What pieces are called whose line tells less than those of the model's sizes. */
export const NO_SIZE = 'без розміру'

function sizesOf<Goods extends ListedGoods>(lines: readonly Goods[]): (Goods & Sized)[] {
  const { name, labels } = labelled(lines)
  const pieces = sumOf(lines, ({ qty }) => qty ?? 0)
  const isSum = ({ qty }: Goods, place: number) => !labels[place] && (!qty || qty * 2 === pieces)
  // The product's own line, above those of its sizes
  const own = lines.some(cellsOf) ? lines.findIndex(isSum) : -1
  if (own >= 0) return sizesOf(lines.toSpliced(own, 1))
  const [first] = lines
  if (!first || new Set(labels.map((label) => articleOfSize('', label))).size < 2)
    return lines.map((line) => ({ ...line, listed_name: line.name, name: nameWith(line.name, line.color, line.size) }))
  return lines.map((line, place) => {
    const label = labels[place] || NO_SIZE
    const called = { listed_name: line.name, name: `${name}, ${label}`, sku: articleOfSize(line.sku, label) }
    return { ...line, ...called, label, model: { sku: first.sku, name } }
  })
}

/**
 * Goods of another size or colour are other goods. Where each has an article, its name says which it is; where one stands for
 * several, each size gets its own.
 */
export function toldApart<Goods extends ListedGoods>(listed: readonly Goods[]): (Goods & Sized)[] {
  const byArticle = groupBy([...listed.entries()], ([place, { sku }]) => normKey(sku) || place)
  return [...byArticle.values()].flatMap((lines) => sizesOf(lines.map(([, line]) => line)))
}
