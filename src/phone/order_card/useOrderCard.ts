import { useEffect, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { askFirst } from '@/core/askFirst'
import { CHANNELS } from '@/core/vocab/channels'
import { fulfillingShopId, type OrderRecord, withRow } from '@/orders/order'
import { refreshOrderList } from '@/orders/orderListData'
import { returnToStock } from '@/orders/orderWrites'
import { requestReceipt, useReceipts, useShowsOutcome } from '@/payments/receiptRequests'
import { amountToReceipt, exactSum, receiptDoubt } from '@/payments/receipts'
import { openWays } from '@/waybills/carrierChoice'
import { useTtnRemoval } from '@/waybills/ttnRemoval'
import { haptic, openExternal } from '../native'
import { currentPermissions } from '../permissions'
import { tap } from '../screen_kit/pieces'
import { useFlash } from '../screen_kit/useFlash'
import { PHONE_ORDERS, useOrderDetail } from '../screen_kit/workData'
import { readLabel, useOrderShop } from './cardData'
import { type CardAction, type CardOrder, type CardState, labelCarrierOf } from './cardRules'
import { usePaymentActions } from './usePaymentActions'
import { useWaybillAction } from './useWaybillAction'

const ASK_ANEW = 'Перевиписати чек? Створюється чек повернення на старий, потім новий. Обидва записуються в ДПС.'
const ASK_BACK = 'Створити чек повернення? Він записується в ДПС, скасувати його не можна.'

export interface OrderCardProps {
  o: OrderRecord
  onClose: () => void
  onCreateTtn: (order: OrderRecord) => void
  onOpenCustomer: (phone: string) => void
  onChangeStatus: (order: OrderRecord) => void
  onOpenChat: (threadId: number | null, order: OrderRecord) => void
  onOpenSku?: (sku: string) => void
  onTtnAuto?: (order: OrderRecord, ttn: string, status?: string | number) => void
  onStockReturned?: () => void
  onDeleted?: (order: OrderRecord) => void
  onPatch?: (order: OrderRecord, fields: Partial<Pick<OrderRecord, 'packed' | 'payment_status'>>) => void
}

const stateOf = ({ status, payment_status, ttn, delivery_status, customer_return_state }: OrderRecord) =>
  [status, payment_status, ttn, delivery_status?.category, customer_return_state].join()

/** All that the card knows of its order, and what its buttons do. */
export function useOrderCard({ o, onTtnAuto, onCreateTtn, onChangeStatus, onStockReturned }: OrderCardProps) {
  const { data: detail, error: unread, mutate: readAgain } = useOrderDetail(o.id)
  const shop = useOrderShop(o.shop_id)
  // Only the list has the pictures of the goods.
  const known: CardOrder = detail ? { ...o, ...withRow(detail, o), preview_images: o.preview_images } : o
  const isRowOld = stateOf(known) !== stateOf(o)
  // Nothing polls the list behind the card: its row would say another thing than the card.
  useEffect(() => void (isRowOld && refreshOrderList()), [isRowOld])
  const shipper = useOrderShop(fulfillingShopId(known))
  const hasRegister = shipper?.has_fiscal !== false
  const waybill = useWaybillAction(known, (ttn, status) => onTtnAuto?.(o, ttn, status))
  const order = { ...known, ttn: known.ttn || waybill.result?.ttn || '' }

  const removal = useTtnRemoval(order, order.ttn, { notice: 'ТТН не прибрано' })
  const line = useFlash()
  const payment = usePaymentActions(order, shop, line)
  const receipt = useReceipts({ ...order, fiscal_prepay: order.fiscal_prepay ?? null })
  useShowsOutcome(o.id)
  const returning = useWrite()
  const printing = useWrite()
  const labelLine = useFlash()
  const [isNotingPrepaid, setNotingPrepaid] = useState(false)
  const [isTellingSum, setTellingSum] = useState(false)
  const [label, setLabel] = useState<Blob | null>(null)

  async function removeWaybill() {
    haptic(true)
    if (!(await removal.remove())) return
    waybill.forget(order.ttn)
    onTtnAuto?.(o, '')
  }
  function printWaybillLabel() {
    labelLine.show(null)
    const tell = (problem: unknown) => labelLine.fail(`Не вдалось надрукувати: ${errorText(problem)}`)
    void printing.write(() => readLabel(order, waybill.result).then(setLabel, tell))
  }
  async function issueFiscalReceipt() {
    const question = {
      title: `Видати чек на ${exactSum(amountToReceipt(receipt.receipts, order))}?`,
      text: `${receiptDoubt(order, shop) ?? ''} Він записується в ДПС, скасувати його не можна.`.trim(),
      verb: 'Видати чек',
    }
    if (!(await askFirst(question))) return
    haptic(true)
    void requestReceipt(PHONE_ORDERS, known, 'issue', {}, receipt.receipts)
  }
  function correctReceipt(mode: 'reissue' | 'return', question: string) {
    if (!confirm(question)) return
    haptic(true)
    void requestReceipt(PHONE_ORDERS, known, mode, {}, receipt.receipts)
  }
  async function returnOrderToStock() {
    haptic(true)
    if (returning.isBusy || !confirm('Товар повернувся? Повернути його на склад?')) return
    if (await returning.write(() => returnToStock(order))) onStockReturned?.()
  }

  const makeWaybill = (isByUkrposhta?: boolean) => ({
    run: () => waybill.runWaybillAction(isByUkrposhta),
    isBusy: waybill.isBusy,
  })
  const actions: Record<CardAction, { run: () => unknown; isBusy?: boolean }> = {
    waybill: makeWaybill(),
    ukrposhta: makeWaybill(true),
    print: { run: tap(printWaybillLabel), isBusy: printing.isBusy },
    remove: { run: removeWaybill, isBusy: removal.isBusy },
    fiscal: { run: issueFiscalReceipt, isBusy: receipt.work !== undefined },
    reissue: { run: () => correctReceipt('reissue', ASK_ANEW), isBusy: receipt.work !== undefined },
    refund: { run: () => correctReceipt('return', ASK_BACK), isBusy: receipt.work !== undefined },
    paylink: { run: payment.paylink, isBusy: payment.isRunning('paylink') },
    req: { run: payment.req, isBusy: payment.isSending },
    reqViber: { run: payment.reqViber, isBusy: payment.isRunning('reqViber') },
    prepaid: { run: payment.prepaid, isBusy: payment.isRunning('prepaid') },
    prepay: { run: tap(() => setNotingPrepaid(true)) },
    told: { run: tap(() => setTellingSum(true)) },
    form: { run: tap(() => onCreateTtn(order)) },
    status: { run: tap(() => onChangeStatus(order)) },
    return: { run: returnOrderToStock, isBusy: returning.isBusy },
    prom: { run: tap(() => openExternal(`${CHANNELS.prom.cabinet}/cms/order/edit/${o.id}`)) },
  }
  const state: CardState = {
    order,
    shop,
    receipts: receipt.receipts,
    hasLabel: labelCarrierOf(order, waybill.result) !== null,
    mayGoByUkrposhta: openWays(order, shipper).includes('ukrposhta'),
    // Without a register the button of a receipt could only fail.
    may: (action) => currentPermissions.act(action) && (action !== 'receipts' || hasRegister),
    mayOthers: (action) => action !== 'receipts' || hasRegister,
  }

  return {
    order,
    detail,
    unread,
    readAgain,
    state,
    actions,
    waybill,
    receipt,
    line,
    labelLine,
    label,
    closeLabel: () => setLabel(null),
    isNotingPrepaid,
    closePrepayment: () => setNotingPrepaid(false),
    isTellingSum,
    closeToldSum: () => setTellingSum(false),
    returnError: returning.error,
  }
}
export type OrderCard = ReturnType<typeof useOrderCard>
