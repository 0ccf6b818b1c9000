// The dropper's requests. The token in the address is his only key: his page sends no header of a session.
import { useEffect } from 'react'
import { at, searchedAt } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { useReadAnew } from '@/core/api/useReadAnew'
import { ChangedMeanwhile, differences, type Fact, readBefore } from '@/core/seen'
import { hasUnsaved } from '@/core/unsaved'
import { useSuggestions } from '@/ui_kit/useSuggestions'
import { formatUahText } from '../dropFormat'
import type { DropOrderRequest, DropPageData } from '../dropper'
import type { DropSender } from '../dropshipContract'
import '../dropshipContract'

export const tokenOf = (path: string) => path.replace(/^\/drop\//, '').replace(/\/$/, '')

const base = (token: string) => at('/api/drop/:token', { token })
/** The catalogue is not among them: it stands still while he orders. */
const changing = (token: string) => [`${base(token)}/orders`, `${base(token)}/balance`]

async function change<Answer>(token: string, write: Promise<Answer>) {
  const answer = await write
  await refreshKeys(...changing(token))
  return answer
}
export const rereadDropRecords = (token: string) => rereadKeys(...changing(token))

export const useDropPage = (token: string) => useRead(base(token), { revalidateOnFocus: false })
/** Whom the dropper pays. The seller may have another account since the last time. */
export const useDropPayee = (token: string) => useReadAnew(base(token), { refreshInterval: 15_000 })
export const reloadDropPage = (token: string) => refreshKeys(base(token))
/** His tab stands open for days, and what it offers may be sold by now. What he has begun to type stands on it as it is. */
export function useFreshDropPage(token: string) {
  useEffect(() => {
    const refresh = () => {
      if (!document.hidden && !hasUnsaved()) void reloadDropPage(token)
    }
    document.addEventListener('visibilitychange', refresh)
    return () => document.removeEventListener('visibilitychange', refresh)
  }, [token])
}
export const useDropOrders = (token: string) => useRead(at('/api/drop/:token/orders', { token }))
export const readDropOrder = async (token: string, id: number) =>
  (await readOnce(at('/api/drop/:token/orders', { token }))).orders.find((order) => order.id === id)
export const useDropBalance = (token: string) => useRead(at('/api/drop/:token/balance', { token }))

/** Links, balances, ledgers, the menu's count and a link's orders all begin so. */
export const DROPSHIP_READS = ['/api/dropper-', '/api/drop/']

/** Fails when a record is no longer what its user has decided by; the screen then shows it as it is. */
export async function checkSeen<T>(facts: readonly Fact<T>[], seen: T, read: Promise<T | undefined>) {
  const now = await readBefore(read)
  const found = now ? differences(facts, seen, now) : []
  if (found.length === 0) return
  await refreshKeys(...DROPSHIP_READS)
  throw new ChangedMeanwhile(found, now)
}

const SHIPS: Fact<DropPageData> = ['Відправляє', ({ ship_mode }) => (ship_mode === 'seller' ? 'постачальник' : 'ви')]
const priceOf = (sku: string): Fact<DropPageData> => [
  `Ваша ціна на ${sku}`,
  ({ items }) => {
    const item = items.find((one) => one.sku === sku)
    return item && (item.price === null ? '' : formatUahText(item.price))
  },
]
/** `seen` is the page by which he has reckoned what he earns: it may have stood open for days. */
export async function placeDropOrder(token: string, seen: DropPageData, order: DropOrderRequest) {
  const skus = 'items' in order ? order.items.map(({ sku }) => sku) : [order.sku]
  await checkSeen([SHIPS, ...skus.map(priceOf)], seen, readOnce(base(token)))
  return change(token, sendJson('POST', at('/api/drop/:token/orders', { token }), order))
}
export const deleteDropperOrder = (token: string, id: number) =>
  change(token, sendJson('DELETE', at('/api/drop/:token/orders/:id', { token, id })))
export const reportDropPayment = (token: string, id: number) =>
  change(token, sendJson('POST', at('/api/drop/:token/orders/:id/paid', { token, id })))
export const requestDropPayout = (token: string, request: { amount: number | null; card: string }) =>
  change(token, sendJson('POST', at('/api/drop/:token/payout-request', { token }), request))

export async function saveDropSender(token: string, sender: DropSender) {
  await sendJson('POST', at('/api/drop/:token/sender', { token }), sender)
  await reloadDropPage(token)
}

export const useNpCities = (token: string, text: string, isOpen: boolean) =>
  useSuggestions(text.trim(), (q) => (isOpen && q.length >= 2 ? at('/api/drop/:token/np-cities', { token, q }) : null))
export const useNpWarehouses = (token: string, city_ref: string, text: string, isOpen: boolean) =>
  useSuggestions(text.trim(), (q) =>
    isOpen && city_ref ? searchedAt('/api/drop/:token/np-warehouses', { token, city_ref, q }) : null,
  )

export const statementAddress = (token: string) => `${base(token)}/statement.xlsx`
export const feedAddress = (token: string, markup: number, plus: number) =>
  `${location.origin}${base(token)}/feed.xml?markup=${markup}${plus ? `&plus=${plus}` : ''}`
