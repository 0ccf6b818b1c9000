/*
 * Offers the making of cards from a supplier's price list and shows a progress line for each batch
 * that is open or freshly done. The list comes from useBatches, which reads it again on a timer
 * while some batch runs, so the lines move without any action here. Each new answer also passes
 * through an effect that compares the finished cards with the last known numbers and refreshes the
 * drafts when they differ. The buttons of a line go through steerBatch, which has the same list
 * refreshed.
 */
import { FileSpreadsheet } from 'lucide-react'
import { lazy, Suspense, useEffect, useRef, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { DAY } from '@/core/durations'
import { canDo } from '@/core/rights'
import { parseServerDate } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { refreshDrafts } from '../draftsData'
import type { ListingBatchRecord } from '../priceBatch'
import { steerBatch, useBatches } from './batchData'

const PriceListCardsDialog = lazy(() => import('./PriceListCardsDialog'))

const isOpen = ({ status }: ListingBatchRecord) => status === 'running' || status === 'paused'
/**
 * A finished batch stays listed for a day after its creation, not after its end. A date that can't
 * be parsed counts as time 0, so such a batch is hidden once done; an open one shows whatever its
 * date.
 */
const isShown = (batch: ListingBatchRecord) =>
  isOpen(batch) || (batch.status === 'done' && Date.now() - (parseServerDate(batch.created_at)?.getTime() ?? 0) < DAY)

export function PriceBatchPanel() {
  const { data, error, mutate } = useBatches()
  const [isDialogOpen, setDialogOpen] = useState(false)
  // The last done count by batch id. It is a ref because writing it must not render the panel
  // again.
  const seenDone = useRef(new Map<number, number>())

  useEffect(() => {
    const batches = data?.items ?? []
    // A batch seen for the first time is compared with itself and causes no refresh. If batch 4
    // was stored with 3 done and now reports 5, the drafts are refreshed, once for however many
    // batches moved. The comparison must run before the loop below overwrites the old counts.
    if (batches.some(({ id, done }) => (seenDone.current.get(id) ?? done) !== done)) void refreshDrafts()
    for (const { id, done } of batches) seenDone.current.set(id, done)
  }, [data])

  return (
    <div className="ai-studio">
      <div className="ai-line">
        <p className="ai-alert ai-grow">
          <FileSpreadsheet size={18} aria-hidden />
          <span>
            <b>Багато товарів?</b> Завантажте прайс постачальника — ШІ зробить картки пачкою, з вашою націнкою
            {canDo('stock_edit') && ' і на Склад'}.
          </span>
        </p>
        <Button onClick={() => setDialogOpen(true)}>Картки з прайсу</Button>
      </div>
      {!data && error && (
        <ReadProblem className="ai-quiet" onRetry={mutate}>
          Не вдалося завантажити пачки карток.
        </ReadProblem>
      )}
      {data?.items?.filter(isShown).map((batch) => (
        <BatchLine key={batch.id} batch={batch} />
      ))}
      <Suspense>{isDialogOpen && <PriceListCardsDialog onClose={() => setDialogOpen(false)} />}</Suspense>
    </div>
  )
}

function BatchLine({ batch }: { batch: ListingBatchRecord }) {
  // Failed cards count as progress too: 7 done and 1 failed of 12 give 67 percent. A total of 0
  // gives 0 instead of a division by zero.
  const { id, status, total, done, failed } = batch
  const { write, isBusy } = useWrite({ notice: 'Картки з прайсу' })
  const control = (name: Parameters<typeof steerBatch>[1], label: string) => (
    <Button disabled={isBusy} onClick={() => write(() => steerBatch(id, name))}>
      {label}
    </Button>
  )
  return (
    <div className="ai-stack">
      <div className="ai-line">
        <p className="ai-grow">
          {batch.filename || 'Прайс'} — готово <b>{done}</b> з {total}
          {failed > 0 && <span data-kind="warn">, не вдалось {failed}</span>}
          {status === 'done' && ' · завершено'}
          {status === 'paused' && ' · пауза'}
        </p>
        {isOpen(batch) && (status === 'running' ? control('pause', 'Пауза') : control('resume', 'Продовжити'))}
        {isOpen(batch) && control('cancel', 'Зупинити')}
      </div>
      <progress
        className="ai-progress"
        aria-label="Готово карток"
        max={100}
        value={total ? Math.round(((done + failed) / total) * 100) : 0}
      />
    </div>
  )
}
