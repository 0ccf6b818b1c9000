import { dotted, formatUah } from '@/core/format'
import { LazyPart } from '@/core/loading/LazyPart'
import { canDo } from '@/core/rights'
import { orderTtnBlock } from '../cardParts'
import { parcelRecipient } from '../order'
import { type Card, shipmentSummary } from './cardFacts'
import { DetailRow, OrderCardSection, type SectionFrame } from './OrderCardSection'

export function ShipmentSection({ card, frame }: { card: Card; frame: SectionFrame }) {
  const { order, step } = card
  const recipient = parcelRecipient(order)
  const cost = order.delivery_cost ? formatUah(order.delivery_cost, { unit: 'грн' }) : ''
  return (
    <OrderCardSection {...frame} title="Відправлення" summary={shipmentSummary(order)}>
      {step === 'waybill' ? (
        <p className="ocard-note">ТТН ще немає{canDo('ttn') && ' — виписати в «Наступному кроці»'}</p>
      ) : (
        <LazyPart
          part={orderTtnBlock}
          variant="manage"
          orderPk={order.id}
          marketplace={order.marketplace}
          currentTtn={order.ttn}
          order={order}
        />
      )}
      {recipient.name && <DetailRow label="Отримувач">{dotted(recipient.name, recipient.phone)}</DetailRow>}
      <DetailRow label="Адреса">{order.delivery_address || '—'}</DetailRow>
      {(order.delivery_provider || cost) && (
        <DetailRow label="Перевізник">{dotted(order.delivery_provider || '—', cost)}</DetailRow>
      )}
    </OrderCardSection>
  )
}
