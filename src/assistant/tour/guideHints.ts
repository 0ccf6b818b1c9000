/*
 * Holds the hints that the mascot gives on a page once an action has led there. An action picks a
 * hint by its code, the hint goes into the panel state, and from there its selector steers the
 * flight while its text fills the bubble.
 */
import type { Mood } from '../advice'

/** After an action the mascot flies to the element `sel` and says what to do there. */
export interface GuideHint {
  /**
   * Goes to `querySelectorAll`, and the first match that is laid out is taken; it may match
   * nothing until the page has drawn it.
   */
  sel: string
  /**
   * Without one, `moodOf` shows 'point'.
   */
  mood?: Mood
  text: string
}

const marked = (mark: string) => `[data-gb="${mark}"]`
/** What comes late, and until then its neighbour. */
const lateMarked = (mark: string, until: string) => `${marked(mark)}, body:not(:has(${marked(mark)})) ${marked(until)}`

/**
 * Keyed by the action's kind and its first argument, as in 'orders:refused'. A kind without an
 * entry gives undefined, and the panel then steps aside with no hint.
 */
export const GUIDE_HINTS: Record<string, GuideHint> = {
  'orders:no_ttn': {
    sel: marked('kpi-no_ttn'),
    text: 'Ось вони — список уже відфільтровано. Відкрийте замовлення й натисніть «Виписати ТТН».',
  },
  'orders:refused': {
    sel: marked('orders-delivery'),
    mood: 'look',
    text: 'Фільтр «Відмова» вже стоїть. Перевірте, чи товар повернувся на склад, і напишіть покупцю, що сталось.',
  },
  'orders:arrived': {
    sel: marked('orders-delivery'),
    mood: 'look',
    text: 'Тут посилки, що чекають у відділенні. Нагадайте покупцям забрати — інакше повернення за ваш рахунок.',
  },
  'orders:waiting': {
    sel: marked('orders-status'),
    text: 'Тут нові замовлення. Підтвердіть або подзвоніть покупцю — довго без відповіді = скасування.',
  },
  'orders:awaiting_fiscal': {
    sel: lateMarked('orders-bulk-receipts', 'orders-awaiting'),
    text: 'Натисніть «Видати всі» — чеки підуть на всі доставлені замовлення разом.',
  },
  'orders:mono': {
    sel: marked('mono-reconcile'),
    text: 'Натисніть «Звірка Mono» — побачите нові оплати й привʼяжете їх до замовлень у кілька кліків.',
  },
  'chats:unread': {
    sel: marked('chat-unread'),
    text: 'Ось хто чекає відповіді — почніть з цього. Швидка відповідь піднімає рейтинг.',
  },
  'chats:thread': {
    sel: marked('chat-active'),
    text: 'Ось цей клієнт. Відповідайте праворуч — повернення чи обмін оформіть із його замовлення.',
  },
}

/**
 * Points at an entry of the navigation by `data-nav`, not at a `data-gb` mark on the page.
 */
export const AI_CARD_HINT: GuideHint = {
  sel: '[data-nav="ailisting"]',
  text: 'Тут AI-картки: «Опис вручну» → «Фото з компʼютера» — і завантажте це фото, ШІ опише товар і зробить картку.',
}
