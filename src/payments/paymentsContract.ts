import { declareGaps, type Gaps } from '@/core/api/contract'
import type {
  B2bInvoiceDraft,
  B2bProduct,
  EdrLookupResult,
  InvoiceList,
  InvoiceRecord,
  NewCardInvoice,
} from './invoice'
import type { IbanTemplateRecord, NewPaymentLink, PaymentLinkRecord } from './paymentLink'
import type { ReceiptAnswer, ReceiptBody } from './receipts'

/** Begins the number of a payment that the seller has typed in, and no bank. */
export const TYPED_PAYMENT = 'typed-'
/** And of one that he has told of because a parcel collects less. */
export const PAID_BESIDE = `${TYPED_PAYMENT}beside-`

export interface CardLinkAnswer {
  /** It has also reached the buyer. */
  ok: boolean
  via: string | null
  payment_url: string
}
/** Which way a message has taken; of an SMS also its number. */
interface Reached {
  via?: string
  phone?: string
}

declare module '@/core/api/contract' {
  interface Contract {
    /** `source`: "manual", or the bank whose transaction it was. `unset` takes the mark away. */
    'POST /api/orders/:id/mark-paid': {
      body: {
        marketplace?: string
        source?: string
        unset?: true
        txn_id?: string | number
        amount?: number
        /** A bank's transaction that may be the noted prepayment or the rest is the rest. */
        is_rest?: true
      }
    }
    /** What was noted as paid in advance has not come, or went back; or that did which was too much. */
    'DELETE /api/orders/:id/prepayment': { query: { too_much?: boolean } }
    /** What he says of such a sum by now: what the order costs, and how much of that was paid beside the parcel. */
    'PUT /api/orders/:id/told-sum': { body: { price: number; paid: number } }
    'POST /api/orders/:id/payment-link': { answer: CardLinkAnswer }
    'GET /api/orders/:id/requisites-text': { answer: { text: string; phone: string | null } }
    'POST /api/orders/:id/send-requisites': { answer: Reached }
    'POST /api/orders/:id/send-sms': { body: { text: string }; answer: Reached }

    // Every receipt is real: a register issues it to the tax service.
    'POST /api/orders/:id/fiscal-receipt': { body: ReceiptBody; answer: ReceiptAnswer }
    'POST /api/orders/:id/fiscal-receipt/reissue': { body: ReceiptBody; answer: ReceiptAnswer }
    'POST /api/orders/:id/fiscal-receipt/return': { body: ReceiptBody; answer: ReceiptAnswer }
    'POST /api/orders/:id/fiscal-prepayment': { body: ReceiptBody; answer: ReceiptAnswer }

    /** Of a receipt that was issued elsewhere: the tax service hears nothing of the mark. */
    'POST /api/orders/:id/fiscal-external': { body: { marketplace: string; unset?: boolean } }

    'GET /api/invoices': { query: { status?: string }; answer: InvoiceList }
    'POST /api/invoices': { body: NewCardInvoice; answer: InvoiceRecord }
    'GET /api/invoices/:id': { answer: InvoiceRecord }
    'POST /api/invoices/:id/refresh-status': object
    'POST /api/invoices/:id/cancel': object
    'POST /api/invoices/:id/mark-paid': { body: { unset?: true } }
    'DELETE /api/invoices/:id': object

    // To a legal person: the invoice itself is a file.
    'GET /api/orders/:id/b2b-invoice': { query: { marketplace?: string }; answer: B2bInvoiceDraft }
    'GET /api/b2b-invoice/draft': { answer: B2bInvoiceDraft }
    'GET /api/b2b-invoice/products': { query: { q: string }; answer: { items: B2bProduct[] } }
    'GET /api/edr/:code': { answer: EdrLookupResult }
    'DELETE /api/b2b-payers/:id': object

    'POST /api/payment-links': { body: NewPaymentLink; answer: { url?: string } }
    /** A shop's permanent link. */
    'POST /api/shops/:id/pay-template': { answer: { url?: string } }
    'GET /api/payment-links/:code': { answer: PaymentLinkRecord }
    'GET /api/me/iban-templates': { answer: { items: IbanTemplateRecord[] } }
    'POST /api/me/iban-templates': { body: Omit<IbanTemplateRecord, 'id'> }
    'DELETE /api/me/iban-templates/:id': object
  }
}

const INVOICE: Gaps<InvoiceRecord> = {
  number: '',
  description: null,
  payment_url: null,
  payment_provider: null,
  customer_name: null,
  customer_phone: null,
  order_id: null,
  order_marketplace: null,
  expires_at: null,
  paid_at: null,
  created_at: null,
}
const DRAFT: Gaps<B2bInvoiceDraft> = {
  payer: { name: '', edrpou: '', address: '', iban: '' },
  payers: [{ name: '', edrpou: '', address: '', iban: '' }],
  discount: 0,
  due_date: null,
  items: [{ name: '', qty: 1, price: 0 }],
  seller: undefined,
  seller_error: null,
  date: undefined,
  sellers: [{ name: '', edrpou: null, vat_payer: false, error: null }],
}

declareGaps({
  'GET /api/invoices': { items: [INVOICE], summary: { unpaid_uah: 0, paid_30d_uah: 0 } },
  'GET /api/invoices/:id': INVOICE,
  'GET /api/orders/:id/b2b-invoice': DRAFT,
  'GET /api/b2b-invoice/draft': DRAFT,
  'GET /api/b2b-invoice/products': { items: [{ sku: null, price: null, image: null }] },
  'GET /api/orders/:id/requisites-text': { text: '', phone: null },
  'POST /api/orders/:id/payment-link': { ok: false, via: null, payment_url: '' },
  'GET /api/payment-links/:code': { paid: null, bank_link: null },
  'GET /api/me/iban-templates': { items: [] },
})
