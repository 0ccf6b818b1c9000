import { declareGaps } from '@/core/api/contract'
import type { IbanTemplateRecord, NewPaymentLink, PaymentLinkRecord } from './paymentLink'
import type { ReceiptAnswer, ReceiptBody } from './receipts'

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
      body: { marketplace?: string; source?: string; unset?: true; txn_id?: string | number; amount?: number }
    }
    'POST /api/orders/:id/payment-link': { answer: CardLinkAnswer }
    'GET /api/orders/:id/requisites-text': { answer: { text: string; phone: string | null } }
    'POST /api/orders/:id/send-requisites': { answer: Reached }
    'POST /api/orders/:id/send-sms': { body: { text: string }; answer: Reached }

    // Every receipt is real: a register issues it to the tax service.
    'POST /api/orders/:id/fiscal-receipt': { body: ReceiptBody; answer: ReceiptAnswer }
    'POST /api/orders/:id/fiscal-receipt/reissue': { body: ReceiptBody; answer: ReceiptAnswer }
    'POST /api/orders/:id/fiscal-receipt/return': { body: ReceiptBody; answer: ReceiptAnswer }
    'POST /api/orders/:id/fiscal-prepayment': { body: ReceiptBody; answer: ReceiptAnswer }

    'POST /api/payment-links': { body: NewPaymentLink; answer: { url?: string } }
    'GET /api/payment-links/:code': { answer: PaymentLinkRecord }
    'GET /api/me/iban-templates': { answer: { items: IbanTemplateRecord[] } }
    'POST /api/me/iban-templates': { body: Omit<IbanTemplateRecord, 'id'> }
    'DELETE /api/me/iban-templates/:id': object
  }
}

declareGaps({
  'GET /api/orders/:id/requisites-text': { text: '', phone: null },
  'POST /api/orders/:id/payment-link': { ok: false, via: null, payment_url: '' },
  'GET /api/payment-links/:code': { paid: null, bank_link: null },
  'GET /api/me/iban-templates': { items: [] },
})
