/*
 * Shows one purchase order and lets the user receive its materials, pay its debt or cancel it. The
 * outer dialog loads the order and holds the typed quantities. The inner part draws the lines and
 * sends the writes, and all of them share one write object and so one error note and busy state.
 * Materials can be received in two ways: only the quantities typed in, or everything that remains,
 * after a confirmation. Quantity fields exist just for lines that still expect something and for
 * users who may edit stock.
 */
import { CircleCheck, ShoppingCart } from 'lucide-react'
import { useState } from 'react'
import type { Write } from '@/core/api/useWrite'
import { canDo, canSeeCosts } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { isUnreadable } from '@/ui_kit/NumberFields'
import { decimalOrZero, formatQty, formatUahSign, isBlank } from '../figures'
import { LineInput } from '../LineEditor'
import { Cost, debtTone, Rows, Toned } from '../pieces'
import { cancelPurchase, payPurchase, receivePurchase, useProductionWrite, usePurchase } from '../productionData'
import { isAwaited, type PurchaseOrderRecord } from '../records'
import { PurchaseStatus } from '../statuses'
import { isPartTyped, type TypedQuantities } from './arrived'

/** The lines of which more may come: each has a field for what has arrived. */
const openLines = (purchase: PurchaseOrderRecord) =>
  isAwaited(purchase) && canDo('stock_edit') ? purchase.items.filter((line) => line.qty_remaining > 0) : []

export function PurchaseOrderDialog({ purchaseId, onClose }: { purchaseId: number; onClose: () => void }) {
  const read = usePurchase(purchaseId)
  const writing = useProductionWrite()
  // Held here and not in Purchase, because the dialog's isDirty needs it as well. Only open lines
  // count there: text left at a line that has since been fully received no longer makes the dialog
  // dirty.
  const [typed, setTyped] = useState<TypedQuantities>({})
  return (
    <Dialog
      icon={ShoppingCart}
      title={read.data ? `Закупка #${purchaseId}` : 'Закупка'}
      subtitle={read.data ? (read.data.supplier_name ?? 'Без постачальника') : '…'}
      maxWidth={560}
      isBusy={writing.isBusy}
      isDirty={read.data && openLines(read.data).some(({ id }) => !isBlank(typed[id] ?? ''))}
      onClose={onClose}
    >
      <Loaded read={read}>
        {(purchase) => <Purchase purchase={purchase} typed={typed} onTyped={setTyped} writing={writing} />}
      </Loaded>
    </Dialog>
  )
}

interface Props {
  purchase: PurchaseOrderRecord
  writing: Write
}
interface PurchaseProps extends Props {
  typed: TypedQuantities
  onTyped: (typed: TypedQuantities) => void
}
function Purchase({ purchase, typed, onTyped, writing }: PurchaseProps) {
  const { id, status, goods_total, extra_cost, total_cost, items, note } = purchase
  const { write, isBusy, error, setError } = writing

  // Empty when the order is not awaited or the user may not edit stock, which hides the quantity
  // fields and both receive buttons. The filter keeps the same line objects, and
  // open.includes(line) below relies on that identity.
  const open = openLines(purchase)
  // Without lines everything that remains is received, with lines only those given. An empty array
  // is therefore not the same as no argument: it is refused below with a message.
  async function receive(lines?: Parameters<typeof receivePurchase>[1]) {
    // Must come before the check for an empty list. Text that is not a number is dropped from
    // typedLines, so without this check the other lines would be received and the bad one silently
    // left out.
    if (lines && open.some((line) => isUnreadable(typed[line.id] ?? ''))) return setError('Вкажи кількість числом')
    if (lines?.length === 0) return setError('Вкажи скільки приймаєш')
    // Only receiving everything asks first; for typed lines this is false. The question lists what
    // remains of each open line and warns if the typed numbers differ. With 10 and 5 remaining,
    // typing 4 and nothing adds the warning, while typing 10 and 5 does not. The filter removes
    // the false left when there is no warning.
    const asks = !lines && {
      title: 'Уся ця сировина вже у вас?',
      text: [
        ...open.map((line) => `${line.material_name} — ${formatQty(line.qty_remaining)} ${line.unit}`),
        isPartTyped(open, typed) && 'Вказані кількості не врахуються.',
      ]
        .filter(Boolean)
        .join('\n'),
      verb: 'Прийняти все',
    }
    // The fields are cleared only after success, so a failed write keeps the typed quantities for
    // another try.
    if (await write(() => receivePurchase(purchase, lines), { key: 'receive', asks })) onTyped({})
  }
  // Lines left empty or at zero are not sent. With 10 and 5 remaining and only 4 typed at the
  // first, the result is one item with qty 4. The quantity is not capped at what remains.
  const typedLines = open
    .map((line) => ({ item_id: line.id, qty: decimalOrZero(typed[line.id] ?? '') }))
    .filter(({ qty }) => qty > 0)
  // Canceling does not take back what has already been received, and the question tells the user
  // so.
  const cancel = () =>
    write(() => cancelPurchase(id), {
      key: 'cancel',
      asks: {
        title: 'Анулювати закупку?',
        text: 'Вже прийнята сировина лишиться на складі.',
        verb: 'Анулювати',
        isDanger: true,
      },
    })

  return (
    <>
      <div className="lg-body prod-body">
        <div className="kx-wrap">
          <PurchaseStatus status={status} />
          <Cost>
            <span>
              Товар {formatUahSign(goods_total)}
              {extra_cost > 0 && ` + дод. ${formatUahSign(extra_cost)}`} = <b>{formatUahSign(total_cost)}</b>
            </span>
          </Cost>
        </div>
        {status !== 'canceled' && canSeeCosts() && <PaymentBox purchase={purchase} writing={writing} />}
        <Rows>
          {items.map((line) => (
            <li key={line.id}>
              <span>
                {line.material_code} · {line.material_name}
                <span className="prod-quiet prod-under">
                  Замовлено {formatQty(line.qty_ordered)} {line.unit} · прийнято {formatQty(line.qty_received)}
                  <Cost> · ціна {formatUahSign(line.unit_price)}</Cost>
                </span>
              </span>
              {line.qty_remaining <= 0 && (
                <Toned tone="positive">
                  <CircleCheck size={17} aria-label="Прийнято" />
                </Toned>
              )}
              {open.includes(line) && (
                <LineInput
                  label={`Прийняти: ${line.material_code}`}
                  placeholder={`+${formatQty(line.qty_remaining)}`}
                  value={typed[line.id] ?? ''}
                  onChange={(text) => onTyped({ ...typed, [line.id]: text })}
                />
              )}
            </li>
          ))}
        </Rows>
        {note && <p className="prod-quiet">{note}</p>}
        <ErrorNote error={error} />
        {status === 'received' && <Note tone="positive">Усю сировину прийнято на склад.</Note>}
      </div>
      {isAwaited(purchase) && (
        <DialogFooter>
          <div className="kx-dialog-aside">
            <Button size="lg" kind="ghost danger" disabled={isBusy} onClick={cancel}>
              Скасувати
            </Button>
          </div>
          {open.length > 0 && (
            <>
              <Button size="lg" disabled={isBusy} onClick={() => receive(typedLines)}>
                Прийняти вказане
              </Button>
              <Button size="lg" kind="primary" isBusy={isBusy} busyLabel="…" onClick={() => receive()}>
                Прийняти все
              </Button>
            </>
          )}
        </DialogFooter>
      )}
    </>
  )
}

/**
 * Drawn only for orders that are not canceled and users who may see costs; the caller checks both.
 * The button disappears once the debt is 0 or less.
 */
function PaymentBox({ purchase, writing: { write, isBusy } }: Props) {
  const { paid, debt } = purchase
  // There is no amount to enter: the whole debt is confirmed and paid. A part of it can be paid
  // from the supplier card.
  const pay = () =>
    confirm(`Записати оплату ${formatUahSign(debt)} постачальнику?`) &&
    write(() => payPurchase(purchase), { key: 'pay' })
  return (
    <div className="prod-total">
      <span>
        Оплачено {formatUahSign(paid)} ·{' '}
        <Toned tone={debtTone(debt)}>{debt > 0 ? `борг ${formatUahSign(debt)}` : 'оплачено повністю'}</Toned>
      </span>
      {debt > 0 && (
        <Button disabled={isBusy} onClick={pay}>
          Оплатити борг
        </Button>
      )}
    </div>
  )
}
