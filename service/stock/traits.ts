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
const withWholeSizes = (text: string) =>
  text.replace(/(?<!\d)[2-6][xх](?=[lл](?!\p{L}))/giu, (big) => 'x'.repeat(Number(big[0])))
/** «42,5» is one number, «36,37» and «36-37» are two; glasses may have «-1,5». */
const wordsOf = (text: string): readonly string[] =>
  withWholeSizes(searchText(text))
    .replace(/(?<=\d)[xх](?=\d)/g, '×')
    .replace(/(?<=\d)\s*(см|cm)(?!\p{L})/gu, '')
    .match(/[\p{L}']+|(?:(?<![\p{L}\d]|\d\s)-)?\d+(?:[.,]\d(?!\d))?/gu) ?? []
const traitsOf = (text: string) => new Set(wordsOf(text).flatMap((word) => traitOf(word) ?? []))

const isColour = (meaning: string) => meaning.startsWith('colour ')
/** The same for «чорна, М» and «M чорний», another for «чорно-білий» than for «чорний». */
export const meaningOf = (text: string): string =>
  wordsOf(text)
    .map((word) => traitOf(word) ?? word)
    .sort((one, other) => Number(isColour(other)) - Number(isColour(one)))
    .join(' ')

export function hasSameTraits(one: string, other: string): boolean {
  const [here, there] = [traitsOf(one), traitsOf(other)]
  return here.size === there.size && [...here].every((trait) => there.has(trait))
}
/** «Джинси Бейсік», «Чорний», «M»: «Джинси Бейсік, чорний, M». What the name says already isn't said again. */
export const nameWith = (name: string, ...parts: readonly string[]): string =>
  parts
    .filter((part) => name && part && !` ${meaningOf(name)} `.includes(` ${meaningOf(part)} `))
    .map((part) => part.replace(/^\p{Lu}(?=\p{Ll})/u, (letter) => letter.toLowerCase()))
    .reduce((whole, part) => `${whole}, ${part}`, name)

/** The name that goods get from a list, unless it tells less: a list may know the model alone. */
export const renamed = (before: string, told: string): string =>
  traitsOf(told).size < traitsOf(before).size ? before : told
