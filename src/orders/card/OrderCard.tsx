import { type ComponentType, useDeferredValue, useMemo, useState } from 'react'
import { errorText } from '@/core/api'
import { useShops } from '@/core/shop'
import { GradientSpinner } from '@/ui_kit/spinners'
import {
  ORDER_CARD_BLOCK_TITLES,
  type OrderCardBlock,
  orderCardBlockVisibility,
  setOrderCardBlockVisibility,
} from '../cardLayout/layout'
import { type OrderCardLayoutStore, useOrderCardLayout } from '../cardLayout/useOrderCardLayout'
import { fiscalReceiptBlock, smsComposer } from '../cardParts'
import { LazyPart } from '../LazyPart'
import { fulfillingShop, nextStep, type OrderDetail, type OrderRecord, orderFacts } from '../order'
import { useOrder } from '../orderData'
import { OrderStatusEditor } from '../status/OrderStatusEditor'
import { BuyerSection } from './BuyerSection'
import { CardDialogs, type DialogName } from './CardDialogs'
import { CardHead } from './CardHead'
import { CardSummary, type PrintTtn } from './CardSummary'
import type { Card } from './card'
import { hasPayment, withRow } from './cardFacts'
import { profitHidden } from './finance'
import { ItemsSection } from './ItemsSection'
import { NextStep } from './NextStep'
import type { SectionFrame } from './OrderCardSection'
import { PaymentSection } from './PaymentSection'
import { Sheet } from './Sheet'
import { ShipmentSection } from './ShipmentSection'
import { DetailsSection, FinanceSection, LabelsSection } from './smallSections'
import { useCardMenu } from './useCardMenu'
import { useDeleteOrder } from './useDeleteOrder'
import './OrderCard.css'

interface Props {
  orderPk: number
  /** The order's row in the list, as it was last seen. */
  row?: OrderRecord
  mobile: boolean
  onChanged: () => void
  onClose?: () => void
  onPrintTtn?: PrintTtn
}

/** Everything about one order. */
export function OrderCard({ orderPk, row, onChanged, ...rest }: Props) {
  const { data, error, mutate } = useOrder(orderPk)
  const order = useMemo(() => data && withRow(data, row), [data, row])
  const refresh = () => {
    void mutate()
    onChanged()
  }
  if (order) return <LoadedCard order={order} isGone={error?.status === 404} refresh={refresh} {...rest} />
  return (
    <>
      <CardHead orderPk={orderPk} known={row} deletion={null} onClose={rest.onClose} />
      {error ? (
        <div className="ocard-waiting" role="alert">
          <p>{errorText(error)}</p>
          <button type="button" className="kx-btn" onClick={() => mutate()}>
            Спробувати ще раз
          </button>
        </div>
      ) : (
        <div className="ocard-waiting" role="status">
          <GradientSpinner size="md" />
          Завантаження…
        </div>
      )}
    </>
  )
}

type SheetName = 'status' | 'sms'

interface LoadedProps extends Omit<Props, 'orderPk' | 'row' | 'onChanged'> {
  order: OrderDetail
  /** Deleted by somebody while it was open. */
  isGone: boolean
  refresh: () => void
}
function LoadedCard({ order, isGone, refresh, mobile, onClose, onPrintTtn }: LoadedProps) {
  const shop = fulfillingShop(order, useShops().shops)
  const layout = useOrderCardLayout()
  const [sheet, setSheet] = useState<{ name: SheetName }>()
  const [dialog, setDialog] = useState<DialogName | null>(null)
  const deletion = useDeleteOrder(order, () => onClose?.())
  const card: Card = {
    order,
    facts: orderFacts(order),
    shop,
    step: nextStep(order, fiscalReceiptBlock ? shop : undefined),
    mobile,
    refresh,
  }
  const menu = useCardMenu(card, { openDialog: setDialog, openSms: () => setSheet({ name: 'sms' }), deletion })
  const closeSheet = () => setSheet(undefined)
  const next = (
    <NextStep
      card={card}
      menu={menu}
      openStatus={() => setSheet({ name: 'status' })}
      openDialog={setDialog}
      onPrintTtn={onPrintTtn}
    />
  )

  return (
    <>
      <CardHead orderPk={order.id} known={order} deletion={isGone ? null : deletion} onClose={onClose} />
      <CardSummary card={card} onPrintTtn={onPrintTtn} />
      {isGone && (
        <p className="ocard-gone" role="alert">
          Цього замовлення вже немає: його видалили, поки картка була відкрита.
        </p>
      )}
      <div className="kx-op-body">
        {!mobile && !isGone && next}
        {sheet?.name === 'status' && (
          <Sheet title="Статус замовлення" opened={sheet} onClose={closeSheet}>
            <OrderStatusEditor
              autoEdit
              orderPk={order.id}
              marketplace={order.marketplace}
              currentStatus={order.status}
              currentStatusLabel={order.status_label_uk}
              onChanged={closeSheet}
              onClose={closeSheet}
            />
          </Sheet>
        )}
        {sheet?.name === 'sms' && (
          <Sheet title="SMS клієнту" opened={sheet} onClose={closeSheet}>
            <LazyPart part={smsComposer} orderPk={order.id} order={order} defaultOpen />
          </Sheet>
        )}
        {!layout.isLoading && <Sections card={card} store={layout} />}
      </div>
      {mobile && !isGone && <footer className="kx-op-foot">{next}</footer>}
      <CardDialogs name={dialog} card={card} layout={layout} onClose={() => setDialog(null)} />
    </>
  )
}

const SECTIONS: Readonly<Record<OrderCardBlock, ComponentType<{ card: Card; frame: SectionFrame }>>> = {
  items: ItemsSection,
  shipment: ShipmentSection,
  buyer: BuyerSection,
  payment: PaymentSection,
  finance: FinanceSection,
  labels: LabelsSection,
  details: DetailsSection,
}
function isPresent(block: OrderCardBlock, { order, shop, step }: Card): boolean {
  if (block === 'payment') return hasPayment(order, shop, step)
  return block !== 'finance' || (Boolean(order.economics) && !profitHidden())
}

/** As many as fit in the window; the others are drawn once these are on the screen. */
const FIRST_SECTIONS = 2

function Sections({ card, store }: { card: Card; store: OrderCardLayoutStore }) {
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
