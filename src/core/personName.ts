export interface PersonName {
  first_name: string
  last_name: string
}

type Compare = (one: string, other: string) => boolean
const wordsOf = (name: string) => name.trim().split(/\s+/)
export const isWithin = (part: string, name: string, isSame: Compare = Object.is) =>
  wordsOf(part.toLowerCase()).every((word) => wordsOf(name.toLowerCase()).some((other) => isSame(word, other)))

/** But for one letter that is wrong, missing or too much, or two that have changed places: names are typed by ear. */
export function isSameBySound(one: string, other: string): boolean {
  const shorter = Math.min(one.length, other.length)
  let [start, end] = [0, 0]
  while (start < shorter && one[start] === other[start]) start++
  while (end < shorter - start && one.at(-1 - end) === other.at(-1 - end)) end++
  const [left, right] = [one.slice(start, one.length - end), other.slice(start, other.length - end)]
  return Math.max(left.length, right.length) < 2 || (left.length === 2 && left === [...right].reverse().join(''))
}

/** What a messenger calls somebody, as kate.vovk_: it greets nobody. */
export const isHandle = (name: string) => /^@?[a-z\d._]+$/i.test(name.trim()) && /[\d._@]/.test(name)

const isPatronymic = (word = '') => /([ое]вич|[іїое]вна|^(ілліч|кузьмич|лукич|хомич))$/i.test(word)

interface Clues {
  /** What the order says of the person so far. */
  known?: PersonName
  /** How a form asks for both names where nothing else tells their order. */
  asksSurnameFirst?: boolean
}

/** First name and surname of a name that was typed as one text: people write either of them first. */
export function splitName(
  typed: string | null | undefined,
  { known, asksSurnameFirst = false }: Clues = {},
): PersonName {
  const [word = '', ...others] = wordsOf(typed ?? '')
  const rest = others.join(' ')
  const isKnown = (name = '') => name !== '' && isWithin(word, name, isSameBySound)
  const isSurnameFirst = () => {
    if (isKnown(known?.last_name)) return true
    if (isKnown(known?.first_name) || isPatronymic(others[0])) return false
    return isPatronymic(others[1]) || asksSurnameFirst
  }
  return rest && isSurnameFirst() ? { first_name: rest, last_name: word } : { first_name: word, last_name: rest }
}
