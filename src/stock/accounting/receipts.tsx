/*
 * Shows the posted receipts as a list, and a single receipt with its lines, costs and a way to
 * cancel it. The list hands an id to the parent, and the view reads that receipt anew by its id.
 * Canceling sets nothing locally: the canceled look follows from the status in the record that was
 * read.
 */
import { ArrowLeft } from 'lucide-react'
import { fieldsOrStatus } from '@/core/api/fieldRefusals'
import { useWrite } from '@/core/api/useWrite'
import { dotted } from '@/core/format'
import { canDo } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Pill } from '@/ui_kit/Pill'
import { bookMoney, receiptTitle, type SupplierReceiptRecord } from '../accounting'
import { fullDay } from '../expiry'
import { LineText } from '../pieces'
import { cancelReceipt, rereadAccounting, useReceipt, useReceipts } from './accountingData'

/**
 * Shown in both the list and the view when a receipt's supplier is empty.
 */
const NO_SUPPLIER = 'Без постачальника'

/**
 * A canceled receipt stays in the list, dimmed and marked in words. For the others data-dimmed is
 * undefined and not false, because React would write false out as an attribute, and a style that
 * looks for its presence would match.
 */
export const ReceiptsList = ({ onOpen }: { onOpen: (id: number) => void }) => (
  <Loaded
    read={useReceipts()}
    isEmpty={({ items }) => items.length === 0}
    empty="Накладних ще немає. «Новий прихід» — оприбуткувати товар від постачальника."
  >
    {({ items }) => (
      <div className="stk-lines">
        {items.map(({ id, supplier, doc_date, doc_no, lines, status, sum }) => (
          <button
            key={id}
            type="button"
            className="stk-line"
            data-dimmed={status === 'canceled' || undefined}
            onClick={() => onOpen(id)}
          >
            <LineText name={supplier || NO_SUPPLIER}>
              {dotted(
                fullDay(doc_date),
                doc_no && `№ ${doc_no}`,
                `${lines} поз.`,
                status === 'canceled' && 'скасована',
              )}
            </LineText>
            <b className="stk-figure">{bookMoney(sum)}</b>
          </button>
        ))}
      </div>
    )}
  </Loaded>
)

/**
 * The read is made here and Receipt is given a finished record, so Receipt needs no case for data
 * that hasn't arrived.
 */
export const ReceiptView = ({ id, onBack }: { id: number; onBack: () => void }) => (
  <div className="stk-stack">
    <Button icon={ArrowLeft} kind="ghost" onClick={onBack}>
      Назад
    </Button>
    <Loaded read={useReceipt(id)}>{(receipt) => <Receipt receipt={receipt} />}</Loaded>
  </div>
)

function Receipt({ receipt }: { receipt: SupplierReceiptRecord }) {
  // The items are optional in the record, so a receipt without them is drawn with an empty list.
  const { id, supplier, doc_no, doc_date, status, items = [], total, delivery_cost, sum } = receipt
  // If the answer to a cancel is lost, the screen can't know whether it took effect, so the
  // accounting and stock reads are handed over to be read again.
  const { write, isBusy, error } = useWrite({ otherwise: fieldsOrStatus, reread: rereadAccounting })
  const isCanceled = status === 'canceled'
  // The question travels with the write as asks, worded for this receipt; its number is left out
  // when there is none.
  const handleCancel = () =>
    write(() => cancelReceipt(id), {
      asks: {
        title: `Анулювати накладну${doc_no ? ` № ${doc_no}` : ''}?`,
        text: 'Товар зніметься зі Складу, борг постачальнику зменшиться.',
        verb: 'Анулювати',
        isDanger: true,
      },
    })
  // The unit cost includes a share of the delivery. Below 1 it is formatted as a rate, from 1 up
  // as exact: 0.35 takes the first, 12.5 the second. Goods, delivery and sum are shown as they
  // came and aren't added up here; goods of 1000 and a delivery of 100 should arrive with a sum of
  // 1100. A delivery of 0 is left out. The cancel button needs the stock_edit right and is gone
  // once the receipt is canceled.
  return (
    <>
      <header>
        <h3 className="book-title">
          {receiptTitle(receipt)} від {fullDay(doc_date)} {isCanceled && <Pill tone="negative">скасована</Pill>}
        </h3>
        <p className="kx-hint">{supplier || NO_SUPPLIER}</p>
      </header>
      <ul className="stk-lines">
        {items.map(({ sku, name, qty, price, unit_cost, sold, returned }, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a receipt's lines never change, and may repeat an article
          <li key={place} className="stk-line">
            <LineText name={name}>
              <span className="kx-mono">{sku}</span>
              {Boolean(sold) && ` · продано ${sold}`}
              {Boolean(returned) && ` · повернено ${returned}`}
            </LineText>
            <span className="stk-figure">
              <b>
                {qty} × {bookMoney(price, 'rate')}
              </b>
              {/* Its share of the delivery has no end of digits. */}
              <small>собів. з доставкою {bookMoney(unit_cost, Number(unit_cost) < 1 ? 'rate' : 'exact')}</small>
            </span>
          </li>
        ))}
      </ul>
      {isCanceled && items.length === 0 && <p className="kx-hint">Товар знято зі Складу.</p>}
      <div className="stk-row" data-wraps>
        <span>
          Товар {bookMoney(total)}
          {Boolean(delivery_cost) && ` + доставка ${bookMoney(delivery_cost)}`} = <b>{bookMoney(sum)}</b>
        </span>
        {!isCanceled && canDo('stock_edit') && (
          <Button kind="danger" className="stk-end" isBusy={isBusy} busyLabel="Скасовую…" onClick={handleCancel}>
            Скасувати накладну
          </Button>
        )}
      </div>
      <ErrorNote error={error} />
    </>
  )
}
