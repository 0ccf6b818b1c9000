import { fullName } from '@/core/format'
import { withName } from '@/core/greeting'
import { pickLang } from '@/core/lang'
import { PROM_SITE } from '@/core/outside'
import { gapIn, spelling } from '@/core/spelling'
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
/** Whom a first message greets; empty when the order doesn't say. */
export const buyerToGreet = (order: Named): string =>
  fullName(order.first_name, order.last_name) ||
  fullName(order.client_first_name, order.client_last_name) ||
  fullName(order.recipient_name) ||
  fullName(order.client)
/** For the seller: nobody is greeted as "Клієнт Prom". */
export const shownBuyer = (order: Named): string =>
  buyerToGreet(order) || (order.marketplace === 'rozetka' ? 'Клієнт Розетка' : 'Клієнт Prom')

/** Texts are copied from one screen to another, and automations and Viber templates have names of their own for it. */
const spelledName = spelling(
  ['name'],
  [
    ['CUSTOMER', 'name'],
    ['імʼя', 'name'],
  ],
)
export const withBuyerName = (text: string, name: string | null) => withName(spelledName(text), 'name', name)

/** Knows the variables of an order's Viber templates, too. What only an order could tell stays as it is. */
export const expandTemplateText = (text: string | null, customer: string | null, product: ProductId): string =>
  withBuyerName(
    (text ?? '').replace(/\{(?:LINK|review_link)\}/g, () => reviewLink(product)),
    customer,
  )

/** What is selected in a text that was just put into the field: its first gap, else nothing but its end. */
export function selectionIn(text: string): [start: number, end: number] {
  const gap = gapIn(text)
  return gap ? [gap.index, gap.index + gap[0].length] : [text.length, text.length]
}

/** No buyer gets a text with a gap in it. */
export function refuseGap(text: string) {
  const gap = gapIn(text)?.[0]
  if (gap)
    throw new Error(
      pickLang(
        `У повідомленні лишилося ${gap} — впишіть потрібне замість нього або приберіть.`,
        `The message still holds ${gap}: replace or remove it.`,
      ),
    )
}

export const quickReplies = (templates: readonly ChatTemplateRecord[]) =>
  templates.filter(({ order_only, is_review_request }) => !order_only && !is_review_request)

export const reviewRequestText = (templates: readonly ChatTemplateRecord[]) =>
  templates.find(({ order_only, is_review_request }) => is_review_request && !order_only)?.text ?? REVIEW_REQUEST_TEXT
