import { fullName } from '@/core/format'
import { PROM_SITE } from '@/core/outside'
import type { OrderDetail } from '@/orders/order'
import type { ChatTemplateRecord } from '@/settings/chatTemplate'

/** Stands for a link that the seller has to type. */
const NO_LINK = '[URL]'
export const REVIEW_REQUEST_TEXT = 'Дякуємо за покупку! Будь ласка, залиште відгук про товар тут: {LINK}'

type ProductId = string | number | null | undefined
export const reviewLink = (product: ProductId) => (product ? `${PROM_SITE}/ua/p${product}.html#opinion` : NO_LINK)

type Named = Partial<
  Pick<
    OrderDetail,
    'first_name' | 'last_name' | 'client_first_name' | 'client_last_name' | 'recipient_name' | 'client' | 'marketplace'
  >
>
/** Whom a first message greets. */
export const buyerToGreet = (order: Named): string =>
  fullName(order.first_name, order.last_name) ||
  fullName(order.client_first_name, order.client_last_name) ||
  fullName(order.recipient_name) ||
  fullName(order.client) ||
  (order.marketplace === 'rozetka' ? 'Клієнт Розетка' : 'Клієнт Prom')

export function expandTemplateText(text: string | null, customer: string | null, product: ProductId): string {
  return (text ?? '').replace(/\{(LINK|CUSTOMER)\}/g, (_, key) =>
    key === 'LINK' ? reviewLink(product) : (customer ?? ''),
  )
}

/** What is selected in a text that was just put into the field: a missing link, else nothing but its end. */
export function selectionIn(text: string): [start: number, end: number] {
  const at = text.indexOf(NO_LINK)
  return at < 0 ? [text.length, text.length] : [at, at + NO_LINK.length]
}

export const quickReplies = (templates: readonly ChatTemplateRecord[]) =>
  templates.filter(({ order_only, is_review_request }) => !order_only && !is_review_request)

export const reviewRequestText = (templates: readonly ChatTemplateRecord[]) =>
  templates.find(({ order_only, is_review_request }) => is_review_request && !order_only)?.text ?? REVIEW_REQUEST_TEXT
