import type { PickMarks, PickPageRecord } from '../pickList'

export const NO_MARKS: PickMarks = { packed: {}, taken: {} }

export const countMarks = ({ packed, taken }: PickMarks): number =>
  Object.keys(packed).length + Object.keys(taken).length

/** The list as the storekeeper has ticked it, whatever the server knows of that yet. */
export const withMarks = (list: PickPageRecord, { packed, taken }: PickMarks): PickPageRecord => ({
  ...list,
  orders: list.orders.map((order) => ({
    ...order,
    packed: packed[order.id] ?? order.packed,
    items: order.items.map((item) => ({ ...item, taken: taken[item.id] ?? item.taken })),
  })),
})

const unsent = (marks: Record<number, boolean>, sent: Record<number, boolean>) =>
  Object.fromEntries(Object.entries(marks).filter(([id, mark]) => sent[Number(id)] !== mark))
/** What was ticked anew while the others were on their way. */
export const withoutSent = (marks: PickMarks, sent: PickMarks): PickMarks => ({
  packed: unsent(marks.packed, sent.packed),
  taken: unsent(marks.taken, sent.taken),
})

/** What a phone kept may come from an older page. */
export function readMarks(stored: unknown): PickMarks {
  const { packed, taken } = (stored ?? {}) as Partial<PickMarks>
  return { packed: packed ?? {}, taken: taken ?? {} }
}
