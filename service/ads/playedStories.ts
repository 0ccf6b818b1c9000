/*
 * Builds what a motion video says from the product card and the brief, by fixed rules. Research
 * cuts the card into facts and sifts them through `textIssues`; the prefilled brief takes its
 * proofs from the facts that pass. `anglesFor` turns a brief into three timed scripts, and
 * `storyOf` makes the seller's angle, or else the first of these, the concept and the script. No
 * state is kept between calls.
 */
import type {
  BriefState,
  MotionAngle,
  MotionBrief,
  MotionBriefOptions,
  MotionResearch,
  MotionResult,
} from '@/ads/generation'
import { shownSum } from '../core/money'
import type { AdProduct } from './adProducts'
import { shortened, shortName } from './adTexts'
import { textIssues } from './moderation'

const TEMPLATE_LABELS = {
  auto: 'Авто',
  story: 'Історія',
  dream: 'Мрія',
  pov: 'POV',
  before_after: 'До і після',
  price_shock: 'Шок-ціна',
  three_reasons: 'Три причини',
  versus: 'Порівняння',
  studio: 'Студія',
  live: 'Живе відео',
  kit: 'Моушн під товар',
}
/**
 * Every template is listed, with a flag for whether it fits the product; callers do their own
 * filtering.
 */
export const templatesFor = ({ old_price }: AdProduct) =>
  Object.entries(TEMPLATE_LABELS).map(([key, label]) => ({
    key,
    label,
    available: key !== 'price_shock' || old_price !== null,
  }))

/** Facts come from the card alone: nothing is looked up outside. */
export function researchOf(product: AdProduct): MotionResearch {
  // Tags turn into spaces so that words on either side of one don't run together. A full stop ends
  // a sentence only before whitespace, which keeps «1.5 кг» whole. The limit of four counts empty
  // pieces too, as they are dropped only later.
  const sentences = product.description
    .replace(/<[^>]*>/g, ' ')
    .split(/[.!]\s|\n/)
    .slice(0, 4)
  // The name is split at a comma followed by whitespace, so «Лампа, 1,5 м» gives «Лампа» and «1,5
  // м». Pieces of one or two characters are dropped after trimming.
  const facts = [
    ...product.name.split(/,\s/).map((text) => ({ text, ref: 'name' })),
    ...sentences.map((text) => ({ text, ref: 'description' })),
  ]
    .map(({ text, ref }) => ({ feature_uk: shortened(text.trim(), 100), tier: 'T0', ref }))
    .filter(({ feature_uk }) => feature_uk.length > 2)
  // Any issue rejects a fact, a mere warning included, and the first one supplies the reason. The
  // empty string means no objection, so each fact ends up in exactly one of `used` and `rejected`.
  const objectionTo = (text: string) => textIssues(text, '')[0]?.reason ?? ''
  return {
    mode: 'offline',
    sources: [],
    used: facts.filter(({ feature_uk }) => !objectionTo(feature_uk)),
    rejected: facts
      .map(({ feature_uk }) => ({ feature_uk, reason: objectionTo(feature_uk) }))
      .filter(({ reason }) => reason),
    avoid: ['Гарантій і строків, яких немає в картці', 'Порівнянь з іншими брендами'],
    questions: product.description ? [] : ['У картці немає опису — з ним у ролику буде більше фактів'],
  }
}

export function prefillBrief(product: AdProduct): BriefState {
  const name = shortName(product)
  const facts = (researchOf(product).used ?? []).map(({ feature_uk }) => feature_uk)
  const isReduced = product.old_price !== null
  // `facts` may hold fewer than two entries, or none; the proof of a benefit is then undefined.
  const options: MotionBriefOptions = {
    buyer: [
      { label: 'Людина, яка цінує зручність', address: 'ви' },
      { label: 'Шукає подарунок близьким', address: 'ви' },
      { label: 'Студент, який рахує гроші', address: 'ти' },
    ],
    situation: ['Щодня вдома', 'У дорозі чи на роботі', 'Перед святом, коли часу обмаль'],
    pain: ['Стара річ підводить у найгірший момент', 'Довго шукати те, що справді підходить'],
    benefit: [
      { text: `${name} спрощує кожен день`, proof: facts[0] },
      { text: `Усе потрібне за ${shownSum(product.price)}`, proof: facts[1] },
    ],
    proof: facts.map((text) => ({ text })),
    offer: [
      { key: 'price', label: 'Ціна', detail: shownSum(product.price), available: true },
      { key: 'discount', label: 'Знижка', available: isReduced, why: 'У картці немає старої ціни' },
      { key: 'cod', label: 'Оплата при отриманні', available: true },
    ],
    mood: [
      { key: 'warm', label: 'Теплий' },
      { key: 'energetic', label: 'Енергійний' },
      { key: 'calm', label: 'Спокійний' },
    ],
    format: templatesFor(product).filter(({ key }) => key !== 'kit' && key !== 'live'),
  }
  // The buyer, situation, pain and benefit are the first entries of their option lists, so
  // reordering those lists changes the default brief. The offer is `discount` only if the card has
  // an old price, which is also the condition for that option being available.
  const brief: MotionBrief = {
    buyer: options.buyer[0]?.label ?? '',
    address: 'ви',
    situation: options.situation[0] ?? '',
    pain: options.pain[0] ?? '',
    benefit: options.benefit[0]?.text ?? '',
    proof: facts[0] ?? '',
    offer: isReduced ? 'discount' : 'price',
    mood: 'warm',
    format: 'auto',
    must_say: '',
    must_avoid: '',
    brand_ok: false,
    ai_suggested: ['buyer', 'situation', 'pain', 'benefit', 'proof', 'mood'],
  }
  // This is only a suggestion shown beside the brief, whose own `format` stays `auto`.
  const format_recommended = isReduced
    ? { label: TEMPLATE_LABELS.price_shock, reason: 'у товару справжня знижка' }
    : { label: TEMPLATE_LABELS.story, reason: 'вигоду найкраще видно в сцені з життя' }
  return { brief, options, format_recommended, angles: [], angle_id: null }
}

function offerLine({ price, old_price }: AdProduct, offer?: string) {
  if (offer === 'cod') return 'Оплата при отриманні'
  // With a price of 500 and an old price of 700 both sums are named unless the offer is `price`. A
  // `discount` offer without an old price falls back to the plain price.
  return old_price && offer !== 'price'
    ? `${shownSum(price)} замість ${shownSum(old_price)}`
    : `Ціна — ${shownSum(price)}`
}

/** One approach of each kind; each kind has a second wording for when the first is excluded. */
export function anglesFor(product: AdProduct, brief: Partial<MotionBrief>, exclude: readonly string[]): MotionAngle[] {
  const name = shortName(product)
  // `||` and not `??`: brief fields left blank arrive as empty strings and must fall back as well.
  const pain = brief.pain || 'Звична річ знову підвела'
  const imagine = brief.address === 'ти' ? 'Уяви' : 'Уявіть'
  const kinds = [
    ['pain', 'Біль', 'story', pain, [`${name} замість щоденних незручностей`, 'Востаннє, коли це дратувало']],
    [
      'desire',
      'Бажання',
      'dream',
      `${imagine}: ${(brief.situation || 'усе під рукою').toLowerCase()}`,
      [`День, у якому є ${name}`, 'Маленька радість щодня'],
    ],
    [
      'objection',
      'Сумнів',
      'three_reasons',
      'А воно того варте?',
      [`За що тут ${shownSum(product.price)}`, 'Чесна відповідь скептику'],
    ],
  ] as const
  // With `auto`, or a format that is no template key, nothing is chosen and each kind keeps the
  // label of its own template.
  const chosen = templatesFor(product).find(({ key }) => key === brief.format && key !== 'auto')
  return kinds.map(([kind, kind_label, template, hook_screen, titles]) => {
    // If both wordings are excluded the first is used again, so there is one angle of each kind
    // whatever `exclude` holds.
    const title = titles.find((one) => !exclude.includes(one)) ?? titles[0]
    const lines = [hook_screen, brief.benefit || name, brief.proof, brief.must_say, offerLine(product, brief.offer)]
    // Blank lines are dropped before the beats are numbered, so the timing has no gaps: three
    // remaining lines run 0–4, 4–8 and 8–12 seconds, all five end at 20.
    const beats = lines
      .flatMap((text) => text || [])
      .map((text, place) => ({ t: `${place * 4}–${place * 4 + 4} с`, text }))
    // The id is made of kind and title, so the same wording gets the same id on every call.
    return {
      id: `${kind}: ${title}`,
      kind,
      kind_label,
      title,
      hook_screen,
      beats,
      template_label: chosen?.label ?? TEMPLATE_LABELS[template],
    }
  })
}

const FEELINGS = { pain: 'полегшення', desire: 'хочу так само', objection: 'тепер зрозуміло, за що плачу' }

/** The idea and the script of one video: by the seller's approach, else by the first of the three. */
export function storyOf(product: AdProduct, brief: Partial<MotionBrief>, chosen?: MotionAngle): MotionResult {
  const proposed = anglesFor(product, brief, [])
  // The seller's angle takes the place of the proposed one of its kind and moves to the front, so
  // the list still has three entries.
  const angles = chosen ? [chosen, ...proposed.filter(({ kind }) => kind !== chosen.kind)] : proposed
  const [angle] = angles
  // The scores express nothing but the place in the list: 52, 46 and 40 for three angles.
  return {
    concept: angle && {
      id: angle.id,
      big_idea: angle.title,
      hook_screen: angle.hook_screen,
      emotional_core: FEELINGS[angle.kind],
    },
    concepts: angles.map(({ id, title }, place) => ({ id, big_idea: title, scores: { total: 52 - place * 6 } })),
    script: { lines: angle?.beats.map(({ text }) => text) ?? [] },
    brief: researchOf(product),
  }
}
