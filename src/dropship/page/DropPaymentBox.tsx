/*
 * Shows where and how much to pay for one order, and lets the dropper report that he has paid. The
 * payee is read anew every 15 seconds while the box stands open, so the details can change under
 * his eyes; Payment compares them with the first ones it got and warns him. A successful report
 * goes to the parent through onPaid, which decides what becomes of the box.
 */
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { formatUah } from '@/core/format'
import { isSameValue } from '@/core/merged'
import { plainIban } from '@/core/taxCodes'
import { BANK_TEXT_LENGTH, bankLinkOf, orderPurpose } from '@/payments/paymentLink'
import { groupBy4 } from '../dropFormat'
import { type DropperOrderRecord, PLAIN_FAILURE } from '../dropper'
import { reportDropPayment, useDropPayee } from './dropData'
import { DropCopyRow, type OnPage, PaymentSentPill, Problem, Unread } from './pieces'

interface Props extends Pick<OnPage, 'token'> {
  order: DropperOrderRecord
  /**
   * Gets the order with paid_reported_at filled in.
   */
  onPaid: (order: DropperOrderRecord) => void
}

export function DropPaymentBox(props: Props) {
  const { data, error, mutate } = useDropPayee(props.token)
  // Data goes before the error, so a failed reread does not take away details already shown.
  // Payment mounts only once there is data, which its first snapshot relies on.
  if (data) return <Payment {...props} page={data} />
  if (error) return <Unread text="Не вдалося завантажити реквізити" onRetry={mutate} />
  return <p className="dp-muted">Завантаження…</p>
}

function Payment({ token, page, order, onPaid }: Props & Pick<OnPage, 'page'>) {
  const { write, isBusy, error } = useWrite({ otherwise: PLAIN_FAILURE })
  const isDeposit = order.ship_mode === 'seller'
  const purpose = isDeposit ? `Застава за замовлення №${order.id}` : orderPurpose(order.id)
  // Only null or undefined falls through: a pay_amount of 0 stays "0" and does not turn into
  // amount_due.
  const amount = String(order.pay_amount ?? order.amount_due ?? '')
  const iban = plainIban(page.pay_iban ?? '')
  // Kept without spaces for copying; groupBy4 is applied for display only.
  const card = (page.pay_card ?? '').replace(/\s/g, '')
  const code = page.pay_code ?? ''
  const recipient = page.pay_recipient ?? ''
  const receiver = {
    receiver_name: recipient.slice(0, BANK_TEXT_LENGTH),
    receiver_iban: iban,
    receiver_code: code,
  }
  // The state has no setter, so it keeps the details of the first render for as long as the box is
  // mounted.
  const [first] = useState({ ...receiver, card })
  // The card is added on both sides because the bank link, built from receiver, does not carry it.
  const isReplaced = !isSameValue(first, { ...receiver, card })
  const report = () =>
    write(() => reportDropPayment(token, order.id), {
      // The answer is spread last, so a paid_reported_at from the server wins over the local
      // clock.
      onDone: (said) => onPaid({ ...order, paid_reported_at: new Date().toISOString(), ...said }),
    })
  // Without an IBAN, a code or a recipient there is no link, and only the rows for copying are
  // offered.
  const bankLink = iban && code && recipient ? bankLinkOf({ ...receiver, amount, purpose }) : null

  return (
    <div className="dp-inset dp-payment">
      <h3>{isDeposit ? 'Спершу внесіть заставу постачальнику' : 'Спершу оплатіть замовлення продавцю'}</h3>
      <p className="dp-muted">
        {bankLink
          ? 'Оплатіть у своєму банку одним натиском або переказом за реквізитами.'
          : 'Переказ на IBAN або картку.'}
        {' ТТН створиться після того, як продавець побачить гроші.'}
      </p>
      {isReplaced && (
        <Problem isStill>Постачальник щойно змінив реквізити. Платіть лише за тими, що показані тут.</Problem>
      )}
      <DropCopyRow label="Сума" value={amount} display={formatUah(amount, { unit: 'грн', digits: 'exact' })} />
      {bankLink && (
        <a className="dp-btn dp-btn-primary" href={bankLink} target="_blank" rel="noopener noreferrer">
          Оплатити в банку
        </a>
      )}
      <DropCopyRow label="IBAN" value={iban} display={groupBy4(iban)} />
      <DropCopyRow label="ЄДРПОУ / РНОКПП" value={code} />
      <DropCopyRow label="Номер картки" value={card} display={groupBy4(card)} />
      <DropCopyRow label="Отримувач" value={recipient} />
      <DropCopyRow label="Призначення платежу" value={purpose} />
      {order.paid_reported_at ? (
        <PaymentSentPill />
      ) : (
        <button type="button" className="dp-btn dp-btn-primary" disabled={isBusy} onClick={report}>
          {isBusy ? 'Надсилаю…' : 'Я оплатив'}
        </button>
      )}
      <Problem>{error}</Problem>
    </div>
  )
}
