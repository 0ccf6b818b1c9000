import { ReceiptText } from 'lucide-react'
import { useState } from 'react'
import { dotted, formatUah } from '@/core/format'
import type { EventDialogProps } from '@/core/shell'
import { useShops } from '@/core/shop'
import { shortFop } from '@/core/shopNames'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { FISCAL_PAYMENT_FORMS } from '@/core/vocab/paymentForms'
import { OrderDoubt } from '@/orders/OrderDoubt'
import { fulfillingShop, mayKeepPrepaid, type OrderDetail } from '@/orders/order'
import { useOrder } from '@/orders/orderData'
import { SelectField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Note } from '@/ui_kit/Note'
import { AmountField } from '@/ui_kit/NumberFields'
import { askForReceipt } from './receiptData'
import { showProblem, useReceipts } from './receiptRequests'
import { exactSum, isPrepayOpen, type ReceiptMode, type Receipts, receiptBody, receiptDoubt } from './receipts'

const PAYMENT_FORMS = FISCAL_PAYMENT_FORMS.map(({ code, label }) => [String(code ?? ''), label] as const)
const TITLES = { reissue: 'Перевиписати чек', return: 'Чек повернення', prepay: 'Чек передоплати' }
const BUTTONS: Record<ReceiptMode, string> = {
  issue: 'Видати чек',
  reissue: 'Перевиписати',
  return: 'Створити чек повернення',
  prepay: 'Видати чек передоплати',
}
const NOTES = {
  reissue: 'Створюється чек повернення на старий, потім новий чек продажу. Обидва записуються в ДПС.',
  return:
    'Чек повернення на всю суму чека продажу — тим самим способом оплати. Записується в ДПС, скасувати не можна. Робіть, лише якщо покупець справді повернув товар і ви повернули гроші, або щоб видати чек від іншого ФОПа.',
  prepay:
    'У чеку будуть усі товари замовлення, оплачено — лише сума передоплати. Решту закриє «Чек післяплати» (вручну або авточек, коли покупець забере посилку). Чек записується в ДПС.',
}
const restNote = ({ prepay }: Receipts) =>
  `Передоплату ${prepay?.amount ? `${exactSum(prepay.amount)} ` : ''}вже закрито чеком — цей чек буде на залишок суми.`

const prepayReturnNote = (prepaid: number) =>
  `Чек повернення на передоплату ${exactSum(prepaid)} — тим самим способом оплати. Записується в ДПС, скасувати не можна. Робіть, коли повернули гроші покупцю або помилились у сумі.`
/** Two receipts are taken back, and together they are the whole sum. */
const returnNote = ({ amount_total }: OrderDetail, prepaid: number) =>
  `Повертається ${exactSum(amount_total)} двома чеками: ${exactSum(prepaid)} передоплати і ${exactSum(amount_total - prepaid)} залишку.`

/** The question before a receipt is issued, corrected or taken back. */
export default function ReceiptDialog({ detail: { orderId, mode }, onClose }: EventDialogProps<'receipt-form'>) {
  const order = useOrder(orderId).data
  return order ? <ReceiptForm order={order} mode={mode} onClose={onClose} /> : null
}

interface FormProps {
  order: OrderDetail
  mode: ReceiptMode
  onClose: () => void
}
function ReceiptForm({ order, mode, onClose }: FormProps) {
  const { receipts, work, problem } = useReceipts(order)
  /** The order may get a receipt from elsewhere meanwhile: then this question is out of date. */
  const [decidedBy] = useState(receipts)
  const [form, setForm] = useState('')
  const [typed, setTyped] = useState<string>()
  const amount = typed ?? (order.prepaid > 0 ? String(order.prepaid) : '')
  const isRest = mode === 'issue' && isPrepayOpen(decidedBy)
  const title = mode === 'issue' ? (isRest ? 'Чек післяплати' : 'Видати фіскальний чек') : TITLES[mode]
  const { shops } = useShops()
  const ownShop = shops?.find(({ id }) => id === order.shop_id)
  const issuer = (shops?.length ?? 0) > 1 ? fulfillingShop(order, shops) : undefined
  const doubt = mode === 'issue' || mode === 'prepay' ? receiptDoubt(order, ownShop, mode) : null
  const prepaid = decidedBy.prepay?.amount ?? 0
  const isPrepayReturned = mode === 'return' && !decidedBy.sale
  const note =
    mode === 'issue' ? isRest && restNote(decidedBy) : isPrepayReturned ? prepayReturnNote(prepaid) : NOTES[mode]

  function submit() {
    const body = receiptBody(mode, form, amount)
    return body ? askForReceipt(order, mode, body, decidedBy) : showProblem(order.id, 'Вкажіть суму передоплати')
  }
  return (
    <FormDialog
      isFinal
      icon={ReceiptText}
      title={title}
      subtitle={dotted(
        `#${order.id}`,
        formatUah(order.amount_total || 0, { unit: 'грн', digits: 'exact' }),
        issuer && shortFop(issuer.name),
      )}
      maxWidth={400}
      submitLabel={BUTTONS[mode]}
      busyLabel="Створюю…"
      isBusy={Boolean(work)}
      isLeavable
      error={problem}
      onSubmit={submit}
      onClose={onClose}
    >
      {doubt && (
        <Note tone="warning">
          <OrderDoubt order={order} text={doubt} />
        </Note>
      )}
      {note && <p className="kx-hint">{note}</p>}
      {mode === 'return' && decidedBy.sale && prepaid > 0 && !mayKeepPrepaid(order) && (
        <p className="kx-hint">{returnNote(order, prepaid)}</p>
      )}
      {mode === 'prepay' && (
        <AmountField
          isCheckedByForm
          label="Сума передоплати, грн"
          placeholder="100"
          autoFocus={!NO_AUTO_KEYBOARD}
          value={amount}
          onChange={setTyped}
        />
      )}
      {mode !== 'return' && (
        <SelectField label="Спосіб оплати" value={form} options={PAYMENT_FORMS} onChange={setForm} />
      )}
    </FormDialog>
  )
}
