import { ChevronDown, UserRound } from 'lucide-react'
import { orderNoLabel } from '@/core/format'
import { clockOf, formatDay, parseServerDate } from '@/core/time'
import { leftToDo } from '@/orders/leftToDo'
import { isSentBackByBuyer } from '@/orders/order'
import { StorekeeperNote } from '@/orders/StorekeeperNote'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { BottomSheet } from '../BottomSheet'
import { OrderPlaceholderIcon, toneOf, Waiting } from '../controls'
import { orderStatusInfo, STATUS_CLASS_COLOURS } from '../orderStatus'
import { Presence } from '../Presence'
import { currentPermissions } from '../permissions'
import { LabelPdfViewer } from '../screen_kit/LabelPdfViewer'
import { allNumbers, buyerOf, firstPicture } from '../screen_kit/orderTexts'
import { IconButton, Picture, tap } from '../screen_kit/pieces'
import { BuyerWarnings } from './BuyerWarnings'
import { CardFooter } from './CardFooter'
import { MobileReturnToStockPanel, ReceiptSection, WaybillSection } from './cardSections'
import { OrderContactBar } from './OrderContactBar'
import { OrderEconomicsBlock } from './OrderEconomicsBlock'
import { OrderFacts } from './OrderFacts'
import { OrderFlagToggles } from './OrderFlagToggles'
import { OrderItems } from './OrderItems'
import { PrepaymentSheet } from './PrepaymentSheet'
import { RepeatBuyerBadge } from './RepeatBuyerBadge'
import { ToldSumSheet } from './ToldSumSheet'
import { type OrderCard, type OrderCardProps, useOrderCard } from './useOrderCard'
import './orderCard.css'

/** Another order is another card: nothing that is on its way reaches it. */
export const MobileOrderCard = (props: OrderCardProps) => <OneOrderCard key={props.o.id} {...props} />

function OneOrderCard(props: OrderCardProps) {
  const card = useOrderCard(props)
  const { order, detail, line, label } = card
  return (
    <>
      <BottomSheet
        label={`Замовлення №${order.id}`}
        className="pw-order-card"
        // The rest of the order comes late: a sheet that grew for it would carry its buttons away under the finger.
        isTall
        onClose={props.onClose}
        header={<CardHeader card={card} onOpenCustomer={props.onOpenCustomer} />}
        footer={<CardFooter card={card} onDeleted={props.onDeleted} onClose={props.onClose} />}
      >
        <div className="pw-stack">
          <OrderContactBar order={order} line={line} onOpenChat={props.onOpenChat} />
          <BuyerWarnings order={order} />
          <OrderFlagToggles order={order} line={line} onPatch={(fields) => props.onPatch?.(props.o, fields)} />
          <OrderFacts card={card} />
          {leftToDo(order).map((text) => (
            <Note key={text} className="pw-note" tone="warning">
              {text}
            </Note>
          ))}
          {detail?.client_notes && (
            <Note className="pw-note">
              <b>Примітка покупця</b>
              {detail.client_notes}
            </Note>
          )}
          {detail && (
            <StorekeeperNote
              key={detail.id}
              orderPk={detail.id}
              orderNo={orderNoLabel(detail)}
              note={detail.crm_note}
            />
          )}
          {detail && <OrderItems order={detail} onOpenSku={props.onOpenSku} />}
          {!detail && card.unread && <Waiting error={card.unread} onRetry={card.readAgain} />}
          <OrderEconomicsBlock
            econ={detail?.economics}
            marketplace={order.marketplace}
            isReturned={isSentBackByBuyer(order)}
          />
          <WaybillSection card={card} onCreateTtn={props.onCreateTtn} />
          {detail && <MobileReturnToStockPanel order={detail} />}
          {card.returnError && <ErrorNote>Не вдалось повернути на склад: {card.returnError}</ErrorNote>}
          <ReceiptSection order={order} receipt={card.receipt} />
        </div>
      </BottomSheet>
      <Presence>{card.isNotingPrepaid && <PrepaymentSheet order={order} onClose={card.closePrepayment} />}</Presence>
      <Presence>{card.isTellingSum && detail && <ToldSumSheet order={detail} onClose={card.closeToldSum} />}</Presence>
      {label && <LabelPdfViewer blob={label} title="Друк ТТН" sharedAs="ТТН" onClose={card.closeLabel} />}
    </>
  )
}

function CardHeader({
  card: { order, actions },
  onOpenCustomer,
}: { card: OrderCard } & Pick<OrderCardProps, 'onOpenCustomer'>) {
  const status = orderStatusInfo(order)
  const created = parseServerDate(order.date_created)
  const openCustomer = order.phone ? tap(() => onOpenCustomer(order.phone)) : undefined
  const mayChange = currentPermissions.act('order_status')
  return (
    <div className="pw-card-head">
      <Picture src={firstPicture(order)} size={52}>
        <OrderPlaceholderIcon />
      </Picture>
      <small>
        {allNumbers(order)}
        {created && (
          <>
            <br />
            {formatDay(order.date_created)} · {clockOf(created)}
          </>
        )}
      </small>
      <button
        type="button"
        className="ph-pill pw-status"
        data-no-drag
        style={toneOf(STATUS_CLASS_COLOURS[status.cls])}
        disabled={!mayChange}
        onClick={actions.status.run}
      >
        <span className="ph-cut">{status.label}</span>
        {mayChange && <ChevronDown size={13} />}
      </button>
      <div className="pw-card-buyer">
        <h2>{buyerOf(order) || 'Без імені'}</h2>
        <RepeatBuyerBadge history={order.buyer_repeat} onOpen={openCustomer} />
      </div>
      {openCustomer && (
        <IconButton label="Клієнт" data-no-drag onClick={openCustomer}>
          <UserRound size={18} />
        </IconButton>
      )}
    </div>
  )
}
