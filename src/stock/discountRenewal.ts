import { readNow } from '@/core/api/freshReads'
import { refreshKeys } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { Question } from '@/core/askFirst'
import { pluralUk } from '@/core/format'
import { readBefore } from '@/core/seen'
import type { DiscountRenewal } from './stock'
import type { RenewalTerm } from './stockContract'
import './stockContract'

/** A renewal in the background is over by then. */
const BACKGROUND_MS = 240_000
/** The cards that the server is still busy with, and until when. */
const underWay = new Map<number, number>()

/** Every card was refused. */
export const isNothingRenewed = ({ extended, queued, failed }: DiscountRenewal) =>
  (extended ?? queued) === 0 && failed.length > 0

/** Later the goods cost the same only card by card. Who has picked a day in a calendar has chosen it already. */
export const termQuestion = (term: RenewalTerm, count: number): Question | null =>
  'extend_days' in term
    ? {
        title: `Продовжити знижки на ${count} ${pluralUk(count, 'товарі', 'товарах', 'товарах')} на ${term.extend_days} днів?`,
        text: 'Ціни зі знижкою діятимуть на Prom в усіх ФОПів, разом з різновидами.',
        verb: 'Продовжити',
      }
    : null

/** "Помилок: 2 — Prom: майданчик не прийняв ціну" */
export const failuresText = ({ failed }: Pick<DiscountRenewal, 'failed'>) =>
  [`Помилок: ${failed.length}`, reasonsOf(failed)].filter(Boolean).join(' — ')
export const reasonsOf = (failed: DiscountRenewal['failed']) =>
  [...new Set(failed.map(({ error }) => error))].filter(Boolean).join('; ')

/**
 * `goods`: the cards of each article. Days are added only to discounts that are still ending: not to those that a colleague
 * has renewed since the list was read, nor to those that the server hasn't come to yet.
 */
export async function sendRenewal(goods: readonly number[][], term: RenewalTerm): Promise<DiscountRenewal> {
  let asked = goods.flat()
  if ('extend_days' in term) {
    const isFree = (id: number) => (underWay.get(id) ?? 0) <= Date.now()
    if (!asked.some(isFree)) throw new Error('Ці знижки вже продовжуємо у фоні — зачекайте 3–5 хвилин')
    const { product_ids } = await readBefore(readNow('/api/products/expired-discounts'))
    const ending = goods.filter((cards) => cards.some((id) => product_ids.includes(id)))
    asked = ending.flat().filter(isFree)
    if (asked.length === 0) throw new Error('Ці знижки тим часом уже продовжено')
  }
  const renewal = await sendJson('POST', '/api/products/bulk-extend-discount', { product_ids: asked, ...term })
  if (renewal.background) {
    for (const id of asked) underWay.set(id, Date.now() + BACKGROUND_MS)
    const shownIn = ['/api/master-stock', '/api/products/decision', '/api/products/expired-discounts']
    setTimeout(() => refreshKeys(...shownIn), BACKGROUND_MS)
  }
  return renewal
}
