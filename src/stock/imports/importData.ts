import { formWithChosen } from '@/core/api/chosenFile'
import { type AnswerTo, at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { ofShop, sendForm } from '@/core/api/requests'
import { saveBlob } from '@/core/files'
import type {
  ColumnMapping,
  ProductImportPreview,
  ProductImportResult,
  PurchasesCsvPreview,
  PurchasesCsvResult,
} from '../stock'
import '../stockContract'
import { changingStock } from '../stockData'

const PURCHASES = '/api/batches/import-csv'
const PURCHASES_CSV_TEMPLATE = `sku,qty,unit_cost,currency,purchased_at,delivery_cost,notes
ABC123,50,250.50,UAH,2026-05-15,500,Постачальник X
DEF456,20,15.00,USD,2026-05-10,,З Китаю
`

export const downloadPurchasesTemplate = () =>
  saveBlob(new Blob([PURCHASES_CSV_TEMPLATE], { type: 'text/csv;charset=utf-8' }), 'kordyx-batches-template.csv')
const sendPurchases = async <T extends AnswerTo<'POST', typeof PURCHASES>>(file: File, query: { dry_run?: 'true' }) =>
  (await sendForm(at(PURCHASES, query), await formWithChosen(file))) as T
export const validatePurchasesCsv = (file: File) => sendPurchases<PurchasesCsvPreview>(file, { dry_run: 'true' })
export const importPurchasesCsv = (file: File) => changingStock(sendPurchases<PurchasesCsvResult>(file, {}))

export interface ProductFile {
  file: File
  /** Without it the server guesses. */
  mapping?: ColumnMapping
  isBarcodeSku: boolean
  /** Its quantities are those of the whole shelf, with what is sold and not sent yet. */
  countsShelf?: boolean
  /** Whose the new products are to be. */
  shopId?: number
}
const IMPORT = '/api/manual/import-file'
async function runProductImport<T extends AnswerTo<'POST', typeof IMPORT>>(
  { file, mapping, isBarcodeSku, countsShelf, shopId }: ProductFile,
  isDryRun: boolean,
) {
  const fields = { dry_run: isDryRun, sku_from_barcode: isBarcodeSku }
  const chosen = { ...(mapping && { mapping: JSON.stringify(mapping) }), ...(countsShelf && { counts_shelf: true }) }
  const form = await formWithChosen(file, { ...fields, ...chosen })
  return (await sendForm(IMPORT, form, { headers: ofShop(shopId) })) as T
}
export const previewProducts = (asked: ProductFile) => runProductImport<ProductImportPreview>(asked, true)
export const importProducts = (asked: ProductFile) =>
  changingStock(runProductImport<ProductImportResult>(asked, false), '/api/manual', '/api/shops', '/api/auth/me')

export const useFeedLink = () => useRead('/api/catalog-feed/link', { revalidateOnFocus: false })
