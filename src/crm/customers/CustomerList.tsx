import { memo } from 'react'
import { FieldGuard, isFieldHidden } from '@/core/rights'
import { formatShortDateTime, localToday } from '@/core/time'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { AnimatedCheck } from '@/ui_kit/AnimatedCheck'
import { type Column, DataTable } from '@/ui_kit/DataTable'
import { nextSort, type Sort } from '@/ui_kit/sorting'
import type { Selection } from '@/ui_kit/useSelection'
import { LifecyclePill, MarketplaceSourcePills, OwnTagPills, PresetTagPills } from '../CustomerPills'
import type { CustomerRecord } from '../customer'

interface OfCustomer {
  customer: CustomerRecord
}
interface Ticking extends OfCustomer {
  isTicked: boolean
  onTick: (id: number) => void
}
interface Opening {
  onOpen: (id: number) => void
}

const Pills = ({ customer }: OfCustomer) => (
  <>
    {customer.lifecycle && <LifecyclePill lifecycle={customer.lifecycle} />}
    <PresetTagPills tags={customer.tags} max={2} />
    <OwnTagPills tags={customer.tags} max={2} />
  </>
)
const Sources = ({ customer }: OfCustomer) => (
  <div className="crm-row">
    <MarketplaceSourcePills sources={customer.marketplace_sources} />
  </div>
)
const Spent = ({ customer }: OfCustomer) => useMoneyFormat().money(customer.total_spent_uah)

const Tick = ({ customer, isTicked, onTick }: Ticking) => (
  <AnimatedCheck
    size={18}
    checked={isTicked}
    title={`Обрати: ${customer.name || customer.phone}`}
    onClick={() => onTick(customer.id)}
  />
)

const nameCell = (customer: CustomerRecord) => (
  <>
    <div className="crm-row buyer-name">
      <b>{customer.name || '—'}</b>
      <Pills customer={customer} />
    </div>
    {customer.email && <small>{customer.email}</small>}
  </>
)

interface TableProps extends Opening {
  selection: Selection<number>
  rows: readonly CustomerRecord[]
  sort: Sort
  isStale: boolean
  onSort: (sort: Sort) => void
}

export function CustomersTable({ rows, sort, selection, isStale, onSort, onOpen }: TableProps) {
  const isPageTicked = rows.every(({ id }) => selection.has(id))
  const figure = { align: 'right', isSortable: true } as const
  const columns: (Column<CustomerRecord> | false)[] = [
    {
      key: 'tick',
      width: 44,
      title: (
        <AnimatedCheck
          size={18}
          checked={isPageTicked}
          title={isPageTicked ? 'Зняти вибір' : 'Виділити всіх на сторінці'}
          onClick={() => selection.set(isPageTicked || isStale ? [] : rows.map(({ id }) => id))}
        />
      ),
      cell: (customer) => <Tick customer={customer} isTicked={selection.has(customer.id)} onTick={selection.toggle} />,
    },
    { key: 'name', title: 'Імʼя', isSortable: true, cell: nameCell },
    {
      key: 'phone',
      title: 'Телефон',
      width: '15%',
      cell: ({ phone }) => <span className="kx-mono">{phone || '—'}</span>,
    },
    { key: 'sources', title: 'Маркети', width: '15%', cell: (customer) => <Sources customer={customer} /> },
    { key: 'total_orders', title: 'Замовлень', width: '9%', ...figure, cell: (customer) => customer.total_orders },
    !isFieldHidden('ltv') && {
      key: 'total_spent_uah',
      title: 'Витрачено',
      width: '11%',
      ...figure,
      cell: (customer) => (
        <b>
          <Spent customer={customer} />
        </b>
      ),
    },
    {
      key: 'last_order_at',
      title: 'Останній заказ',
      width: '13%',
      ...figure,
      cell: (customer) => formatShortDateTime(customer.last_order_at),
    },
  ]
  return (
    <DataTable
      label="Покупці"
      className="buyer-table"
      columns={columns}
      rows={rows}
      rowKey={({ id }) => id}
      rowClassName={({ id }) => (selection.has(id) ? 'buyer-ticked' : undefined)}
      rowState={({ id }) => `${localToday()} ${selection.has(id)}`}
      sort={sort}
      isStale={isStale}
      onSort={({ key }) => onSort(nextSort(sort, key, 'desc'))}
      onOpen={({ id }) => onOpen(id)}
    />
  )
}

export const CustomerPhoneCard = memo(({ customer, isTicked, onTick, onOpen }: Ticking & Opening) => (
  <li className="kx-card buyer-card" data-selected={isTicked || undefined}>
    <Tick customer={customer} isTicked={isTicked} onTick={onTick} />
    <div className="buyer-card-who">
      <button type="button" onClick={() => onOpen(customer.id)}>
        {customer.name || '—'}
      </button>
      <div className="crm-row">
        <Pills customer={customer} />
      </div>
      <span className="kx-mono">{customer.phone || '—'}</span>
      {customer.email && <span>{customer.email}</span>}
    </div>
    <Sources customer={customer} />
    <dl>
      <div>
        <dt>Замовлень</dt>
        <dd>{customer.total_orders}</dd>
      </div>
      <FieldGuard field="ltv">
        <div>
          <dt>Витрачено</dt>
          <dd>
            <Spent customer={customer} />
          </dd>
        </div>
      </FieldGuard>
      <div>
        <dt>Останній</dt>
        <dd>{formatShortDateTime(customer.last_order_at)}</dd>
      </div>
    </dl>
  </li>
))
