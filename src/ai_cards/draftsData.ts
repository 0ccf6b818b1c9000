import type { CategoryRecord } from '@/catalogue/marketCategories'
import { at } from '@/core/api/contract'
import { refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { fetchJsonOrNull, readOnce, sendJson } from '@/core/api/requests'
import { fetchFile, saveBlob } from '@/core/files'
import './ai_cardsContract'
import { isGoingToRozetka, isNeverSent, type ListingDraftRecord } from './listingDraft'

const DRAFTS = '/api/listing/drafts'
type DraftList = { items: ListingDraftRecord[] }

/** How the first save of a card has worded its draft. */
export type UnconfirmedDraft = Pick<ListingDraftRecord, 'source_url' | 'title' | 'description'>

const isQueued = (draft: ListingDraftRecord) => draft.status === 'queued' || isGoingToRozetka(draft)
const draftsInterval = (list: DraftList | undefined) => (list?.items.some(isQueued) ? 20_000 : 0)
export const useDrafts = () => useRead(DRAFTS, { refreshInterval: draftsInterval })
export const refreshDrafts = () => refreshKeys(DRAFTS)
export const rereadDrafts = () => rereadKeys(DRAFTS)

export async function findDraft(id: number) {
  const list = await fetchJsonOrNull<DraftList | ListingDraftRecord[]>(DRAFTS)
  return (Array.isArray(list) ? list : list?.items)?.find((draft) => draft.id === id)
}

/** The draft that a save has made although its answer never came. It fails when the list cannot be read. */
export async function findUnconfirmedDraft({ source_url, title, description }: UnconfirmedDraft) {
  const { items } = await readOnce(DRAFTS)
  return items.find(
    (draft) =>
      isNeverSent(draft) &&
      draft.source_url === source_url &&
      draft.title === title.trim() &&
      draft.description === description.trim(),
  )
}

/** What an import has published shows elsewhere too, and the analytics is kept for minutes. */
export const refreshPublished = () => refreshKeys(DRAFTS, '/api/products/decision', '/api/master-stock')

async function write<T>(method: 'POST' | 'PATCH' | 'DELETE', path: string, body?: object) {
  const answer = await sendJson<T>(method, DRAFTS + path, body)
  await refreshDrafts()
  return answer
}

export type DraftChange = Partial<
  Pick<ListingDraftRecord, 'price' | 'sku' | 'quantity' | 'title_ru' | 'description_ru' | 'keywords_ru'> & {
    rz_price_old: number | null
    color: string
    brand: string
  }
>
export const postDraft = (card: object) => write<{ id?: number; warnings?: string[] | null }>('POST', '', card)
export const changeDraft = (id: number, change: DraftChange) => write('PATCH', `/${id}`, change)
export const deleteDraft = (id: number) => write('DELETE', `/${id}`)

export const storeDraftPhoto = async (source: string) =>
  (await sendJson<{ url: string }>('POST', '/api/listing/drafts/photo', { source })).url

export async function exportPromXlsx(ids: number[]) {
  const init = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify({ ids }) }
  const { blob, name } = await fetchFile('/api/listing/drafts/export/prom.xlsx', init, 'prom-import.xlsx')
  saveBlob(blob, name)
  void refreshDrafts()
}

export function useSuggestedCategories(market: 'prom' | 'rozetka', shopId: number, drafts: ListingDraftRecord[]) {
  const ids = drafts.map(({ id }) => id).sort((one, other) => one - other)
  const address = at(`/api/listing/drafts/${market}-category/suggest`, { ids: ids.join(','), shop_id: shopId })
  return useRead(address, { revalidateOnFocus: false })
}
export const rozetkaCategorySearch = (shopId: number) => (text: string) =>
  `/api/listing/drafts/rozetka-category/search?shop_id=${shopId}&q=${encodeURIComponent(text)}`

interface Publication<Category> {
  ids: number[]
  shop_id: number
  categories: Record<number, Category>
}
export const publishToProm = (publication: Publication<number> & { group_id: number }) =>
  write<{ count: number; queued?: boolean }>('POST', '/publish', publication)
export const publishToRozetka = (publication: Publication<CategoryRecord>) =>
  write<{ count: number; skipped?: unknown[] }>('POST', '/publish/rozetka', publication)

export const readPromImport = (id: string) =>
  fetchJsonOrNull<{ done: boolean; status: string; items?: unknown[] }>(
    `/api/listing/drafts/publish/status?import_id=${encodeURIComponent(id)}`,
  )
