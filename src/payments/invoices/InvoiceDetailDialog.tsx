import { Download, FileText, RefreshCw } from 'lucide-react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import type { Question } from '@/core/askFirst'
import { saveBlob } from '@/core/files'
import { dotted } from '@/core/format'
import { channelLabel } from '@/core/vocab/channels'
import { Button } from '@/ui_kit/Button'
import { CopyField } from '@/ui_kit/CopyField'
import { DeleteButton } from '@/ui_kit/DeleteButton'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { InfoRow } from '@/ui_kit/InfoRow'
import { Loaded } from '@/ui_kit/Loaded'
import { type InvoiceRecord, invoiceFileName, isB2b, isSettled } from '../invoice'
import { InvoiceStatusPill } from './InvoiceRow'
import {
  changeInvoice,
  deleteInvoice,
  type InvoiceChange,
  readInvoicePdf,
  unmarkInvoice,
  useInvoice,
} from './invoiceData'
import { invoiceSum, invoiceTime } from './invoiceTexts'

export default function InvoiceDetailDialog({ invoiceId, onClose }: { invoiceId: number; onClose: () => void }) {
  const read = useInvoice(invoiceId)
  return (
    <Dialog
      icon={FileText}
      title={read.data?.number || 'Рахунок'}
      subtitle={read.data?.description || 'Рахунок клієнту'}
      maxWidth={620}
      onClose={onClose}
    >
      {(close) => <Loaded read={read}>{(invoice) => <InvoiceDetail invoice={invoice} onClose={close} />}</Loaded>}
    </Dialog>
  )
}

function InvoiceDetail({ invoice, onClose }: { invoice: InvoiceRecord; onClose: () => void }) {
  const { id, number, payment_url } = invoice
  const { write, isBusy, isRunning, error } = useWrite()
  const isOpen = !isSettled(invoice)
  const change = (what: InvoiceChange, asks?: Question) => write(() => changeInvoice(id, what), { key: what, asks })

  async function savePdf() {
    try {
      saveBlob(await readInvoicePdf(id), invoiceFileName(number))
    } catch (problem) {
      window.alert(errorText(problem, 'Не вдалося сформувати PDF'))
    }
  }
  const cancel = () =>
    change('cancel', {
      title: `Анулювати рахунок ${number}?`,
      text: isB2b(invoice)
        ? 'Скажіть платнику: реквізити в його PDF діють і далі.'
        : 'Клієнт більше не зможе по ньому платити.',
      verb: 'Анулювати',
      refusal: 'Залишити',
      isDanger: true,
    })
  const markPaid = () =>
    change('mark-paid', {
      title: `${invoiceSum(invoice.amount)} вже на рахунку?`,
      text: dotted(number, invoice.customer_name),
      verb: 'Так, гроші прийшли',
    })
  async function remove() {
    if (window.confirm(`Видалити рахунок ${number}?`) && (await write(() => deleteInvoice(id)))) onClose()
  }
  const action = { size: 'lg', disabled: isBusy } as const
  return (
    <>
      <div className="lg-body">
        <div className="kx-glass-card inv-total">
          <div>
            <span className="kx-hint">Сума</span>
            <b>{invoiceSum(invoice.amount)}</b>
          </div>
          <InvoiceStatusPill invoice={invoice} />
        </div>
        {payment_url && isOpen && (
          <div className="inv-group">
            <CopyField label="Посилання на оплату" value={payment_url} copiedMs={1_500} />
            <p className="kx-hint">
              Перешли клієнту в чат, Telegram або SMS. Він відкриє → оплатить → рахунок автоматично стане «Оплачено».
            </p>
          </div>
        )}
        <InvoiceFacts invoice={invoice} />
        <ErrorNote error={error} />
      </div>
      <DialogFooter>
        <div className="kx-dialog-aside inv-actions">
          {isB2b(invoice) ? (
            <Button {...action} onClick={() => write(savePdf, { key: 'pdf' })}>
              <Download size={15} />
              PDF
            </Button>
          ) : (
            <Button {...action} onClick={() => change('refresh-status')}>
              <RefreshCw size={15} className={isRunning('refresh-status') ? 'kx-spin' : undefined} />
              Оновити статус
            </Button>
          )}
          {isB2b(invoice) && isOpen && (
            <Button {...action} onClick={markPaid}>
              Оплату отримано
            </Button>
          )}
          {invoice.is_marked && (
            <Button {...action} onClick={() => write(() => unmarkInvoice(id), { key: 'unmark' })}>
              Гроші не прийшли
            </Button>
          )}
          {isOpen && (
            <Button {...action} onClick={cancel}>
              Скасувати
            </Button>
          )}
          {invoice.status !== 'paid' && <DeleteButton disabled={isBusy} onClick={remove} />}
        </div>
        <Button size="lg" kind="primary" onClick={onClose}>
          Закрити
        </Button>
      </DialogFooter>
    </>
  )
}

function InvoiceFacts({ invoice }: { invoice: InvoiceRecord }) {
  const { customer_name, customer_phone, order_id, order_marketplace, rest, expires_at, paid_at, created_at } = invoice
  return (
    <div className="inv-group">
      {customer_name && <InfoRow label="Клієнт" value={customer_name} />}
      {customer_phone && <InfoRow label="Телефон" value={customer_phone} />}
      {order_id && (
        <InfoRow
          label="Замовлення"
          value={dotted(`#${order_id}`, order_marketplace && channelLabel(order_marketplace))}
        />
      )}
      {rest !== undefined && <InfoRow label="Залишилось сплатити" value={invoiceSum(rest)} />}
      {expires_at && <InfoRow label="Дійсний до" value={invoiceTime(expires_at)} />}
      {paid_at && <InfoRow label="Оплачено" value={invoiceTime(paid_at)} />}
      <InfoRow label="Створено" value={invoiceTime(created_at)} />
    </div>
  )
}
