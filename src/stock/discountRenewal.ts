import { refreshKeys } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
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

/** "Помилок: 2 — Prom: майданчик не прийняв ціну" */
export const failuresText = ({ failed }: Pick<DiscountRenewal, 'failed'>) =>
  [`Помилок: ${failed.length}`, reasonsOf(failed)].filter(Boolean).join(' — ')
export const reasonsOf = (failed: DiscountRenewal['failed']) =>
  [...new Set(failed.map(({ error }) => error))].filter(Boolean).join('; ')

/** Until the server has come to them, the discounts go on reading as ending: a second press adds no more days to those. */
export async function sendRenewal(product_ids: number[], term: RenewalTerm): Promise<DiscountRenewal> {
  const isFree = (id: number) => (underWay.get(id) ?? 0) <= Date.now()
  const asked = 'extend_days' in term ? product_ids.filter(isFree) : product_ids
  if (asked.length === 0) throw new Error('Ці знижки вже продовжуємо у фоні — зачекайте 3–5 хвилин')
  const renewal = await sendJson('POST', '/api/products/bulk-extend-discount', { product_ids: asked, ...term })
  if (renewal.background) {
    for (const id of asked) underWay.set(id, Date.now() + BACKGROUND_MS)
    const shownIn = ['/api/master-stock', '/api/products/decision', '/api/products/expired-discounts']
    setTimeout(() => refreshKeys(...shownIn), BACKGROUND_MS)
  }
  return renewal
}
