import { at } from '@/core/api/contract'
import { ApiError, errorText } from '@/core/api/failures'
import { fetchFile } from '@/core/files'
import { localToday } from '@/core/time'
import type { PdfJob } from '@/ui_kit/pdfTabs'
import type { LabelGroup } from './labelGroups'
import { showLabelsPrinted } from './orderListData'

/** Labels as PDF. A carrier that gives them counts their waybills as printed. */
async function readLabels(address: string, ttns: readonly string[] = [], init?: RequestInit): Promise<Blob> {
  const { blob } = await fetchFile(address, init)
  void showLabelsPrinted(new Set(ttns))
  return blob
}

interface LabelJob extends PdfJob {
  load: () => Promise<Blob>
}
/** Nova Poshta prints any of its numbers in one file. */
export const npLabelJob = (ttns: readonly string[]): LabelJob => ({
  title: `НП · ${ttns.length} ТТН`,
  name: `np-ttn-${localToday()}.pdf`,
  // With encoded commas the address of 500 parcels would be longer than the 8 kB that servers take.
  load: () => readLabels(at('/api/np/print-pdf', `ttns=${ttns.map(encodeURIComponent).join()}`), ttns),
})
export function readRozetkaLabels(shopId: number, ttns: readonly string[]) {
  const body = JSON.stringify(ttns)
  const headers = { 'Content-Type': 'application/json' }
  return readLabels(at('/api/rz-delivery/labels/batch', { shop_id: shopId }), ttns, { method: 'POST', headers, body })
}
export const readRozetkaLabel = (ttn: string, shopId: number | null) =>
  readLabels(at('/api/rz-delivery/ttn/:number/label', { number: ttn, shop_id: shopId }), [ttn])
export const readUkrposhtaLabel = (uuid: string, ttn: string) =>
  readLabels(at('/api/ukrposhta/ttn/:uuid/label', { uuid }), [ttn])
export const readMeestLabel = (orderId: number, ttn: string) =>
  readLabels(at('/api/meest/orders/:id/label', { id: orderId }), [ttn])

export function groupJob(group: LabelGroup): LabelJob {
  const { title } = group
  const day = localToday()
  if (group.print === 'np') return { ...npLabelJob(group.ttns), title }
  if (group.print === 'meest')
    return { title, name: `meest-${group.orderId}.pdf`, load: () => readMeestLabel(group.orderId, group.ttn) }
  if (group.print === 'up')
    return { title, name: `ukrposhta-${day}.pdf`, load: () => readUkrposhtaLabel(group.uuid, group.ttn) }
  return { title, name: `rz-shop${group.shopId}-${day}.pdf`, load: () => readRozetkaLabels(group.shopId, group.ttns) }
}

/** What the carrier said, whole: Rozetka names the numbers that it does not know inside of records. */
export function carrierWords(problem: unknown): string {
  if (!(problem instanceof ApiError)) return errorText(problem)
  // A gateway's own page says nothing to anybody.
  if (problem.text && !problem.text.trimStart().startsWith('<')) return problem.text
  const { body } = problem
  if (!body) return problem.detail
  const said = typeof body === 'object' && 'detail' in body && body.detail ? body.detail : body
  return typeof said === 'string' ? said : JSON.stringify(said)
}
