/*
 * Shows one supplier in a dialog: money totals, a form to record a payment, the supplier's
 * purchases and the payments already made. The card loads the supplier by id and hands the loaded
 * record to the sections below it. The payment form and the payment list share one write object,
 * so a failure in either shows in the same error note and the dialog is busy for both. Sums, the
 * form and the payment list are wrapped in cost visibility checks, while purchases and the note
 * show regardless. Editing swaps the whole dialog for the supplier editor.
 */
import { Pencil, Trash2, Truck } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { type Write, writeGuard } from '@/core/api/useWrite'
import { dotted } from '@/core/format'
import { canDo, canSeeCosts } from '@/core/rights'
import { isoToDmy } from '@/core/time'
import { useKeptText } from '@/core/useKeptText'
import { Button } from '@/ui_kit/Button'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { SelectField } from '@/ui_kit/Field'
import { IconButton } from '@/ui_kit/IconButton'
import { Loaded } from '@/ui_kit/Loaded'
import { AmountField } from '@/ui_kit/NumberFields'
import { decimalOrZero, fieldText, formatUahSign } from '../figures'
import { Cost, costText, debtTone, Rows, SumTiles, Toned } from '../pieces'
import { deletePayment, paymentKey, paySupplier, useProductionWrite, useSupplier } from '../productionData'
import type { ProductionSupplierDetails, PurchaseOrderRecord } from '../records'
import { PurchaseStatus } from '../statuses'
import { ProductionSupplierEditor } from './ProductionSupplierEditor'

/** A sum that nobody knows to be paid still stands in its field when the card is opened again. */
const guard = writeGuard()

/**
 * The editor takes the place of the card's dialog, but this component stays mounted, so closing
 * the editor comes back to the card. Deleting the supplier there calls onClose, which closes the
 * card as well, since there is nothing left to show.
 */
export function ProductionSupplierCard({ supplierId, onClose }: { supplierId: number; onClose: () => void }) {
  const read = useSupplier(supplierId)
  const known = read.data
  const writing = useProductionWrite(guard)
  const [isEditing, setEditing] = useState(false)
  // Both conditions are needed: the editor fills its draft from the record when it opens, so it
  // must not appear before the supplier has loaded.
  if (known && isEditing)
    return <ProductionSupplierEditor supplier={known} onDeleted={onClose} onClose={() => setEditing(false)} />
  return (
    <Dialog
      icon={Truck}
      title={known?.name ?? 'Постачальник'}
      subtitle={known ? dotted(known.phone, known.email) || '—' : '…'}
      maxWidth={560}
      isBusy={writing.isBusy}
      onClose={onClose}
    >
      <Loaded read={read}>
        {(supplier) => (
          <>
            <div className="lg-body prod-body">
              <Cost>
                <SumTiles
                  sums={[
                    ['Закуплено', supplier.billed],
                    ['Оплачено', supplier.paid, 'positive'],
                    ['Борг', supplier.debt, debtTone(supplier.debt)],
                  ]}
                />
                <PaymentForm supplier={supplier} writing={writing} />
              </Cost>
              <ErrorNote error={writing.error} />
              {supplier.purchase_orders.length > 0 && <Purchases supplier={supplier} />}
              {canSeeCosts() && supplier.payments.length > 0 && <Payments supplier={supplier} writing={writing} />}
              {supplier.note && <p className="prod-quiet">{supplier.note}</p>}
            </div>
            <DialogFooter>
              <Button icon={Pencil} size="lg" disabled={writing.isBusy} onClick={() => setEditing(true)}>
                Редагувати
              </Button>
            </DialogFooter>
          </>
        )}
      </Loaded>
    </Dialog>
  )
}

interface Props {
  supplier: ProductionSupplierDetails
  writing: Write
}
/**
 * A canceled purchase is never owed, whatever its debt says: canceled with a debt of 500 gives
 * false, any other status with 500 gives true, and a debt of 0 or less gives false.
 */
const isOwed = ({ status, debt }: PurchaseOrderRecord) => status !== 'canceled' && debt > 0

/**
 * An empty purchase means a general payment, the same value as the first option of the select.
 * Sending a payment puts the draft back to this.
 */
const NO_PAYMENT = { amount: '', purchase: '' }

function PaymentForm({ supplier, writing: { write, isBusy, setError } }: Props) {
  // Kept under a key of this supplier, so a sum typed for one does not turn up at another. Only
  // the amount decides whether the draft counts as filled: a purchase chosen without a sum does
  // not.
  const [draft, setDraft] = useKeptText(paymentKey(supplier.id), NO_PAYMENT, ({ amount }) => amount !== '')
  // Select values are strings, so ids are compared as text: purchase 17 matches '17'. The empty
  // choice matches nothing and leaves chosen undefined, which becomes po_id null in the payment.
  const chosen = supplier.purchase_orders.find(({ id }) => String(id) === draft.purchase)
  // Paid meanwhile, the chosen one stays: without it the field would say that this is a general payment.
  const offered = supplier.purchase_orders.filter((purchase) => isOwed(purchase) || purchase === chosen)

  // The supplier's debt is only a placeholder in the field and is not taken as the amount: with
  // the field left empty, nothing is sent. A sum above the debt is not refused here.
  async function pay(event: FormEvent) {
    event.preventDefault()
    const amount = decimalOrZero(draft.amount)
    if (amount <= 0) return
    // The select still offers a chosen purchase after it has been paid, so it has to be refused
    // here, at the moment of sending.
    if (chosen && !isOwed(chosen)) return setError(`За закупкою #${chosen.id} боргу вже немає`)
    const send = async () => {
      // The draft is emptied only once this call has succeeded. If it throws, the next line is
      // skipped and the typed sum stays in the field.
      await paySupplier(supplier, { amount, po_id: chosen?.id ?? null })
      // Also when the card has been left by now: kept, it would be paid a second time.
      setDraft(NO_PAYMENT)
    }
    // The prefix keeps this key apart from those of payment deletions, which are bare payment ids:
    // 'pay:5' for supplier 5 is not the 5 of payment 5.
    await write(send, { key: `pay:${supplier.id}` })
  }
  return (
    <form className="prod-box" data-kept onSubmit={pay} onKeyDown={enterGoesOn}>
      <b>Додати оплату</b>
      <div className="prod-fields prod-payment">
        <AmountField
          label="Сума, ₴"
          placeholder={fieldText(Math.max(0, supplier.debt))}
          value={draft.amount}
          onChange={(amount) => setDraft({ ...draft, amount })}
        />
        <SelectField
          label="За закупку (необов'язково)"
          options={[
            ['', '— загальна оплата —'],
            ...offered.map(({ id, debt }) => [String(id), `#${id} (борг ${formatUahSign(debt)})`] as const),
          ]}
          value={draft.purchase}
          onChange={(purchase) => setDraft({ ...draft, purchase })}
        />
        <Button type="submit" size="lg" kind="primary" disabled={isBusy}>
          Оплатити
        </Button>
      </div>
    </form>
  )
}

/**
 * A canceled purchase gets a dash instead of a debt or a paid mark. For the others a debt of 0 or
 * less reads as paid, even when the purchase cost nothing.
 */
const Purchases = ({ supplier }: Pick<Props, 'supplier'>) => (
  <Rows label="Закупки">
    {supplier.purchase_orders.map(({ id, status, total_cost, debt }) => (
      <li key={id}>
        <span className="kx-wrap">
          {dotted(`#${id}`, costText(total_cost))} <PurchaseStatus status={status} />
        </span>
        {status === 'canceled' ? (
          <span>—</span>
        ) : (
          <Cost>
            <Toned tone={debtTone(debt)}>{debt > 0 ? `борг ${formatUahSign(debt)}` : 'оплачено'}</Toned>
          </Cost>
        )}
      </li>
    ))}
  </Rows>
)

/**
 * Each delete button is disabled by its own payment id, not by the shared isBusy, so deleting one
 * payment does not block the other rows. The write starts only if the confirmation returns true. A
 * payment with po_id null is a general one and shows no purchase number.
 */
const Payments = ({ supplier, writing: { write, isRunning } }: Props) => (
  <Rows label="Оплати">
    {supplier.payments.map(({ id, amount, paid_at, po_id }) => (
      <li key={id}>
        <span className="kx-wrap">
          {formatUahSign(amount)}{' '}
          <span className="prod-quiet">
            {isoToDmy(paid_at)}
            {po_id !== null && ` · #${po_id}`}
          </span>
        </span>
        {canDo('stock_edit') && (
          <IconButton
            icon={Trash2}
            isDanger
            title={`Видалити оплату ${formatUahSign(amount)}`}
            disabled={isRunning(id)}
            onClick={() =>
              confirm(`Видалити оплату?\n${formatUahSign(amount)} · ${isoToDmy(paid_at)}`) &&
              write(() => deletePayment(id), { key: id })
            }
          />
        )}
      </li>
    ))}
  </Rows>
)
