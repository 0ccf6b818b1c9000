import { refreshKeys, setRead, useKnown, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { Sort } from '@/ui_kit/sorting'
import type { CustomerDetail, CustomerList, CustomerStatsSummary, Lifecycle } from './customer'
import type { TimelinePage } from './timeline'

export const CUSTOMERS_A_PAGE = 50

export interface CustomerFilters {
  q: string
  isRepeatOnly: boolean
  marketplace: string
  lifecycle: Lifecycle | null
  presetTag: string | null
}

const queryOf = (fields: Record<string, string | false | null>) =>
  Object.entries(fields)
    .flatMap(([name, value]) => (value ? `${name}=${encodeURIComponent(value)}` : []))
    .join('&')

const filterFields = ({ q, isRepeatOnly, marketplace, lifecycle, presetTag }: CustomerFilters) => ({
  q,
  repeat_only: isRepeatOnly && 'true',
  marketplace: marketplace !== 'all' && marketplace,
  lifecycle,
  preset_tag: presetTag,
})

export function useCustomerList(filters: CustomerFilters, sort: Sort, page: number) {
  const paging = { limit: String(CUSTOMERS_A_PAGE), offset: String((page - 1) * CUSTOMERS_A_PAGE) }
  const query = queryOf({ sort: sort.key, order: sort.direction, ...paging, ...filterFields(filters) })
  const address = `/api/customers?${query}`
  const { data, error, mutate } = useRead<Partial<CustomerList>>(address, { keepPreviousData: true })
  const own = useKnown<Partial<CustomerList>>(address)
  // The rows of the last filter stay while the answer is awaited, but not once it has failed.
  return { data: error ? own : data, error, mutate, isStale: own === undefined }
}
export const customersExportAddress = (filters: CustomerFilters) =>
  `/api/export/customers?${queryOf(filterFields(filters))}`

export const useCustomerSummary = () => useRead<CustomerStatsSummary>('/api/customers/stats/summary')
export const useCustomer = (id: number) => useRead<CustomerDetail>(`/api/customers/${id}`)

export const readTimeline = (id: number, before?: string | null) =>
  readOnce<TimelinePage>(`/api/customers/${id}/timeline?${queryOf({ limit: '50', before: before ?? null })}`)

let lastSave: Promise<unknown> = Promise.resolve()

/** Notes and tags are saved whole, so each save waits for the one before it: an older text never lands last. */
export function saveCustomer(id: number, change: { notes: string } | { tags: string[] }): Promise<void> {
  const address = `/api/customers/${id}`
  const saving = lastSave.then(async () => {
    const answer = await sendJson<Partial<CustomerDetail>>('PATCH', address, change, { keepalive: true })
    await setRead<CustomerDetail>(address, (known) => known && { ...known, ...change, ...answer })
    void refreshKeys('/api/customers?')
  })
  lastSave = saving.catch(() => {})
  return saving
}

export type BulkChannel = 'sms' | 'viber_sms'
export const sendBulkMessages = (channel: BulkChannel, messages: { phone: string; text: string }[]) =>
  sendJson<{ sent?: number; failed?: number } | null>('POST', '/api/sms/bulk-send', { channel, messages })
