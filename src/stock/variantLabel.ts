const SIZE_TOKEN_RE = /^(X{0,4}[SL]|M|[2-6]XL|ONE-?SIZE|OS|W\d{2}(L\d{2})?|(2[2-9]|[3-5]\d|60)(\/\d{2})?)$/i

const COLOUR_WORDS = `black white grey gray blue red green pink beige brown navy khaki olive purple yellow orange cream
  silver gold violet burgundy multicolor`.split(/\s+/)
const COLOUR_STEMS = `чорн черн біл бел сір сер син блакит голуб червон красн зелен рожев розов бежев коричн салат жовт
  желт фіолет фиолет хакі хаки оливк бордов помаранч оранж кремов молочн графіт графит бірюз бирюз мульти темно- світло-
  светло-`.split(/\s+/)
const VARIANT_JOINERS = ['з', 'с', 'и', 'і', 'та', '/', '+']

export function isColourWord(word = ''): boolean {
  const lower = word.toLowerCase()
  return COLOUR_WORDS.includes(lower) || COLOUR_STEMS.some((stem) => lower.startsWith(stem))
}
const isJoiner = (word = '') => VARIANT_JOINERS.includes(word.toLowerCase())

/** The last words that name a colour or a size. The first word is always the goods themselves. */
function variantTail(words: string[]): string[] {
  const tail: string[] = []
  for (let place = words.length - 1; place > 0; place--) {
    const word = words[place] ?? ''
    const joinsColours = isJoiner(word) && isColourWord(tail[0]) && isColourWord(words[place - 1])
    const belongs = word === ',' || SIZE_TOKEN_RE.test(word) || isColourWord(word) || joinsColours
    if (!belongs || /[()[\]]/.test(word)) break
    tail.unshift(word)
  }
  while (tail[0] === ',' || isJoiner(tail[0])) tail.shift()
  return tail
}

/** "чорна · XL" of "Футболка чорна XL"; null where the name ends in neither a colour nor a size. */
export function parseVariantLabel(name: unknown): string | null {
  if (typeof name !== 'string') return null
  const parts: string[][] = [[]]
  for (const word of variantTail(name.replaceAll(',', ' , ').trim().split(/\s+/))) {
    if (word === ',') parts.push([])
    else if (SIZE_TOKEN_RE.test(word)) parts.push([word.toUpperCase()], [])
    else parts.at(-1)?.push(word)
  }
  const labels = parts.map((words) => words.join(' ')).filter(Boolean)
  return labels.join(' · ') || null
}
