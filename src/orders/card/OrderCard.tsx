import { useEffect, useMemo, useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { LazyPart } from '@/core/loading/LazyPart'
import { notMine } from '@/core/notMine'
import { canDo, useNewRights } from '@/core/rights'
import { useShops } from '@/core/shop'
import { carrierMeant } from '@/core/vocab/carriers'
import { RetryButton } from '@/ui_kit/RetryButton'
import { GradientSpinner } from '@/ui_kit/spinners'
import { type OrderCardLayoutStore, useOrderCardLayout } from '../cardLayout/useOrderCardLayout'
import { smsComposer, waybillAhead } from '../cardParts'
import { fulfillingShop, nextStep, type OrderDetail, orderFacts, withRow } from '../order'
import { useOrder } from '../orderData'
import type { OrderSidePanelProps } from '../screenParts'
import { OrderStatusEditor } from '../status/OrderStatusEditor'
import { CardDialogs, type DialogName } from './CardDialogs'
import { CardHead } from './CardHead'
import { CardSections } from './CardSections'
import { CardSummary } from './CardSummary'
import { type Card, isReceiptStep, isSameState } from './cardFacts'
import { NextStep } from './NextStep'
import { Sheet } from './Sheet'
import { useCardMenu } from './useCardMenu'
import { useDeleteOrder } from './useDeleteOrder'
import './OrderCard.css'

interface Props extends OrderSidePanelProps {
  mobile: boolean
}

/** Everything about one order. */
export function OrderCard({ orderPk, row, isListed, ...rest }: Props) {
  const { data, error, isValidating, mutate } = useOrder(orderPk)
  const order = useMemo(() => data && withRow(data, row), [data, row])
  // Here, to be on its way together with the order.
  const layout = useOrderCardLayout()
  // Somebody else's step shows in the list first: the row changes or leaves the filter. Left unread, the card would offer
  // that step again, and a second waybill or receipt is real money. An answer on its way may tell it already.
  const listed = isListed ? row : undefined
  const compared = useRef(listed)
  useEffect(() => {
    if (isValidating || !data || compared.current === listed) return
    compared.current = listed
    if (!listed || !isSameState(data, listed)) void mutate()
  }, [data, listed, isValidating, mutate])
  if (order) return <LoadedCard order={order} layout={layout} isGone={error?.status === 404} {...rest} />
  return (
    <>
      <CardHead orderPk={orderPk} known={row} deletion={null} onClose={rest.onClose} />
      {row && <LazyPart part={waybillAhead} row={row} />}
      {error ? (
        <div className="ocard-waiting" role="alert">
          <p>{errorText(error)}</p>
          <RetryButton onRetry={() => mutate()} />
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

interface LoadedProps extends Omit<Props, 'orderPk' | 'row' | 'isListed'> {
  order: OrderDetail
  layout: OrderCardLayoutStore
  /** Deleted by somebody while it was open. */
  isGone: boolean
}
function LoadedCard({ order, layout, isGone, mobile, onClose, onPrintTtn }: LoadedProps) {
  useNewRights()
  const { shops } = useShops()
  const shop = fulfillingShop(order, shops)
  // Prom issues its receipts for the ФОП that sells there, whoever ships.
  const seller = shops?.find(({ id }) => id === order.shop_id)
  const [sheet, setSheet] = useState<{ name: SheetName }>()
  const [dialog, setDialog] = useState<DialogName | null>(null)
  const deletion = useDeleteOrder(order, onClose)
  const hasRegister = Boolean(shop?.has_fiscal && canDo('receipts'))
  const facts = orderFacts(order)
  // A receipt stays where it was issued: its link is wanted now, and a press must not miss buttons that move away.
  const lastStep = useRef<Card['step']>(null)
  const step =
    nextStep(order, { ...seller, has_fiscal: hasRegister }) ??
    (facts.hasReceipt && lastStep.current === 'receipt' ? 'receipt' : null)
  lastStep.current = step
  const noReceipts = notMine('receipts', 'видати його')
  const othersStep = noReceipts ? nextStep(order, { ...seller, has_fiscal: shop?.has_fiscal }) : null
  const othersWork = isReceiptStep(othersStep) ? `Чек ще не видано. ${noReceipts}` : null
  const card: Card = { order, facts, shop, hasRegister, step, othersWork, mobile }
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
          Цього замовлення вже немає: його видалили, поки картка була відкрита. Зміни в ній не збережуться.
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
              currentTtn={order.ttn}
              carrier={carrierMeant(order)}
              currentStatus={order.status}
              order={order}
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
        {!layout.isLoading && <CardSections card={card} store={layout} />}
      </div>
      {mobile && !isGone && <footer className="kx-op-foot">{next}</footer>}
      <CardDialogs name={dialog} card={card} layout={layout} onClose={() => setDialog(null)} />
    </>
  )
}
