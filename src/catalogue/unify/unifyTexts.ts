/*
 * Wording for the work that gives Prom cards the site's article: tier names, filter tabs, the
 * question asked before numbering and the reports shown afterwards. Nothing here keeps state or
 * sends anything; useUnifying picks a report once its request has resolved and passes the result
 * in.
 */
import { formatNumber } from '@/core/format'
import type { UnifyResult, UnifyTier } from '../skuUnify'

export const UNIFY_TIERS: Record<UnifyTier, string> = { sure: 'Впевнено', likely: 'Ймовірно', check: 'Перевірити' }
export const TIER_FILTERS = [
  ['all', 'Усі'],
  ['sure', 'Впевнені'],
  ['likely', 'Ймовірні'],
  ['check', 'Перевірити'],
] as const

/**
 * An absent count is formatted as 0.
 */
export const count = (value: number | undefined) => formatNumber(value ?? 0, 0)

export const unifySubtitle = (site: string | undefined) =>
  `Картки Prom отримують артикул ${site ? `сайту (${site})` : 'сайту'} — один залишок і одне списання для Prom, Розетки й сайту`

/**
 * The blank lines between the parts are plain newlines, as confirm shows text without markup.
 */
export const NUMBERS_QUESTION = [
  'Картки Prom без артикулу й без надійної пари отримають артикул = номер картки Prom.',
  'Це дасть складу облік і списання для них. Пізніше можна звести з сайтом — артикул зміниться.',
  'Продовжити?',
].join('\n\n')

/**
 * Both an absent count and 0 leave this part out, so the report then speaks of Prom alone.
 */
const ofRozetka = ({ rozetka }: UnifyResult) => (rozetka ? `, Розетки: ${count(rozetka)}` : '')

export const confirmedText = (result: UnifyResult) =>
  `Зведено карток Prom: ${count(result.linked)}${ofRozetka(result)}. Тепер у них артикул сайту — склад списує їх разом.`

export const numberedText = (result: UnifyResult) =>
  `Артикул = номер картки Prom: ${count(result.linked)} карток${ofRozetka(result)}`

/**
 * With 0 skipped the text ends after the card count; with 120 rows and 3 skipped it goes on to
 * tell that 3 were left out and why.
 */
export function fileText(shopName: string, { rows, skipped }: { rows: number; skipped: number }) {
  const saved = `Файл для «${shopName}»: ${count(rows)} карток`
  if (!skipped) return saved
  return `${saved}. Пропущено ${count(skipped)} — артикул довший за 25 символів або з символами, яких Prom не приймає`
}
