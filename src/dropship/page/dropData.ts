// The dropper's requests. The token in the address is his only key: his page sends no header of a session.
import { refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { sendJson, type WriteMethod } from '@/core/api/requests'
import { useSuggestions } from '@/ui_kit/useSuggestions'
import type { DropOrderRequest, DropPageData, DropperBalanceRecord, DropperOrderRecord } from '../dropper'

export const tokenOf = (path: string) => path.replace(/^\/drop\//, '').replace(/\/$/, '')

const base = (token: string) => `/api/drop/${token}`
/** The catalogue is not among them: it stands still while he orders. */
const changing = (token: string) => [`${base(token)}/orders`, `${base(token)}/balance`]

async function dropFetchJson<Answer>(token: string, method: WriteMethod, path: string, body?: unknown) {
  const answer = await sendJson<Answer>(method, base(token) + path, body)
  await refreshKeys(...changing(token))
  return answer
}
export const rereadDropRecords = (token: string) => rereadKeys(...changing(token))

export const useDropPage = (token: string) => useRead<DropPageData>(base(token), { revalidateOnFocus: false })
/** Whom the dropper pays; each `opening` of a payment box asks anew, since the seller may have another account by now. */
export const useDropPayee = (token: string, opening: number) =>
  useRead<DropPageData>(`${base(token)}#payee-${opening}`, { refreshInterval: 15_000 })
export const reloadDropPage = (token: string) => refreshKeys(base(token))
export const useDropOrders = (token: string) => useRead<{ orders?: DropperOrderRecord[] }>(`${base(token)}/orders`)
export const useDropBalance = (token: string) => useRead<DropperBalanceRecord>(`${base(token)}/balance`)

export const placeDropOrder = (token: string, order: DropOrderRequest) =>
  dropFetchJson<DropperOrderRecord>(token, 'POST', '/orders', order)
export const deleteDropperOrder = (token: string, id: number) => dropFetchJson(token, 'DELETE', `/orders/${id}`)
export const reportDropPayment = (token: string, id: number) =>
  dropFetchJson<DropperOrderRecord>(token, 'POST', `/orders/${id}/paid`)
export const requestDropPayout = (token: string, request: { amount: number | null; card: string }) =>
  dropFetchJson(token, 'POST', '/payout-request', request)

interface Sender {
  np_api_key: string
  sender_city_ref: string
  sender_warehouse_ref: string
}
export async function saveDropSender(token: string, sender: Sender) {
  await sendJson('POST', `${base(token)}/sender`, sender)
  await reloadDropPage(token)
}

export interface NpEntry {
  ref: string
  name: string
}
export const useNpCities = (token: string, text: string, isOpen: boolean) =>
  useSuggestions<NpEntry>(text.trim(), (q) =>
    isOpen && q.length >= 2 ? `${base(token)}/np-cities?${new URLSearchParams({ q })}` : null,
  )
export const useNpWarehouses = (token: string, city_ref: string, text: string, isOpen: boolean) =>
  useSuggestions<NpEntry>(text.trim(), (q) =>
    isOpen && city_ref ? `${base(token)}/np-warehouses?${new URLSearchParams({ city_ref, q })}` : null,
  )

export const statementAddress = (token: string) => `${base(token)}/statement.xlsx`
export const feedAddress = (token: string, markup: number, plus: number) =>
  `${location.origin}${base(token)}/feed.xml?markup=${markup}${plus ? `&plus=${plus}` : ''}`
