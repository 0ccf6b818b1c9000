import type { POS_PAYMENT_LABELS } from './payments'

/** The choices at the counter. */
export const POS_PAYMENT_METHODS: readonly { readonly key: keyof typeof POS_PAYMENT_LABELS; readonly label: string }[] =
  [
    { key: 'cash', label: 'Готівка' },
    { key: 'card', label: 'Картка' },
    { key: 'iban', label: 'Переказ / QR' },
  ]
/** `pay_type` of a receipt request; without a code the server derives the form from the order's payment method. */
export const FISCAL_PAYMENT_FORMS: readonly { readonly code: number | null; readonly label: string }[] = [
  { code: null, label: 'Авто (за способом оплати)' },
  { code: 1, label: 'Безготівка — на рахунок ФОП' },
  { code: 18, label: 'ROZETKA Pay / Пром-оплата' },
  { code: 16, label: 'Інтернет еквайринг' },
  { code: 17, label: 'LiqPay' },
  { code: 19, label: 'Portmone' },
  { code: 20, label: 'NovaPay' },
  { code: 4, label: 'Післяплата — оплата при отриманні' },
  { code: 0, label: 'Готівка' },
  { code: 2, label: 'Картка — термінал' },
]
