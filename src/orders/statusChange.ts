import { CARRIERS, type CarrierKey } from '@/core/vocab/carriers'
import type { StatusCode } from '@/core/vocab/orderStatuses'
import { demandOf, type StatusChange, type StatusDemand, typedTtn } from './order'

/** What is typed and chosen in the editor. */
export interface StatusDraft {
  status: string
  reason: string
  comment: string
  ttn: string
  duplicateId: string
}

/** Where the channel wants to know a number beside the status: its field. The buyer is to get the parcel by this carrier. */
export const demandedNumbers = (carrier: CarrierKey | 'other') =>
  ({
    ttn: {
      name: 'ttn',
      label: `Номер ТТН (${CARRIERS[carrier === 'other' ? 'nova_poshta' : carrier].label})`,
      hint: "Прив'яже ТТН до замовлення Епіцентру і переведе в «Відправлено».",
      placeholder: carrier === 'other' || carrier === 'nova_poshta' ? 'напр. 20451234567890' : '',
      // Meest's numbers begin with letters, which a phone's keyboard of digits lacks.
      inputMode: 'text',
      read: (text: string) => text,
    },
    duplicate: {
      name: 'duplicateId',
      label: 'ID замовлення-дубля на Rozetka',
      hint: 'Rozetka вимагає вказати яке саме замовлення є оригіналом (для причини «дубль»).',
      placeholder: 'напр. 896679533',
      inputMode: 'numeric',
      read: (text: string) => text.replace(/\D/g, ''),
    },
  }) as const

/** "__custom__" stands for a reason that Prom would have to be told in words. */
const isReason = (reason: string) => reason !== '' && reason !== '__custom__'

export function isReady(demand: StatusDemand | null, { reason, ttn, duplicateId }: StatusDraft): boolean {
  switch (demand) {
    case 'reason':
      return isReason(reason)
    case 'ttn':
      return ttn.trim() !== ''
    case 'duplicate':
      return duplicateId.trim() !== ''
    case null:
      return true
  }
}

/** The request for this draft; nothing when the order has that status already. */
export function statusChange(marketplace: string, current: StatusCode, draft: StatusDraft): StatusChange | null {
  const { status } = draft
  if (!status || status === String(current ?? '')) return null
  const demand = demandOf(marketplace, status)
  const seller_comment = draft.comment.trim()
  return {
    status,
    ...(demand === 'reason' && { reason: draft.reason }),
    ...(demand === 'ttn' && { ttn: typedTtn(draft.ttn) }),
    ...(demand === 'duplicate' && { duplicate_order_id: draft.duplicateId.trim() }),
    ...(seller_comment && { seller_comment }),
  }
}
