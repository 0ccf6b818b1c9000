import { FISCAL_PAYMENT_FORMS } from '@/core/vocab/paymentForms'
import { file } from '../core/answers'
import { field, type Input } from '../core/fields'
import { rounded } from '../core/money'
import { type RouteCall, refuse, route } from '../core/route'
import { editOrder, type OrderFacts } from '../orders/orderFacts'
import { askedOrder } from '../orders/orderIndex'
import { issuerOf } from '../shops/shopFacts'
import {
  issuePrepaymentReceipt,
  issueReturnReceipt,
  issueSaleReceipt,
  refusalOfReceipt,
  reissueSaleReceipt,
} from './orderReceipts'
import type { ReceiptFacts } from './receiptFacts'
import { receiptPage } from './receiptPage'

const PAYMENT = {
  pay_type: field.maybe(
    field
      .whole(0, 1_000)
      .refine((form) => FISCAL_PAYMENT_FORMS.some(({ code }) => code === form), 'Невідома форма оплати'),
  ),
  /** The point of sale only says whether it was cash. */
  cashless: field.flag().nullish(),
}

function formOf({ pay_type, cashless }: Input<typeof PAYMENT>): number | undefined {
  // A card at the terminal or a transfer: the sale's own method tells.
  return cashless === false ? 0 : (pay_type ?? undefined)
}

function attached({ store, now }: RouteCall<unknown, unknown>, order: OrderFacts) {
  if (order.marketplace !== 'rozetka') return {}
  const rozetka_error = refusalOfReceipt(store, order, now)
  return rozetka_error ? { rozetka_attached: false, rozetka_error } : { rozetka_attached: true }
}
const saleAnswer = (call: RouteCall<unknown, unknown>, order: OrderFacts) => {
  const { fiscal_code, tax_url } = order.fiscal ?? {}
  return { ok: true, fiscal_code, tax_url, dps_url: tax_url, ...attached(call, order) }
}

export default [
  route('POST /api/orders/:id/fiscal-receipt', { right: 'receipts', body: PAYMENT }, (call) =>
    saleAnswer(call, issueSaleReceipt(call.store, askedOrder(call), formOf(call.body), call.at)),
  ),
  route('POST /api/orders/:id/fiscal-receipt/reissue', { right: 'receipts', body: PAYMENT }, (call) =>
    saleAnswer(call, reissueSaleReceipt(call.store, askedOrder(call), formOf(call.body), call.at)),
  ),
  route('POST /api/orders/:id/fiscal-receipt/return', { right: 'receipts' }, (call) => {
    return { ok: true, return_fiscal_code: issueReturnReceipt(call.store, askedOrder(call), call.at) }
  }),
  route(
    'POST /api/orders/:id/fiscal-prepayment',
    { right: 'receipts', body: { ...PAYMENT, amount: field.maybe(field.amount()) } },
    (call) => {
      const prepayment = { paid: rounded(call.body.amount ?? 0), form: formOf(call.body) }
      const { fiscal_prepay } = issuePrepaymentReceipt(call.store, askedOrder(call), prepayment, call.at)
      const { receipt_id, fiscal_code, tax_url, amount } = fiscal_prepay ?? {}
      return { ok: true, receipt_id, fiscal_code, tax_url, amount }
    },
  ),
  route(
    'POST /api/orders/:id/fiscal-external',
    { right: 'receipts', body: { unset: field.flag().default(false) } },
    (call) => {
      const order = askedOrder(call)
      if (order.fiscal?.fiscal_code) refuse(409, `Чек уже видано: № ${order.fiscal.fiscal_code}`)
      const fiscal = { ...order.fiscal, external: !call.body.unset }
      editOrder(call.store, order, { fiscal }, call.at)
    },
  ),

  // The tax service's own page: it finds every seller's receipts by their number alone.
  route('GET /api/receipts/:number', { right: 'public' }, ({ params, common, storeOf, origin }) => {
    const number = params.number ?? ''
    for (const { id } of common.account.all()) {
      const store = storeOf(id)
      const receipt: ReceiptFacts | undefined = store.receipt.get(number)
      const issuer = receipt?.issuer ?? (receipt && issuerOf(store, receipt.shop))
      if (receipt && issuer)
        return file({
          name: `${number}.html`,
          type: 'text/html; charset=utf-8',
          isInline: true,
          bytes: () => receiptPage(receipt, issuer, `${origin}/api/receipts/${number}`),
        })
    }
    return refuse(404, 'Чек із таким номером не знайдено')
  }),
]
