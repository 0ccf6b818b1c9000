/*
 * Leads a table file through a dry run on the server to a real import. Each change of file, shop,
 * column or option sends a new dry run, whose answer fills the preview and fixes the columns in
 * asked. The import then sends asked, and its result replaces the form. Dry runs may overlap, so a
 * run counter decides whose answer counts, and previewed remembers the request behind the preview
 * on view.
 */
import { FileSpreadsheet } from 'lucide-react'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { byStatus, errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { useMarketWords } from '@/core/marketWords'
import { startingShop, useShops } from '@/core/shop'
import { useStockPlaces } from '@/core/stockPlaces'
import { Button } from '@/ui_kit/Button'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { DropZone } from '@/ui_kit/DropZone'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { FileButton } from '@/ui_kit/FileButton'
import { Note } from '@/ui_kit/Note'
import { ShopField } from '@/ui_kit/ShopField'
import type { ProductImportPreview, ProductImportResult } from '../stock'
import { rereadStock } from '../stockData'
import { knownColumns, rememberColumns } from './fileColumns'
import { importProducts, type ProductFile, previewProducts } from './importData'
import { KeptNotes } from './KeptNotes'
import { ProductFilePreview } from './ProductFilePreview'

const TABLE_FILES = '.xlsx,.xlsm,.csv,text/csv,application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

/** Another program's table of goods becomes own products, with quantity, cost and price. */
export default function ProductFileImportDialog({ initialFile, onClose }: { initialFile?: File; onClose: () => void }) {
  // The request as chosen so far. It changes at once, while preview follows when the server
  // answers.
  const [asked, setAsked] = useState<ProductFile | null>(null)
  const [preview, setPreview] = useState<ProductImportPreview | null>(null)
  const [isReading, setReading] = useState(false)
  const [result, setResult] = useState<ProductImportResult | null>(null)
  const { write, isBusy: isImporting, error, setError } = useWrite({ otherwise: byStatus, reread: rereadStock })
  const lastRun = useRef(0)
  // A ref and not state: dryRun reads it after an await, when state captured by its closure could
  // be out of date.
  const previewed = useRef<ProductFile>(null)
  const isBusy = isReading || isImporting
  const { shops = [] } = useShops()
  // Until a shop is picked this is worked out at each render, so it fills in by itself once the
  // shops have loaded.
  const shopId = asked?.shopId ?? startingShop(shops)?.id

  /** Only the newest run counts: an overtaken one would bring back the columns chosen before. */
  async function dryRun(changed: ProductFile) {
    // A shopId inside changed wins over the current one. A newly chosen file brings none and so
    // keeps the shop picked before.
    const wanted = { shopId, ...changed }
    const run = ++lastRun.current
    setAsked(wanted)
    setReading(true)
    setError(null)
    try {
      let answer = await previewProducts(wanted)
      // Remembered columns are tried only when the request names none. A mapping made by hand,
      // even an empty one, is truthy and is never overruled. The second request is spared when the
      // server has guessed the same columns.
      const known = wanted.mapping ? undefined : knownColumns(answer.header)
      if (known && JSON.stringify(known) !== JSON.stringify(answer.mapping))
        answer = await previewProducts({ ...wanted, mapping: known })
      // If run 2 starts while run 1 waits, run 1 finds 1 !== 2 and leaves without touching
      // anything. The reading flag stays on, as run 2 still needs it.
      if (run !== lastRun.current) return
      setPreview(answer)
      // Takes the mapping from the answer, so the fields show, and the import sends, the columns
      // that the server has really used.
      previewed.current = { ...wanted, mapping: answer.mapping }
      setAsked(previewed.current)
    } catch (problem) {
      // An overtaken run drops its failure too. For the newest one, the request is rolled back
      // just when the file is the same; after a failed new file there is no preview, hence no
      // import button.
      if (run !== lastRun.current) return
      setError(errorText(problem, byStatus))
      // What would be imported stays what the preview shows, also after several quick choices.
      if (wanted.file === previewed.current?.file) setAsked(previewed.current)
    }
    setReading(false)
  }
  function handleFile(file: File) {
    // Clearing the preview removes the footer, so the old file's figures can't be confirmed for
    // the new file. The mapping is dropped as well, since its numbers are places in the old
    // header; the barcode choice is carried over.
    setPreview(null)
    void dryRun({ file, isBarcodeSku: asked?.isBarcodeSku ?? false })
  }
  async function handleImport() {
    if (!asked) return
    // Sends the shop that the field shows. A file read before the shops had loaded may have none
    // in asked, and shopId then falls back to the starting shop.
    const done = await importProducts({ ...asked, shopId })
    // Reached only after a successful import: if importProducts throws, the columns aren't
    // remembered and the form stays open.
    if (preview && asked.mapping) rememberColumns(preview.header, asked.mapping)
    setResult(done)
  }
  // Lets the effect depend on initialFile alone and still call the latest handleFile. As an
  // ordinary dependency, handleFile would be new at each render and start the dry run again and
  // again.
  const handleHandedFile = useEffectEvent(handleFile)
  useEffect(() => {
    if (initialFile) handleHandedFile(initialFile)
  }, [initialFile])

  // The form is inert during the import but not during a dry run. Choices can thus follow one
  // another quickly, which is why runs are numbered.
  return (
    <Dialog
      icon={FileSpreadsheet}
      title="Імпорт товарів з файлу"
      subtitle="Excel (.xlsx) або CSV — ваша вигрузка з CRM чи обліку"
      maxWidth={720}
      isBusy={isImporting}
      onClose={onClose}
    >
      {(close) =>
        result ? (
          <Result preview={preview} result={result} onClose={close} />
        ) : (
          <>
            <div className="lg-body stk-body" inert={isImporting}>
              {asked ? (
                <FileButton accept={TABLE_FILES} onFile={handleFile}>
                  <span className="stk-cut">Файл: {asked.file.name} — обрати інший</span>
                </FileButton>
              ) : (
                <FirstStep onFile={handleFile} />
              )}
              {asked && preview && (
                <>
                  <ShopField shops={shops} value={shopId} onChange={(id) => dryRun({ ...asked, shopId: id })} />
                  <ProductFilePreview preview={preview} asked={asked} onChange={dryRun} />
                </>
              )}
              {isBusy && <p className="kx-hint">Читаю файл…</p>}
              <ErrorNote error={error} />
            </div>
            {asked && preview && (
              <DialogFooter>
                <Button size="lg" disabled={isImporting} onClick={close}>
                  Скасувати
                </Button>
                <Button
                  size="lg"
                  kind="primary"
                  isBusy={isBusy}
                  busyLabel="Імпортую…"
                  disabled={preview.stats.items === 0}
                  onClick={() => write(handleImport)}
                >
                  {`Імпортувати ${preview.stats.items} товарів`}
                </Button>
              </DialogFooter>
            )}
          </>
        )
      }
    </Dialog>
  )
}

const FirstStep = ({ onFile }: { onFile: (file: File) => void }) => (
  <>
    <DropZone title="Обрати файл" accept={TABLE_FILES} onFile={onFile} />
    <p className="kx-hint">
      Товари зʼявляться в Каталозі і на Складі з кількістю, собівартістю й ціною. Коли підключите Prom і Розетку, товари
      з тим самим артикулом звʼяжуться самі: один залишок на всі площадки, продаж будь-де — мінус усюди. Якщо в файлі
      один товар кількома рядками (по складах) — кількість додамо.
    </p>
  </>
)

interface ResultProps {
  preview: ProductImportPreview | null
  result: ProductImportResult
  onClose: () => void
}
/**
 * The counts come from result; preview serves only the marketplace notes, which are left out if it
 * is null.
 */
function Result({ preview, result, onClose }: ResultProps) {
  const markets = useMarketWords()
  const { fallText } = useStockPlaces()
  return (
    <>
      <div className="lg-body stk-body">
        <Note tone="positive">
          Готово: нових товарів {result.created}, оновлено {result.updated}.
          {result.pushed > 0 && ` Залишок ${result.pushed} товарів відправили на ${markets('Prom/Розетку')}.`}
        </Note>
        {preview && <KeptNotes preview={preview} result={result} />}
        {Boolean(result.differing) && (
          <Note tone="warning">
            Залишків не змінено: {result.differing}. На картках цих товарів різна кількість — змініть її на Складі.
          </Note>
        )}
        <p className="kx-hint">
          Товари — у Каталозі й на Складі. Продаж в офлайн-точці: Каталог → «Додати замовлення» — {fallText}.
        </p>
      </div>
      <DialogFooter>
        <Button size="lg" kind="primary" onClick={onClose}>
          Закрити
        </Button>
      </DialogFooter>
    </>
  )
}
