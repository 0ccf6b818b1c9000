/**
 * Describes the seller's knowledge base for the AI: the stored entries, the facts drawn from
 * orders, and the suggested topics. A topic is a prompt for writing an entry, with a question to
 * answer and a sample answer, and it may point at one group of facts. `isUsedByAi` decides from an
 * entry's two flags whether it counts.
 */
export interface KnowledgeEntryRecord {
  id: number
  title: string
  content: string
  /**
   * Not enough by itself: an entry that is enabled but still `stock` is not used.
   */
  enabled: boolean
  /** Put in by the service, not by the seller: the AI leaves it alone until it is saved. */
  stock: boolean
  sort_order: number
}

/** What the orders of the last 90 days say. */
export type KnowledgeFacts = Record<'payment' | 'delivery', string[]>

/**
 * A suggestion, not a stored record, so it has no id or flags. In `KB_TOPICS` each topic has a
 * question and an example, but just payment and delivery have `facts`.
 */
export interface KnowledgeTopic {
  title: string
  question?: string
  example?: string
  /**
   * Names the list in `KnowledgeFacts` that belongs to this topic, so a new group has to be added
   * to that type first.
   */
  facts?: keyof KnowledgeFacts
}

/**
 * Takes `undefined`, so the result of a lookup that found nothing can be passed straight in and
 * gives false. Enabled with `stock` false gives true; enabled with `stock` true gives false.
 */
export const isUsedByAi = (entry: KnowledgeEntryRecord | undefined): boolean => Boolean(entry?.enabled && !entry.stock)

/** The most asked first. */
export const KB_TOPICS: readonly KnowledgeTopic[] = [
  {
    title: 'Коли відправляємо',
    question: 'До котрої години відправка сьогодні? Що у вихідні?',
    example: 'Замовлення до 15:00 відправляємо того ж дня, у неділю не відправляємо.',
  },
  {
    title: 'Способи оплати',
    question: 'Як можна оплатити? Чи є післяплата й передоплата?',
    example: 'Післяплата Новою Поштою або оплата на Prom карткою. Передоплата не потрібна.',
    facts: 'payment',
  },
  {
    title: 'Доставка',
    question: 'Якими службами відправляєте? Чи є самовивіз?',
    example: 'Нова Пошта й Укрпошта. Самовивозу немає.',
    facts: 'delivery',
  },
  {
    title: 'Повернення / обмін',
    question: 'Скільки днів на повернення? Хто платить за доставку? Куди надсилати?',
    example: 'Повернення 14 днів, якщо товар не був у використанні. Доставку назад оплачує покупець.',
  },
  {
    title: 'Брак або не той товар',
    question: 'Що робити покупцю, якщо товар бракований або прийшов не той?',
    example: 'Надішліть фото в цей чат, замінимо товар за наш рахунок.',
  },
  {
    title: 'Скасування замовлення',
    question: 'До якого моменту можна скасувати? Що робити, якщо вже відправлено?',
    example: 'Скасувати можна до відправки. Якщо вже відправили, можна не забирати посилку у відділенні.',
  },
  {
    title: 'Гарантія',
    question: 'Чи є гарантія? Який термін і як нею скористатись?',
    example: 'Гарантія 12 місяців. У разі несправності напишіть нам, підкажемо сервісний центр.',
  },
  {
    title: 'Знижки й торг',
    question: 'Чи можна торгуватись? Чи є знижка за кілька товарів?',
    example: 'Ціна фіксована, від 3 штук знижка 5%.',
  },
  {
    title: 'Графік і контакти',
    question: 'Коли відповідаєте? Чи є магазин, куди можна прийти?',
    example: 'Працюємо пн–пт, 9:00–18:00. Лише онлайн, магазину немає.',
  },
  {
    title: 'Опт / гуртові ціни',
    question: 'Чи продаєте гуртом? Від якої кількості?',
    example: 'Гурт від 10 штук, напишіть у чат, порахуємо ціну.',
  },
]
