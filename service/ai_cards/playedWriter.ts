/*
 * Composes a listing from a title, a description and specs by fixed rules, and turns such texts
 * into rough Russian by replacement. writeListing first has toldOf strip what an earlier run
 * added, then separates spec lines from prose, and builds titles, description, keywords and
 * warnings from the two. Its output may therefore come back as its input. inRussian works on the
 * finished text, and its phrases have to match the wording used in ADDED and writeListing.
 */
import type { GeneratedListing } from '@/ai_cards/productCard'
import { hasColour } from '../catalogue/marketCategories'
import { isLinking } from '../core/played'
import { KNOWN_PRODUCTS } from './playedProducts'

const LONGEST_TITLE = 110
/**
 * The g flag is required by matchAll and lets replace remove each such line; both start from the
 * beginning, so sharing the pattern carries no position over.
 */
const SPEC_LINE = /^([^:\n]{2,40}): *(.{1,200})$/gm

/** How the paragraphs begin that every written text gets. */
const ADDED = { points: 'Головне про товар:', photo: 'На фото — саме той товар', offer: 'Маєте запитання про товар?' }

/** What is told of the product itself, also by a text that was written here before and is to be written anew. */
function toldOf({ title, description }: Known): string {
  const isAdded = (paragraph: string) => Object.values(ADDED).some((words) => paragraph.startsWith(words))
  const paragraphs = description.split('\n\n').filter((paragraph) => !isAdded(paragraph))
  // A full stop ends the opening only before white space or the end, so "Термос 0.75 л" stays
  // whole.
  const [opening = ''] = description.split(/\.(?:\s|$)/)
  const told = paragraphs.join('\n\n')
  // The title may be a longer variant of the opening, with a colour or features after it, hence
  // startsWith. The extra 1 removes the full stop.
  return opening && title.startsWith(opening) ? told.slice(opening.length + 1).trim() : told
}

interface Known {
  title: string
  description: string
  specs: Record<string, string>
}

/** The played AI writes only what it was told, and says what it was not. */
export function writeListing(known: Known, ownPhotos = 0): GeneratedListing {
  const told = toldOf(known)
  const typed = [...told.matchAll(SPEC_LINE)].map(([, name = '', value = '']) => [name.trim(), value])
  // Specs that were passed in come last and so win over a line of the same name in the text.
  const specs: Record<string, string> = { ...Object.fromEntries(typed), ...known.specs }
  const prose = told.replace(SPEC_LINE, '').trim()
  // Without a title, the prose up to its first full stop, comma or line break serves as the name,
  // and "Товар" if there is no prose either.
  const name = (known.title || prose.split(/[.,\n]/)[0] || 'Товар').slice(0, 80)
  const brand = specs.Бренд && !name.includes(specs.Бренд) ? specs.Бренд : ''
  const colour = specs.Колір?.toLowerCase()
  const features = Object.entries(specs)
    .filter(([key]) => !['Бренд', 'Модель', 'Колір'].includes(key))
    .map(([key, value]) => `${key.toLowerCase()} ${value}`)
  const branded = `${name} ${brand}`.trim()
  // The first part stays in any case; a later one goes if the name holds it already. That keeps a
  // chosen variant ending in ", синій" from getting its colour twice.
  const isNew = (part: string | undefined, place: number) => part && (place === 0 || !branded.includes(part))
  const titles = [[branded], [branded, colour], [branded, ...features.slice(0, 2)]]
  // For the cream, the first word after "крем" that doesn't link is at index 1, so 2 + 1 = 3 words
  // are kept. If there is none, findIndex gives -1 and only the first word is left.
  const words = name.toLowerCase().split(/\s+/)
  // "Крем для обличчя", where two words would be "крем для".
  const short = words.slice(0, 2 + words.slice(1).findIndex((word) => !isLinking(word))).join(' ')
  const paragraphs = [
    `${branded}. ${prose}`.trim(),
    features.length > 0 && `${ADDED.points}\n${features.map((line) => `• ${line}`).join('\n')}`,
    ownPhotos > 0 && `${ADDED.photo}, який ви отримаєте.`,
    `${ADDED.offer} Напишіть нам — допоможемо з вибором.`,
  ]
  const keywords = [
    name.toLowerCase(),
    short,
    `купити ${short}`,
    `${short} ціна`,
    `${short} ${brand.toLowerCase()}`.trim(),
  ]
  // Each entry is either a message or false, and the falses are filtered out below.
  const warnings = [
    !specs.Бренд && 'Не вказано бренд',
    !colour && hasColour(name) && 'Не вказано колір',
    features.length < 2 && 'Мало характеристик: додайте матеріал, розмір або вагу',
  ]
  // Equal titles collapse into one, as when there is neither colour nor features. The image query
  // needs a model in plain ASCII: the known headphones give "Sonika Air 5".
  return {
    title_variants: [...new Set(titles.map((parts) => parts.filter(isNew).join(', ').slice(0, LONGEST_TITLE)))],
    description: paragraphs.filter(Boolean).join('\n\n'),
    specs,
    keywords: [...new Set(keywords)],
    warnings: warnings.filter((text) => text !== false),
    image_search_query_en:
      specs.Модель && /^[ -~]+$/.test(specs.Модель) ? `${specs.Бренд ?? ''} ${specs.Модель}`.trim() : '',
  }
}

/**
 * Order matters, as each replacement works on the result of the ones before. Whole descriptions
 * come first, because single words or letters replaced earlier would keep them from matching. The
 * "ий" rule precedes the swap of "і", so "синій" ends as "синий" and not "синый". Patterns here
 * need the g flag, or replaceAll throws.
 */
const RUSSIAN: readonly (readonly [string | RegExp, string])[] = [
  ...KNOWN_PRODUCTS.map(({ description, description_ru }) => [description, description_ru] as const),
  ['Головне про товар', 'Главное о товаре'],
  [
    'Маєте запитання про товар? Напишіть нам — допоможемо з вибором',
    'Есть вопросы о товаре? Напишите нам — поможем с выбором',
  ],
  ['саме той товар, який ви отримаєте', 'именно тот товар, который вы получите'],
  ['купити', 'купить'],
  ['ціна', 'цена'],
  ['авушники', 'аушники'],
  ['бездротові', 'беспроводные'],
  ['туристичний', 'туристический'],
  ['настільна', 'настольная'],
  ['акумулятор', 'аккумулятор'],
  ['на флісі', 'на флисе'],
  ['розміри', 'размеры'],
  ['бавовна', 'хлопок'],
  ['поліестер', 'полиэстер'],
  ['осінь', 'осень'],
  ['нержавіюча', 'нержавеющая'],
  ['тримає', 'держит'],
  ['потужність', 'мощность'],
  ['автономність', 'автономность'],
  ['висота', 'высота'],
  [/(?<=[•,] )вага/g, 'вес'],
  [/(\d) год(?!\p{L})/gu, '$1 ч'],
  [/(\d) міс(?!\p{L})/gu, '$1 мес'],
  [' з ', ' с '],
  [/(?<![гкхжчшщ])ий(?!\p{L})/gu, 'ый'],
  [/[ії]/g, 'и'],
  [/[ІЇ]/g, 'И'],
  ['є', 'е'],
  ['ʼ', 'ъ'],
]

/** Enough of a translation to tell the two versions apart. */
export const inRussian = (text: string) => RUSSIAN.reduce((done, [from, to]) => done.replaceAll(from, to), text)
