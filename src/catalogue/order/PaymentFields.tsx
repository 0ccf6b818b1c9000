/*
 * Lets the user choose how an order is paid and, for a part prepayment, type the sum. The parent
 * holds the choice and the typed text; the parsed sum and the hint are worked out anew on each
 * render, so they follow a changed total too.
 */
import { formatUah } from '@/core/format'
import { AmountField } from '@/ui_kit/NumberFields'
import { SegField } from '@/ui_kit/SegField'
import { owedOnDelivery } from '@/waybills/cashOnDelivery'
import { type PaymentChoice, partPrepaid } from '../manualOrder'

export interface Payment {
  choice: PaymentChoice
  /** As it is typed. */
  prepaid: string
}
const CHOICES = [
  ['cod', 'Наложка'],
  ['part', 'Передоплата + наложка'],
  ['prepay', 'Оплачено повністю'],
] as const

interface Props {
  payment: Payment
  total: number
  onChange: (payment: Payment) => void
}
export function PaymentFields({ payment, total, onChange }: Props) {
  // Null stands for text that gives no usable part of the total, and the hint then falls back to a
  // general sentence. The typed text survives a switch to another choice, because `onChange`
  // spreads the old payment.
  const prepaid = partPrepaid(payment.prepaid, total)
  return (
    <>
      <SegField
        label="Оплата"
        options={CHOICES}
        value={payment.choice}
        onChange={(choice) => onChange({ ...payment, choice })}
      />
      {payment.choice === 'part' && (
        <div className="mo-prepaid">
          <AmountField
            label="Передоплата, ₴"
            value={payment.prepaid}
            onChange={(text) => onChange({ ...payment, prepaid: text })}
          />
          <p className="kx-hint">
            {prepaid === null
              ? 'Решту покупець оплатить на пошті'
              : `Наложка в ТТН (контроль оплати): ${formatUah(owedOnDelivery({ amount_total: total, prepaid }))}`}
          </p>
        </div>
      )}
    </>
  )
}
