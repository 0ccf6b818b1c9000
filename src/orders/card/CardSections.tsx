import { type ComponentType, useDeferredValue, useState } from 'react'
import {
  ORDER_CARD_BLOCK_TITLES,
  type OrderCardBlock,
  orderCardBlockVisibility,
  setOrderCardBlockVisibility,
} from '../cardLayout/layout'
import type { OrderCardLayoutStore } from '../cardLayout/useOrderCardLayout'
import { BuyerSection } from './BuyerSection'
import type { Card } from './cardFacts'
import { DetailsSection } from './DetailsSection'
import { FinanceSection } from './FinanceSection'
import { profitHidden } from './finance'
import { ItemsSection } from './ItemsSection'
import { LabelsSection } from './LabelsSection'
import type { SectionFrame } from './OrderCardSection'
import { hasPayment, PaymentSection } from './PaymentSection'
import { ShipmentSection } from './ShipmentSection'

const SECTIONS: Readonly<Record<OrderCardBlock, ComponentType<{ card: Card; frame: SectionFrame }>>> = {
  items: ItemsSection,
  shipment: ShipmentSection,
  buyer: BuyerSection,
  payment: PaymentSection,
  finance: FinanceSection,
  labels: LabelsSection,
  details: DetailsSection,
}
function isPresent(block: OrderCardBlock, card: Card): boolean {
  if (block === 'payment') return hasPayment(card)
  return block !== 'finance' || (Boolean(card.order.economics) && !profitHidden())
}

/** As many as fit in the window; the others are drawn once these are on the screen. */
const FIRST_SECTIONS = 2

export function CardSections({ card, store }: { card: Card; store: OrderCardLayoutStore }) {
  const [isShowingHidden, setShowingHidden] = useState(false)
  const hasAll = useDeferredValue(true, false)
  const { layout, setLayout } = store
  const present = layout.order.filter((block) => isPresent(block, card))
  const hidden = present.filter((block) => layout.hidden.includes(block))
  const shown = isShowingHidden ? present : present.filter((block) => !hidden.includes(block))
  return (
    <>
      {shown.slice(0, hasAll ? undefined : FIRST_SECTIONS).map((block) => {
        const Section = SECTIONS[block]
        const collapsed = orderCardBlockVisibility(layout, block) === 'collapsed'
        const toggle = () => setLayout(setOrderCardBlockVisibility(layout, block, collapsed ? 'show' : 'collapsed'))
        return <Section key={block} card={card} frame={{ id: block, collapsed, onToggle: toggle }} />
      })}
      {hasAll && hidden.length > 0 && (
        <p className="ocard-hidden">
          {isShowingHidden ? 'Показано сховані: ' : 'Приховано: '}
          {hidden.map((block) => ORDER_CARD_BLOCK_TITLES[block].replace(' замовлення', '')).join(', ')}
          {' — '}
          <button type="button" className="ocard-link" onClick={() => setShowingHidden(!isShowingHidden)}>
            {isShowingHidden ? 'сховати знову' : 'показати'}
          </button>
        </p>
      )}
    </>
  )
}
