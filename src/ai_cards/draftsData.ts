import type { CategoryRecord } from '@/catalogue/marketCategories'
import { at } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { markedKey, refreshKeys, useRead } from '@/core/api/reads'
import { fetchJsonOrNull, readOnce, sendJson } from '@/core/api/requests'
import { recordIn } from '@/core/api/sharedRecord'
import { useReadAnew } from '@/core/api/useReadAnew'
import { fetchFile, saveBlob } from '@/core/files'
import type { DraftChange, Publication, SavedCard } from './ai_cardsContract'
import './ai_cardsContract'
import { isGoingToRozetka, isNeverSent, type ListingDraftRecord } from './listingDraft'

const DRAFTS = '/api/listing/drafts'
/** The list alone is read again: the search for categories, which takes long, has an address that begins with its own. */
const LIST = markedKey(DRAFTS, 'list')
type DraftList = { items: ListingDraftRecord[] }

/** How the first save of a card has worded its draft. */
export type UnconfirmedDraft = Pick<ListingDraftRecord, 'source_url' | 'title' | 'description'>

const isQueued = (draft: ListingDraftRecord) => draft.status === 'queued' || isGoingToRozetka(draft)
/** The server may also answer with the bare list. */
const draftsOf = (list: DraftList | ListingDraftRecord[]) => (Array.isArray(list) ? list : list.items)

const draftsInterval = (list: DraftList | undefined) => (list && draftsOf(list).some(isQueued) ? 20_000 : 0)
export const useDrafts = () => useRead(LIST, { refreshInterval: draftsInterval })
export const refreshDrafts = () => refreshKeys(LIST)
export const rereadDrafts = () => rereadKeys(LIST)

/** The part of a draft that a form has. */
export const draftIn = <T extends object>(id: number, partOf: (draft: ListingDraftRecord) => T) =>
  recordIn(LIST, id, draftsOf, partOf)

/** Fails when the list cannot be read. */
export const readDraft = async (id: number) => draftsOf(await readOnce(DRAFTS)).find((draft) => draft.id === id)

/** The draft that a save has made although its answer never came. It fails when the list cannot be read. */
export async function findUnconfirmedDraft({ source_url, title, description }: UnconfirmedDraft) {
  return draftsOf(await readOnce(DRAFTS)).find(
    (draft) =>
      isNeverSent(draft) &&
      draft.source_url === source_url &&
      draft.title === title.trim() &&
      draft.description === description.trim(),
  )
}

/** What an import has published shows elsewhere too, and the analytics is kept for minutes. */
export const refreshPublished = () => refreshKeys(LIST, '/api/products/decision', '/api/master-stock')

async function thenRefresh<T>(write: Promise<T>) {
  const answer = await write
  await refreshDrafts()
  return answer
}

export const postDraft = (card: SavedCard) => thenRefresh(sendJson('POST', DRAFTS, card))
/** Whoever has no form refreshes the list. */
export const changeDraft = (id: number, change: DraftChange) =>
  sendJson('PATCH', at('/api/listing/drafts/:id', { id }), change)
export const deleteDraft = (id: number) => thenRefresh(sendJson('DELETE', at('/api/listing/drafts/:id', { id })))

export const storeDraftPhoto = async (source: string) =>
  (await sendJson('POST', '/api/listing/drafts/photo', { source })).url

export async function exportPromXlsx(ids: number[]) {
  const init = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify({ ids }) }
  const { blob, name } = await fetchFile('/api/listing/drafts/export/prom.xlsx', init, 'prom-import.xlsx')
  saveBlob(blob, name)
  void refreshDrafts()
}

/** For the titles as they are now: the last opening's answer may be for others. */
export function useSuggestedCategories(market: 'prom' | 'rozetka', shopId: number, drafts: ListingDraftRecord[]) {
  const ids = drafts.map(({ id }) => id).sort((one, other) => one - other)
  const address = at(`/api/listing/drafts/${market}-category/suggest`, { ids: ids.join(','), shop_id: shopId })
  return useReadAnew(address, { revalidateOnFocus: false })
}
export const rozetkaCategorySearch = (shopId: number) => (text: string) =>
  at('/api/listing/drafts/rozetka-category/search', { shop_id: shopId, q: text })

export const publishToProm = (publication: Publication<number> & { group_id: number }) =>
  thenRefresh(sendJson('POST', '/api/listing/drafts/publish', publication))
export const publishToRozetka = (publication: Publication<CategoryRecord>) =>
  thenRefresh(sendJson('POST', '/api/listing/drafts/publish/rozetka', publication))

export const readPromImport = (id: string) =>
  fetchJsonOrNull(at('/api/listing/drafts/publish/status', { import_id: id }))
