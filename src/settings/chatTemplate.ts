import { spelling } from '@/core/spelling'
import type { CarrierKey } from '@/core/vocab/carriers'

/** For which orders a Viber template is meant. An empty list asks nothing. */
export interface ViberFilters {
  viber_statuses: string[]
  viber_payments: string[]
  viber_carriers: string[]
}

/** What the seller writes of a template. */
export interface ChatTemplateDraft extends ViberFilters {
  label: string
  text: string
  viber_on: boolean
}

/** A ready text: a quick reply in the chats and, with `viber_on`, an offer of the order's Viber button. */
export interface ChatTemplateRecord extends ChatTemplateDraft {
  id: number
  is_review_request: boolean
  /** Left out of the chats' quick replies. */
  order_only: boolean
}

export interface ViberPreviewAnswer {
  /** The number by which the latest order is shown; null while there is none. */
  order_id: string | null
  matches: boolean
  reasons: string[]
  shown_matches: boolean
  shown_order_id: string | null
  text: string
}

export const VIBER_TEMPLATE_VARIABLES = {
  order_number: 'Номер замовлення',
  items: 'Товари, к-сть, ціна',
  items_short: 'Лише назви',
  product_link: 'Посилання на товар',
  review_link: 'Посилання на відгук',
  name: 'Імʼя покупця',
  phone: 'Телефон',
  total: 'Сума',
  ttn: 'ТТН',
  shop: 'Магазин',
  pay_link: 'Посилання на оплату',
}

/** A variable also goes by the words of its chip, and by its name in the automations: their texts are copied here. */
export const spelledTemplate = spelling(
  [...Object.keys(VIBER_TEMPLATE_VARIABLES), 'CUSTOMER', 'LINK'],
  [
    ...Object.entries(VIBER_TEMPLATE_VARIABLES).map(([name, label]) => [label, name] as const),
    ['імʼя', 'name'],
    ['номер', 'order_number'],
    ['посилання', 'pay_link'],
  ],
)

/** The carriers under the names that the templates' filters keep. */
export const VIBER_CARRIERS = {
  nova_poshta: 'nova_poshta',
  rozetka_delivery: 'rozetka',
  ukrposhta: 'ukrposhta',
  meest: 'meest',
  other: 'other',
} as const satisfies Record<CarrierKey | 'other', string>
const CARRIER_LABELS: Record<(typeof VIBER_CARRIERS)[CarrierKey] | 'pickup' | 'other', string> = {
  nova_poshta: 'Нова пошта',
  rozetka: 'Розетка (точка видачі)',
  ukrposhta: 'Укрпошта',
  meest: 'Meest',
  pickup: 'Самовивіз',
  other: 'Інша',
}

export const VIBER_FILTERS: readonly { name: keyof ViberFilters; caption: string; values: Record<string, string> }[] = [
  {
    name: 'viber_statuses',
    caption: 'Статус',
    values: { new: 'Новий', processing: 'В роботі', in_transit: 'В дорозі', done: 'Виконано', canceled: 'Скасовано' },
  },
  {
    name: 'viber_payments',
    caption: 'Оплата',
    values: { paid: 'Оплачено', cod: 'Післяплата', invoice: 'На рахунок', unpaid: 'Не оплачено' },
  },
  {
    name: 'viber_carriers',
    caption: 'Доставка',
    values: CARRIER_LABELS,
  },
]

/** The labels of a group's chosen values, in the order of the table. */
export const chosenLabels = (
  filters: Partial<ViberFilters>,
  { name, values }: (typeof VIBER_FILTERS)[number],
): string[] => Object.entries(values).flatMap(([key, label]) => (filters[name]?.includes(key) ? [label] : []))
