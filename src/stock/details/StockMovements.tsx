/*
 * Puts an article's purchase batches next to the ledger of its quantity changes. The ledger read
 * governs the whole view, while the batches have their own loading state within it and can arrive
 * later. Ledger entries are filtered for display, but repeats and the length limit are judged on
 * the full list. A batch that nothing has been taken from can be deleted from its row, after a
 * confirmation.
 */
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { signed } from '@/core/figures'
import { formatOwnSum, formatUah } from '@/core/format'
import { canDo } from '@/core/rights'
import { parseServerDate } from '@/core/time'
import { ProgressBar } from '@/ui_kit/charts/ProgressBar'
import { LatestOnly } from '@/ui_kit/LatestOnly'
import { Loaded } from '@/ui_kit/Loaded'
import { Pill } from '@/ui_kit/Pill'
import { deleteBatch, useBatches } from '../batchData'
import { batchTotals, isBoughtAbroad, usedOf } from '../batches'
import { fullDay } from '../expiry'
import { entryLabel, isListedEntry, isRepeat } from '../ledger'
import { MarketplaceName, ScrollList, Toned } from '../pieces'
import type { BatchRecord, StockLedgerEntry } from '../stock'
import { tellKeptCards } from '../tellKeptCards'
import { MOST_MOVES, useLedger } from './detailsData'

/**
 * Built once for all rows, since creating an Intl formatter costs far more than using it.
 */
const MOMENT = new Intl.DateTimeFormat('uk-UA', { dateStyle: 'short', timeStyle: 'short' })

/** An article's purchases beside every other change of its quantity. */
export function StockMovements({ sku }: { sku: string }) {
  const ledger = useLedger(sku)
  // Read here and not inside the section, because the heading needs the units too; it shows a dash
  // until they are there.
  const batches = useBatches(sku)
  return (
    <Loaded
      read={ledger}
      loadingText="Завантажую історію руху…"
      isEmpty={({ items }) => items.length === 0}
      empty="Рухів по складу ще немає."
    >
      {({ items }) => {
        // The count in the heading and the rows use this filtered list. The unfiltered items still
        // go to isRepeat, which may need entries that are not shown, and to LatestOnly, because
        // the limit applies to what was fetched: 200 entries with 150 listed have still reached
        // it.
        const listed = items.filter(isListedEntry)
        return (
          <div className="stock-moves">
            <section className="stk-stack">
              <h3 className="stk-heading">
                Партії (закупівлі) · {batches.data ? batchTotals(batches.data).units : '—'} шт на складі
              </h3>
              <Loaded read={batches} empty="Партій ще немає. Додай через «+» біля товару.">
                {(all) => (
                  <ScrollList label="Партії">
                    {all.map((batch) => (
                      <LedgerBatchRow key={batch.id} batch={batch} />
                    ))}
                  </ScrollList>
                )}
              </Loaded>
            </section>
            <section className="stk-stack">
              <h3 className="stk-heading">Рух складу · {listed.length}</h3>
              {listed.length === 0 && <p className="kx-hint">Рухів ще не було.</p>}
              <ScrollList label="Рух складу">
                {listed.map((entry) => (
                  <LedgerEntryRow key={entry.id} entry={entry} isRepeated={isRepeat(entry, items)} />
                ))}
              </ScrollList>
              <LatestOnly count={items.length} most={MOST_MOVES} />
            </section>
          </div>
        )
      }}
    </Loaded>
  )
}

function LedgerBatchRow({ batch }: { batch: BatchRecord }) {
  const { id, purchased_at, qty_remaining, qty_total, unit_cost, currency, notes } = batch
  const { write, isBusy } = useWrite()
  // Both the "нова" pill and the delete button depend on this, so a batch with any units used
  // offers no deletion here.
  const isUntouched = usedOf(batch) === 0
  // A refused confirmation ends the expression before write is called, so nothing is sent. The
  // quantity and the date are in the question because rows of one article look alike.
  const handleDelete = () =>
    confirm(`Видалити цю партію? Дія незворотна.\n${qty_total} шт · ${fullDay(purchased_at)}`) &&
    write(() => deleteBatch(id).then(tellKeptCards, (problem) => alert(errorText(problem, 'Помилка'))))
  // Cost is tested by type, so 0 is printed as a price and only a missing one becomes a dash. With
  // 4 of 10 left at 120 the row shows 4/10 and a value of 480; if usedOf gives 6, the bar stands
  // at 60 percent. A qty_total of 0 gives an empty bar instead of a division by zero.
  return (
    <li className="stk-line">
      <Toned tone="neutral">{fullDay(purchased_at)}</Toned>
      <div className="stk-text">
        <span>
          <b>
            {qty_remaining}/{qty_total}
          </b>{' '}
          шт · {typeof unit_cost === 'number' ? `${formatUah(unit_cost, { unit: 'грн' })}/шт` : '—'}
          {isBoughtAbroad(batch) && ` · закуп ${currency}`} {isUntouched && <Pill tone="positive">нова</Pill>}
        </span>
        <ProgressBar pct={qty_total > 0 ? (100 * usedOf(batch)) / qty_total : 0} />
        {notes && <small>{notes}</small>}
      </div>
      <span className="stk-figure">
        <b>{typeof unit_cost === 'number' ? `=${formatOwnSum(qty_remaining * unit_cost)}` : '—'}</b>
        {isUntouched && canDo('stock_edit') && (
          <button type="button" className="stk-quiet" disabled={isBusy} onClick={handleDelete}>
            <Toned tone="negative">видалити</Toned>
          </button>
        )}
      </span>
    </li>
  )
}

function LedgerEntryRow({ entry, isRepeated }: { entry: StockLedgerEntry; isRepeated: boolean }) {
  const { delta, qty_after, created_at, marketplace, order_id, shop_name, customer } = entry
  // The kind goes to the row as data-kind and also decides its wording: for 'other' the
  // marketplace, order, shop and customer are left out, while the note is shown for any kind.
  const { kind, label, note } = entryLabel(entry)
  // May come back empty, in which case the line for the time stays blank instead of format being
  // called.
  const moment = parseServerDate(created_at)
  // The tone follows the sign of the change: 3 is positive, -2 negative and 0 neutral. The figure
  // on the right is qty_after as recorded in the entry, not a sum worked out from the rows.
  return (
    <li className="stk-line" data-kind={kind}>
      <b className="stk-count">
        <Toned tone={delta > 0 ? 'positive' : delta < 0 ? 'negative' : 'neutral'}>{signed(delta)}</Toned>
      </b>
      <span className="stk-text">
        <span>
          {label}
          {kind !== 'other' && (
            <>
              {' · '}
              <MarketplaceName marketplace={marketplace ?? ''} />
              {order_id && ` #${order_id}`}
              {shop_name && ` · ${shop_name}`}
              {customer && ` · ${customer}`}
            </>
          )}
          {note && <Toned tone="neutral"> · {note}</Toned>} {isRepeated && <Pill tone="warning">повтор</Pill>}
        </span>
        <small>{moment && MOMENT.format(moment)}</small>
      </span>
      <span className="stk-figure">
        <small>залишок</small>
        <b>{qty_after}</b>
      </span>
    </li>
  )
}
