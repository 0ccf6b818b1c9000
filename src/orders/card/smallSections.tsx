import { parseServerDate } from '@/core/time'
import { CrmStatusSelect } from '../labels/CrmStatusSelect'
import { OrderTagsBlock } from '../labels/OrderTagsBlock'
import { StorekeeperNote } from '../labels/StorekeeperNote'
import type { Card } from './card'
import { detailsSummary, labelsSummary } from './cardFacts'
import { orderFinanceSummary } from './finance'
import { DetailRow, OrderCardSection, type SectionFrame } from './OrderCardSection'
import { OrderFinanceBlock } from './OrderFinanceBlock'

interface Props {
  card: Card
  frame: SectionFrame
}

export const FinanceSection = ({ card: { order }, frame }: Props) => (
  <OrderCardSection {...frame} title="Фінанси замовлення" summary={orderFinanceSummary(order.economics)}>
    <OrderFinanceBlock econ={order.economics} marketplace={order.marketplace} bare />
  </OrderCardSection>
)

export const LabelsSection = ({ card: { order }, frame }: Props) => (
  <OrderCardSection {...frame} title="Коментар і мітки" summary={labelsSummary(order)}>
    <StorekeeperNote orderPk={order.id} note={order.crm_note} />
    <CrmStatusSelect orderPk={order.id} status={order.crm_status_id} />
    <OrderTagsBlock orderPk={order.id} tags={order.tags} />
  </OrderCardSection>
)

const fullTime = (time: string) => parseServerDate(time)?.toLocaleString('uk-UA') ?? '—'

export const DetailsSection = ({ card: { order }, frame }: Props) => (
  <OrderCardSection {...frame} title="Деталі" summary={detailsSummary(order)}>
    <DetailRow label="Створено">{fullTime(order.date_created)}</DetailRow>
    {order.date_modified && <DetailRow label="Оновлено">{fullTime(order.date_modified)}</DetailRow>}
    {order.email && <DetailRow label="Email">{order.email}</DetailRow>}
  </OrderCardSection>
)
