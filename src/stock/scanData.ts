import { at } from '@/core/api/contract'
import { ApiError } from '@/core/api/failures'
import { readOnce, sendJson } from '@/core/api/requests'
import { showToast } from '@/core/events'
import { canSeeCosts } from '@/core/rights'
import { latinKeys } from '@/ui_kit/latinKeys'
import type { Announced } from './announced'
import { askForDates } from './batchData'
import { isName } from './intake'
import './stockContract'
import { changingStock } from './stockData'

async function askFor(code: string) {
  const answer = await readOnce(at('/api/scan/resolve', { code }), { mayBeNull: true })
  if (typeof answer?.found !== 'boolean') throw new ApiError(200, 'Сервер відповів незрозуміло', answer)
  // Whoever may not see costs gets none, whatever the server tells.
  return answer.found && !canSeeCosts() ? { ...answer, cost: undefined } : answer
}
export async function resolveCode(code: string) {
  const answer = await askFor(code)
  const latin = latinKeys(code)
  return answer.found || latin === code ? answer : askFor(latin)
}

/** Of goods by their barcode. What names nothing in stock stays as it was typed: it may be new. */
export const articleOf = (text: string) =>
  resolveCode(text).then(
    ({ sku }) => sku ?? text,
    () => text,
  )

/** Remembered as a code, a name would mean these goods alone from then on. */
export async function linkCode(code: string, sku: string) {
  if (!isName(code)) await sendJson('POST', '/api/scan/link', { code, sku })
}

type Taken = { sku: string; qty: number; unit_cost?: number }
export async function takeIntoStock(items: Taken[], announced: Pick<Announced, 'besides' | 'takeOff'>) {
  const others = announced.besides(items)
  if (others.length > 0) await changingStock(sendJson('POST', '/api/scan/intake', { items: others }))
  const { hasFailed } = await announced.takeOff()
  // The dialog goes at once, and the rows may lie on another page.
  if (!hasFailed)
    showToast({ ok: true, title: `Прийнято на склад: ${items.reduce((sum, { qty }) => sum + qty, 0)} шт` })
  void askForDates(items.map(({ sku }) => sku))
}
