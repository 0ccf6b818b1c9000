/*
 * Writes a landing from the product's card by rule, with no outside call. factsOf draws title,
 * details, measures and sentences out of the card, and textsOf fits them into texts for each type
 * of block. blocksOf lays out the blocks of a template, and writeLanding joins the two while
 * keeping the seller's style. The draft it is given is not changed; a new config comes back.
 */
import { type LandingConfig, type LandingSection, MOST_PHOTOS, type SectionContent } from '@/ads/landingConfig'
import type { AdProduct } from '../adProducts'
import { excerpt } from '../adTexts'
import { nicheOf } from './niches'
import { isSectionType, SCHEMA, type SectionType, templateOf } from './templates'

/**
 * The keys are also the alternatives of the pattern below, so a unit added here is found at once.
 * Units with the same label compete: only the first one found is kept.
 */
const MEASURES: Record<string, [label: string, icon: string]> = {
  мАг: ['Ємність', 'bolt'],
  Вт: ['Потужність', 'bolt'],
  мл: ['Обʼєм', 'drop'],
  л: ['Обʼєм', 'drop'],
  см: ['Розмір', 'ruler'],
  мм: ['Розмір', 'ruler'],
  м: ['Довжина', 'ruler'],
  кг: ['Вага', 'weight'],
  г: ['Вага', 'weight'],
  шт: ['У наборі', 'box'],
  предметів: ['У наборі', 'box'],
  порти: ['Підключення', 'sliders'],
}
/**
 * Finds "0,5 л" or "20×30 см". The lookahead keeps "10 смуг" from being read as centimetres; \b
 * would not do, since in JavaScript it does not count Cyrillic as letters.
 */
const MEASURE = new RegExp(`(\\d{1,6}(?:[,.×]\\d{1,4})?) ?(${Object.keys(MEASURES).join('|')})(?!\\p{L})`, 'gu')

const capital = (words: string) => words.charAt(0).toUpperCase() + words.slice(1)

function factsOf({ name, description, category, sku, brand }: AdProduct) {
  // Tags become spaces, not nothing, so that words on either side do not run together. Single
  // spaces are also what the splitting into sentences below relies on.
  const about = description.replace(/<[^<>]*>/g, ' ').replace(/\s+/g, ' ')
  // A name such as "Сукня, синя, 20 см" gives the title "Сукня" and the details "синя" and "20
  // см".
  const [title = name, ...details] = name.split(', ')
  // The name is searched before the description and the first measure of each label wins: "20 см"
  // in the name beats "5 мм" in the text, both being "Розмір". Three is also the most that the
  // hero's highlights hold.
  const measures = [...`${name} ${about}`.matchAll(MEASURE)]
    .map(([, value = '', unit = '']) => ({ value, unit, label: MEASURES[unit]?.[0] ?? '', icon: MEASURES[unit]?.[1] }))
    .filter(({ label }, place, all) => all.findIndex((other) => other.label === label) === place)
    .slice(0, 3)
  const rows = [
    { k: 'Бренд', v: brand },
    ...measures.map(({ label, value, unit }) => ({ k: label, v: `${value} ${unit}` })),
    { k: 'Особливості', v: excerpt(capital(details.join(', ')), 120) },
    { k: 'Категорія', v: category },
    { k: 'Артикул', v: sku },
  ]
  // Rows without a value are dropped, so a product with no brand has no empty line. An empty
  // description gives no sentences at all.
  return {
    title: excerpt(title, 90),
    details: details.map((detail) => excerpt(capital(detail), 60)),
    sentences: about.split(/(?<=[.!?]) /).flatMap((sentence) => sentence.trim() || []),
    measures,
    rows: rows.filter(({ v }) => v),
    niche: nicheOf(`${name} ${category}`),
  }
}

const SERVICE_BENEFITS = [
  { icon: 'card', title: 'Без передоплати', text: 'Платите на пошті, коли побачите товар на власні очі.' },
  { icon: 'truck', title: 'У ваше відділення', text: 'Надішлемо Новою Поштою туди, де вам зручно забрати.' },
  { icon: 'return', title: '14 днів на роздуми', text: 'Не підійшло — поверніть або обміняйте.' },
]
const STEPS = [
  { k: '01', title: 'Залиште замовлення', text: 'Імʼя, телефон і відділення — це менше хвилини.' },
  { k: '02', title: 'Ми підтвердимо', text: 'Звʼяжемося з вами й передамо посилку Новій Пошті.' },
  { k: '03', title: 'Огляньте й оплатіть', text: 'Гроші — лише тоді, коли товар у вас у руках.' },
]
/**
 * The same terms, payment on receipt and 14 days for a return, stand in SERVICE_BENEFITS and the
 * hero's bullets too, so a change of terms has to reach them all.
 */
const QUESTIONS = [
  { q: 'Чи потрібна передоплата?', a: 'Ні. Ви платите у відділенні Нової Пошти, коли отримуєте посилку.' },
  { q: 'Чи можна оглянути товар перед оплатою?', a: 'Так, відкрийте посилку просто у відділенні.' },
  { q: 'Скільки коштує доставка?', a: 'За тарифами Нової Пошти: сума залежить від міста і ваги посилки.' },
  { q: 'А якщо не підійде?', a: 'Протягом 14 днів товар можна повернути або обміняти, якщо ним не користувалися.' },
]

/**
 * The Record over SectionType makes a new type of block without a text here a compile error.
 */
function textsOf(product: AdProduct): Record<SectionType, SectionContent> {
  const { title, details, sentences, measures, rows, niche } = factsOf(product)
  // "20000 мАг" becomes "Ємність — 20000 мАг". All of them carry the same promise as text, and
  // benefits takes just the first, so the promise is not repeated from card to card.
  const ownBenefits = measures.map(({ icon, label, value, unit }) => ({
    icon,
    title: `${label} — ${value} ${unit}`,
    text: niche.promise,
  }))
  // The hero takes the first sentence and the feature the rest; the solution takes them all, or
  // the niche's scene when there are none. Two details at most and two fixed lines fill the four
  // bullets allowed. Feature and gallery name no photos here, so the choice already in the block
  // survives the merge in writeLanding.
  return {
    hero: {
      kicker: excerpt(product.category, 40),
      headline: title,
      subheadline: excerpt([niche.promise, ...sentences.slice(0, 1)].join(' '), 220),
      bullets: [...details.slice(0, 2), 'Оплата при отриманні', 'Повернення протягом 14 днів'],
      highlights: measures.map(({ value, unit, label }) => ({ value, unit, label })),
      cta_text: 'Замовити',
    },
    benefits: {
      kicker: 'Переваги',
      title: 'Чому варто замовити',
      items: [...ownBenefits.slice(0, 1), ...SERVICE_BENEFITS],
    },
    problem_solution: {
      problem_title: niche.problem[0],
      problem: niche.problem[1],
      solution_title: title,
      solution: excerpt(sentences.join(' ') || niche.scene[1], 500),
      pull: niche.pull,
    },
    feature: {
      kicker: 'У житті',
      title: niche.scene[0],
      text: excerpt([niche.scene[1], ...sentences.slice(1)].join(' '), 1_000),
      fact: details[0] ?? ownBenefits[0]?.title ?? '',
    },
    gallery: { kicker: 'Фото', title: 'Роздивіться ближче' },
    specs: { kicker: 'Деталі', title: 'Характеристики', rows },
    steps: { kicker: 'Три кроки', title: 'Як замовити', items: STEPS },
    not_for: {
      kicker: 'Чесно',
      title: 'Кому не підійде',
      items: ['Якщо річ потрібна вже сьогодні: посилці треба доїхати', 'Якщо потрібна доставка за кордон'],
    },
    delivery: { kicker: 'Умови', title: 'Доставка й оплата' },
    guarantee: {
      title: 'Ви нічим не ризикуєте',
      text: 'Огляньте товар у відділенні. Якщо щось не так — просто не забирайте посилку.',
    },
    faq: { kicker: 'Питання', title: 'Про що запитують', items: QUESTIONS },
    order_form: {
      kicker: 'Замовлення',
      title: 'Куди надіслати?',
      intro: 'Заповніть форму — ми звʼяжемося з вами, щоб підтвердити замовлення.',
      cta_text: 'Підтвердити замовлення',
    },
  }
}

/**
 * Works without a product too, then with no photos. The empty sections are what makes writeLanding
 * lay out the template's blocks.
 */
export const blankLanding = (product: AdProduct | undefined, template: string): LandingConfig => ({
  template,
  theme: {},
  brand: '',
  photos: product?.images.slice(0, MOST_PHOTOS) ?? [],
  sections: [],
})

/**
 * A gallery needs at least two photos. The feature shows the second photo, index 1, or the only
 * one, index 0, when there is no other; without photos it gets no image.
 */
function blocksOf(template: string, photoCount: number): LandingSection[] {
  return templateOf(template)
    .blocks.filter(([type]) => type !== 'gallery' || photoCount > 1)
    .map(([type, variant]) => ({
      id: type,
      type,
      variant: variant ?? SCHEMA.section_types[type].variants[0] ?? 'default',
      enabled: true,
      tone: null,
      content: type === 'feature' && photoCount > 0 ? { image: Math.min(1, photoCount - 1) } : {},
    }))
}

/** New texts from the product's card. Style and photos stay; so do the blocks, unless the template changes. */
export function writeLanding(product: AdProduct, draft: LandingConfig, template = draft.template): LandingConfig {
  const texts = textsOf(product)
  const kept = template === draft.template ? (draft.sections ?? []) : []
  // An empty list counts as nothing kept, so a blank draft gets the template's blocks even though
  // its template has not changed.
  const blocks = kept.length ? kept : blocksOf(template, draft.photos?.length ?? 0)
  // New texts go over the old ones, the seller's edits included, while keys they do not name, such
  // as image, stay. A block of an unknown type passes through untouched.
  const sections = blocks.map((block) =>
    isSectionType(block.type) ? { ...block, content: { ...block.content, ...texts[block.type] } } : block,
  )
  return { ...draft, template, sections }
}
