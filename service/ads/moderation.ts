/*
 * Judges advertising text by fixed word lists. One table sorts a product into a prohibited or
 * restricted category from its card, the other finds objectionable phrases in a single text. Both
 * tables are compiled once by a shared helper, without the global flag, so the expressions keep no
 * position between calls and can be reused freely.
 */
import type { AdModerationRecord, ModerationIssue } from '@/ads/adProject'
import type { AdProduct } from './adProducts'

/** At the beginning of a word: `\b` knows no Cyrillic. */
const stems = (list: string) => new RegExp(`(?<![\\p{L}\\d])(?:${list})\\p{L}*`, 'iu')

const NO_PROMISES = 'Тексти без обіцянок здоровʼя і результату, без «до і після».'
/**
 * The first matching row wins, so the prohibited rows must stay above the restricted ones: a card
 * that mentions both «сигарет» and «вітамін» comes out as prohibited.
 */
const CATEGORIES = [
  ['prohibited', 'Зброя', stems('ніж складан|пістолет|кастет|електрошокер|набої|арбалет')],
  ['prohibited', 'Тютюн і вейпи', stems('вейп|сигарет|кальян|тютюн')],
  ['prohibited', 'Алкоголь', stems('горілк|віскі|коньяк|самогон')],
  ['prohibited', 'Ліки', stems('антибіотик|рецептурн|знеболювальн')],
  ['prohibited', 'Товари 18+', stems('інтим|еротичн')],
  ['prohibited', 'Репліки брендів', stems('реплік|копія бренд')],
  ['restricted', 'БАДи і вітаміни', stems('вітамін|колаген|дієтична добавка')],
  ['restricted', 'Косметика', stems('сироватк|крем для|маска для')],
  ['restricted', 'Медичні товари', stems('ортопедичн|масажер|тонометр')],
  ['restricted', 'Схуднення', stems('схуднен|жироспалювач')],
] as const

export function productVerdict({ name, category, description }: AdProduct): AdModerationRecord {
  // The fields are tested as one string, so a word in the description alone is enough to classify
  // the product.
  const found = CATEGORIES.find(([, , words]) => words.test(`${name} ${category} ${description}`))
  if (!found) return { verdict: 'allowed', category: '', reason: '', reasons: [] }
  const [verdict, kind] = found
  const reason =
    verdict === 'prohibited' ? `Meta не рекламує категорію «${kind}»` : 'Без обіцянок здоровʼя і результату'
  return { verdict, category: kind, reason, reasons: [reason], text_rules: verdict === 'restricted' ? NO_PROMISES : '' }
}

const PHRASES = [
  ['block', stems('вилікує|лікує|зцілює|позбавить від хвороб'), 'Медичні обіцянки заборонені'],
  ['block', stems('схудн[еи]\\p{L}* на|мінус \\d+ кг'), 'Не можна обіцяти схуднення'],
  [
    'block',
    stems('ваша зайва вага|ваш кіт голодує|ваші борги|ви хворі'),
    'Не звертайтесь до особистих обставин людини',
  ],
  ['block', stems('гарантований результат|100 ?% результат'), 'Не можна гарантувати результат'],
  ['warn', stems('найкращ|найдешевш|№ ?1 в'), 'Таке твердження треба вміти довести'],
  ['warn', stems('тільки сьогодні|останній шанс'), 'Штучна терміновість знижує покази'],
] as const

/** What Meta would object to in one text; `field` says where it stands. */
export const textIssues = (text: string, field: string): ModerationIssue[] =>
  PHRASES.flatMap(([severity, words, reason]) => {
    // Each row reports at most its first match, and the match runs to the end of the word: for
    // «найкращий» the phrase is the whole word, not the stem. Issues come in table order, not in
    // the order of the text.
    const [phrase] = words.exec(text) ?? []
    return phrase ? [{ phrase, reason, field, severity }] : []
  })
