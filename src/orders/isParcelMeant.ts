import { askFirst, Declined } from '@/core/askFirst'
import { byOrder } from './byOrder'
import type { OrderDetail, OrderRecord } from './order'
import { parcelDoubts } from './parcelDoubts'

type Known = OrderRecord & Partial<OrderDetail>
declare const meant: unique symbol
/** An order whose doubts the user has read. No carrier is asked for a waybill of another one. */
export type MeantOrder = OrderDetail & { readonly [meant]: true }

/** What is impossible is refused anyway. */
const textsOf = (order: Known) => parcelDoubts(order).flatMap(({ about, text }) => (about === 'impossible' ? [] : text))

/** What the user has read of an order's doubts. He isn't asked about it once more. */
const read = byOrder<readonly string[]>()
export const noteRead = (order: Known) => read.set(order.id, textsOf(order))
const unreadOf = (order: Known) => textsOf(order).filter((text) => !read.get(order.id)?.includes(text))

export const isMeant = (order: OrderDetail): order is MeantOrder => unreadOf(order).length === 0

/** Goes on only where the user wants the parcel all the same. */
export async function askAboutDoubts(order: OrderDetail) {
  const isWanted = await askFirst({
    title: 'Усе одно виписати ТТН?',
    text: unreadOf(order).join(' '),
    verb: 'Виписати ТТН',
    refusal: 'Не виписувати',
  })
  if (!isWanted) throw new Declined('ТТН не виписано.')
  noteRead(order)
}
