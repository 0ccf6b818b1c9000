import { at } from '@/core/api/contract'
import { readNow } from '@/core/api/freshReads'
import { ifThere } from '@/core/api/ifThere'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { ofShop, readOnce, sendJson } from '@/core/api/requests'
import { recordAt } from '@/core/api/sharedRecord'
import { useFeed } from '@/core/api/useFeed'
import type { Note } from '@/core/api/useSavedNote'
import type { Sort } from '@/ui_kit/sorting'
import type { BulkChannel } from './crmContract'
import './crmContract'
import type { CustomerDetail, CustomerRecord, Lifecycle } from './customer'

export const CUSTOMERS_A_PAGE = 50

export interface CustomerFilters {
  q: string
  isRepeatOnly: boolean
  marketplace: string
  lifecycle: Lifecycle | null
  presetTag: string | null
}

const filterFields = ({ q, isRepeatOnly, marketplace, lifecycle, presetTag }: CustomerFilters) => ({
  q,
  repeat_only: isRepeatOnly,
  marketplace: marketplace !== 'all' && marketplace,
  lifecycle,
  preset_tag: presetTag,
})

export function useCustomerList(filters: CustomerFilters, sort: Sort, page: number) {
  const paging = { limit: CUSTOMERS_A_PAGE, offset: (page - 1) * CUSTOMERS_A_PAGE }
  return useFeed(at('/api/customers', { sort: sort.key, order: sort.direction, ...paging, ...filterFields(filters) }))
}
export const customersExportAddress = (filters: CustomerFilters) => at('/api/export/customers', filterFields(filters))

export const useCustomerSummary = () => useRead('/api/customers/stats/summary')
/** `null` waits. */
export const useCustomer = (id: number | null) => useRead(id === null ? null : at('/api/customers/:id', { id }))

export const customerTags = (id: number) =>
  recordAt(at('/api/customers/:id', { id }), ({ tags }) => ({ tags: tags ?? [] }), '/api/customers?')

export const readTimeline = (id: number, before?: string | null) =>
  readOnce(at('/api/customers/:id/timeline', { id, limit: 50, before }))

let lastSave: Promise<unknown> = Promise.resolve()

/**
 * Notes and tags are saved whole, so each save waits for the one before it: an older text never lands last. Only
 * `isLast` goes at once: a page that closes hears no earlier answer.
 */
export function saveCustomer(
  id: number,
  change: { notes: string } | { tags: string[] },
  isLast = false,
): Promise<void> {
  const address = at('/api/customers/:id', { id })
  const send = async () => {
    const answer = await sendJson('PATCH', address, change, { keepalive: true })
    await setRead(address, (known) => known && { ...known, ...change, ...answer })
    void refreshKeys('/api/customers?')
  }
  const saving = isLast ? send() : lastSave.then(send)
  lastSave = saving.catch(() => {})
  return saving
}

const NOTE_KEY = 'buyer-notes:'
export const customerNote = ({ id, name }: Pick<CustomerDetail, 'id' | 'name'>): Note => ({
  key: `${NOTE_KEY}${id}`,
  read: async () => ({ text: (await readNow(at('/api/customers/:id', { id }))).notes ?? '' }),
  send: (notes, isLast) => saveCustomer(id, { notes }, isLast),
  title: 'Замітку не збережено',
  where: `Відкрийте замітки покупця ${name} ще раз: текст чекає там.`,
})
export const customerNoteAt = (key: string) =>
  key.startsWith(NOTE_KEY) ? customerNote({ id: Number(key.slice(NOTE_KEY.length)), name: '' }) : undefined

/** As they are now, without those who have gone meanwhile: one order's corrected phone would stop a whole mailing. */
export async function readCustomers(buyers: readonly CustomerRecord[]): Promise<CustomerRecord[]> {
  return (await Promise.all(buyers.map(({ id }) => ifThere(readNow(at('/api/customers/:id', { id })))))).flat()
}

/** The server takes the SMS service of the ФОП that the request names. */
export const sendBulkMessages = (channel: BulkChannel, messages: { phone: string; text: string }[], shopId?: number) =>
  sendJson('POST', '/api/sms/bulk-send', { channel, messages }, { headers: ofShop(shopId) }).finally(
    // Also after a lost answer: the list may tell who has got it.
    () => void refreshKeys('/api/customers?'),
  )
