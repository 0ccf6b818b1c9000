import { ShoppingBasket } from 'lucide-react'
import { formatUah } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { CartLine } from './CartLine'
import { shortageText, withChange, withoutLine } from './cart'
import { PaymentPanel } from './PaymentPanel'
import { SaleResult } from './SaleResult'
import type { Counter } from './useCounter'
import { type TransferLink, useTransferLink } from './useTransferLink'

export function ReceiptPanel({ counter }: { counter: Counter }) {
  const { cart, setCart, added, result, writing } = counter
  const transfer = useTransferLink(counter)
  return (
    <section className="kx-card pos-receipt" aria-label="Чек">
      <header>
        <h2>Чек</h2>
        {cart.length > 0 && (
          <Button kind="ghost" onClick={() => setCart([])}>
            Очистити
          </Button>
        )}
      </header>
      {result && (
        <SaleResult
          sale={result}
          isIssuing={writing.isRunning(`receipt:${result.id}`)}
          onIssue={() => counter.issueSaleReceipt(result)}
        />
      )}
      {cart.length === 0 && !result && (
        <p className="pos-nothing">
          <ShoppingBasket size={26} strokeWidth={1.5} />
          Скануйте штрих-код або натисніть товар у списку
        </p>
      )}
      {cart.length > 0 && (
        <>
          <ul className="pos-lines">
            {cart.map((line) => (
              <CartLine
                key={line.sku}
                line={line}
                added={added?.sku === line.sku ? added : undefined}
                onChange={(change) => setCart((lines) => withChange(lines, line.sku, change))}
                onRemove={() => setCart((lines) => withoutLine(lines, line.sku))}
              />
            ))}
          </ul>
          <Checkout counter={counter} transfer={transfer} />
        </>
      )}
      <ErrorNote error={writing.error} />
    </section>
  )
}

function Checkout({ counter, transfer }: { counter: Counter; transfer: TransferLink }) {
  const { cart, fields, type, totals, isSelling } = counter
  const { subtotal, discount, total } = totals
  const shortage = shortageText(cart)
  return (
    <>
      <div className="pos-extras">
        <TextField
          label="Знижка (сума або %)"
          placeholder="0 або 10%"
          value={fields.discount}
          onChange={(typed) => type({ discount: typed })}
        />
        <TextField
          label="Телефон покупця (необовʼязково)"
          type="tel"
          placeholder="0…"
          value={fields.phone}
          onChange={(phone) => type({ phone })}
        />
      </div>
      <PaymentPanel counter={counter} transfer={transfer} />
      {shortage && <Note tone="warning">{shortage}</Note>}
      <p className="pos-figure pos-total">
        {discount > 0
          ? `${formatUah(subtotal, { digits: 'whole' })} − ${formatUah(discount, { digits: 'whole' })}`
          : 'До сплати'}
        <b>{formatUah(total)}</b>
      </p>
      <Button
        size="lg"
        kind="primary"
        className="pos-sell"
        isBusy={isSelling}
        busyLabel="Проводжу…"
        onClick={counter.completeSale}
      >
        Оплачено — продати
      </Button>
    </>
  )
}
