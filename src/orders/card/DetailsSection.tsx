import { parseServerDate } from '@/core/time'
import { type Card, detailsSummary } from './cardFacts'
import { DetailRow, OrderCardSection, type SectionFrame } from './OrderCardSection'

const fullTime = (time: string) => parseServerDate(time)?.toLocaleString('uk-UA') ?? '—'

export const DetailsSection = ({ card: { order }, frame }: { card: Card; frame: SectionFrame }) => (
  <OrderCardSection {...frame} title="Деталі" summary={detailsSummary(order)}>
    <DetailRow label="Створено">{fullTime(order.date_created)}</DetailRow>
    {order.date_modified && <DetailRow label="Оновлено">{fullTime(order.date_modified)}</DetailRow>}
    {order.email && <DetailRow label="Email">{order.email}</DetailRow>}
  </OrderCardSection>
)
