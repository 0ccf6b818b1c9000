import { Truck } from 'lucide-react'
import { formatNumber } from '@/core/format'
import { FieldGuard, isFieldHidden } from '@/core/rights'
import { formatShortDateTime } from '@/core/time'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import type { CustomerDetail, DeliveryPreference, MonthActivity } from '../customer'

export function CustomerFigures({ customer }: { customer: CustomerDetail }) {
  const { num, unit } = useMoneyFormat()
  const { first_order_at, last_order_at, delivery_preference, activity_by_month = [] } = customer
  return (
    <>
      <div className="buyer-stats">
        <CustomerStatTile label="Замовлень" value={formatNumber(customer.total_orders, 0)} />
        <FieldGuard field="ltv">
          <CustomerStatTile label="Витрачено" value={num(customer.total_spent_uah)} unit={unit} />
          <CustomerStatTile label="AOV" value={num(customer.avg_order_value)} unit={unit} />
        </FieldGuard>
        <CustomerStatTile
          label="Період"
          value={formatShortDateTime(first_order_at)}
          sub={last_order_at && `→ ${formatShortDateTime(last_order_at)}`}
          small
        />
      </div>
      {delivery_preference && <UsualDelivery {...delivery_preference} />}
      {activity_by_month.length > 0 && <Activity months={activity_by_month} />}
    </>
  )
}

interface TileProps {
  label: string
  value: string
  unit?: string
  sub?: string | null
  small?: boolean
}
const CustomerStatTile = ({ label, value, unit, sub, small }: TileProps) => (
  <dl className="buyer-stat" data-small={small || undefined}>
    <dt className="crm-caption">{label}</dt>
    <dd>
      <b>{value}</b> {unit}
    </dd>
    {sub && <dd>{sub}</dd>}
  </dl>
)

const UsualDelivery = ({ provider, city, warehouse, provider_count, total_orders }: DeliveryPreference) => (
  <p className="buyer-delivery">
    <Truck size={15} aria-hidden="true" />
    <span>
      Зазвичай доставка <b>{provider}</b>
      {city && ` · ${city}`}
      {warehouse && ` · ${warehouse}`} ({provider_count} з {total_orders})
    </span>
  </p>
)

function Activity({ months }: { months: readonly MonthActivity[] }) {
  const { money } = useMoneyFormat()
  const peak = Math.max(1, ...months.map(({ orders }) => orders))
  const barOf = (orders: number) =>
    orders > 0 ? { height: Math.max(6, (orders / peak) * 56), opacity: 0.4 + (0.6 * orders) / peak } : undefined
  return (
    <section className="kx-stack">
      <h3 className="crm-caption">Активність за 12 місяців</h3>
      <div className="buyer-activity">
        {months.map(({ month, orders, spent }, index) => (
          <div key={month} title={`${month}: ${orders} замовл.${isFieldHidden('ltv') ? '' : ` на ${money(spent)}`}`}>
            <i data-empty={orders === 0 || undefined} style={barOf(orders)} />
            <span>{index % 2 === 0 && month.slice(5)}</span>
          </div>
        ))}
      </div>
    </section>
  )
}
