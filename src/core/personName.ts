import { beginsWithFirstName, beginsWithWomansName } from './firstNames'
import { soundOf } from './latin'

export interface PersonName {
  first_name: string
  last_name: string
}

interface Buyer {
  client_first_name: string
  client_last_name: string
}

type Compare = (one: string, other: string) => boolean
/** Messengers' names have flowers and hearts around them, which no carrier takes. */
const BETWEEN =
  /[\s,;/\p{Extended_Pictographic}\p{Emoji_Modifier}\p{Regional_Indicator}\p{Variation_Selector}\p{Join_Control}]+/gu
/** Many keyboards have no apostrophe at hand. */
const QUOTE_WITHIN = /(?<=\p{L})"(?=\p{L})/gu
const wordsOf = (name: string) => name.replace(BETWEEN, ' ').replace(QUOTE_WITHIN, "'").trim().split(' ')
export const isWithin = (part: string, name: string, isSame: Compare = Object.is) =>
  wordsOf(part.toLowerCase()).every((word) => wordsOf(name.toLowerCase()).some((other) => isSame(word, other)))

/** In whatever letters: Олена, Olena. */
export const isSpeltAlike = (one: string, other: string) => soundOf(one) === soundOf(other)

/** But for one letter that is wrong, missing or too much, or two that have changed places: names are typed by ear. */
export function isSameBySound(one: string, other: string): boolean {
  if (isSpeltAlike(one, other)) return true
  const shorter = Math.min(one.length, other.length)
  let [start, end] = [0, 0]
  while (start < shorter && one[start] === other[start]) start++
  while (end < shorter - start && one.at(-1 - end) === other.at(-1 - end)) end++
  const [left, right] = [one.slice(start, one.length - end), other.slice(start, other.length - end)]
  return Math.max(left.length, right.length) < 2 || (left.length === 2 && left === [...right].reverse().join(''))
}

/** What a messenger calls somebody, as kate.vovk_: it greets nobody. */
export const isHandle = (name: string) => /^@?[a-z\d._]+$/i.test(name.trim()) && /[\d._@]/.test(name)

export const isPatronymic = (word = '') => /([ое]вич|[іїое]вна|^(ілліч|кузьмич|лукич|хомич))\.?$/i.test(word)
/** Where a word isn't a usual first name: "Марко" and "Єва" are. */
const isSurname = (word: string) => /..(ко|[чщ]ук|юк|[сц]ь?к(ий|а)|ник|ець|[оеє]ва?|ишин)$/i.test(word)

const isFirm = (name: string) => /(^| )((тз?ов|тдв|пп|фоп|прат|фг|осбб|ооо|чп)(?!\p{L})|[«"“„])/iu.test(name)

interface Clues {
  /** What the order says of the person so far. */
  known?: PersonName
  /** How a form asks for both names where nothing else tells their order. */
  asksSurnameFirst?: boolean
}

/** At which word the first name begins; undefined where nothing tells. */
function firstNameAt(words: readonly string[], { known, asksSurnameFirst }: Clues): number | undefined {
  const [word = '', next = '', third] = words
  if (words.some(isFirm)) return undefined
  const isKnown = (name = '') => name !== '' && isWithin(word, name, isSameBySound)
  if (isKnown(known?.last_name)) return 1
  if (isKnown(known?.first_name) || isPatronymic(next)) return 0
  if (isPatronymic(third)) return 1
  for (const isFirstName of [beginsWithFirstName, beginsWithWomansName]) {
    const at = words.findIndex(isFirstName)
    if (at >= 0 && (words.length === 1 || !words.every(isFirstName))) return at
  }
  if (!beginsWithFirstName(word) && isSurname(word) !== isSurname(next)) return isSurname(word) ? 1 : 0
  if (next && asksSurnameFirst) return 1
  // Messengers put the first name first, and the names that they show in Latin letters come from there.
  return /[a-z]/i.test(word) ? 0 : undefined
}

/** What may follow a first name and belongs to it: a patronymic, a second name, an initial. */
const isGivenToo = (word: string) => isPatronymic(word) || beginsWithFirstName(word) || /^\p{L}\.$/u.test(word)

/**
 * First name and surname of a name that was typed as one text: people write either of them first. Where nothing tells
 * which is which, all of it is the surname: nobody is greeted by that.
 */
export function splitName(typed: string | null | undefined, clues: Clues = {}): PersonName {
  const words = wordsOf(typed ?? '')
  const at = firstNameAt(words, clues)
  if (at === undefined) return { first_name: '', last_name: (typed ?? '').trim().replace(/\s+/g, ' ') }
  const [before, after] = [words.slice(0, at), words.slice(at)]
  // With no surname ahead, the last word is one: Оксана Роман.
  const most = before.length > 0 ? after.length : after.length - 1
  let end = 1
  while (end < most && isGivenToo(after[end] ?? '')) end++
  return { first_name: after.slice(0, end).join(' '), last_name: [...before, ...after.slice(end)].join(' ') }
}

/** A firm, and what stands for a name in a messenger, greet nobody. */
const isPerson = (name: string) => !isHandle(name) && !isFirm(name)

/** By what texts address the buyer, whichever field his names stand in; empty where nothing tells. */
export function calledName({ client_first_name: first = '', client_last_name: last = '' }: Partial<Buyer>): string {
  const given = last || !wordsOf(first)[1] ? first : splitName(first).first_name
  const names = [given, splitName(last).first_name].filter(isPerson)
  const usual = names.find(beginsWithWomansName) ?? names.find(beginsWithFirstName)
  const name = usual ?? names.find((one) => one === given && !isSurname(one)) ?? ''
  return wordsOf(name)
    .flatMap((word) => /^\p{L}[\p{L}'ʼ’-]+/u.exec(word) ?? [])
    .join(' ')
    .toLowerCase()
    .replace(/(?<![\p{L}'ʼ’])\p{L}/gu, (letter) => letter.toUpperCase())
}
/** The same where his name is one text: a nickname or a number may stand there. */
export function calledByName(name: string | null | undefined): string {
  const { first_name, last_name } = splitName(name)
  return calledName({ client_first_name: first_name, client_last_name: last_name })
}
