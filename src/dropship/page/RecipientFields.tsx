/*
 * Holds two parts of ordering: the fields for recipient, place and sum, and the line that tells
 * what became of the order. The fields keep no state of their own; each change goes as a partial
 * draft to the form handed in, so the parent and these fields work on one draft.
 */
import type { ReactNode } from 'react'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import type { DropperOrderRecord } from '../dropper'
import { PlaceFields } from './PlaceFields'
import { DropInput, type OnPage, type ProblemProps } from './pieces'
import type { OrderForm } from './useOrderForm'

interface Props extends OnPage {
  form: OrderForm
  /** What the buyer's price is called where the seller ships. */
  priceLabel: string
  /** Said above the place, while one is needed. */
  children?: ReactNode
}

export function RecipientFields({ token, page, form: { draft, change }, priceLabel, children }: Props) {
  const isSeller = page.ship_mode === 'seller'
  // The label is also the placeholder. Where the dropper ships, it tells him to type 0 for goods
  // already paid.
  const sumLabel = isSeller ? priceLabel : 'Сума накладеного платежу, грн (0 якщо вже оплачено)'
  // A waybill of spaces does not count. A real one hides the place and the children, but leaves
  // the picked place in the draft, so it is back once the number is erased.
  const hasOwnWaybill = !isSeller && draft.manual_ttn.trim() !== ''
  return (
    <>
      <div className="dp-pair">
        <DropInput
          placeholder="ПІБ отримувача"
          value={draft.recipient_name}
          onChange={(recipient_name) => change({ recipient_name })}
        />
        <DropInput
          type="tel"
          placeholder="Телефон (380XXXXXXXXX)"
          value={draft.recipient_phone}
          onChange={(recipient_phone) => change({ recipient_phone })}
        />
      </div>
      {!hasOwnWaybill && (
        <>
          {children}
          <PlaceFields
            token={token}
            cityPlaceholder="Місто отримувача"
            branchPlaceholder="Відділення отримувача"
            place={draft.place}
            onChange={(place) => change({ place })}
          />
        </>
      )}
      <div className="dp-sum">
        <span className="dp-muted" aria-hidden>
          {sumLabel}
        </span>
        <DropInput
          inputMode="decimal"
          placeholder={sumLabel}
          value={draft.cod_amount}
          onChange={(cod_amount) => change({ cod_amount })}
        />
      </div>
    </>
  )
}

interface ResultProps extends Pick<ProblemProps, 'isStill'> {
  order: DropperOrderRecord
  /**
   * Ends the sentence that asks for payment, such as «нижче» where the box stands below.
   */
  payWhere: string
}
/**
 * Payment is looked at first, then the waybill number: an order without one shows as being
 * processed. Unless isStill is set, the line is handed to bringIntoView as it mounts.
 */
export const OrderResult = ({ order, payWhere, isStill }: ResultProps) => (
  <p ref={isStill ? undefined : bringIntoView} data-tone="positive" role="status">
    {order.status === 'awaiting_payment' ? (
      `Замовлення №${order.id} створено — оплатіть його ${payWhere}`
    ) : !order.ttn_number ? (
      'Обробка…'
    ) : (
      <>
        ТТН створено: <b className="dp-mono">{order.ttn_number}</b>
      </>
    )}
  </p>
)
