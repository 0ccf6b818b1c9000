import { Layers } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { bothEnds } from '@/core/bothEnds'
import { formatFixed } from '@/core/figures'
import { dotted, formatUah, parseAmount } from '@/core/format'
import { canSeeCosts } from '@/core/rights'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { Dialog, LeaveButton } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { Field, TextField } from '@/ui_kit/Field'
import { AnnouncedNote } from './AnnouncedNote'
import { useAnnounced } from './announced'
import { BatchDates, emptyDate } from './batch/BatchDates'
import { BatchHistory } from './batch/BatchHistory'
import { BatchSeeding } from './batch/BatchSeeding'
import { ExpirySettingsBlock } from './batch/ExpirySettingsBlock'
import { addBatch, useBatches, useExpirySettings } from './batchData'
import { batchTotals, type DateMode, readBatchForm, type SeedRow } from './batches'
import type { Keyed } from './keyedRows'
import { CurrencyChoice, FigureInput } from './pieces'
import { articleText, type PurchaseCurrency, type StockWriteResult } from './stock'
import { rereadStock, sendStockCost, useDollarRate } from './stockData'
import { parseWhole, signedDigits } from './typed'
import './batch/batch.css'

interface BatchPanelProps {
  sku: string
  name?: string
  /** The seller's own pieces, as the opener knows them. */
  qty: number | null
  onClose: () => void
  /** After each write; the stock's own reads are fresh by then. */
  onSaved?: (result: StockWriteResult) => void
}

/** The purchases of one article: a new batch, the old ones, and their dates. */
export default function BatchPanel({ sku, name, qty, onClose, onSaved }: BatchPanelProps) {
  const batches = useBatches(sku)
  const settings = useExpirySettings(sku)
  const rate = useDollarRate()
  const [texts, setTexts] = useState({ qty: '', cost: '', note: '' })
  const [currency, setCurrency] = useState<PurchaseCurrency>('UAH')
  const [dateMode, setDateMode] = useState<DateMode>('expires_at')
  const [dates, setDates] = useState(() => [emptyDate()])
  const [seeds, setSeeds] = useState<Keyed<SeedRow>[] | null>(null)
  const { write, isBusy, error, setError } = useWrite({ staysBusy: true, otherwise: 'помилка', reread: rereadStock })
  const inStock = qty ?? 0
  const { units, average } = batchTotals(batches.data ?? [])
  const cost = parseAmount(texts.cost)
  const arrived = Math.max(0, parseWhole(texts.qty) ?? 0)
  const isOnlyCounted = !texts.cost.trim() && !texts.note.trim() && !settings.data?.track_expiry
  const announced = useAnnounced([{ sku, qty: arrived, isOnlyCounted }])

  async function handleAdd(close: () => void) {
    // The panel closes when the batch is added, and would take these rows along.
    if (seeds) return setError('Розподіл ще не записано: натисніть «Створити партії» або «Скасувати»')
    const asked = readBatchForm({ ...texts, currency, dateMode, dates }, settings.data, rate, canSeeCosts())
    if (typeof asked === 'string') return setError(asked)
    await write(async () => {
      const { incoming } = announced
      const [batch] = 'batch' in asked ? announced.besides([{ sku, ...asked.batch, incoming }]) : []
      const added = 'cost' in asked ? await sendStockCost(sku, asked.cost) : batch && (await addBatch(batch))
      const result = (await announced.takeOff()).last ?? added
      if (result) onSaved?.(result)
      close()
    })
  }

  return (
    <Dialog
      icon={Layers}
      title={name ? bothEnds(name, 44) : 'Партія надходження'}
      subtitle={dotted(
        articleText(sku),
        `${inStock} шт зараз`,
        average !== null && `середня собів. ${formatUah(average, { digits: 'rateCents' })}`,
      )}
      maxWidth={560}
      isBusy={isBusy}
      onClose={onClose}
    >
      {(close) => (
        <div className="lg-body stk-body">
          <form
            className="stk-stack"
            onSubmit={(event) => {
              event.preventDefault()
              event.stopPropagation() // the opener may be a form too
              void handleAdd(close)
            }}
            onKeyDown={enterGoesOn}
          >
            <div className="batch-purchase">
              <TextField
                label="Кількість"
                placeholder="шт"
                inputMode="numeric"
                autoFocus={!NO_AUTO_KEYBOARD}
                value={texts.qty}
                onChange={(text) => setTexts({ ...texts, qty: signedDigits(text) })}
              />
              <Field label="Собівартість за шт">
                {({ id }) => (
                  <div className="stk-row">
                    <FigureInput
                      id={id}
                      label="Собівартість за шт"
                      placeholder={currency === 'USD' ? '12.50' : '350.50'}
                      value={texts.cost}
                      onChange={(text) => setTexts({ ...texts, cost: text })}
                    />
                    <CurrencyChoice isSpelled value={currency} onChange={setCurrency} />
                  </div>
                )}
              </Field>
            </div>
            {currency === 'USD' && (
              <p className="kx-hint">
                × курс НБУ {rate ? formatFixed(rate, 4) : '…'} ₴/${' '}
                {rate && cost !== null && <b>= {formatUah(cost * rate, { digits: 'rateCents' })}/шт</b>}
              </p>
            )}
            <p className="kx-hint">+N — нова партія (FIFO) · від'ємні значення краще через ручне списання нижче</p>
            <ExpirySettingsBlock sku={sku} read={settings}>
              {(known) => (
                <BatchDates settings={known} mode={dateMode} onMode={setDateMode} rows={dates} onRows={setDates} />
              )}
            </ExpirySettingsBlock>
            <TextField
              label="Нотатка"
              placeholder="постачальник, дата…"
              maxLength={500}
              value={texts.note}
              onChange={(note) => setTexts({ ...texts, note })}
            />
            {arrived > 0 && <AnnouncedNote announced={announced} />}
            <ErrorNote error={error} />
            <div className="stk-row">
              <LeaveButton className="stk-end" disabled={isBusy} onLeave={close}>
                Закрити
              </LeaveButton>
              <Button type="submit" size="lg" kind="primary" isBusy={isBusy} busyLabel="Зберігаю…">
                Додати партію
              </Button>
            </div>
          </form>
          {/*
            It comes late, so it stands below the fields and buttons. It gives every piece a new cost, over the one that
            this person may not see.
          */}
          {batches.data && canSeeCosts() && (
            <BatchSeeding
              sku={sku}
              inStock={inStock}
              inBatches={units}
              rows={seeds}
              onRows={setSeeds}
              onSaved={onSaved}
            />
          )}
          <BatchHistory
            read={batches}
            settings={settings.data}
            onWrittenOff={onSaved}
            onDated={() => onSaved?.({ sku })}
          />
        </div>
      )}
    </Dialog>
  )
}
