/*
 * Defines what a landing can be built of: the types of blocks with their fields and variants, and
 * the templates that arrange them. Small builders at the top describe the fields, SECTION_TYPES
 * combines them, and SCHEMA bundles the result with fonts, icons and limits for the editor. The
 * keys of SECTION_TYPES become the SectionType union, so a template that names an unknown block
 * does not compile. templateOf turns a stored key back into a template.
 */
import {
  DEFAULT_RADII,
  type FieldSpec,
  type LandingTemplate,
  type LandingTemplateSchema,
  MOST_PHOTOS,
  MOST_SECTIONS,
} from '@/ads/landingConfig'
import { FONT_PAIRS } from '../landing_page/fonts'
import { ICONS } from '../landing_page/icons'

type Fields = Record<string, FieldSpec>
const text = (max: number): FieldSpec => ({ type: 'text', max })
/**
 * A position in the config's list of photos, not an address: 0 is the first photo.
 */
const photo: FieldSpec = { type: 'photo_index' }
const list = (max: number, item: FieldSpec): FieldSpec => ({ type: 'list', max, item })
const cards = (max: number, fields: Fields) => list(max, { type: 'object', fields })
const once = (name: string, fields: Fields, variants = ['default']) => ({ name, fields, variants, repeatable: false })
/**
 * Takes the arguments of `once` whatever they are, so the two cannot drift apart. The flag comes
 * after the spread, or the false from `once` would win.
 */
const repeatable = (...spec: Parameters<typeof once>) => ({ ...once(...spec), repeatable: true })

const HEADING = { kicker: text(40), title: text(90) }

/**
 * Has no type annotation, so its keys stay literal for SectionType; a Record<string, …> would
 * widen them to any string. The first variant is the one a new block gets when its template names
 * none, so the order matters: benefits start as "icons". writeLanding cuts its texts to the limits
 * given here, such as 90 for a headline and 220 for the line below it, so a smaller limit needs a
 * smaller cut there.
 */
const SECTION_TYPES = {
  hero: once(
    'Перший екран',
    {
      kicker: text(40),
      headline: text(90),
      subheadline: text(220),
      bullets: list(4, text(80)),
      highlights: cards(3, { value: text(12), unit: text(10), label: text(30) }),
      cta_text: text(30),
    },
    ['gallery-left', 'gallery-right', 'full-image'],
  ),
  benefits: repeatable(
    'Переваги',
    { ...HEADING, intro: text(240), items: cards(6, { icon: text(20), title: text(60), text: text(240) }) },
    ['icons', 'numbers'],
  ),
  problem_solution: once('Проблема і рішення', {
    problem_title: text(90),
    problem: text(500),
    solution_title: text(90),
    solution: text(500),
    pull: text(120),
  }),
  feature: repeatable('Фото з текстом', { ...HEADING, text: text(1_000), fact: text(80), image: photo }, [
    'left',
    'right',
  ]),
  gallery: once('Галерея', { ...HEADING, images: list(9, photo) }),
  specs: once('Характеристики', { ...HEADING, rows: cards(16, { k: text(40), v: text(120) }) }),
  steps: once('Як замовити', { ...HEADING, items: cards(5, { k: text(6), title: text(60), text: text(200) }) }),
  not_for: once('Кому не підійде', { ...HEADING, items: list(5, text(120)) }),
  delivery: once('Доставка й оплата', HEADING, ['default', 'bar']),
  guarantee: once('Гарантія', { ...HEADING, text: text(400) }),
  faq: once('Питання і відповіді', { ...HEADING, items: cards(10, { q: text(120), a: text(500) }) }),
  order_form: repeatable('Форма замовлення', { ...HEADING, intro: text(240), cta_text: text(30) }),
}
export type SectionType = keyof typeof SECTION_TYPES
/**
 * hasOwn, because `in` would also accept inherited names such as "toString".
 */
export const isSectionType = (type: string): type is SectionType => Object.hasOwn(SECTION_TYPES, type)

/**
 * `satisfies` checks the shape but keeps the exact keys, which lets blocksOf look up section_types
 * by a SectionType.
 */
export const SCHEMA = {
  section_types: SECTION_TYPES,
  font_pairs: FONT_PAIRS.map(({ key, name }) => ({ key, name })),
  radii: DEFAULT_RADII,
  tones: ['plain', 'tint', 'dark', 'accent'],
  icons: Object.keys(ICONS),
  max_photos: MOST_PHOTOS,
  max_sections: MOST_SECTIONS,
} satisfies LandingTemplateSchema

/**
 * Each template has to name its whole theme, so a draft with an empty theme has a complete style
 * to fall back on.
 */
interface Template extends LandingTemplate {
  theme: Required<LandingTemplate['theme']> & { font_pair: string }
  /** The blocks that a new page begins with; without a variant, in their first. */
  blocks: [type: SectionType, variant?: string][]
  /** The backgrounds of blocks that have not chosen one. */
  tones: Partial<Record<SectionType, string>>
}

/**
 * Has a name of its own because templateOf falls back on it. The blocks stand in the order of the
 * page, and blocksOf uses the type as the id, so a type listed twice would give two blocks with
 * one id.
 */
const CLEAN: Template = {
  key: 'clean',
  name: 'Чистий',
  description: 'Багато повітря, велике фото і спокійні картки. Підходить майже будь-якому товару.',
  niches: ['Універсальний', 'Дім', 'Техніка'],
  theme: { scheme: 'light', accent: '#0071e3', radius: 20, font_pair: 'inter' },
  blocks: [
    ['hero'],
    ['benefits'],
    ['feature', 'right'],
    ['gallery'],
    ['specs'],
    ['steps'],
    ['delivery'],
    ['faq'],
    ['order_form'],
  ],
  tones: { benefits: 'tint', specs: 'tint', steps: 'dark', order_form: 'tint' },
}

/**
 * Each template includes order_form, without which publishing is refused.
 */
export const TEMPLATES: readonly Template[] = [
  CLEAN,
  {
    key: 'volt',
    name: 'Вольт',
    description: 'Темне тло, плакатні заголовки і великі цифри. Для товарів, які обирають за характеристиками.',
    niches: ['Гаджети', 'Спорт', 'Авто'],
    theme: { scheme: 'dark', accent: '#c6ff3d', radius: 0, font_pair: 'alumni' },
    blocks: [
      ['hero', 'gallery-right'],
      ['delivery', 'bar'],
      ['benefits', 'numbers'],
      ['problem_solution'],
      ['gallery'],
      ['specs'],
      ['not_for'],
      ['faq'],
      ['order_form'],
    ],
    tones: { delivery: 'accent', problem_solution: 'tint', not_for: 'tint', order_form: 'tint' },
  },
  {
    key: 'craft',
    name: 'Майстерня',
    description: 'Теплий папір, фото в арці й історія замість таблиць. Для речей, які дарують.',
    niches: ['Подарунки', 'Текстиль', 'Краса'],
    theme: { scheme: 'light', accent: '#c2411c', radius: 8, font_pair: 'manrope' },
    blocks: [
      ['hero', 'full-image'],
      ['problem_solution'],
      ['benefits'],
      ['feature'],
      ['gallery'],
      ['guarantee'],
      ['delivery'],
      ['faq'],
      ['order_form'],
    ],
    tones: { problem_solution: 'tint', feature: 'tint', guarantee: 'accent', order_form: 'dark' },
  },
]

/**
 * A missing or unknown key gives the clean template instead of an error.
 */
export const templateOf = (key: string | undefined) => TEMPLATES.find((one) => one.key === key) ?? CLEAN
