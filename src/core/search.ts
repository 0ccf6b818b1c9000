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

/**
 * For many: whether texts hold each word of a search, in whatever order: "Шевченко Тарас" is Тарас Шевченко. Who dictates
 * gets a point behind it.
 */
export function matcher(search: string) {
  const words = plainText(search).split(/(?:[\s();]|,(?!\d)|[.!?:](?!\S))+/)
  const asSeen = words.map((word) => /\d\D|\D\d/.test(word) && withLatinTwins(word))
  return (...texts: unknown[]): boolean => {
    const all = plainText(texts.join(' '))
    return words.every((word, place) => {
      const seen = asSeen[place]
      return all.includes(word) || (seen && withLatinTwins(all).includes(seen))
    })
  }
}
export const matches = (search: string, ...texts: unknown[]): boolean => matcher(search)(...texts)

/** The digits of a number as people write it: "067 123-45-67", "№ 204518". Other texts have none. */
export const typedNumber = (text: string): string => (/^[\s\d+№#().–-]+$/.test(text) ? text.replace(/\D/g, '') : '')
