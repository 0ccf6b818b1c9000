import { formWithChosen } from '@/core/api/chosenFile'
import { refreshKeys } from '@/core/api/reads'
import { ofShop, readOnce, sendForm } from '@/core/api/requests'
import { addedSince } from '@/core/collections'
import { parseAmount } from '@/core/format'
import '../ai_cardsContract'
import { changeDraft, refreshDrafts } from '../draftsData'
import type { ListingDraftRecord } from '../listingDraft'
import type { ListingBatchRecord, PriceMapping } from '../priceBatch'
import { BATCHES } from './batchData'

export interface PriceChoices {
  markup: string
  roundMode: string
  usesRrp: boolean
  /** None: the server finds the columns. */
  mapping: PriceMapping | null
}

const fieldsOf = ({ markup, roundMode, usesRrp, mapping }: PriceChoices) => ({
  markup_pct: parseAmount(markup) ?? 0,
  round_mode: roundMode,
  use_rrp: usesRrp,
  ...(mapping && { mapping: JSON.stringify(mapping) }),
})

export async function previewPriceFile(file: File, choices: PriceChoices) {
  const preview = await sendForm('/api/listing/batch/preview', await formWithChosen(file, fieldsOf(choices)))
  // A field that no column feeds may be null.
  const fed = Object.entries(preview.mapping).filter(([, place]) => typeof place === 'number')
  return { ...preview, mapping: Object.fromEntries(fed) }
}

export async function makeTestCard(file: File, choices: PriceChoices) {
  const { draft } = await sendForm(
    '/api/listing/batch/test',
    await formWithChosen(file, { ...fieldsOf(choices), row: 0 }),
  )
  void refreshDrafts()
  return draft
}

/** The markup may have been changed since the test card was written: it gets the price of all others. */
export async function repriceTestCard(card: ListingDraftRecord, file: File, choices: PriceChoices) {
  const price = (await previewPriceFile(file, choices)).sample[0]?.sale_price
  if (!price || price === card.price) return card
  await changeDraft(card.id, { price })
  void refreshDrafts()
  return { ...card, price }
}

export async function importToStock(
  file: File,
  { name, sku, size, color, qty, price, pictures, description, category, barcode }: PriceMapping,
  shopId: number | undefined,
) {
  const mapping = JSON.stringify({ name, sku, size, color, qty, cost: price, pictures, description, category, barcode })
  await sendForm('/api/manual/import-file', await formWithChosen(file, { dry_run: false, mapping }), {
    headers: ofShop(shopId),
  })
  void refreshKeys('/api/master-stock', '/api/manual/products')
}

export async function startPriceBatch(file: File, choices: PriceChoices, skip_first: boolean) {
  await sendForm(BATCHES, await formWithChosen(file, { ...fieldsOf(choices), skip_first }))
  void refreshDrafts()
  // The dialog closes over the running batch: else it seems not to have begun, and is paid for again.
  await refreshKeys(BATCHES)
}

/** Whether this file's batch has begun, although the answer was lost. */
export async function isBatchStarted({ name }: File, before: readonly ListingBatchRecord[] | undefined) {
  const { items } = await readOnce(BATCHES)
  void refreshKeys(BATCHES)
  return addedSince(before, items).some(({ filename }) => filename === name)
}
