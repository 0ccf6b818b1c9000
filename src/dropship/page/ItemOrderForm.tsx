/*
 * Orders one catalogue item: the quantity is held here, while recipient, place, sum and waybill
 * live in the draft of useOrderForm, which RecipientFields edits too. Submitting sends the SKU
 * with the quantity, and the order that comes back as form.result is shown under the form. If it
 * awaits payment, its payment box follows, and a reported payment is merged into the result only
 * if that same order is still shown.
 */
import { type FormEvent, useState } from 'react'
import { formatUah, toHundredths } from '@/core/format'
import { useUnsaved } from '@/core/unsaved'
import { parsePieces } from '@/core/wholePieces'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import type { DropCatalogItem } from '../dropper'
import { DropPaymentBox } from './DropPaymentBox'
import { earningOf } from './orderDraft'
import { DropInput, Money, type OnPage, Problem } from './pieces'
import { OrderResult, RecipientFields } from './RecipientFields'
import { useOrderForm } from './useOrderForm'

export function ItemOrderForm({ token, page, item }: OnPage & { item: DropCatalogItem }) {
  const form = useOrderForm({ token, page })
  // Kept as typed text, so the field can be empty for a moment while another number is typed.
  const [typedQty, setTypedQty] = useState('1')
  // Anything but the starting 1 counts as unsaved typing.
  useUnsaved(typedQty !== '1')
  // An emptied field means 1. Null stands for text that is no whole number; it shows the problem
  // and stops the submit.
  const qty = parsePieces(typedQty || '1')
  // What the goods cost the dropper: a price of 120.50 and 3 pieces give 361.50. It stays null
  // while the price or the quantity is unknown, and the prepayment line is then left out.
  const ownSum = item.price === null || qty === null ? null : toHundredths(item.price * qty)
  const isSeller = page.ship_mode === 'seller'

  function placeItemOrder(event: FormEvent) {
    event.preventDefault()
    // The form is noValidate, so the browser checks nothing and this line has to hold back a bad
    // quantity.
    if (qty === null) return
    // The callback puts the quantity back to 1; the draft is left to useOrderForm.
    void form.send({ sku: item.sku, qty }, () => setTypedQty('1'))
  }

  return (
    <>
      <form noValidate onSubmit={placeItemOrder} onKeyDown={enterGoesOn}>
        <fieldset className="dp-stack" disabled={form.isBusy}>
          <p className="dp-qty">
            Кількість
            <DropInput
              inputMode="numeric"
              aria-label="Кількість"
              aria-invalid={qty === null}
              value={typedQty}
              onChange={setTypedQty}
            />
            <span className="dp-muted">з {item.qty} доступно</span>
          </p>
          {qty === null && <Problem isStill>Кількість — ціле число</Problem>}
          {page.prepay_required && !isSeller && ownSum !== null && (
            <p>
              До оплати продавцю: <Money sum={ownSum} /> — спершу оплата, потім ТТН
            </p>
          )}
          <RecipientFields token={token} page={page} form={form} priceLabel="Ціна для покупця — накладений платіж, грн">
            {!page.np_configured && !isSeller && (
              <p data-tone="warning">
                Щоб система сама виписала ТТН — підключи NP-ключ вище. Або, якщо не хочеш цим морочитись, виписуй ТТН
                сам у своєму кабінеті НП і встав готовий номер нижче — тоді ключ взагалі не потрібен.
              </p>
            )}
          </RecipientFields>
          {isSeller ? (
            <div className="dp-inset">
              <Earning ownSum={ownSum} earning={earningOf(form.draft, ownSum)} />
              {page.seller_prepay > 0 && (
                <p>
                  Застава за замовлення: <Money sum={page.seller_prepay} /> — повертається на ваш баланс
                </p>
              )}
            </div>
          ) : (
            <div className="dp-stack dp-own-waybill">
              <p className="dp-muted">Або — якщо вже сам виписав ТТН у кабінеті НП, встав готовий номер тут:</p>
              <DropInput
                inputMode="numeric"
                placeholder="Номер ТТН (необов'язково)"
                value={form.draft.manual_ttn}
                onChange={(manual_ttn) => form.change({ manual_ttn })}
              />
            </div>
          )}
          <button type="submit" className="dp-btn dp-btn-primary">
            {form.isBusy ? 'Оформлюю…' : 'Підтвердити замовлення'}
          </button>
        </fieldset>
      </form>
      <Problem>{form.error}</Problem>
      {form.result && <OrderResult order={form.result} payWhere="нижче" />}
      {form.result?.status === 'awaiting_payment' && (
        <DropPaymentBox
          token={token}
          order={form.result}
          onPaid={(paid) => form.setResult((shown) => (shown?.id === paid.id ? { ...shown, ...paid } : shown))}
        />
      )}
    </>
  )
}

/**
 * With an own sum of 360, a buyer's price of 500 shows earnings of 140, and a price of 300 gives
 * -60 and the warning. The warning does not hold the order back: placeItemOrder never looks at the
 * earning.
 */
function Earning({ ownSum, earning }: { ownSum: number | null; earning: number | null }) {
  // earningOf gives null while the own sum is unknown or the buyer's price is not above 0.
  if (earning === null)
    return (
      <p className="dp-muted">
        Відправляє постачальник. Покупець платить на пошті, вам нараховується різниця з вашою ціною, коли посилку
        заберуть.
      </p>
    )
  // A negative earning implies a known ownSum, so there is a sum to print. An earning of exactly 0
  // goes on to the last case.
  if (earning < 0)
    return (
      <p data-tone="negative">Ціна для покупця менша за вашу ({formatUah(ownSum, { unit: 'грн', digits: 'exact' })})</p>
    )
  return (
    <p>
      Ваш заробіток: <Money sum={earning} /> — нарахується, коли посилку заберуть
    </p>
  )
}
