/*
 * Turns the cart into one order with one recipient. The catalogue owns the cart, while
 * `useOrderForm` holds the recipient's draft, the result and the error, so the two are emptied
 * separately. Each render derives lines, sum and earning from the cart and the page's goods.
 * Submitting sends the lines and then takes the ordered pieces out of the cart.
 */
import type { FormEvent } from 'react'
import { formatUah } from '@/core/format'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { PiecesInput } from '@/ui_kit/PiecesInput'
import { type Cart, cartLines, cartSum, earningOf, withQty } from './orderDraft'
import { DropInput, Money, type OnPage, Problem } from './pieces'
import { OrderResult, RecipientFields } from './RecipientFields'
import { useOrderForm } from './useOrderForm'

const EMPTY: Cart = new Map()

interface Props extends OnPage {
  cart: Cart
  setCart: (change: (cart: Cart) => Cart) => void
}

/** Stays mounted while the cart is empty: the line about its last order is all that is shown then. */
export function DropCart({ token, page, cart, setCart }: Props) {
  // Called before the early return below: hooks may not be skipped, and the result of the last
  // order has to outlive the emptied cart.
  const form = useOrderForm({ token, page })
  const lines = cartLines(cart)
  if (lines.length === 0)
    return (
      form.result && (
        <div className="dp-card">
          <OrderResult order={form.result} payWhere="в «Мої замовлення»" />
        </div>
      )
    )

  // A cart may hold a SKU that the page no longer lists. Its line then shows the SKU instead of a
  // name, and its plus button is disabled because the stock counts as 0.
  const items = new Map(page.items.map((item) => [item.sku, item]))
  const sum = cartSum(lines, items)
  const isSeller = page.ship_mode === 'seller'
  // Null means that no earning is shown: where the seller ships, or when `earningOf` gives none.
  const earning = isSeller ? earningOf(form.draft, sum) : null

  // The page's stock goes along as the limit. The minus button may pass 0 here, while the typed
  // field passes on only numbers above 0.
  const setQty = (sku: string, qty: number) => setCart((known) => withQty(known, sku, qty, items.get(sku)?.qty))
  /** What he has added while the order was on its way stays in the cart. */
  const withoutOrdered = (known: Cart) =>
    lines.reduce((left, { sku, qty }) => withQty(left, sku, (left.get(sku) ?? 0) - qty), known)

  /** The next cart is most often another buyer's. */
  function clear() {
    // Asked only when the form is begun; a refusal leaves both the cart and the buyer's data
    // untouched.
    if (form.isBegun && !confirm('Очистити кошик? Дані покупця теж зникнуть.')) return
    setCart(() => EMPTY)
    form.clear()
  }
  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    // The cart is changed by a function, so the ordered pieces are taken from the cart as it is at
    // that moment. If 2 were ordered and a third was added meanwhile, 1 stays. `lines` are those
    // of the render that was submitted, the same that were sent.
    void form.send({ items: lines }, () => setCart(withoutOrdered))
  }

  return (
    <form className="dp-card" aria-label="Кошик" noValidate onSubmit={handleSubmit} onKeyDown={enterGoesOn}>
      <fieldset className="dp-stack" disabled={form.isBusy}>
        <h2>Кошик — одне замовлення, одна ТТН</h2>
        {lines.map(({ sku, qty }) => (
          <div key={sku} className="dp-cart-line">
            <span>{items.get(sku)?.name ?? sku}</span>
            <button type="button" className="dp-btn" data-round aria-label="Менше" onClick={() => setQty(sku, qty - 1)}>
              −
            </button>
            <PiecesInput className="dp-input" value={qty} onChange={(pieces) => pieces > 0 && setQty(sku, pieces)} />
            <button
              type="button"
              className="dp-btn"
              data-round
              aria-label="Більше"
              disabled={qty >= (items.get(sku)?.qty ?? 0)}
              onClick={() => setQty(sku, qty + 1)}
            >
              +
            </button>
          </div>
        ))}
        {sum !== null && (
          <p>
            Ваша ціна разом: <Money sum={sum} />
          </p>
        )}
        <RecipientFields
          token={token}
          page={page}
          form={form}
          priceLabel="Ціна для покупця за все — накладений платіж, грн"
        />
        {earning !== null && earning < 0 && (
          <p data-tone="negative">Менше за вашу ціну ({formatUah(sum, { unit: 'грн', digits: 'exact' })})</p>
        )}
        {earning !== null && earning >= 0 && (
          <p>
            Ваш заробіток: <Money sum={earning} />
          </p>
        )}
        {!isSeller && (
          <DropInput
            inputMode="numeric"
            placeholder="Номер ТТН, якщо вже виписали самі (необовʼязково)"
            value={form.draft.manual_ttn}
            onChange={(manual_ttn) => form.change({ manual_ttn })}
          />
        )}
        <div className="dp-line">
          <button type="submit" className="dp-btn dp-btn-primary">
            {form.isBusy ? 'Оформлюю…' : 'Оформити замовлення'}
          </button>
          <button type="button" className="dp-btn" onClick={clear}>
            Очистити
          </button>
        </div>
        {/* What was said of the last order is still there when the next one's first goods bring this form back. */}
        {form.result && <OrderResult isStill order={form.result} payWhere="в «Мої замовлення»" />}
        <Problem>{form.error}</Problem>
      </fieldset>
    </form>
  )
}
