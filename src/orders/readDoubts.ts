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
/** Taken as he presses: what the card comes to say while his press is on its way, he hasn't read. */
export const readDoubts = (orderId: number): readonly string[] => read.get(orderId) ?? []

const unreadOf = (order: Known, known: readonly string[]) => textsOf(order).filter((text) => !known.includes(text))
export const isMeant = (order: OrderDetail, known: readonly string[]): order is MeantOrder =>
  unreadOf(order, known).length === 0

/** Answers with what he has read by then. Goes on only where he wants the parcel all the same. */
export async function askAboutDoubts(order: OrderDetail, known: readonly string[]): Promise<readonly string[]> {
  const isWanted = await askFirst({
    title: 'Усе одно виписати ТТН?',
    text: unreadOf(order, known).join(' '),
    verb: 'Виписати ТТН',
    refusal: 'Не виписувати',
  })
  if (!isWanted) throw new Declined('ТТН не виписано.')
  noteRead(order)
  return readDoubts(order.id)
}
