import { keptFor, refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { RenewalTerm } from '../stockContract'
import '../stockContract'
import { changingStock } from '../stockData'

const ENDING = '/api/products/expired-discounts'
/** A renewal in the background is over by then. */
const BACKGROUND_MS = 240_000

export const useExpiringDiscounts = () => useRead(ENDING, keptFor(120))

export async function renewDiscounts(product_ids: number[], term: RenewalTerm) {
  const sent = sendJson('POST', '/api/products/bulk-extend-discount', { product_ids, ...term })
  const renewal = await changingStock(sent)
  if (renewal.background) setTimeout(() => refreshKeys(ENDING), BACKGROUND_MS)
  return renewal
}
