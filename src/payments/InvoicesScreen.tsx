import { Building2, CreditCard, FileText, Landmark } from 'lucide-react'
import { useState } from 'react'
import { formatUah } from '@/core/format'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { KpiCard } from '@/ui_kit/KpiCard'
import { Loaded } from '@/ui_kit/Loaded'
import { LongList } from '@/ui_kit/LongList'
import { Screen, ScreenHeader, Tiles, Toolbar } from '@/ui_kit/Screen'
import type { InvoiceList, InvoiceRecord, InvoiceStatus } from './invoice'
import { InvoiceRow } from './invoices/InvoiceRow'
import { useInvoices } from './invoices/invoiceData'
import { invoiceSum } from './invoices/invoiceTexts'
import './invoices/invoices.css'

const B2bInvoiceDialog = loadable(() => import('./b2b/B2bInvoiceDialog'))
const IbanPaymentLinkDialog = loadable(() => import('./links/IbanPaymentLinkDialog'))
const NewInvoiceDialog = loadable(() => import('./invoices/NewInvoiceDialog'))
const InvoiceDetailDialog = loadable(() => import('./invoices/InvoiceDetailDialog'))

const FILTERS = [
  ['all', 'Усі'],
  ['created', 'Створено'],
  ['pending', 'Очікують'],
  ['paid', 'Оплачено'],
  ['expired', 'Прострочено'],
  ['canceled', 'Скасовано'],
] as const

export default function InvoicesScreen() {
  const [filter, setFilter] = useState<InvoiceStatus | 'all'>('all')
  const [creating, setCreating] = useState<'b2b' | 'iban' | 'card' | null>(null)
  const [openId, setOpenId] = useState<number | null>(null)
  const invoices = useInvoices(filter === 'all' ? null : filter)
  const stopCreating = () => setCreating(null)

  function closeDetail() {
    setOpenId(null)
    // The detail is read more often than the list, and may have seen the payment first.
    void invoices.mutate()
  }
  function handleCreated({ id }: InvoiceRecord) {
    stopCreating()
    setOpenId(id)
  }
  return (
    <Screen className="inv-screen">
      <ScreenHeader
        title="Рахунки"
        subtitle="Карткою — через Monobank, оплата позначиться сама. На IBAN — від будь-якого вашого ФОПа чи з іншими реквізитами, без комісії. Для юрособи — рахунок-фактура PDF з ЄДРПОУ платника і QR."
      >
        <Button icon={Building2} onClick={() => setCreating('b2b')}>
          Для юрособи
        </Button>
        <Button icon={Landmark} onClick={() => setCreating('iban')}>
          Рахунок на IBAN
        </Button>
        <Button icon={CreditCard} kind="primary" onClick={() => setCreating('card')}>
          Рахунок карткою
        </Button>
      </ScreenHeader>
      <InvoiceTotals list={invoices.data} />
      <Toolbar>
        <GlassSeg size="sm" ariaLabel="Статус" options={FILTERS} value={filter} onChange={setFilter} />
      </Toolbar>
      <Loaded
        read={invoices}
        failedText="Не вдалося завантажити рахунки"
        isEmpty={({ items }) => items.length === 0}
        empty={
          filter === 'all' ? (
            <EmptyState
              icon={FileText}
              title="Поки що рахунків нема."
              text="Натисни «Рахунок карткою» чи «Рахунок на IBAN» зверху, щоб створити перший."
            />
          ) : (
            <EmptyState icon={FileText} title="Рахунків із таким статусом немає" />
          )
        }
      >
        {({ items }) => (
          <LongList
            items={items}
            textsOf={searchedTexts}
            searchHint="Номер, покупець або призначення"
            onEverywhere={filter === 'all' ? undefined : () => setFilter('all')}
          >
            {(drawn) => (
              <ul className="kx-card inv-list" aria-label="Рахунки" inert={invoices.isStale}>
                {drawn.map((invoice) => (
                  <InvoiceRow key={invoice.id} invoice={invoice} onClick={() => setOpenId(invoice.id)} />
                ))}
              </ul>
            )}
          </LongList>
        )}
      </Loaded>

      {creating === 'b2b' && <LazyPart part={B2bInvoiceDialog} onClose={stopCreating} />}
      {creating === 'iban' && <LazyPart part={IbanPaymentLinkDialog} onClose={stopCreating} />}
      {creating === 'card' && <LazyPart part={NewInvoiceDialog} onCreated={handleCreated} onClose={stopCreating} />}
      {openId !== null && <LazyPart part={InvoiceDetailDialog} invoiceId={openId} onClose={closeDetail} />}
    </Screen>
  )
}

const searchedTexts = ({ number, description, amount, customer_name, customer_phone, order_id }: InvoiceRecord) => [
  number,
  description,
  formatUah(amount, { digits: 'exact', unit: 'грн' }),
  customer_name,
  customer_phone,
  order_id,
]

const InvoiceTotals = ({ list }: { list: InvoiceList | undefined }) => (
  <Tiles>
    <KpiCard
      label="Очікують оплати"
      value={list ? invoiceSum(list.summary.unpaid_uah) : '—'}
      valueColor="var(--warning)"
    />
    <KpiCard
      label="Оплачено за 30 днів"
      value={list ? invoiceSum(list.summary.paid_30d_uah) : '—'}
      valueColor="var(--positive)"
    />
    <KpiCard label="Всього рахунків" value={list?.items.length ?? '—'} />
  </Tiles>
)
