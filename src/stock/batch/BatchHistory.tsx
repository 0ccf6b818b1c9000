import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { formatFixed } from '@/core/figures'
import { dotted, formatUah } from '@/core/format'
import { useKept } from '@/core/useKept'
import { tellWrittenOff } from '@/finance/tellWrittenOff'
import { Button } from '@/ui_kit/Button'
import { DateField } from '@/ui_kit/DateField'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Pill } from '@/ui_kit/Pill'
import { saveBatchExpiry, type useBatches, writeOffFromBatch } from '../batchData'
import { batchTotals, inHistoryOrder, isActiveBatch, isBoughtAbroad, usedOf, writeOffProblem } from '../batches'
import { dayWithYear, type ExpiryBadge, expiryBadge } from '../expiry'
import { Toned } from '../pieces'
import type { BatchRecord, ExpirySettings, StockWriteResult } from '../stock'
import { rereadStock } from '../stockData'
import { parseWhole } from '../typed'

interface Props {
  read: ReturnType<typeof useBatches>
  settings: ExpirySettings | undefined
  onWrittenOff?: (result: StockWriteResult) => void
  onDated: () => void
}

export function BatchHistory({ read, settings, onWrittenOff, onDated }: Props) {
  const [dating, setDating] = useState<number | null>(null)
  const { count, units } = batchTotals(read.data ?? [])
  return (
    <section className="stk-stack batch-history">
      <div className="stk-row">
        <h3 className="stk-heading stk-grow">Історія партій · FIFO</h3>
        {read.data && (
          <span className="kx-hint">
            {count} активних · {units} шт
          </span>
        )}
      </div>
      <Loaded read={read} empty="Партій ще немає — додай першу зверху.">
        {(batches) => (
          <ul className="stk-lines">
            {inHistoryOrder(batches).map((batch) => {
              const badge = expiryBadge(batch.expires_at, settings?.expiry_alert_days)
              const hasDateLine = isActiveBatch(batch) && Boolean(settings?.track_expiry || badge)
              const handleDated = () => {
                setDating((open) => (open === batch.id ? null : open))
                onDated()
              }
              return (
                <li key={batch.id} className="stk-line" data-dimmed={!isActiveBatch(batch) || undefined}>
                  <div className="stk-text">
                    <BatchTerms batch={batch} />
                    {hasDateLine && dating === batch.id && <DateEditor batch={batch} onSaved={handleDated} />}
                    {hasDateLine && dating !== batch.id && (
                      <DateLine batch={batch} badge={badge} onEdit={() => setDating(batch.id)} />
                    )}
                  </div>
                  <UseTag batch={batch} />
                  {isActiveBatch(batch) && (
                    <WriteOffButton batch={batch} isExpired={badge?.tone === 'negative'} onDone={onWrittenOff} />
                  )}
                </li>
              )
            })}
          </ul>
        )}
      </Loaded>
      <p className="kx-hint">
        {settings?.track_expiry
          ? 'FEFO: продаж списується з партії, що спливає раніше; прострочена — в останню чергу.'
          : 'FIFO: продаж списується з найстаршої активної партії.'}{' '}
        Прибуток на 1 шт = ціна − собів. цієї партії.
      </p>
    </section>
  )
}

function BatchTerms({ batch }: { batch: BatchRecord }) {
  const { purchased_at, qty_remaining, qty_total, unit_cost, currency, exchange_rate, notes } = batch
  return (
    <>
      <span>
        <time>{dayWithYear(purchased_at) || '—'}</time>{' '}
        <b>
          {qty_remaining}/{qty_total} шт
        </b>{' '}
        · {typeof unit_cost === 'number' ? `${formatUah(unit_cost, { digits: 'rateCents' })}/шт` : '—'}
      </span>
      {isBoughtAbroad(batch) && (
        <small>
          (закуп {currency} · курс {formatFixed(exchange_rate ?? 0, 2)})
        </small>
      )}
      {notes && (
        <small className="stk-cut" title={notes}>
          {notes}
        </small>
      )}
    </>
  )
}

function UseTag({ batch }: { batch: BatchRecord }) {
  if (!isActiveBatch(batch)) return <Pill>−</Pill>
  return <Pill tone="positive">{usedOf(batch) > 0 ? `−${usedOf(batch)}` : 'нова'}</Pill>
}

const DateLine = ({ batch, badge, onEdit }: { batch: BatchRecord; badge: ExpiryBadge | null; onEdit: () => void }) => (
  <small>
    <Toned tone={badge?.tone ?? 'warning'}>{badge ? dotted(badge.label, badge.text) : 'дата невідома'}</Toned>
    {batch.lot_code && ` № ${batch.lot_code}`}{' '}
    <button type="button" className="kx-op-link" onClick={onEdit}>
      {badge ? 'змінити' : 'вказати'}
    </button>
  </small>
)

function DateEditor({ batch, onSaved }: { batch: BatchRecord; onSaved: () => void }) {
  const [day, setDay, dropDay] = useKept(`batch-date:${batch.id}`, batch.expires_at ?? '')
  const { write, isBusy, error } = useWrite({ otherwise: 'помилка' })
  const save = () =>
    write(async () => {
      await saveBatchExpiry(batch.id, day || null)
      dropDay()
      onSaved()
    })
  return (
    <>
      <div className="stk-row">
        <DateField data-kept aria-label={`Партія #${batch.id} придатна до`} value={day} onChange={setDay} />
        <Button disabled={isBusy} onClick={save}>
          OK
        </Button>
      </div>
      <ErrorNote error={error} />
    </>
  )
}

interface WriteOffProps {
  batch: BatchRecord
  isExpired: boolean
  onDone?: (result: StockWriteResult) => void
}
function WriteOffButton({ batch, isExpired, onDone }: WriteOffProps) {
  const { write, isBusy } = useWrite({ reread: rereadStock })

  async function handleClick() {
    const typed = prompt(`Списати скільки шт з партії #${batch.id}?\nДоступно: ${batch.qty_remaining}`, '1')
    if (!typed) return
    const qty = parseWhole(typed)
    const problem = writeOffProblem(qty, batch)
    if (problem || qty === null) return alert(problem)
    const reason = prompt(
      "Причина (необов'язково): брак / прострочено / повернення постачальнику",
      isExpired ? 'прострочено' : '',
    )
    // «Скасувати» there leaves the goods where they are, too.
    if (reason === null) return
    const isDone = await write(() =>
      writeOffFromBatch(batch.id, qty, reason || null).then(onDone, (failure) => {
        alert(`Помилка: ${errorText(failure, 'помилка')}`)
        throw failure
      }),
    )
    if (isDone) tellWrittenOff(`${qty} шт`, qty * (batch.unit_cost ?? 0))
  }
  return (
    <Button title="Списати з цієї партії" disabled={isBusy} onClick={handleClick}>
      Списати
    </Button>
  )
}
