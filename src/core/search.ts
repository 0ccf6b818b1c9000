import { searchText } from './format'

/** Quotation marks too: keyboards write «Лис» in several ways. A Russian one has no "і", and many take the Latin "i". */
export const plainText = (text: string) =>
  searchText(text)
    .replace(/[«»“”„]/g, '"')
    .replace(/i/g, 'і')
    .replace(/\s+/g, ' ')

const TWINS = 'авеікмнорстух'
/** In an article nobody sees whether the "С" is Latin. For small letters. */
export const withLatinTwins = (text: string) =>
  text.replace(/[авеікмнорстух]/g, (letter) => 'abeikmhopctyx'.charAt(TWINS.indexOf(letter)))

const LAST_DASH = '−'.charCodeAt(0)
/** What each sign is compared as, by its code; 0 is left out. Thousands of texts are asked at the first letter of a search. */
const COMPARED = Uint16Array.from({ length: LAST_DASH + 1 }, (_, code) =>
  String.fromCharCode(code).toLowerCase().charCodeAt(0),
)
function compare(signs: string, as: (sign: string) => string) {
  for (const sign of signs) COMPARED[sign.charCodeAt(0)] = as(sign.toLowerCase()).charCodeAt(0)
}
compare(TWINS + TWINS.toUpperCase(), withLatinTwins)
compare('ґҐ', () => 'г')
compare('ёЁ', () => 'e')
compare("'ʼ’`", () => '\0')
compare('"«»“”„№#\t\r\u00a0\u2009\u202f', () => ' ')
compare('‐‑‒–—―−', () => '-')
const utf16 = new TextDecoder('utf-16le')

/** What looks or reads alike becomes the same: «Мʼята», «М'ята» and «Мята», «54–56» and "54-56", «40×30» and "40x30". */
export function foldText(text: string): string {
  const codes = new Uint16Array(text.length)
  let length = 0
  for (let place = 0; place < text.length; place++) {
    const code = text.charCodeAt(place)
    const compared = COMPARED[code] ?? code
    if (compared) codes[length++] = compared
  }
  return utf16
    .decode(codes.subarray(0, length))
    .replace(/ {2,}/g, ' ')
    .replace(/[×*](?<=\d ?.)(?= ?\d)/g, 'x')
    .replace(/[_/.](?<=\S.)(?=\S)|,(?<=\d.)(?=\d)/g, '-')
}
/** Price lists write "W 712/75" and "W712/75", people their phones in a dozen ways. */
const unjointed = (text: string) => text.replace(/[ ()+-]+/g, '')

/** A text as a search compares it; its other forms are made when one is asked for. */
interface Compared {
  text: string
  joined?: string
  unhyphened?: string
}
const asIs = (compared: Compared) => compared.text
const joined = (compared: Compared) => (compared.joined ??= unjointed(compared.text))
const unhyphened = (compared: Compared) => (compared.unhyphened ??= compared.text.replaceAll('-', ''))

const MOST_SIGNS = 10_000_000
const known = new Map<string, Compared>()
let signs = 0
/** A list is asked anew at each letter that is typed, mostly with the same texts. */
function comparedText(text: string): Compared {
  let compared = known.get(text)
  if (compared) return compared
  signs += text.length
  if (signs > MOST_SIGNS) {
    known.clear()
    signs = text.length
  }
  compared = { text: foldText(text) }
  known.set(text, compared)
  return compared
}

/** Phones, waybills, orders of marketplaces, articles of car parts: in one piece, or in groups. */
const LONG_NUMBER = /\+?\d{9,}|\+?\d{1,8}(?:[ ()-]+\d{1,8}(?!\d))+/g
const LEAST_DIGITS = 9
const LABEL =
  /(?<!\p{L})(?:(?:тел(?:ефон)?|моб(?:ільний)?|ттн|накладна|номер|замовлення|ttn|phone|order)[\s.:№#]*)+(?=[+(]*\d(?:[\s()./‐-―-]*\d){8})/giu
const LETTER = /\p{L}/u
/** A single letter is a size or an initial, which stands in the middle of nearly every text. */
function hasWord(text: string, word: string): boolean {
  if (word.length !== 1 || !LETTER.test(word)) return text.includes(word)
  let place = text.indexOf(word)
  while (place > 0 && LETTER.test(text.charAt(place - 1))) place = text.indexOf(word, place + 1)
  return place >= 0
}
/** Fewer signs than this stand together by chance: "15" in "1 5". */
const LEAST_SIGNS = 4

interface Wanted {
  word: string
  /** How else it may be written, in that form of a text. */
  other?: string
  within: typeof asIs
}
function wantedWord(word: string): Wanted {
  const hasDigit = /\d/.test(word)
  const other = hasDigit ? unjointed(word) : word.replaceAll('-', '')
  if (other.length >= LEAST_SIGNS) return { word, other, within: hasDigit ? joined : unhyphened }
  // "45л" is 45 л.
  return { word, other: /\d\p{L}+$/u.test(word) ? word.replace(/\p{L}+$/u, ' $&') : undefined, within: asIs }
}

/**
 * For many: whether texts hold each word of a search, in whatever order: "Шевченко Тарас" is Тарас Шевченко. Who dictates
 * gets a point behind it.
 */
export function matcher(search: string) {
  const wanted: Wanted[] = []
  const rest = foldText(search.replace(LABEL, '')).replace(LONG_NUMBER, (typed) => {
    const number = unjointed(typed)
    if (number.length < LEAST_DIGITS) return typed
    // A phone may be stored without the country's code.
    const word = number.replace(/^3?8(?=0\d{9}$)/, '')
    wanted.push({ word, other: word, within: joined })
    return ' '
  })
  wanted.push(...rest.split(/(?:[\s();,]|[.!?:](?!\S))+/).map(wantedWord))
  return (...texts: unknown[]): boolean => {
    // No number goes on in the next text.
    const all = comparedText(texts.join('\n'))
    return wanted.every(
      ({ word, other, within }) => hasWord(all.text, word) || (other !== undefined && within(all).includes(other)),
    )
  }
}
let latest = { search: '', fits: matcher('') }
/** A list asks for the same search at each of its rows. */
export function matches(search: string, ...texts: unknown[]): boolean {
  if (latest.search !== search) latest = { search, fits: matcher(search) }
  return latest.fits(...texts)
}

/** The digits of a number as people write it: "067 123-45-67", "№ 204518". Other texts have none. */
export const typedNumber = (text: string): string => {
  const number = text.replace(LABEL, '')
  return /^[\s\d+№#()./‐-―-]+$/.test(number) ? number.replace(/\D/g, '') : ''
}
