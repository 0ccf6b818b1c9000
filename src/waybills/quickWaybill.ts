import { Declined } from '@/core/askFirst'
import { showToast } from '@/core/events'
import type { OrderRecord } from '@/orders/order'
import type { SeenOrder } from '@/orders/seenOrder'
import { sendingProblem } from './form/sendingProblem'
import { makeOneWaybill, type WaybillHearer } from './oneWaybill'
import { awaitRzdNumber, isRzdNumberAwaited } from './rzdData'
import { type MadeWaybill, requestQuickNpWaybill } from './waybillData'
import type { QuickChoice, QuickWaybill } from './waybillsContract'

/** So long stays the notice that the marketplace does not know the number yet. */
const NOTICE_MS = 45_000

export const notPushedText = ({ push_error }: QuickWaybill) =>
  `⚠ ТТН створено, але не надіслано на маркетплейс: ${push_error}`

export function tellNotPushed(made: QuickWaybill | null) {
  if (made?.push_error && !made.pushed_to_marketplace)
    showToast({ ok: false, title: `ТТН ${made.ttn ?? ''}`, text: notPushedText(made), ms: NOTICE_MS })
}

/**
 * A Nova Poshta waybill by the settings of the order's ФОП, in one request. Null: the order has its waybill already.
 * Fails with words for the seller.
 */
export async function makeQuickWaybill(
  order: SeenOrder & Pick<OrderRecord, 'marketplace'>,
  choice: QuickChoice = {},
  hearer?: WaybillHearer,
): Promise<MadeWaybill | null> {
  // A second request could make a second parcel.
  if (isRzdNumberAwaited(order.id)) throw new Error('Розетка вже прийняла заявку, номер ТТН готується')
  try {
    const made = await makeOneWaybill(order, (meant) => requestQuickNpWaybill(meant, choice), { hearer })
    if (made?.rozetka_delivery && !made.ttn) awaitRzdNumber(order.id, made.note)
    return made
  } catch (problem) {
    throw problem instanceof Declined ? problem : new Error(sendingProblem(problem))
  }
}
