import { searchText } from '@/core/format'
import { withLatinTwins } from '@/core/search'

/** What tells goods of one model apart in their names: the size, the colour and every number. */

const ENDING = /(ий|ій|а|я|е|є|і|о|у|ю|ого|ої|ому|ый|ой|ая|яя|ое|ее|ые|ие|их|ых)$/
/** The same colour in three languages. */
const COLOURS = [
  'чорн|черн|black',
  'біл|бел|white',
  'сір|сер|gray|grey',
  'червон|красн|red',
  'син|blue',
  'блакитн|голуб',
  'зелен|green',
  'жовт|желт|yellow',
  'рожев|розов|pink',
  'коричнев|brown',
  'беж|бежев|beige',
  'фіолетов|фиолетов|purple',
  'бордо|бордов',
  'помаранчев|оранжев|orange',
  'молочн|milk',
  'кремов|cream',
  'срібн|сріблист|серебрист|silver',
  'золот|золотист|gold',
  'графіт|графітов|графитов|graphite',
  'пудр|пудров',
  'бузков|сиренев',
  "м'ятн|мятн|mint",
  'оливков|olive',
  'бірюзов|бирюзов',
  'хакі|хаки|khaki',
  'малинов',
  'персиков|peach',
  'лавандов|lavender',
  'смарагдов|изумрудн|emerald',
  'теракотов|терракотов',
  'гірчичн|горчичн|mustard',
  'шоколадн',
  'коралов|кораллов|coral',
  'індиго|индиго|indigo',
  'меланж|melange',
  'фуксі|фукси|fuchsia',
  'марсал',
  'капучино',
  'мокко',
  'електрик|электрик',
  'айвор|ivory',
  'лілов|лилов',
  'салатов',
  'фісташков|фисташков',
  'вишнев',
  'сливов',
  'лимонн',
  'темн|dark',
  'світл|светл',
]
const STEMS = new Map(COLOURS.flatMap((stems, colour) => stems.split('|').map((stem) => [stem, colour])))
const SIZE = /^(x{0,6}[sml]|os)$/

/** The word's meaning as a size, a colour or a number; nothing for all other words. */
function traitOf(word: string): string | undefined {
  if (/^-?\d/.test(word)) return `number ${word.replace(',', '.')}`
  // «ХЛ»
  const latin = withLatinTwins(word).replace('л', 'l')
  if (SIZE.test(latin)) return `size ${latin}`
  const colour = STEMS.get(word) ?? STEMS.get(word.replace(ENDING, ''))
  return colour === undefined ? undefined : `colour ${colour}`
}
/** «2XL» as «XXL». */
export const withWholeSizes = (text: string) =>
  text.replace(/(?<!\d)[2-6][xх](?=[lл](?!\p{L}))/giu, (big) => 'x'.repeat(Number(big[0])))
/** «42,5» is one number, «36,37» and «36-37» are two; glasses may have «-1,5». */
const wordsOf = (text: string): readonly string[] =>
  withWholeSizes(searchText(text))
    .replace(/(?<=\d)[xх](?=\d)/g, '×')
    .match(/[\p{L}']+|(?:(?<![\p{L}\d]|\d\s)-)?\d+(?:[.,]\d(?!\d))?/gu) ?? []
export const traitsOf = (text: string) => new Set(wordsOf(text).flatMap((word) => traitOf(word) ?? []))

/** What each word means: the same for «чорна» and «Чорний». */
export const meaningsOf = (text: string): string[] => wordsOf(text).map((word) => traitOf(word) ?? word)
/** Another for «чорно-білий» than for «чорний». */
export const meaningOf = (text: string): string => meaningsOf(text).join()
/** «number 42», but not «євро». */
export const isTrait = (meaning: string) => meaning.includes(' ')

const kindOf = (trait: string) => trait.split(' ')[0]
/** «S» and «M», but not «S» and «чорний»; of other words nobody knows. */
export function hasSameKind(one: string, other: string): boolean {
  const kindsOf = (text: string) => [...new Set([...traitsOf(text)].map(kindOf))].sort().join()
  return kindsOf(one) !== '' && kindsOf(one) === kindsOf(other)
}

export function hasSameTraits(one: string, other: string): boolean {
  const [here, there] = [traitsOf(one), traitsOf(other)]
  return here.size === there.size && [...here].every((trait) => there.has(trait))
}

const isColour = (meaning: string) => meaning.startsWith('colour ')
export const tellsColour = (text: string) => meaningsOf(text).some(isColour)

/** Whether a name says this already: «Джинси чорні» has «Чорний» in it. */
export function says(name: string, part: string): boolean {
  const [words, traits] = [wordsOf(name), traitsOf(name)]
  return wordsOf(part).every((word) => words.includes(word) || traits.has(traitOf(word) ?? ''))
}
const inName = (part: string) => part.replace(/^\p{Lu}(?=\p{Ll})/u, (letter) => letter.toLowerCase())
/** «Джинси Бейсік», «Чорний», «M»: «Джинси Бейсік, чорний, M». */
export const nameWith = (name: string, ...parts: readonly string[]): string =>
  parts
    .filter((part) => name && part && !says(name, part))
    .map(inName)
    .reduce((whole, part) => `${whole}, ${part}`, name)
/** The sizes of one model are never called the same, also where its name has their colours in it: «Кофта чорно-біла». */
export const nameOfSize = (model: string, size: string): string =>
  model && [model, ...size.split(', ').map(inName)].join(', ')

/**
 * The name that goods get from a list that may know the model alone: what told them apart at the end of theirs stays, unless
 * the list corrects it.
 */
export function renamed(before: string, told: string): string {
  const known = traitsOf(before)
  const corrected = new Set([...traitsOf(told)].filter((trait) => !known.has(trait)).map(kindOf))
  const words = before.split(/[\s·]+/)
  const isTrait = (word: string) => wordsOf(word).length > 0 && wordsOf(word).every((part) => traitOf(part))
  const ownWords = words
    .slice(words.findLastIndex((word) => !isTrait(word)) + 1)
    .filter((word) => ![...traitsOf(word)].some((trait) => corrected.has(kindOf(trait))))
  return nameWith(told, ...ownWords.map((word) => word.replace(/[,;]$/, '')))
}
