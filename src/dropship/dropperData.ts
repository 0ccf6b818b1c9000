// The seller's requests. The dropper's own are in page/dropData.ts.
import { useEffect, useRef } from 'react'
import { at } from '@/core/api/contract'
import { errorText } from '@/core/api/failures'
import { rereadKeys, unlessStored } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { fetchFile, saveBlob } from '@/core/files'
import { dotted } from '@/core/format'
import { having } from '@/core/merged'
import { safeHref } from '@/core/safeLink'
import type { Fact } from '@/core/seen'
import { useSuggestions } from '@/ui_kit/useSuggestions'
import { formatUahText } from './dropFormat'
import { type DropperBalanceRow, type DropperLinkRecord, type DropperOrderRecord, isRequested } from './dropper'
import type { NamedLink } from './dropshipContract'
import { checkSeen, DROPSHIP_READS, readDropOrder } from './page/dropData'
import './dropshipContract'

const LINKS = '/api/dropper-links'

async function change<Answer>(write: Promise<Answer>) {
  const answer = await write
  await refreshKeys(...DROPSHIP_READS, '/api/master-stock')
  return answer
}
export const rereadDropship = () => rereadKeys(...DROPSHIP_READS)

export const useDropperLinks = () => useRead(LINKS)
/** The menu polls what waits for the seller; the lists don't, and are read again when that changes. */
export function useNewDropperOrders() {
  const pending = useRead('/api/dropper-orders/pending-count').data?.pending
  const latest = useRef(pending)
  useEffect(() => {
    const isNews = latest.current !== undefined && latest.current !== pending
    latest.current = pending
    if (isNews) void refreshKeys(...DROPSHIP_READS)
  }, [pending])
}

export const createDropperLink = (link: NamedLink) => change(sendJson('POST', LINKS, link))
export const readDropperLink = async (id: number) => (await readOnce(LINKS)).links.find((link) => link.id === id)
export const saveDropperLink = (id: number, link: NamedLink) =>
  change(sendJson('PATCH', at('/api/dropper-links/:id', { id }), link))
export const switchDropperLink = (id: number, is_active: boolean) =>
  change(sendJson('PATCH', at('/api/dropper-links/:id/toggle', { id }), { is_active }))

const ORDERED: readonly Fact<DropperLinkRecord>[] = [['Замовлень', ({ orders_count }) => String(orders_count)]]
/** All its orders go with it, so none may have come since. They are not read again: nothing answers there any more. */
export async function deleteDropperLink(seen: DropperLinkRecord) {
  await checkSeen(ORDERED, seen, readDropperLink(seen.id))
  await sendJson('DELETE', at('/api/dropper-links/:id', { id: seen.id }))
  await refreshKeys('/api/dropper-', '/api/master-stock')
}

export const readAllSkus = () => readOnce('/api/dropper-links/all-skus')
const useFoundSkus = (text: string, limit: number) => ({
  ...useSuggestions(text, (q) => (q ? at('/api/dropper-links/sku-search', { q, limit }) : null), {
    revalidateIfStale: true,
  }),
  most: limit,
})
export function useSkuSearch(text: string) {
  const found = useFoundSkus(text.trim(), 500)
  // Not every server gives so many at once.
  const fewer = useFoundSkus(found.error ? text.trim() : '', 100)
  return found.error ? fewer : found
}

export const useDropperOrders = (token: string) => useRead(at('/api/drop/:token/orders', { token }))

const HANDLED: readonly Fact<DropperOrderRecord>[] = [
  [
    'Замовлення',
    ({ ttn_number, owner_confirmed }) =>
      dotted(ttn_number ? `ТТН ${ttn_number}` : 'без ТТН', owner_confirmed && 'оплату підтверджено'),
  ],
]
/** A colleague may have had its waybill made since the list was read: no second one, and no goods back from under it. */
const checkOrder = (token: string, seen: DropperOrderRecord) => checkSeen(HANDLED, seen, readDropOrder(token, seen.id))

export async function confirmDropperOrder(token: string, seen: DropperOrderRecord) {
  await checkOrder(token, seen)
  await change(sendJson('POST', at('/api/dropper-orders/:id/confirm', { id: seen.id })))
}
/** `deposit`: what has come for it before it was confirmed. That is the dropper's, and goes to his balance. */
export async function removeDropperOrder(link: DropperLinkRecord, seen: DropperOrderRecord, deposit: number) {
  await checkOrder(link.token, seen)
  const orders = at('/api/drop/:token/orders', { token: link.token })
  const removal = sendJson('DELETE', at('/api/dropper-orders/:id', { id: seen.id }))
  // Nobody can delete it once more: what has come for it would be on no balance.
  await change(removal.catch(unlessStored(orders, (now) => now.orders.every(({ id }) => id !== seen.id))))
  if (deposit === 0) return
  const note = `Застава за видалене замовлення №${seen.id}`
  await adjustDropperBalance(link.id, { amount: deposit, note }).catch((problem) => {
    const sum = formatUahText(deposit)
    throw new Error(
      `Замовлення видалено, але ${sum} застави на баланс не зараховано (${errorText(problem)}). Перевірте «Розрахунки» і додайте їх «Коригуванням».`,
    )
  })
}
export async function takeDropperGoodsBack(token: string, seen: DropperOrderRecord) {
  await checkOrder(token, seen)
  await change(sendJson('POST', at('/api/dropper-orders/:id/take-back', { id: seen.id })))
}
export function saveSupplierFault(token: string, id: number, value: boolean) {
  const write = sendJson('POST', at('/api/dropper-orders/:id/supplier-fault', { id }), { value })
  const isStored = having({ id, supplier_fault: value })
  return change(
    write.catch(unlessStored(at('/api/drop/:token/orders', { token }), ({ orders }) => orders.some(isStored))),
  )
}
export const trackDropperParcels = () => change(sendJson('POST', '/api/dropper-orders/track'))

export const NO_PRINT_TEXT = 'Не вдалось надрукувати'
export async function readLabelAddress(id: number): Promise<string> {
  const address = safeHref((await readOnce(at('/api/dropper-orders/:id/print-url', { id }))).url)
  if (!address) throw new Error(NO_PRINT_TEXT)
  return new URL(address, location.href).href
}

export async function createStorekeeperLink(ids: readonly number[]): Promise<string> {
  const { url } = await sendJson('POST', '/api/dropper-orders/pick-link', { ids })
  return url.startsWith('http') ? url : location.origin + url
}

export const useDropperBalances = () => useRead('/api/dropper-balances')
export const useDropperLedger = (link: number) => useRead(at('/api/dropper-links/:id/ledger', { id: link }))
/** What a dropper has waited for longest. */
export const readOpenRequest = async (link: number) =>
  (await readOnce(at('/api/dropper-links/:id/ledger', { id: link }))).payouts.findLast(isRequested)

const OWED: readonly Fact<DropperBalanceRow>[] = [
  ['Ми винні', ({ balance }) => formatUahText(balance)],
  ['Просить виплату', ({ requested }) => formatUahText(requested)],
]
const readBalance = async (link: number) =>
  (await readOnce('/api/dropper-balances')).items.find(({ link_id }) => link_id === link)
/** `seen` is the balance that the payer decided by: a colleague may have paid the same money since. */
export async function payDropper(
  seen: DropperBalanceRow,
  payout: { amount: number; note: string; payout_id: number | null },
) {
  const id = seen.link_id
  await checkSeen(OWED, seen, readBalance(id))
  await change(sendJson('POST', at('/api/dropper-links/:id/payout', { id }), payout))
}
export const adjustDropperBalance = (link: number, adjustment: { amount: number; note: string }) =>
  change(sendJson('POST', at('/api/dropper-links/:id/adjust', { id: link }), adjustment))
export const rejectDropperPayout = (link: number, payout: number) =>
  change(sendJson('POST', at('/api/dropper-links/:id/payouts/:payout/reject', { id: link, payout }), {}))

export async function downloadStatement({ link_id, name }: DropperBalanceRow, month: string) {
  const { blob } = await fetchFile(at('/api/dropper-links/:id/statement.xlsx', { id: link_id, month }))
  saveBlob(blob, `Акт звірки ${name} ${month}.xlsx`)
}
