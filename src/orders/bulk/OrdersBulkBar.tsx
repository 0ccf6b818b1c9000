import { X } from 'lucide-react'
import { useState } from 'react'
import { canDo } from '@/core/rights'
import type { OrderDesk } from '../desk'
import { LazyDialog, LazyPart, part } from '../LazyPart'
import { useHas, useLiveSet } from '../list/selection'
import type { KnownOrderRef, OrderRecord } from '../order'
import { type OrdersBulkProps, pickListDialog } from '../screenParts'
import { createNpWaybillsBulk, markSelectedPacked, printExpenseInvoices, selectAllByFilter } from './bulkActions'
import { isBulkNpEligible, selectableCount } from './bulkRules'
import { chosenTtns, printCarrierLabels } from './printLabels'
import './bulk.css'

const bulkStatusDialog = part(() => import('./BulkStatusDialog'))

/** What can be done with all selected orders at once; the phone also prints the waybills that were ticked one by one. */
export default function OrdersBulkBar(props: OrdersBulkProps) {
  const { desk, isMobile } = props
  const hasSelection = useLiveSet(desk.selected).size > 0
  const [statusRows, setStatusRows] = useState<OrderRecord[] | null>(null)
  /** The whole selection when the change of status began: what is ticked while it runs stays ticked. */
  const [before, setBefore] = useState<number[]>([])
  const [picked, setPicked] = useState<KnownOrderRef[] | null>(null)
  const [progress, setProgress] = useState('')
  function handleStatus(rows: OrderRecord[]) {
    setStatusRows(rows)
    setBefore([...desk.selected.current()])
  }
  return (
    <>
      {hasSelection && (
        <Bar {...props} progress={progress} onProgress={setProgress} onStatus={handleStatus} onPick={setPicked} />
      )}
      {isMobile && !hasSelection && <PrintButtons desk={desk} />}
      <LazyDialog
        part={bulkStatusDialog}
        open={statusRows !== null}
        orders={statusRows ?? []}
        otherCount={before.length - (statusRows?.length ?? 0)}
        onClose={() => setStatusRows(null)}
        onApplied={() => desk.selected.remove(...before)}
      />
      {picked && <LazyPart part={pickListDialog} orders={picked} onClose={() => setPicked(null)} />}
    </>
  )
}

interface BarProps extends OrdersBulkProps {
  /** Of the waybills that are being made, "3/12". */
  progress: string
  onProgress: (text: string) => void
  onStatus: (rows: OrderRecord[]) => void
  onPick: (orders: KnownOrderRef[]) => void
}
function Bar({ desk, page, isMobile, progress, onProgress, onStatus, onPick }: BarProps) {
  const selected = useLiveSet(desk.selected)
  const busy = useLiveSet(desk.busy)
  useLiveSet(desk.waybills) // they are printed as well
  const rows = page.rows.filter(({ id }) => selected.has(id))
  const labels = chosenTtns(desk)
  const forNp = canDo('ttn') ? rows.filter(isBulkNpEligible) : []
  const most = selectableCount(page.total)
  const hasMore = page.total > page.rows.length && selected.size < most

  return (
    <section className="ord-bulk" aria-label="Дії з обраними замовленнями">
      <b>Обрано: {selected.size}</b>
      {isMobile && hasMore && (
        <button
          type="button"
          className="kx-btn ghost"
          title="Обрати всі замовлення за поточними фільтрами, з усіх сторінок (до 500)"
          disabled={busy.has('selecting')}
          onClick={() => selectAllByFilter(desk)}
        >
          {busy.has('selecting') ? 'Обираю…' : `Усі за фільтром · ${most}`}
        </button>
      )}
      {labels.length > 0 && (
        <button
          type="button"
          className="kx-btn ghost"
          disabled={busy.has('printing')}
          onClick={() => printCarrierLabels(desk, labels)}
        >
          {busy.has('printing') ? 'Друкую…' : `Друк ТТН · ${labels.length}`}
        </button>
      )}
      {(forNp.length > 0 || busy.has('waybills')) && (
        <button
          type="button"
          className="kx-btn ghost"
          disabled={busy.has('waybills')}
          onClick={() => createNpWaybillsBulk(desk, forNp, onProgress)}
        >
          {busy.has('waybills') ? `Виписую… ${progress}` : `Виписати ТТН · ${forNp.length}`}
        </button>
      )}
      {pickListDialog && (
        <button type="button" className="kx-btn ghost" onClick={() => onPick(desk.selectedOrders())}>
          {isMobile ? 'Комірнику' : 'Список для комірника'}
        </button>
      )}
      <button
        type="button"
        className="kx-btn ghost"
        title="Видаткові накладні обраних замовлень — одним друком, кожна на окремому аркуші"
        disabled={busy.has('invoices')}
        onClick={() => printExpenseInvoices(desk)}
      >
        {busy.has('invoices') ? 'Готую…' : isMobile ? 'Видаткові' : 'Видаткові накладні'}
      </button>
      <button
        type="button"
        className="kx-btn ghost"
        title="Позначити обрані замовлення запакованими"
        disabled={busy.has('packing')}
        onClick={() => markSelectedPacked(desk)}
      >
        {busy.has('packing') ? 'Позначаю…' : 'Запаковано'}
      </button>
      {canDo('order_status') && (
        <button
          type="button"
          className="kx-btn primary"
          title={rows.length > 0 ? undefined : 'На цій сторінці немає обраних замовлень'}
          disabled={rows.length === 0}
          onClick={() => onStatus(rows)}
        >
          Змінити статус
        </button>
      )}
      <ClearButton onClick={desk.selected.clear} />
    </section>
  )
}

function PrintButtons({ desk }: { desk: OrderDesk }) {
  const count = useLiveSet(desk.waybills).size
  const isPrinting = useHas(desk.busy, 'printing')
  if (count === 0) return null
  return (
    <section className="ord-bulk-print" aria-label="Друк обраних ТТН">
      <ClearButton onClick={desk.waybills.clear} />
      <button
        type="button"
        className="kx-btn primary"
        disabled={isPrinting}
        onClick={() => printCarrierLabels(desk, chosenTtns(desk))}
      >
        {isPrinting ? 'Друкую…' : `Друк · ${count}`}
      </button>
    </section>
  )
}

const ClearButton = ({ onClick }: { onClick: () => void }) => (
  <button type="button" className="lg-close" title="Скинути вибір" aria-label="Скинути вибір" onClick={onClick}>
    <X size={15} aria-hidden="true" />
  </button>
)
