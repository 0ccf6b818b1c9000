import { PackageCheck, Printer } from 'lucide-react'
import { useEffect } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { notMine } from '@/core/notMine'
import { canDo } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { Note } from '@/ui_kit/Note'
import { type MenuEntry, OverflowMenuButton } from '@/ui_kit/OverflowMenuButton'
import { customerReturnPanel, fiscalReceiptBlock, orderTtnBlock, returnToStockPanel } from '../cardParts'
import { leftToDo } from '../leftToDo'
import { OrderDoubt } from '../OrderDoubt'
import type { PrintTtn } from '../screenParts'
import { showLeftToDo } from '../tellLeftToDo'
import type { DialogName } from './CardDialogs'
import { type Card, restText } from './cardFacts'

interface Props {
  card: Card
  menu: MenuEntry[]
  openStatus: () => void
  openDialog: (name: DialogName) => void
  onPrintTtn: PrintTtn
}

/** The one thing to do now with the order. */
export function NextStep({ card, menu, openStatus, openDialog, onPrintTtn }: Props) {
  const { order, facts, step, mobile } = card
  const isNew = facts.isNew && !facts.isCanceled
  const noReturns = notMine('order_cancel', 'прийняти повернення')
  const acceptText = noReturns ? 'Прийняти' : mobile ? 'Прийняти / скасувати' : 'Прийняти або скасувати'
  const statusText = isNew ? acceptText : 'Змінити статус'
  const statusLink =
    canDo('order_status') &&
    (isNew ? (
      <Button onClick={openStatus}>{statusText}</Button>
    ) : (
      <button type="button" className="ocard-link" onClick={openStatus}>
        {statusText}
      </button>
    ))
  const packButton = facts.mayPack && (
    <Button
      icon={PackageCheck}
      title="Сканером або камерою звірити, що все зібрано, і поставити «Запаковано»"
      onClick={() => openDialog('picking')}
    >
      Комплектувати
    </Button>
  )
  const ofOrder = { orderPk: order.id, order }
  useEffect(() => showLeftToDo(order.id), [order.id])

  return (
    <section className="kx-op-next ocard-next" aria-label="Наступний крок">
      <header>
        <h3 className="kx-op-title">Наступний крок</h3>
        {mobile && statusLink}
        <OverflowMenuButton compact label="Ще дії" items={menu} />
      </header>
      {leftToDo(order).map((text) => (
        <Note key={text} tone="warning">
          {text}
        </Note>
      ))}
      {order.customer_return && <LazyPart part={customerReturnPanel} order={order} />}
      {step === 'return' && !order.customer_return && <LazyPart part={returnToStockPanel} order={order} />}
      {step === 'waybill' && (
        <LazyPart part={orderTtnBlock} {...ofOrder} marketplace={order.marketplace} currentTtn={order.ttn} />
      )}
      {step === 'print' && (
        <div className="ocard-buttons">
          <Button icon={Printer} kind="primary" onClick={() => onPrintTtn(order.ttn, order)}>
            Друк ТТН
          </Button>
          {packButton}
        </div>
      )}
      {(step === 'receipt' || step === 'receipt_return') && <LazyPart part={fiscalReceiptBlock} {...ofOrder} />}
      {!step && !order.customer_return && (
        <p>
          <OrderDoubt order={order} text={restText(facts, order, card.othersWork)} />
        </p>
      )}
      {step !== 'print' && packButton && <div className="ocard-buttons">{packButton}</div>}
      {facts.isDelivered &&
        order.stock_deducted &&
        !order.customer_return &&
        (noReturns ? (
          <p className="kx-hint">{noReturns}</p>
        ) : (
          <button type="button" className="ocard-link" onClick={() => openDialog('return')}>
            Покупець повертає товар
          </button>
        ))}
      {!mobile && statusLink}
    </section>
  )
}
