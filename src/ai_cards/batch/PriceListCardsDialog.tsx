/*
 * Leads the user from a price file to a running batch of cards. usePriceFile holds the file, the
 * choices and the server's preview, and the rest of the dialog follows from that preview: the
 * column selects, the number of cards and whether goods can go to stock. One test card may be
 * written first; the start then imports the stock, brings the test card to the current price and
 * sends off the batch, in that order. Both long calls go through one useWrite, so neither can be
 * pressed while the other runs.
 */
import { FileSpreadsheet, Sparkles, Upload } from 'lucide-react'
import { useRef, useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { startingShop, useShops } from '@/core/shop'
import { Button } from '@/ui_kit/Button'
import { CheckLine } from '@/ui_kit/CheckLine'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { FieldRow, SelectField } from '@/ui_kit/Field'
import { FileButton } from '@/ui_kit/FileButton'
import { AmountField, isUnreadable } from '@/ui_kit/NumberFields'
import { ShopField } from '@/ui_kit/ShopField'
import { BusyIcon } from '../builder/BusyIcon'
import { rereadDrafts } from '../draftsData'
import type { ListingDraftRecord } from '../listingDraft'
import { PRICE_ROUND_MODES } from '../priceBatch'
import { useBatches } from './batchData'
import { PricePreview, TestCard } from './PricePreview'
import { importToStock, isBatchStarted, makeTestCard, repriceTestCard, startPriceBatch } from './priceFileData'
import { usePriceFile } from './usePriceFile'

/**
 * CSV and the plain Excel format are named by extension and by MIME type, so the file picker can
 * match on either; the macro format is matched by its extension alone.
 */
const ACCEPTED = '.xlsx,.xlsm,.csv,text/csv,application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
const INTRO =
  'Колонки знайдемо самі («Назва», «Артикул», «Ціна», «Фото», «Бренд»). Спершу — одна пробна картка, потім уся пачка у фоні: можна закрити сторінку. ШІ збирає факти про товар в інтернеті й не вигадує характеристик. Готові картки зʼявляться в «Товари для публікації» — звідти пачкою на Prom і Розетку.'
const TO_STOCK =
  'Товари з артикулом одразу стануть на Склад із закупівельною ціною — побачите прибуток з кожного продажу.'
const TO_STOCK_BY_OWNER = 'Закупівельні ціни на Склад вносить власник акаунта або той, хто може змінювати залишки.'

export default function PriceListCardsDialog({ onClose }: { onClose: () => void }) {
  const { file, choices, preview, isReading, error: readError, open, type, choose } = usePriceFile()
  // This is only the wish; it takes effect together with canStock, so it may stay true while the
  // checkbox is not shown.
  const [addsToStock, setAddsToStock] = useState(true)
  const { shops } = useShops()
  const [chosenShop, setChosenShop] = useState<number>()
  // Worked out on each render, so the default appears once the shops have loaded and a shop picked
  // by hand keeps precedence. It is undefined while there is no shop to start from.
  const shopId = chosenShop ?? startingShop(shops ?? [])?.id
  const [testCard, setTestCard] = useState<ListingDraftRecord | null>(null)
  const { write, isBusy, isRunning, error } = useWrite({ otherwise: byStatus })
  /** A second try, after the batch itself has failed, must not bring the same goods in again. */
  const isStocked = useRef(false)
  // useState keeps the list from the first render, though the hook goes on returning newer ones.
  // isBatchStarted needs this old list to tell a batch begun from this dialog from those that were
  // there already. It is undefined if the list had not loaded by then.
  const [before] = useState(useBatches().data?.items)

  const mapping = choices.mapping ?? {}
  // Without a shop or the right to change quantities, the refusal would stop the cards too.
  const canStock = typeof mapping.sku === 'number' && shops?.length !== 0 && canDo('stock_edit')
  // The test card already covers one item: 40 items leave 39 to write. With a single item and its
  // test card the count is 0, which blocks the start, as it also does before a preview has
  // arrived.
  const count = Math.max(0, (preview?.stats.items ?? 0) - (testCard ? 1 : 0))
  // The preview of what was typed last doesn't block: the press that leaves the field would be lost.
  const isBlocked = isBusy || count === 0 || isUnreadable(choices.markup)
  // Untitled columns are left out, but the others keep their place in the file: a header of
  // "Назва", "" and "Ціна" gives the options 0 and 2. The mapping sent to the server holds these
  // places, so they must not be renumbered.
  const columns = preview?.header.flatMap((title, place) => (title ? [[String(place), title] as const] : [])) ?? []
  const startLabel = `Зробити ${testCard ? 'решту ' : ''}${count} ${count === 1 ? 'картку' : 'карток'}`

  // Called when the file or a column changes, since both the test card and the stock import depend
  // on them. A change of markup, rounding or the recommended price doesn't come here: start gives
  // the existing card its new price instead.
  function beginAnew() {
    setTestCard(null)
    isStocked.current = false
  }
  function handleFile(next: File) {
    beginAnew()
    open(next)
  }
  function handleColumn(key: string, place: string) {
    beginAnew()
    // The select works with strings. The first column is "0", which is truthy and becomes the
    // number 0; only the empty option becomes undefined, and JSON.stringify then leaves the key
    // out of what is sent.
    void choose({ mapping: { ...mapping, [key]: place ? Number(place) : undefined } })
  }
  async function start(chosen: File) {
    // The mark is set only after the import has succeeded. A failed import throws, so no batch is
    // started and the next press tries the import again.
    if (addsToStock && canStock && !isStocked.current) {
      await importToStock(chosen, mapping, shopId)
      isStocked.current = true
    }
    // The repriced card is stored before the batch is asked for. If that request fails, the next
    // press compares with the new price and sends no second change to the draft.
    if (testCard) setTestCard(await repriceTestCard(testCard, chosen, choices))
    // The test card was made from row 0, so its presence tells the server to skip the first row;
    // otherwise that product would get two cards.
    await startPriceBatch(chosen, choices, testCard !== null)
  }
  // Closes the dialog when the write succeeds, or when the reread finds that the batch has begun
  // after all. On a plain failure it stays open with the file, the choices and the test card,
  // ready for another press.
  async function handleStart(chosen: File, close: () => void) {
    // Kept outside the write because the reread's finding must also reach the check that closes
    // the dialog. Once it is true, ||= makes no further request.
    let isStarted = false
    // After a lost answer a second press would have all the cards written, and paid for, twice.
    const reread = async () => (isStarted ||= await isBatchStarted(chosen, before))
    if ((await write(() => start(chosen), { key: 'start', reread })) || isStarted) close()
  }

  // The fieldset is disabled during a write, so the file and the choices can't change under a call
  // that already uses them. The footer needs a preview, and its first button goes away once a test
  // card exists, which leaves the start as the only action.
  return (
    <Dialog
      icon={FileSpreadsheet}
      title="ШІ-картки з прайсу"
      subtitle="Excel або CSV постачальника — картки для Prom і Розетки пачкою"
      maxWidth={760}
      isBusy={isBusy}
      onClose={onClose}
    >
      {(close) => (
        <>
          <div className="lg-body">
            {/* A test card belongs to the file and the columns that it was asked for. */}
            <fieldset className="ai-text" disabled={isBusy}>
              <FileButton accept={ACCEPTED} onFile={handleFile}>
                <BusyIcon icon={Upload} isBusy={isReading} />
                {isReading ? 'Читаю файл…' : file ? `Файл: ${file.name} — обрати інший` : 'Обрати файл прайсу'}
              </FileButton>
              {!file && (
                <p className="ai-quiet">
                  {INTRO} {canDo('stock_edit') ? TO_STOCK : TO_STOCK_BY_OWNER}
                </p>
              )}
              {preview && (
                <>
                  <h3 className="ai-label">Колонки файлу</h3>
                  <div className="ai-columns">
                    {preview.fields.map(({ key, label }) => (
                      <SelectField
                        key={key}
                        label={key === 'name' ? `${label} *` : label}
                        value={String(mapping[key] ?? '')}
                        options={[['', '— немає —'], ...columns]}
                        onChange={(place) => handleColumn(key, place)}
                      />
                    ))}
                  </div>
                  <FieldRow>
                    <AmountField
                      label="Націнка до ціни постачальника, %"
                      value={choices.markup}
                      onChange={(markup) => type({ markup })}
                      onBlur={() => choose({})}
                    />
                    <SelectField
                      label="Округлення"
                      value={choices.roundMode}
                      options={PRICE_ROUND_MODES}
                      onChange={(roundMode) => choose({ roundMode })}
                    />
                  </FieldRow>
                  {typeof mapping.rrp === 'number' && (
                    <CheckLine checked={choices.usesRrp} onChange={(usesRrp) => choose({ usesRrp })}>
                      Є РРЦ — ставити її
                    </CheckLine>
                  )}
                  <PricePreview preview={preview} />
                  {canStock && (
                    <CheckLine checked={addsToStock} onChange={setAddsToStock}>
                      Додати товари на Склад (кількість і закупівельна ціна) — прибуток з кожного продажу
                    </CheckLine>
                  )}
                  {!canDo('stock_edit') && <p className="ai-quiet">{TO_STOCK_BY_OWNER}</p>}
                  {canStock && addsToStock && <ShopField shops={shops ?? []} value={shopId} onChange={setChosenShop} />}
                  {testCard && <TestCard draft={testCard} />}
                </>
              )}
            </fieldset>
            <ErrorNote error={readError || error} />
          </div>
          {file && preview && (
            <DialogFooter className="ai-batch-foot">
              {!testCard && (
                <Button
                  size="lg"
                  disabled={isBlocked}
                  onClick={() =>
                    write(async () => setTestCard(await makeTestCard(file, choices)), {
                      key: 'test',
                      reread: rereadDrafts,
                    })
                  }
                >
                  {isRunning('test') ? 'Пишу пробну картку… (до хвилини)' : 'Спершу одна пробна картка'}
                </Button>
              )}
              <Button size="lg" kind="primary" disabled={isBlocked} onClick={() => handleStart(file, close)}>
                <BusyIcon icon={Sparkles} isBusy={isRunning('start')} /> {isRunning('start') ? 'Запускаю…' : startLabel}
              </Button>
            </DialogFooter>
          )}
        </>
      )}
    </Dialog>
  )
}
