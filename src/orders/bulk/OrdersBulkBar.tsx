import { X } from 'lucide-react'
import { useState } from 'react'
import { LazyDialog, LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canDo } from '@/core/rights'
import { Button, type ButtonProps } from '@/ui_kit/Button'
import type { BusyMark, OrderDesk } from '../desk'
import { useHas, useLiveSet } from '../list/selection'
import type { KnownOrderRef, OrderRecord } from '../order'
import { type OrdersBulkProps, pickListDialog } from '../screenParts'
import { createNpWaybillsBulk, markSelectedPacked, printExpenseInvoices, selectAllByFilter } from './bulkActions'
import { isBulkNpEligible, selectableCount } from './bulkRules'
import { chosenTtns, printCarrierLabels } from './printLabels'
import './bulk.css'

const bulkStatusDialog = loadable(() => import('./BulkStatusDialog'))

/** What can be done with all selected orders at once; the phone also prints the waybills that were ticked one by one. */
export default function OrdersBulkBar(props: OrdersBulkProps) {
  const { desk, isMobile } = props
  const hasSelection = useLiveSet(desk.selected).size > 0
  const [statusRows, setStatusRows] = useState<OrderRecord[] | null>(null)
  const [picked, setPicked] = useState<KnownOrderRef[] | null>(null)
  const [progress, setProgress] = useState('')
  return (
    <>
      {hasSelection && (
        <Bar {...props} progress={progress} onProgress={setProgress} onStatus={setStatusRows} onPick={setPicked} />
      )}
      {isMobile && !hasSelection && <PrintButtons {...props} />}
      <LazyDialog
        part={bulkStatusDialog}
        open={statusRows !== null}
        desk={desk}
        orders={statusRows ?? []}
        onClose={() => setStatusRows(null)}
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
  // The labels follow from these two as well.
  useLiveSet(desk.toPrint)
  useLiveSet(desk.known)
  const rows = page.rows.filter(({ id }) => selected.has(id))
  const labels = chosenTtns(desk)
  const forNp = canDo('ttn') ? rows.filter(isBulkNpEligible) : []
  const isMakingWaybills = useHas(desk.busy, 'waybills')
  const most = selectableCount(page.total)
  const hasMore = page.total > page.rows.length && selected.size < most

  return (
    <section className="ord-bulk" aria-label="Дії з обраними замовленнями">
      <header>
        <b>
          Обрано: {selected.size}
          {rows.length < selected.size && ` · на цій сторінці ${rows.length}`}
        </b>
        {isMobile && hasMore && (
          <Action
            desk={desk}
            mark="selecting"
            busyLabel="Обираю…"
            title="Обрати всі замовлення за поточними фільтрами, з усіх сторінок (до 500)"
            onClick={() => selectAllByFilter(desk)}
          >
            Усі за фільтром · {most}
          </Action>
        )}
      </header>
      {labels.length > 0 && (
        <Action desk={desk} mark="printing" busyLabel="Друкую…" onClick={() => printCarrierLabels(desk, labels)}>
          Друк ТТН · {labels.length}
        </Action>
      )}
      {(forNp.length > 0 || isMakingWaybills) && (
        <Action
          desk={desk}
          mark="waybills"
          busyLabel={`Виписую… ${progress}`}
          title="Обраним на цій сторінці, яким іще можна виписати ТТН Нової Пошти"
          onClick={() => createNpWaybillsBulk(desk, forNp, onProgress)}
        >
          Виписати ТТН · {forNp.length}
        </Action>
      )}
      <Button kind="ghost" onClick={() => onPick(desk.selectedOrders())}>
        {isMobile ? 'Комірнику' : 'Список для комірника'}
      </Button>
      <Action
        desk={desk}
        mark="invoices"
        busyLabel="Готую…"
        title="Видаткові накладні обраних замовлень — одним друком, кожна на окремому аркуші"
        onClick={() => printExpenseInvoices(desk)}
      >
        {isMobile ? 'Видаткові' : 'Видаткові накладні'}
      </Action>
      <Action
        desk={desk}
        mark="packing"
        busyLabel="Позначаю…"
        title="Позначити обрані замовлення запакованими"
        onClick={() => markSelectedPacked(desk)}
      >
        Запаковано
      </Action>
      {canDo('order_status') && (
        <Action
          kind="primary"
          desk={desk}
          mark="status"
          busyLabel="Змінюю статус…"
          title={rows.length > 0 ? undefined : 'На цій сторінці немає обраних замовлень'}
          disabled={rows.length === 0}
          onClick={() => onStatus(rows)}
        >
          Змінити статус
        </Action>
      )}
      <ClearButton onClick={desk.selected.clear} />
    </section>
  )
}

function PrintButtons({ desk, page }: OrdersBulkProps) {
  const ticked = useLiveSet(desk.toPrint)
  if (ticked.size === 0) return null
  const here = [...ticked].filter((number) => page.rows.some(({ ttn }) => ttn === number)).length
  return (
    <section className="ord-bulk-print" aria-label="Друк обраних ТТН">
      <ClearButton onClick={desk.toPrint.clear} />
      <Action
        kind="primary"
        desk={desk}
        mark="printing"
        busyLabel="Друкую…"
        onClick={() => printCarrierLabels(desk, chosenTtns(desk))}
      >
        Друк · {ticked.size}
        {here < ticked.size && ` · на цій сторінці ${here}`}
      </Action>
    </section>
  )
}

interface ActionProps extends ButtonProps {
  desk: OrderDesk
  mark: BusyMark
}
/** A button that waits while its own work runs. */
function Action({ desk, mark, ...button }: ActionProps) {
  return <Button kind="ghost" isBusy={useHas(desk.busy, mark)} {...button} />
}

const ClearButton = ({ onClick }: { onClick: () => void }) => (
  <button type="button" className="lg-close" title="Скинути вибір" aria-label="Скинути вибір" onClick={onClick}>
    <X size={15} aria-hidden="true" />
  </button>
)
