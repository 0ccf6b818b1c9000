/*
 * Decides whether a shop may switch who issues the receipts for Prom's payments, and asks the
 * seller first where sales without a receipt are affected.
 */
import { at } from '@/core/api/contract'
import { ofShop, readOnce } from '@/core/api/requests'
import { askFirst } from '@/core/askFirst'
import { pluralUk } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { isAwaitingReceipt, isPaidAtProm, RECEIPT_DAYS } from '@/orders/order'
import { sumAndOldest } from '@/payments/receipts'

/** Of Prom's own payments. */
export type PromIssuer = 'kordyx' | 'prom'

async function readUnreceipted(shopId: number) {
  const query = { marketplace: 'prom', days: RECEIPT_DAYS, status: 'completed', page: 1, page_size: 200 }
  // The header picks the shop whatever is chosen in the workspace; the filter below checks
  // `shop_id` once more.
  const { items } = await readOnce(at('/api/orders/list', query), { headers: ofShop(shopId) })
  return items.filter((order) => order.shop_id === shopId && isPaidAtProm(order) && isAwaitingReceipt(order))
}
/** Where the server applies the choice to what was sold before, the seller hears how much that is. */
export async function mayChangeIssuer(
  { id, prom_receipts_since }: Pick<ShopRecord, 'id' | 'prom_receipts_since'>,
  chosen: PromIssuer,
): Promise<boolean> {
  // Null passes here as well: only a record that lacks the field altogether goes on to the
  // question.
  if (prom_receipts_since !== undefined) return true
  // A failed read becomes null, not an empty list: zero sales need no question, while an unknown
  // number is still asked about, without figures.
  const sold = await readUnreceipted(id).catch(() => null)
  if (sold?.length === 0) return true
  const sales = sold && `${sold.length} ${pluralUk(sold.length, 'продаж', 'продажі', 'продажів')}`
  const follows =
    chosen === 'prom'
      ? 'Вони зникнуть із «Чекають чек»: спершу видайте їхні чеки.'
      : 'Вони зʼявляться в «Чекають чек»: якщо Prom уже пробив їхні чеки, других не видавайте.'
  return askFirst({
    title: `Вибір змінить і ${sales ?? 'попередні продажі'} без чека`,
    text: sold ? `${sumAndOldest(sold)} ${follows}` : follows,
    verb: 'Змінити',
  })
}
