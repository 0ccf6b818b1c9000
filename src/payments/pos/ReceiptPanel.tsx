import { ShoppingBasket } from 'lucide-react'
import type { Write } from '@/core/api/useWrite'
import { formatUah } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { CartLine } from './CartLine'
import { shortageText, withChange } from './cart'
import { PaymentPanel } from './PaymentPanel'
import { SaleResult } from './SaleResult'
import type { NextSale } from './useNextSale'
import type { Selling } from './useSelling'
import { type TransferLink, useTransferLink } from './useTransferLink'

interface Props {
  next: NextSale
  selling: Selling
  writing: Write
}
/** What became of the last sale, and below it the next one. */
export function ReceiptPanel({ next, selling, writing }: Props) {
  const { cart, setCart, added } = next
  const { result } = selling
  const transfer = useTransferLink(next, writing)
  return (
    <section className="kx-card pos-receipt" aria-label="Чек">
      <header>
        <h2>Чек</h2>
        {cart.length > 0 && (
          <Button kind="ghost" onClick={next.empty}>
            Очистити
          </Button>
        )}
      </header>
      {/* Whoever scans without looking hears what it was. */}
      <span className="kx-by-ear" aria-live="polite">
        {cart.find(({ sku }) => sku === added?.sku)?.name}
      </span>
      {result && (
        <SaleResult
          sale={result}
          isIssuing={writing.isRunning(`receipt:${result.id}`)}
          onIssue={() => selling.issueReceipt(result)}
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
                onRemove={() => next.removeLine(line.sku)}
              />
            ))}
          </ul>
          <Checkout next={next} selling={selling} transfer={transfer} />
        </>
      )}
      <ErrorNote error={writing.error} />
    </section>
  )
}

function Checkout({ next, selling, transfer }: Omit<Props, 'writing'> & { transfer: TransferLink }) {
  const { cart, fields, fill, totals } = next
  const { subtotal, discount, total } = totals
  const shortage = shortageText(cart)
  return (
    <>
      <div className="pos-extras">
        <TextField
          label="Знижка (сума або %)"
          placeholder="0 або 10%"
          value={fields.discount}
          onChange={(typed) => fill({ discount: typed })}
        />
        <TextField
          label="Телефон покупця (необовʼязково)"
          type="tel"
          placeholder="0…"
          value={fields.phone}
          onChange={(phone) => fill({ phone })}
        />
      </div>
      <PaymentPanel next={next} transfer={transfer} />
      {shortage && <Note tone="warning">{shortage}</Note>}
      <p className="pos-figure pos-total">
        {discount > 0
          ? `${formatUah(subtotal, { digits: 'exact' })} − ${formatUah(subtotal - total, { digits: 'exact' })}`
          : 'До сплати'}
        {/* The receipt names this sum to the kopeck: the buyer pays no other. */}
        <b>{formatUah(total, { digits: 'exact' })}</b>
      </p>
      <Button
        size="lg"
        kind="primary"
        className="pos-sell"
        isBusy={selling.isSelling}
        busyLabel="Проводжу…"
        onClick={selling.sell}
      >
        Оплачено — продати
      </Button>
    </>
  )
}
