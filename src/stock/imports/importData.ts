import { useRead } from '@/core/api/reads'
import { sendForm } from '@/core/api/requests'
import { formWith } from '@/core/api/upload'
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
export const validatePurchasesCsv = (file: File) =>
  sendForm<PurchasesCsvPreview>(`${PURCHASES}?dry_run=true`, formWith(file))
export const importPurchasesCsv = (file: File) => changingStock(sendForm<PurchasesCsvResult>(PURCHASES, formWith(file)))

export interface ProductFile {
  file: File
  /** Without it the server guesses. */
  mapping?: ColumnMapping
  isBarcodeSku: boolean
}
function runProductImport<T>({ file, mapping, isBarcodeSku }: ProductFile, isDryRun: boolean) {
  const fields = { dry_run: isDryRun, sku_from_barcode: isBarcodeSku }
  const form = formWith(file, { ...fields, ...(mapping && { mapping: JSON.stringify(mapping) }) })
  return sendForm<T>('/api/manual/import-file', form)
}
export const previewProducts = (asked: ProductFile) => runProductImport<ProductImportPreview>(asked, true)
export const importProducts = (asked: ProductFile) =>
  changingStock(runProductImport<ProductImportResult>(asked, false), '/api/manual', '/api/shops')

export const useFeedLink = () => useRead('/api/catalog-feed/link', { revalidateOnFocus: false })
