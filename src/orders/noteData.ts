import { at } from '@/core/api/contract'
import { lookAtNote, saveNoteOver } from '@/core/api/noteOver'
import { setRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { changeOrder, type OrderId, orderAddress, refreshOrders, rereadOrder } from './orderData'

export const crmNoteKey = (id: OrderId) => `storekeeper-note:${id}`
/** As the typing begins. What somebody else has written meanwhile then shows beside it. */
export async function lookAtCrmNote(id: OrderId, begunFrom: string) {
  const read = async () => (await readOnce(orderAddress(id))).crm_note
  const crm_note = await lookAtNote({ key: crmNoteKey(id), begunFrom, read })
  if (crm_note !== undefined) await setRead(orderAddress(id), (known) => known && { ...known, crm_note })
}
const underWay = new Set<Promise<unknown>>()
/** What the storekeeper reads next holds the notes that are still being saved. */
export const notesSettled = () => Promise.allSettled(underWay)

/** `begunFrom`: the note that the text was typed over. */
export async function saveCrmNote(id: OrderId, note: string, begunFrom: string) {
  const saving = saveNoteOver({
    key: crmNoteKey(id),
    text: note,
    begunFrom,
    read: async () => (await rereadOrder(id)).crm_note,
    save: () => changeOrder(sendJson('PATCH', at('/api/orders/:id/crm-note', { id }), { note })),
  })
  underWay.add(saving)
  try {
    return await saving
  } finally {
    underWay.delete(saving)
  }
}
/** While the page is being left: the request outlives it. */
export async function flushCrmNote(id: OrderId, note: string) {
  await sendJson('PATCH', at('/api/orders/:id/crm-note', { id }), { note }, { keepalive: true })
  refreshOrders()
}
