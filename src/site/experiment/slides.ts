/**
 * Holds the content of the gallery's slides. buildSlideImage sets title, sub and bullets as text
 * on the left, tints the glows and marks with accent, and passes mock on to choose the drawing on
 * the right.
 */
export interface GallerySlide {
  /**
   * Set at size 76 on a single line; SVG text does not wrap, so a long title would run into the
   * illustration.
   */
  title: string
  sub: string
  /**
   * Goes into SVG attributes unescaped and gets its opacity separately, so a plain colour such as
   * #34d399 fits.
   */
  accent: string
  /**
   * One line each, 56 apart from y 380: four end at 548, while a seventh would sit at 716, on top
   * of the rule at 720.
   */
  bullets: readonly string[]
  /**
   * Has to be a key of DRAWINGS in slideMock.ts; being a plain string, a misspelt one still
   * compiles.
   */
  mock: string
}

/**
 * The eight entries match the total of 08 that buildSlideImage prints as fixed text, so adding or
 * removing one means changing it there.
 */
export const GALLERY_SLIDES: readonly GallerySlide[] = [
  {
    title: 'AI-лістинги',
    sub: 'Картка товару з одного фото',
    accent: '#a5b4fc',
    mock: 'listing',
    bullets: [
      'Опис пише AI',
      'Пошукові запити вже в картці',
      'Студійні фото зі звичайних',
      'Експорт на Prom одним кліком',
    ],
  },
  {
    title: 'Спільний склад',
    sub: 'Один залишок для Prom і Rozetka',
    accent: '#34d399',
    mock: 'stock',
    bullets: [
      'Усі майданчики на одному складі',
      'Автоматичний sync залишків',
      'Без продажу того, чого немає',
      'Собівартість за FIFO',
    ],
  },
  {
    title: 'ТТН одним кліком',
    sub: 'Накладна просто із замовлення',
    accent: '#60a5fa',
    mock: 'ttn',
    bullets: ['Нова Пошта й Rozetka Delivery', 'Етикетки 100×100', 'Кілька ФОПів', 'Контроль оплати'],
  },
  {
    title: 'AI Inbox',
    sub: 'Усі чати в одному вікні',
    accent: '#f472b6',
    mock: 'chat',
    bullets: ['Prom, Rozetka, Instagram, OLX', 'AI готує відповідь', 'Шаблони повідомлень', 'Запити на відгук'],
  },
  {
    title: 'Аналіз ринку',
    sub: 'Що продається в категоріях Prom',
    accent: '#fbbf24',
    mock: 'market',
    bullets: ['Топ продавців і їхні ціни', 'Попит за ціною', 'Трендові товари', 'Відгуки покупців'],
  },
  {
    title: 'Аналітика SKU',
    sub: 'На чому ви заробляєте',
    accent: '#FF6B35',
    mock: 'analytics',
    bullets: ['ABC-аналіз', 'Продажі на день', 'Поради AI', 'На скільки днів вистачить запасу'],
  },
  {
    title: 'Фіскалізація',
    sub: 'Чеки без ручної роботи',
    accent: '#22d3ee',
    mock: 'fiscal',
    bullets: [
      'Чеки Checkbox автоматично',
      'Для кожного замовлення',
      'Своя каса для кожного ФОПа',
      'Дані йдуть у податкову',
    ],
  },
  {
    title: 'SMS + Viber',
    sub: 'Покупець завжди в курсі',
    accent: '#c084fc',
    mock: 'sms',
    bullets: ['Повідомлення з номером ТТН', 'Реактивація покупців', 'Дзвінки', 'Шаблони українською'],
  },
]
