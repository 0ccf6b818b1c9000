import { FISCAL_PAYMENT_FORMS } from '@/core/delivery'
import { isCanceledStatus } from '@/core/orderStatuses'
import { file } from './answers'
import { timeBefore } from './days'
import { rounded } from './money'
import { addReceipt, type OrderFacts } from './orderFacts'
import { askedOrder } from './orderIndex'
import { issueReceipt, type ReceiptFacts } from './receiptFacts'
import { receiptPage } from './receiptPage'
import { type RouteCall, refuse, route } from './route'
import { randomDigits } from './secrets'
import { shippingShop, shopOf } from './shopFacts'

const newNumber = () => randomDigits(10)

interface Asked {
  pay_type?: unknown
  /** The point of sale only says whether it was cash. */
  cashless?: unknown
  amount?: unknown
}

function formOf({ pay_type, cashless }: Asked): number | undefined {
  if (typeof cashless === 'boolean') return cashless ? 2 : 0
  if (pay_type === undefined || pay_type === null) return undefined
  if (!FISCAL_PAYMENT_FORMS.some(({ code }) => code !== null && code === pay_type)) refuse(422, 'Невідома форма оплати')
  return pay_type as number
}

/** An order whose ФОП has a register; no register takes the same sale twice. */
function registeredOrder(call: RouteCall<unknown>): OrderFacts {
  const order = askedOrder(call)
  const shop = shippingShop(call.store, order)
  return shop?.fiscal_provider ? order : refuse(409, 'Касу цього ФОПа не підключено: Магазини → Фіскальні чеки')
}
function unsoldOrder(call: RouteCall<unknown>): OrderFacts {
  const order = registeredOrder(call)
  if (order.fiscal?.fiscal_code) refuse(409, `Чек уже видано: № ${order.fiscal.fiscal_code}`)
  if (order.has_fiscal_external || order.fiscal?.external) refuse(409, 'Чек цього замовлення вже видано поза Kordyx')
  if (isCanceledStatus(order.status)) refuse(409, 'Замовлення скасовано: чек продажу не видається')
  if (order.amount_total <= 0) refuse(422, 'Сума замовлення — 0 грн, чек не видається')
  return order
}
const soldOrder = (call: RouteCall<unknown>): OrderFacts => {
  const order = registeredOrder(call)
  return order.fiscal?.fiscal_code ? order : refuse(409, 'Чека продажу ще немає')
}

/** What a prepayment has taken already, the receipt of the sale leaves out. */
function sell(call: RouteCall<Asked>, order: OrderFacts): OrderFacts {
  const { receipt_id, amount } = order.fiscal_prepay ?? {}
  const sale = receipt_id
    ? { kind: 'rest' as const, paid: order.amount_total - (amount ?? 0) }
    : { kind: 'sale' as const }
  const receipt = { ...sale, number: newNumber(), form: formOf(call.body) }
  return issueReceipt(call.store, order, receipt, call.now.toISOString())
}
const takeBack = ({ store, now }: RouteCall<unknown>, order: OrderFacts): OrderFacts =>
  issueReceipt(store, order, { kind: 'return', number: newNumber() }, now.toISOString())

/** Rozetka takes receipts of young orders alone. */
function attached(order: OrderFacts, now: Date) {
  if (order.marketplace !== 'rozetka') return {}
  if (order.date_created > timeBefore(now, 14)) return { rozetka_attached: true }
  return { rozetka_attached: false, rozetka_error: 'замовлення старше 14 днів, Розетка не приймає до нього файлів' }
}
const saleAnswer = (order: OrderFacts, now: Date) => {
  const { fiscal_code, tax_url } = order.fiscal ?? {}
  return { ok: true, fiscal_code, tax_url, dps_url: tax_url, ...attached(order, now) }
}

export default [
  route<Asked>(
    'POST /api/orders/:id/fiscal-receipt',
    (call) => {
      const order = unsoldOrder(call)
      return saleAnswer(sell(call, order), call.now)
    },
    { right: 'receipts' },
  ),
  route<Asked>(
    'POST /api/orders/:id/fiscal-receipt/reissue',
    (call) => {
      const returned = takeBack(call, soldOrder(call))
      return saleAnswer(sell(call, returned), call.now)
    },
    { right: 'receipts' },
  ),
  route(
    'POST /api/orders/:id/fiscal-receipt/return',
    (call) => {
      const { fiscal } = takeBack(call, soldOrder(call))
      return { ok: true, return_fiscal_code: fiscal?.return_fiscal_code }
    },
    { right: 'receipts' },
  ),
  route<Asked>(
    'POST /api/orders/:id/fiscal-prepayment',
    (call) => {
      const order = unsoldOrder(call)
      const paid = rounded(Number(call.body.amount))
      if (order.fiscal_prepay?.receipt_id) refuse(409, 'Чек передоплати вже видано')
      if (!(paid > 0)) refuse(422, 'Вкажіть суму передоплати')
      if (paid >= order.amount_total) refuse(422, 'Передоплата має бути меншою за суму замовлення')
      const receipt = { kind: 'prepay' as const, number: newNumber(), form: formOf(call.body), paid }
      const { fiscal_prepay } = issueReceipt(call.store, order, receipt, call.now.toISOString())
      const { receipt_id, fiscal_code, tax_url, amount } = fiscal_prepay ?? {}
      return { ok: true, receipt_id, fiscal_code, tax_url, amount }
    },
    { right: 'receipts' },
  ),
  route<{ unset?: unknown }>(
    'POST /api/orders/:id/fiscal-external',
    (call) => {
      const order = askedOrder(call)
      if (order.fiscal?.fiscal_code) refuse(409, `Чек уже видано: № ${order.fiscal.fiscal_code}`)
      const fiscal = { ...order.fiscal, external: call.body.unset !== true }
      addReceipt(call.store, order, { fiscal }, call.now.toISOString())
    },
    { right: 'receipts' },
  ),

  // The tax service's own page: it finds every seller's receipts by their number alone.
  route(
    'GET /api/receipts/:number',
    ({ params, common, storeOf, origin }) => {
      const number = params.number ?? ''
      for (const { id } of common.account.all()) {
        const store = storeOf(id)
        const receipt: ReceiptFacts | undefined = store.receipt.get(number)
        const shop = receipt && shopOf(store, receipt.shop)
        if (receipt && shop)
          return file({
            name: `${number}.html`,
            type: 'text/html; charset=utf-8',
            isInline: true,
            bytes: () => receiptPage(receipt, shop, `${origin}/api/receipts/${number}`),
          })
      }
      return refuse(404, 'Чек із таким номером не знайдено')
    },
    { isPublic: true },
  ),
]
