import { useState } from 'react'
import { sendChatFile } from '@/conversations/chatsData'
import { byStatus } from '@/core/api/failures'
import { ONLY_ONCE, useWrite } from '@/core/api/useWrite'
import { saveBlob } from '@/core/files'
import { ChangedMeanwhile, readBefore } from '@/core/seen'
import { kyivToday } from '@/core/time'
import { isCashOnDelivery } from '@/core/vocab/payments'
import type { OrderDetail } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { refreshOrders } from '@/orders/orderListData'
import { owes } from '@/orders/owes'
import { invoiceFileName } from '../invoice'
import { refreshInvoices, tellIfInvoiceHidden } from '../invoices/invoiceData'
import { askingAgain } from '../orderMoneyData'
import { useMadeOnce } from '../useMadeOnce'
import { findOrderChat, makeOrderInvoice, type NewB2bInvoice, newB2bInvoice } from './b2bData'
import { type B2bForm, contentOf } from './b2bForm'

const NO_CHAT = 'Чату з покупцем цього замовлення ще немає — завантажте PDF і надішліть його вручну'
const AWAITS_TRANSFER =
  ' Замовлення тепер чекає на переказ, і посилка не братиме післяплати. Фірма платить при отриманні? Випишіть ТТН вручну й впишіть суму.'

/** A marketplace's order keeps its payment method, and what has left collects its sum: the firm would pay twice. */
function collectedText(order: OrderDetail): string {
  const { payment_option_name, delivery_status, ttn, collected_on_delivery } = order
  const category = delivery_status?.category ?? 'created'
  const isCollected = isCashOnDelivery(payment_option_name) && collected_on_delivery !== 0 && owes(order).sum > 0
  if (!isCollected || !['created', 'in_transit', 'arrived'].includes(category)) return ''
  if (category !== 'created') return ' Посилка вже в дорозі й візьме післяплату: за цим рахунком фірма платити не має.'
  return ` Але посилка бере післяплату. Фірма платить за рахунком? ${ttn ? 'Приберіть ТТН і випишіть її' : 'Випишіть ТТН'} вручну без післяплати.`
}

interface OfOrder {
  /** As it was when the form was filled by it. */
  order: OrderDetail
  form: B2bForm
  /** Hears that the order is another one by now. */
  follow: (now: OrderDetail) => Promise<void>
  /** Hears what the invoice itself has made of the order: the next press must not take that for a colleague's change. */
  onMade: (now: OrderDetail) => void
}
/** The invoice, and what else it has changed. */
async function pdfOf({ order, form, follow, onMade }: OfOrder): Promise<[pdf: File, news: string]> {
  try {
    const pdf = await readBefore(makeOrderInvoice(order, contentOf(form)))
    const now = await rereadOrder(order.id).catch(() => order)
    onMade(now)
    refreshOrders()
    const wasCollected = isCashOnDelivery(order.payment_option_name) && !isCashOnDelivery(now.payment_option_name)
    return [pdf, wasCollected ? AWAITS_TRANSFER : collectedText(now)]
  } catch (problem) {
    if (problem instanceof ChangedMeanwhile) await readBefore(follow(problem.now as OrderDetail))
    throw problem
  }
}

/** What becomes of a filled form. Each action answers whether it has succeeded. */
export function useB2bActions() {
  const writing = useWrite({ otherwise: byStatus })
  const { write, setError } = writing
  const makeOnce = useMadeOnce<NewB2bInvoice>(writing)
  const [done, setDone] = useState<string | null>(null)

  function mayBegin({ payer }: B2bForm): boolean {
    setDone(null)
    const hasPayer = payer.name.trim() !== ''
    if (!hasPayer) setError('Вкажіть платника — назву юрособи або ФОП')
    return hasPayer
  }

  async function downloadNew(form: B2bForm): Promise<boolean> {
    if (form.shopId === null) setError('Оберіть ФОП-постачальника')
    if (form.shopId === null || !mayBegin(form)) return false
    const making = newB2bInvoice({ shop_id: form.shopId, ...contentOf(form) })
    const pdf = await makeOnce(making, { key: 'pdf' })
    if (!pdf) return false
    saveBlob(pdf, invoiceFileName(kyivToday()))
    void refreshInvoices()
    void tellIfInvoiceHidden(making)
    return true
  }

  async function downloadOfOrder(filled: OfOrder): Promise<boolean> {
    const download = async () => {
      const [pdf, news] = await pdfOf(filled)
      saveBlob(pdf, pdf.name)
      setDone(`Рахунок збережено. Платника запамʼятали — він підставиться у видаткову накладну.${news}`)
    }
    return mayBegin(filled.form) && write(download, { key: 'pdf', asks: askingAgain(filled.order) })
  }

  async function sendToChat(filled: OfOrder): Promise<boolean> {
    const send = async () => {
      const [pdf, news] = await pdfOf(filled)
      const threadId = await findOrderChat(filled.order.id)
      if (!threadId) throw new Error(NO_CHAT)
      await sendChatFile(threadId, pdf)
      setDone(`Рахунок надіслано в чат покупця.${news}`)
    }
    return mayBegin(filled.form) && write(send, { key: 'chat', ...ONLY_ONCE, asks: askingAgain(filled.order) })
  }

  const { isBusy, isRunning, error } = writing
  return { downloadNew, downloadOfOrder, sendToChat, isBusy, isRunning, error, done }
}
export type B2bActions = ReturnType<typeof useB2bActions>
