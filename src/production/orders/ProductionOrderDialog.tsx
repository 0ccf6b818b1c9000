/*
 * Opens one order and shows it according to its state: a planned one can be worked on, any other
 * is only a report of how it ended. The completion draft and the write object are created here,
 * above that switch, and passed down. So when the order stops being planned while the dialog is
 * open, the view changes but an error from the last write is still there to be shown.
 */
import { ClipboardList } from 'lucide-react'
import { dotted } from '@/core/format'
import { canSeePage } from '@/core/rights'
import { formatDayTime } from '@/core/time'
import { Dialog } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { formatQty } from '../figures'
import { Cost, costText, Rows, SumTiles, Toned } from '../pieces'
import { useOrder, useProductionWrite } from '../productionData'
import { isPlanned, type ProductionOrderRecord } from '../records'
import { OrderStatus } from '../statuses'
import { OrderRemarks } from './OrderRemarks'
import { PlannedOrder, useCompletionDraft } from './PlannedOrder'

/**
 * Gets an id rather than a record, so it can open an order that the caller has not loaded, such as
 * one just created.
 */
export function ProductionOrderDialog({ orderId, onClose }: { orderId: number; onClose: () => void }) {
  const read = useOrder(orderId)
  const order = read.data
  // Shared with PlannedOrder: its busy state also goes to the dialog frame.
  const writing = useProductionWrite()
  // Has to be called here and not after loading, since hooks must run in the same order at each
  // render.
  const form = useCompletionDraft()
  // A draft counts as unsaved only while it can still be sent. After completion the form is still
  // dirty, but closing has nothing left to lose.
  const isUnsaved = order !== undefined && isPlanned(order) && form.isDirty
  return (
    <Dialog
      icon={ClipboardList}
      title={order ? `${order.finished_sku} · ${order.qty} шт` : 'Замовлення'}
      subtitle={order ? order.finished_name || 'Виробниче замовлення' : '…'}
      maxWidth={540}
      isBusy={writing.isBusy}
      isDirty={isUnsaved}
      onClose={onClose}
    >
      <Loaded read={read}>
        {(loaded) =>
          isPlanned(loaded) ? (
            <PlannedOrder order={loaded} form={form} writing={writing} />
          ) : (
            <EndedOrder order={loaded} error={writing.error} />
          )
        }
      </Loaded>
    </Dialog>
  )
}

/** `error`: a colleague may have ended it first, and otherwise than this user was about to. */
function EndedOrder({ order, error }: { order: ProductionOrderRecord; error: string | null }) {
  // Costs, consumption and the stock note belong to a done order. One that ended in another way
  // shows just its status, the time if there is one, the remarks and the error. With good_qty 0,
  // say all 5 pieces scrapped, the tile for the unit cost is left out, the note turns to a
  // warning, and those who may see both costs and the finance page are told about the loss.
  const isDone = order.status === 'done'
  return (
    <div className="lg-body prod-body">
      <div className="kx-wrap">
        <OrderStatus status={order.status} />
        {order.completed_at && <span className="prod-quiet">{formatDayTime(order.completed_at)}</span>}
      </div>
      {isDone && (
        <Cost>
          <SumTiles
            sums={[
              ['Сировина', order.material_cost],
              ['Праця', order.labor_cost],
              ['Накладні', order.overhead_cost],
              ...(order.good_qty > 0 ? [['Собів / од', order.unit_cost] as const] : []),
            ]}
          />
        </Cost>
      )}
      {isDone && order.consumption.length > 0 && (
        <Rows label="Списано сировини">
          {order.consumption.map(({ material_code, material_name, qty, line_cost }, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the lines of a done order never change
            <li key={place}>
              <span>
                {material_code} · {material_name}
              </span>
              <span>{dotted(formatQty(qty), costText(line_cost))}</span>
            </li>
          ))}
        </Rows>
      )}
      <OrderRemarks order={order} />
      <ErrorNote error={error} />
      {isDone && (
        <Note tone={order.good_qty > 0 ? 'positive' : 'warning'}>
          Готове зараховано на склад: <b>+{order.good_qty} шт</b> {order.finished_sku}
          {order.scrap_qty > 0 && <Toned tone="negative"> · брак&nbsp;{order.scrap_qty}&nbsp;шт</Toned>}
        </Note>
      )}
      {isDone && order.good_qty === 0 && canSeePage('finance') && (
        <Cost>
          <p className="prod-quiet">
            Випуск обійшовся в {costText(order.total_cost)}. Прибуток від цього не зменшується: внесіть втрату у
            «Витрати» на сторінці «Фінанси».
          </p>
        </Cost>
      )}
    </div>
  )
}
