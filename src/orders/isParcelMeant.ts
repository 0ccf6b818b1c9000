import { askFirst } from '@/core/askFirst'
import { byOrder } from './byOrder'
import type { OrderDetail, OrderRecord } from './order'
import { parcelDoubts } from './parcelDoubts'

type Known = OrderRecord & Partial<OrderDetail>
/** What is impossible is refused anyway. */
const textsOf = (order: Known) => parcelDoubts(order).flatMap(({ about, text }) => (about === 'impossible' ? [] : text))

/** What the user has read of an order's doubts. He isn't asked about it once more. */
const read = byOrder<readonly string[]>()
export const noteRead = (order: Known) => read.set(order.id, textsOf(order))

export async function isParcelMeant(order: Known): Promise<boolean> {
  const unread = textsOf(order).filter((text) => !read.get(order.id)?.includes(text))
  if (unread.length === 0) return true
  const isMeant = await askFirst({
    title: 'Усе одно виписати ТТН?',
    text: unread.join(' '),
    verb: 'Виписати ТТН',
    refusal: 'Не виписувати',
  })
  if (isMeant) noteRead(order)
  return isMeant
}
