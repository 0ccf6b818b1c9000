// The seller's requests. The dropper's own are in page/dropData.ts.
import { refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import { fetchFile, saveBlob } from '@/core/files'
import { safeHref } from '@/core/safeLink'
import { useSuggestions } from '@/ui_kit/useSuggestions'
import type { DropperBalanceRow, DropperLedger, DropperLinkRecord, DropperOrderRecord } from './dropper'
import type { DropperLinkPayload } from './link_form/linkDraft'

const LINKS = '/api/dropper-links'
const ORDERS = '/api/dropper-orders'
/** Links, balances, ledgers, the menu's count and a link's orders all begin so. */
const EVERYTHING = '/api/drop'

async function change<Answer>(method: WriteMethod, address: string, body?: unknown) {
  const answer = await sendJson<Answer>(method, address, body)
  await refreshKeys(EVERYTHING, '/api/master-stock')
  return answer
}
export const rereadDropship = () => rereadKeys(EVERYTHING)

export const useDropperLinks = () => useRead<{ links: DropperLinkRecord[] }>(LINKS)

export type NamedLink = DropperLinkPayload & { name: string; sku_list: readonly string[] }
export const createDropperLink = (link: NamedLink) => change<DropperLinkRecord>('POST', LINKS, link)
export const readDropperLink = async (id: number) =>
  (await readOnce<{ links: DropperLinkRecord[] }>(LINKS)).links.find((link) => link.id === id)
export const saveDropperLink = (id: number, link: NamedLink) => change('PATCH', `${LINKS}/${id}`, link)
export const switchDropperLink = (id: number, is_active: boolean) =>
  change('PATCH', `${LINKS}/${id}/toggle`, { is_active })

/** The link's own orders are not read again: nothing answers there any more. */
export async function deleteDropperLink(id: number) {
  await sendJson('DELETE', `${LINKS}/${id}`)
  await refreshKeys('/api/dropper-', '/api/master-stock')
}

export interface StockSku {
  sku: string
  name: string
}
export interface FoundSku extends StockSku {
  qty: number | null
  image_url: string
}
export const readAllSkus = () => readOnce<{ items: StockSku[]; total: number; truncated: boolean }>(`${LINKS}/all-skus`)
export const useSkuSearch = (text: string) =>
  useSuggestions<FoundSku>(text.trim(), (q) => (q ? `${LINKS}/sku-search?q=${encodeURIComponent(q)}&limit=100` : null))

export const useDropperOrders = (token: string) =>
  useRead<{ orders: DropperOrderRecord[] }>(`/api/drop/${token}/orders`)

export const confirmDropperOrder = (id: number) => change('POST', `${ORDERS}/${id}/confirm`)
export const removeDropperOrder = (id: number) => change('DELETE', `${ORDERS}/${id}`)
export const saveSupplierFault = (id: number, value: boolean) =>
  change('POST', `${ORDERS}/${id}/supplier-fault`, { value })
export const trackDropperParcels = () => change('POST', `${ORDERS}/track`)

export const NO_PRINT_TEXT = 'Не вдалось надрукувати'
export async function readLabelAddress(id: number): Promise<string> {
  const address = safeHref((await readOnce<{ url?: string }>(`${ORDERS}/${id}/print-url`)).url)
  if (!address) throw new Error(NO_PRINT_TEXT)
  return new URL(address, location.href).href
}

export async function createStorekeeperLink(ids: readonly number[]): Promise<string> {
  const { url } = await sendJson<{ url: string }>('POST', `${ORDERS}/pick-link`, { ids })
  return url.startsWith('http') ? url : location.origin + url
}

export const useDropperBalances = () => useRead<{ items: DropperBalanceRow[] }>('/api/dropper-balances')
export const useDropperLedger = (link: number) => useRead<DropperLedger>(`${LINKS}/${link}/ledger`)

export const payDropper = (link: number, payout: { amount: number; note: string; payout_id: number | null }) =>
  change('POST', `${LINKS}/${link}/payout`, payout)
export const adjustDropperBalance = (link: number, adjustment: { amount: number; note: string }) =>
  change('POST', `${LINKS}/${link}/adjust`, adjustment)
export const rejectDropperPayout = (link: number, payout: number) =>
  change('POST', `${LINKS}/${link}/payouts/${payout}/reject`, {})

export async function downloadStatement({ link_id, name }: DropperBalanceRow, month: string) {
  const { blob } = await fetchFile(`${LINKS}/${link_id}/statement.xlsx?month=${month}`)
  saveBlob(blob, `Акт звірки ${name} ${month}.xlsx`)
}
