/*
 * Draws one order of a dropper with its goods, money, delivery state and the actions that the
 * user's rights and the order's state allow. Confirming is left to the parent, which runs it for
 * one row at a time and tells the row through `isConfirming` and `isResting`. Deleting and taking
 * goods back run through the row's own write and ask first. The texts are worked out from the
 * order at each render, so they follow the record without any state here.
 */
import { Check, Printer, Trash2 } from 'lucide-react'
import { errorText } from '@/core/api/failures'
import { useChoice } from '@/core/api/useChoices'
import { useWrite } from '@/core/api/useWrite'
import { closeWindowQuietly } from '@/core/files'
import { formatUah } from '@/core/format'
import { canDo } from '@/core/rights'
import { clockOf, formatDay, parseServerDate } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { CheckLine } from '@/ui_kit/CheckLine'
import { IconButton } from '@/ui_kit/IconButton'
import { KXCheck } from '@/ui_kit/KXCheck'
import { openPdfPlaceholderWindow } from '@/ui_kit/openPdfPlaceholderWindow'
import { Pill } from '@/ui_kit/Pill'
import { Thumb } from '@/ui_kit/Thumb'
import {
  awaitedPress,
  type DropperLinkRecord,
  type DropperOrderRecord,
  deleteQuestion,
  deliveryTone,
  depositQuestion,
  PLAIN_FAILURE,
  paidByDropper,
  reportedDeposit,
} from '../dropper'
import {
  NO_PRINT_TEXT,
  readLabelAddress,
  removeDropperOrder,
  saveSupplierFault,
  takeDropperGoodsBack,
} from '../dropperData'

/**
 * The keys are the answers of `awaitedPress`, which also go out as `data-press`. A new kind of
 * press needs its entry here, or the button has no texts to read.
 */
const PRESSES = {
  money_and_waybill: {
    label: 'Оплату отримано — створити ТТН',
    title: 'Гроші від дропера прийшли — списати товар зі складу і створити ТТН',
    busyLabel: 'Зачекайте…',
  },
  money: {
    label: 'Підтвердити оплату',
    title: 'Підтвердити що оплату отримано і списати товар зі складу',
    busyLabel: 'Зачекайте…',
  },
  retry: {
    label: 'Створити ТТН ще раз',
    title: 'Ще раз створити ТТН з ключа дропера (товар вдруге не списується)',
    busyLabel: 'Створюю…',
  },
}

/**
 * Checks run from the settled states to the waiting one. A status that isn't named here reads as
 * being processed.
 */
function statusText({ status, ttn_number, error_text, paid_reported_at }: DropperOrderRecord): string {
  if (status === 'ttn_created') return `ТТН: ${ttn_number ?? '—'}`
  if (status === 'error') return `Помилка: ${error_text}`
  if (status !== 'awaiting_payment') return 'Обробка…'
  const reported = parseServerDate(paid_reported_at)
  // Both checks are needed: the date is made from the raw value, the clock from the parsed one. A
  // report time that can't be parsed reads as plain waiting.
  if (!paid_reported_at || !reported) return 'Очікує оплату'
  return `Дропер повідомив про оплату · ${formatDay(paid_reported_at)}, ${clockOf(reported)}`
}

const uah = (sum: number | null) => formatUah(sum, { unit: 'грн', digits: 'exact' })

/**
 * Who owes whom turns on `ship_mode`: with `seller` the dropper earns the margin, otherwise the
 * dropper pays `amount_due`. An empty string means there is nothing to tell.
 */
function moneyText(order: DropperOrderRecord): string {
  const { ship_mode, margin, prepay_amount, amount_due, delivery_state } = order
  if (ship_mode !== 'seller') {
    // Only null hides the sum; an `amount_due` of 0 is still shown.
    if (!order.is_taken_back) return amount_due === null ? '' : `Дропер платить вам: ${uah(amount_due)}`
    return paidByDropper(order) > 0 ? `Поверніть дроперу ${uah(paidByDropper(order))} і видаліть замовлення` : ''
  }
  if (delivery_state === 'refused') return 'Дропер не заробляє: покупець відмовився'
  // A margin of 150 with a prepayment of 100 gives both parts; with a prepayment of 0 or null only
  // the margin is left.
  return `Дропер заробляє: ${uah(margin)}${prepay_amount ? ` · застава ${uah(prepay_amount)}` : ''}`
}

/**
 * The tab is opened before the await, while the click still counts as the user's action: browsers
 * tend to block windows opened later. If no tab came, a plain `window.open` is tried once the
 * address is known.
 */
async function printWaybill({ id, ttn_number }: DropperOrderRecord) {
  const tab = openPdfPlaceholderWindow(`ТТН · ${ttn_number ?? id}`)
  try {
    const address = await readLabelAddress(id)
    if (tab) tab.location.href = address
    else window.open(address, '_blank')
  } catch (problem) {
    // Closed before the alert, so that no placeholder is left behind without a label to show.
    closeWindowQuietly(tab)
    alert(errorText(problem, NO_PRINT_TEXT))
  }
}

interface Props {
  link: DropperLinkRecord
  order: DropperOrderRecord
  isChosen: boolean
  isConfirming: boolean
  /** Another order is being confirmed: a press here would do nothing. */
  isResting: boolean
  onChoose: (isChosen: boolean) => void
  onConfirm: () => void
}

export function DropperOrderRow({ link, order, isChosen, isConfirming, isResting, onChoose, onConfirm }: Props) {
  // Shared by the row's write and the fault choice, so both report a failure in the same words.
  const rules = { otherwise: PLAIN_FAILURE, notice: 'Замовлення не змінено' }
  const { write, isBusy } = useWrite(rules)
  // The id in the key keeps one order's choice apart from another's.
  const fault = useChoice(
    `dropper-fault:${order.id}`,
    order.supplier_fault,
    (value) => saveSupplierFault(link.token, order.id, value),
    rules,
  )
  const hasWaybill = order.status === 'ttn_created'
  const isRefused = order.delivery_state === 'refused'
  // Strictly `false`: when the record doesn't say whether the goods came back, the button stays
  // away.
  const mayTakeBack = isRefused && order.is_taken_back === false && canDo('order_cancel')
  // False without the right, otherwise the key of the awaited press or nothing; the button is
  // drawn only for a key.
  const press = canDo('ttn') && awaitedPress(order)
  function remove() {
    // The last question is whether to delete at all: «Скасувати» there leaves everything as it was.
    const mayCredit = canDo('finance')
    // Without the finance right the deposit counts as 0, so the question about it is skipped and
    // nothing is credited.
    const deposit = mayCredit ? reportedDeposit(order) : 0
    // Cancelling here means only that the money hasn't come; the deletion is still asked about.
    // With a reported deposit of 200, OK and OK send 200, Cancel and OK send 0, and Cancel at the
    // second question sends nothing.
    const hasCome = deposit > 0 && confirm(depositQuestion(order))
    if (!confirm(deleteQuestion(order, mayCredit))) return
    void write(() => removeDropperOrder(link, order, hasCome ? deposit : 0))
  }
  function takeBack() {
    // The reminder of money to return appears only when the owner confirmed the order and its sum
    // is neither null nor 0.
    const paid = order.owner_confirmed && order.amount_due ? ` Дроперу треба повернути ${uah(order.amount_due)}.` : ''
    if (confirm(`Товар у вас? Він повернеться на склад.${paid}`))
      void write(() => takeDropperGoodsBack(link.token, order))
  }
  // Only orders with a waybill can be ticked or printed. The mark beside a confirmed order says
  // «на складі» just for a refused one whose `is_written_off` is exactly false; an unknown value
  // still reads «списано».
  return (
    <li className="drop-order">
      <span>{hasWaybill && <KXCheck ariaLabel="У список для комірника" checked={isChosen} onChange={onChoose} />}</span>
      <Thumb url={order.item_image_url} />
      <div className="drop-order-goods">
        <p>
          <Pill>{order.qty} шт</Pill>
          <b>{order.item_name}</b>
        </p>
        <span className="drop-toned">
          №{order.id} · {order.recipient_name} · наложка {uah(order.cod_amount)}
        </span>
        <span>{moneyText(order)}</span>
      </div>
      <div className="drop-order-state">
        {order.np_status_text && (
          <span className="drop-toned" data-tone={deliveryTone(order)}>
            {order.np_status_text}
          </span>
        )}
        {order.ship_mode === 'seller' && order.delivery_state === 'refused' && canDo('order_status') && (
          <CheckLine checked={fault.value} onChange={fault.choose}>
            наша вина — не утримувати
          </CheckLine>
        )}
        <span className="drop-toned" data-tone={order.status === 'awaiting_payment' ? 'warning' : undefined}>
          {statusText(order)}
        </span>
      </div>
      <div className="drop-order-actions">
        {hasWaybill && <IconButton icon={Printer} title="Друк ТТН" onClick={() => printWaybill(order)} />}
        {press && (
          <Button
            isBusy={isConfirming}
            disabled={isResting}
            busyLabel={PRESSES[press].busyLabel}
            data-press={press}
            title={PRESSES[press].title}
            onClick={onConfirm}
          >
            {PRESSES[press].label}
          </Button>
        )}
        {mayTakeBack && (
          <Button disabled={isBusy} title="Покупець відмовився, і посилка приїхала до вас" onClick={takeBack}>
            Товар повернувся до мене
          </Button>
        )}
        {order.owner_confirmed && (
          <span className="drop-written-off">
            <Check size={14} />
            {isRefused && order.is_written_off === false ? 'на складі' : 'списано'}
          </span>
        )}
        {canDo('order_cancel') && (
          <IconButton icon={Trash2} isDanger title="Видалити замовлення" disabled={isBusy} onClick={remove} />
        )}
      </div>
    </li>
  )
}
