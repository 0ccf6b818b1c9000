import { entryOf } from '../collections'
import { type OrderOnItsWay, orderStage } from './orderPhases'

export type PillTone = 'info' | 'warn' | 'success' | 'danger' | 'neutral'
interface StatusLabel {
  readonly label: string
  readonly tone: PillTone
}
/** Channels send codes as words, as digits in text or as numbers. */
export type StatusCode = string | number | null | undefined

const same = (label: string, tone: PillTone, codes: string): Record<string, StatusLabel> =>
  Object.fromEntries(codes.split(' ').map((code) => [code, { label, tone }]))

/** `danger` marks the codes that end an order without a sale, and no others: `isCanceledStatus` relies on it. */
export const ORDER_STATUS_LABELS: Readonly<Record<string, StatusLabel>> = {
  // Rozetka
  ...same('Нове', 'info', '1'),
  ...same('На розгляді', 'warn', '2'),
  ...same('Готується', 'warn', '3'),
  ...same('Доставляється', 'warn', '4'),
  ...same('Чекає в самовивозі', 'warn', '5'),
  ...same('Виконано', 'success', '6'),
  ...same('Прострочено обробку', 'danger', '7'),
  ...same('Скасовано (продавцем)', 'danger', '8'),
  ...same('Не прийшов', 'danger', '11'),
  ...same('Відмова', 'danger', '12'),
  ...same('Не влаштов. оплата', 'danger', '17'),
  ...same('Скасовано', 'danger', '18 24 25 32'),
  ...same('Повернено', 'danger', '19 85'),
  ...same('Не підходить', 'danger', '20'),
  ...same('У менеджера', 'warn', '26'),
  ...same('Невірні контакти', 'danger', '28'),
  ...same('Ціна змінилась', 'danger', '29'),
  ...same('Минув резерв', 'danger', '30'),
  ...same('Дублікат', 'danger', '31'),
  ...same('Умови доставки', 'danger', '33'),
  ...same('Спосіб доставки', 'danger', '34'),
  ...same('Термін доставки', 'danger', '35'),
  ...same('Спосіб оплати', 'danger', '36'),
  ...same('Передоплата', 'danger', '37'),
  ...same('Не влаштовує товар', 'danger', '38'),
  ...same('Характеристики', 'danger', '39'),
  ...same('Передумав', 'danger', '40'),
  ...same('Купив деінде', 'danger', '41'),
  ...same('Нема в наявності', 'danger', '42'),
  ...same('Брак', 'danger', '43'),
  ...same('Фейкове', 'danger', '44'),
  ...same('Скасовано покупцем', 'danger', '45'),
  ...same('Повторне замовлення', 'danger', '49'),
  ...same('Не оплатив', 'danger', '50'),
  ...same('Очікує оплату', 'warn', '55'),
  ...same('Заплановано передачу', 'warn', '61'),
  ...same('Повернувся', 'danger', '71'),
  ...same('Очікує отримання', 'warn', '80'),
  ...same('Прийнято продавцем', 'warn', '81'),
  ...same('У РЦ', 'warn', '82'),
  ...same('Втрачена', 'danger', '88'),
  // Prom, own web shops and the seller's own orders
  ...same('Новий', 'info', 'pending'),
  ...same('В обробці', 'warn', 'processing'),
  ...same('Прийнято', 'info', 'received'),
  ...same('Оплачено', 'success', 'paid'),
  ...same('Виконано', 'success', 'delivered completed'),
  ...same('Скасовано', 'danger', 'canceled cancelled'),
  ...same('Повернено', 'danger', 'returned refunded'),
  // Kasta
  ...same('Створено', 'info', 'Created'),
  ...same('Оплачено', 'success', 'PaymentReceived'),
  ...same('Підтверджено', 'warn', 'ConfirmedBySupplier'),
  ...same('Запаковано', 'warn', 'Packed'),
  ...same('Готово до відправки', 'warn', 'AnnouncedForDelivery'),
  ...same('Розрахунок', 'warn', 'MoneySettleSuccess'),
  ...same('Відправлено', 'warn', 'SentToDelivery'),
  ...same('У відділенні', 'warn', 'AtLocation'),
  ...same('Виконано', 'success', 'Delivered'),
  ...same('Скасовано', 'danger', 'Cancelled Canceled'),
  ...same('Повернено', 'danger', 'Returned Refunded'),
  // Epicentr
  ...same('Новий', 'info', 'new'),
  ...same('Підтверджено', 'warn', 'confirmed confirmed_by_merchant'),
  ...same('Відправлено', 'warn', 'sent'),
  ...same('Виконано', 'success', 'closed'),
  // The buyer only asks: the sale stands until the goods are back.
  ...same('Запит на повернення', 'warn', 'return_requested'),
  ...same('Скасовано', 'danger', 'canceled_by_merchant'),
  ...same('Відмова продавця', 'danger', 'closed_merchant_rejection'),

  // Horoshop's own
  ...same('Новий', 'info', 'hs_1'),
  ...same('В обробці', 'warn', 'hs_2'),
  ...same('Доставляється', 'warn', 'hs_6'),
  ...same('Доставлено', 'success', 'hs_3'),
  ...same('Не доставлено', 'danger', 'hs_4'),

  ...same('Чернетка', 'neutral', 'draft'),
}

export const EPICENTR_STATUS_LABELS: Readonly<Record<string, string>> = {
  delivered: 'Готове до видачі',
  sent: 'Відправлено',
  completed: 'Виконано',
  closed: 'Закрито',
}

/** The one reading of an order's status: what it says and in which tone. */
export function orderStatusLabel(order: {
  marketplace?: string | null
  status?: StatusCode
  status_label_uk?: string | null
}): StatusLabel {
  const code = String(order.status ?? '')
  const entry = entryOf(ORDER_STATUS_LABELS, code)
  const isEpicentr = order.marketplace === 'epicentr'
  return {
    label:
      order.status_label_uk ||
      (isEpicentr && entryOf(EPICENTR_STATUS_LABELS, code)) ||
      entry?.label ||
      (/^custom-/i.test(code) ? 'Власний статус' : code) ||
      '—',
    tone: isEpicentr && code === 'delivered' ? 'warn' : (entry?.tone ?? 'neutral'),
  }
}

/** Cancelled, refused, returned or lost: an order that ended without a sale. */
export function isCanceledStatus(status: StatusCode): boolean {
  return entryOf(ORDER_STATUS_LABELS, String(status ?? ''))?.tone === 'danger'
}

type FilterOption = readonly [value: string, label: string]

/** `waiting`, `processing`, `received`, `completed`, `canceled` are groups; the other values are codes. */
export const STATUS_FILTER_OPTIONS: Readonly<Record<'all' | 'prom' | 'rozetka', readonly FilterOption[]>> = {
  all: [
    ['waiting', 'Нові'],
    ['processing', 'В обробці'],
    ['completed', 'Виконані'],
    ['canceled', 'Скасовані'],
  ],
  prom: [
    ['pending', 'Очікує підтвердження'],
    ['received', 'Прийнято'],
    ['paid', 'Оплачено'],
    ['delivered', 'Виконано'],
    ['canceled,cancelled', 'Скасовано'],
  ],
  rozetka: [
    ['1', 'Нове'],
    ['2', 'На розгляді'],
    ['26', 'У менеджера'],
    ['55', 'Очікує оплату'],
    ['3', 'Готується'],
    ['61', 'Заплановано передачу'],
    ['82', 'У РЦ'],
    ['4', 'Доставляється'],
    ['5', 'Чекає в самовивозі'],
    ['80', 'Очікує отримання'],
    ['6', 'Виконано'],
    ['12', 'Відмова'],
    ['11', 'Не прийшов'],
    ['19,71,85', 'Повернено'],
    ['18,24,25,32,45', 'Скасовано'],
    ['17,20,28,29,30,31,33,34,35,36,37,38,39,40,41,42,43,44,49,50,88', 'Інші скасування'],
  ],
}
export function statusFilterOptions(marketplace: string): readonly FilterOption[] {
  return STATUS_FILTER_OPTIONS[marketplace === 'prom' || marketplace === 'rozetka' ? marketplace : 'all']
}

/** Whether an order belongs to a value of the status filter: a group, a code, or several codes with commas. */
export function matchesStatusFilter(order: OrderOnItsWay, filter: string): boolean {
  const stage = orderStage(order)
  const isOpen = stage !== 'new' && stage !== 'done' && stage !== 'canceled'
  switch (filter) {
    case '':
    case 'all':
      return true
    case 'waiting':
      return stage === 'new'
    case 'processing':
    case 'received': // a group also at Prom, which has a code of this name: else what was sent unaccepted is in none
      return isOpen
    case 'completed':
      return stage === 'done'
    case 'canceled':
      return stage === 'canceled'
  }
  return filter.split(',').includes(String(order.status ?? ''))
}

export type KanbanColumnKey = 'pending' | 'processing' | 'shipped' | 'delivered' | 'canceled'
export interface KanbanColumn {
  readonly key: KanbanColumnKey
  readonly label: string
  /** Red, green and blue, for `rgb()` and its tints. */
  readonly colour: string
  readonly prom: readonly string[]
  /** The codes that a move into the column sends, the first that is allowed. Where an order stands tells its stage. */
  readonly rozetka: readonly string[]
  readonly promTarget: string
  readonly rozetkaTarget: string
}

export const KANBAN_COLUMNS: readonly KanbanColumn[] = [
  {
    key: 'pending',
    label: 'Очікують',
    colour: '99,102,241',
    prom: ['pending'],
    rozetka: ['1'],
    promTarget: 'pending',
    rozetkaTarget: 'pending',
  },
  {
    key: 'processing',
    label: 'В обробці',
    colour: '245,158,11',
    prom: ['received'],
    rozetka: ['2', '3', '26', '61', '55'],
    promTarget: 'received',
    rozetkaTarget: 'processing',
  },
  {
    key: 'shipped',
    label: 'Відправлено',
    colour: '14,165,233',
    prom: ['paid'],
    rozetka: ['4', '82', '80', '5'],
    promTarget: 'paid',
    rozetkaTarget: 'paid',
  },
  {
    key: 'delivered',
    label: 'Доставлено',
    colour: '34,197,94',
    prom: ['delivered'],
    rozetka: ['6'],
    promTarget: 'delivered',
    rozetkaTarget: 'delivered',
  },
  {
    key: 'canceled',
    label: 'Скасовано',
    colour: '239,68,68',
    prom: ['canceled'],
    rozetka: ['8'],
    promTarget: 'canceled',
    rozetkaTarget: 'canceled',
  },
]

const COLUMN_OF_STAGE: Readonly<Record<ReturnType<typeof orderStage>, KanbanColumnKey>> = {
  new: 'pending',
  working: 'processing',
  shipped: 'shipped',
  arrived: 'shipped',
  done: 'delivered',
  canceled: 'canceled',
}
const PLACES = KANBAN_COLUMNS.map(({ key }) => key)
/** By Prom's own status or by how far the order has come, whichever is further: nobody moves that status with the parcel. */
export function kanbanColumnOf(order: OrderOnItsWay): KanbanColumnKey {
  const code = String(order.status ?? '').toLowerCase()
  const isPromLike = order.marketplace === 'prom' || order.marketplace === 'manual'
  const own = isPromLike && KANBAN_COLUMNS.find(({ prom }) => prom.includes(code))?.key
  const reached = COLUMN_OF_STAGE[orderStage(own ? { ...order, status: code } : order)]
  return own && PLACES.indexOf(own) >= PLACES.indexOf(reached) ? own : reached
}

/** A Rozetka order takes only codes: its move asks the order's allowed statuses and chooses with `kanbanRozetkaCode`. */
export function kanbanTargetStatus(marketplace: string, columnKey: string): string | null {
  const column = KANBAN_COLUMNS.find(({ key }) => key === columnKey)
  return (marketplace === 'rozetka' ? column?.rozetkaTarget : column?.promTarget) ?? null
}

/** Of the codes that Rozetka allows now, the one that moves the order into the column. */
export function kanbanRozetkaCode(columnKey: string, allowed: readonly StatusCode[]): string | null {
  const column = KANBAN_COLUMNS.find(({ key }) => key === columnKey)
  const codes = allowed.map(String)
  return column?.rozetka.find((code) => codes.includes(code)) ?? null
}
