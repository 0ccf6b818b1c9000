import { useCallback, useEffect, useState } from 'react'
import { dotted } from '@/core/format'
import { CUSTOMER_LIFECYCLE, type CustomerDetail, LIFECYCLE_KEYS, statusOf } from '@/crm/customer'
import { useCustomer } from '@/crm/customerData'
import { BottomSheet } from '../BottomSheet'
import { CallLink } from '../CallLink'
import { MobileStatCard, StateNote, toneOf, Waiting } from '../controls'
import { mobileFormatMoney } from '../format'
import { currentPermissions } from '../permissions'
import { fullDate } from '../screen_kit/orderTexts'
import { Caption, Fact } from '../screen_kit/pieces'
import { marketplaceLabel, SEGMENT_COLOURS } from '../vocab'
import { BuyerNotes, BuyerTags } from './buyerFields'
import { findBuyer } from './buyersData'
import './buyers.css'

const SHOWN_ORDERS = 10

export const CustomerCard = ({ phone, onClose }: { phone: string; onClose: () => void }) => (
  <OneBuyer key={phone} phone={phone} onClose={onClose} />
)

function OneBuyer({ phone, onClose }: { phone: string; onClose: () => void }) {
  const [id, setId] = useState<number | null>()
  const [failure, setFailure] = useState<Error | null>(null)
  const find = useCallback(() => {
    setFailure(null)
    findBuyer(phone).then(setId, setFailure)
  }, [phone])
  useEffect(find, [find])
  const { data: buyer, error, mutate } = useCustomer(id ?? null)

  const segment = LIFECYCLE_KEYS.find((key) => key === buyer?.lifecycle)
  const pill = segment && (
    <span className="ph-pill" style={toneOf(SEGMENT_COLOURS[segment])}>
      {CUSTOMER_LIFECYCLE[segment].label}
    </span>
  )
  return (
    <BottomSheet
      title={buyer ? buyer.name || 'Без імені' : 'Клієнт'}
      subtitle={buyer?.phone ?? phone}
      actions={pill}
      onClose={onClose}
    >
      <div className="pw-stack">
        <CallLink phone={buyer?.phone || phone} />
        {id !== null && !buyer && <Waiting error={failure ?? error} onRetry={id ? mutate : find} />}
        {id === null && <StateNote>Клієнта з таким телефоном нема в базі</StateNote>}
        {buyer && <BuyerDetails buyer={buyer} />}
      </div>
    </BottomSheet>
  )
}

function BuyerDetails({ buyer }: { buyer: CustomerDetail }) {
  const { total_spent_uah: spent, orders } = buyer
  return (
    <div className="pw-stack">
      <div className="ph-two">
        <MobileStatCard label="Замовлень" value={buyer.total_orders ?? 0} />
        {spent !== undefined && !currentPermissions.fin.has('ltv') && (
          <MobileStatCard label="Витрачено" value={mobileFormatMoney(spent)} accent="var(--kx-green)" />
        )}
      </div>
      <BuyerTags buyer={buyer} />
      <div className="pw-facts">
        <Fact label="Email">{buyer.email}</Fact>
        <Fact label="Перше замовлення">{fullDate(buyer.first_order_at)}</Fact>
        <Fact label="Останнє замовлення">{fullDate(buyer.last_order_at)}</Fact>
        <Fact label="Джерела">{buyer.marketplace_sources?.map(marketplaceLabel).join(', ')}</Fact>
      </div>
      <BuyerNotes buyer={buyer} />
      {orders.length > 0 && (
        <section className="ph-stack">
          <h3 className="ph-label">Останні замовлення</h3>
          {orders.slice(0, SHOWN_ORDERS).map((order) => (
            <div key={`${order.marketplace}|${order.id}`} className="ph-row">
              <Caption title={order.first_item_name || `Замовлення №${order.id}`}>
                {dotted(fullDate(order.date_created), `${order.items_count} поз.`, statusOf(order))}
              </Caption>
              {order.price != null && <b className="pw-sum">{mobileFormatMoney(order.price)}</b>}
            </div>
          ))}
        </section>
      )}
    </div>
  )
}
