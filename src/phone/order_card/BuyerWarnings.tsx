import type { ReactNode } from 'react'
import { notMine } from '@/core/notMine'
import { ASKS_TO_CANCEL, orderFacts, untakenText } from '@/orders/order'
import { owes, unpaidText } from '@/orders/owes'
import { parcelDoubts } from '@/orders/parcelDoubts'
import { Note } from '@/ui_kit/Note'
import { moneyOf } from '@/waybills/cashOnDelivery'
import { type CardOrder, hasLeft } from './cardRules'

/** The mark takes what has come for the order. */
const ENOUGH = 'Їх вистачає на все замовлення: досить позначити «Оплачено».'

export function BuyerWarnings({ order }: { order: CardOrder }) {
  const { buyer_history, buyer_rating } = order
  const { taken = 0, refused = 0 } = buyer_history ?? {}
  const { isLate, doubt } = owes(order)
  const { paid, missing } = moneyOf(order)
  const isWhole = (order.uncredited ?? 0) >= missing
  const all = parcelDoubts(order)
  const impossible = !hasLeft(order) && all.find(({ about }) => about === 'impossible')
  // What isn't paid has words of its own.
  const doubts = all.flatMap(({ about, text }) => (['impossible', 'unpaid'].includes(about) ? [] : text))
  const ofSent = [
    order.asks_to_cancel && `${ASKS_TO_CANCEL}.`,
    orderFacts(order).isUntaken && order.ttn && untakenText(order),
    doubt,
  ]
  return (
    <>
      {impossible && <p className="ph-hint">{impossible.text}</p>}
      {isLate && (
        <Warning title={paid > 0 ? `${unpaidText(order)}.` : 'Не оплачено.'}>
          {!hasLeft(order) && 'Не виписуй ТТН поки не надійде оплата.'}
        </Warning>
      )}
      {(hasLeft(order) ? ofSent : doubts).map(
        (text) =>
          text && (
            <Note key={text} tone="warning">
              {text}{' '}
              {text === doubt && (notMine('bank', 'зробити це') ?? (isWhole ? ENOUGH : 'Це роблять на компʼютері.'))}
            </Note>
          ),
      )}
      {refused > 0 && (
        <Warning title="Історія покупця:" isGrave={refused >= taken}>
          забрав {taken}, відмовився {refused}
        </Warning>
      )}
      {buyer_rating === 3 ? (
        <Warning title="Низький викуп." isGrave>
          За даними Розетки цей покупець частіше відмовляється, ніж забирає. Краще взяти передоплату.
        </Warning>
      ) : (
        (buyer_rating ?? 0) >= 2 && (
          <Warning title="Середній викуп.">За даними Розетки приблизно кожну четверту посилку не забирає.</Warning>
        )
      )}
    </>
  )
}

const Warning = ({ title, isGrave, children }: { title: string; isGrave?: boolean; children: ReactNode }) => (
  <div className="kx-note-box" data-tone={isGrave ? 'negative' : 'warning'}>
    <b>{title}</b> {children}
  </div>
)
