import { isSentBackByBuyer } from '../order'
import type { Card } from './cardFacts'
import { orderFinanceSummary } from './finance'
import { OrderCardSection, type SectionFrame } from './OrderCardSection'
import { OrderFinanceBlock } from './OrderFinanceBlock'

export const FinanceSection = ({ card: { order }, frame }: { card: Card; frame: SectionFrame }) => (
  <OrderCardSection {...frame} title="Фінанси замовлення" summary={orderFinanceSummary(order.economics)}>
    <OrderFinanceBlock
      econ={order.economics}
      marketplace={order.marketplace}
      isReturned={isSentBackByBuyer(order)}
      bare
    />
  </OrderCardSection>
)
