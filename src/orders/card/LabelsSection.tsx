import { orderNoLabel } from '@/core/format'
import { CrmStatusSelect } from '../labels/CrmStatusSelect'
import { OrderTagsBlock } from '../labels/OrderTagsBlock'
import { StorekeeperNote } from '../StorekeeperNote'
import { type Card, labelsSummary } from './cardFacts'
import { OrderCardSection, type SectionFrame } from './OrderCardSection'

export const LabelsSection = ({ card: { order }, frame }: { card: Card; frame: SectionFrame }) => (
  <OrderCardSection {...frame} title="Коментар і мітки" summary={labelsSummary(order)}>
    <StorekeeperNote orderPk={order.id} orderNo={orderNoLabel(order)} note={order.crm_note} />
    <CrmStatusSelect orderPk={order.id} status={order.crm_status_id} />
    <OrderTagsBlock orderPk={order.id} tags={order.tags} />
  </OrderCardSection>
)
