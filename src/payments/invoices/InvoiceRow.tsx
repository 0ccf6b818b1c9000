import { Building2, CreditCard } from 'lucide-react'
import { dotted } from '@/core/format'
import { Pill } from '@/ui_kit/Pill'
import { INVOICE_STATUSES, type InvoiceRecord, isB2b, statusOf } from '../invoice'
import { invoiceDay, invoiceSum } from './invoiceTexts'

export function InvoiceStatusPill({ invoice }: { invoice: InvoiceRecord }) {
  const { label, tone } = INVOICE_STATUSES[statusOf(invoice)]
  return <Pill tone={tone}>{label}</Pill>
}

export function InvoiceRow({ invoice, onClick }: { invoice: InvoiceRecord; onClick: () => void }) {
  const { number, description, customer_name, customer_phone, order_id, amount, rest, paid_at, created_at } = invoice
  const buyer = dotted(customer_name, customer_phone, order_id && `Замовлення #${order_id}`)
  const Icon = isB2b(invoice) ? Building2 : CreditCard
  return (
    <li>
      <button type="button" className="inv-row" onClick={onClick}>
        <span className="inv-kind" title={isB2b(invoice) ? 'Для юрособи' : 'Карткою'}>
          <Icon size={17} strokeWidth={1.8} />
        </span>
        <span className="inv-about">
          <span className="inv-number">
            <b className="kx-mono">{number}</b>
            <InvoiceStatusPill invoice={invoice} />
          </span>
          <span>{description || '—'}</span>
          {buyer && <small>{buyer}</small>}
        </span>
        <span className="inv-money">
          <b>{invoiceSum(amount)}</b>
          {rest !== undefined && <small>Залишилось {invoiceSum(rest)}</small>}
          <small>{paid_at ? `Оплачено: ${invoiceDay(paid_at)}` : invoiceDay(created_at)}</small>
        </span>
      </button>
    </li>
  )
}
