/**
 * Holds the Ukrainian words for the keys found in a landing's data: block variants, tones, icons,
 * fields and corner radii, with hints for some block types. The maps are plain string records, so
 * the compiler won't report a key that lacks an entry. `labelOf` covers that case by giving the
 * key itself as text.
 */
type Labels = Readonly<Record<string, string>>

/**
 * One flat map for all blocks: a variant name used by two of them reads the same in both.
 */
export const LANDING_VARIANT_LABELS: Labels = {
  'gallery-left': 'Галерея зліва',
  'gallery-right': 'Галерея справа',
  'full-image': 'Велике фото',
  numbers: 'Цифри',
  icons: 'Іконки',
  left: 'Фото зліва',
  right: 'Фото справа',
  bar: 'Смуга',
  default: 'Стандарт',
}

export const LANDING_TONE_LABELS: Labels = {
  '': 'Як у шаблоні',
  plain: 'Звичайний',
  tint: 'Тонований',
  dark: 'Темний',
  accent: 'Акцентний',
}

export const LANDING_ICON_LABELS: Labels = {
  truck: 'Доставка',
  card: 'Оплата',
  return: 'Повернення',
  shield: 'Захист',
  bolt: 'Швидкість',
  target: 'Точність',
  weight: 'Вага',
  wifi: 'Звʼязок',
  sliders: 'Налаштування',
  box: 'Коробка',
  clock: 'Час',
  leaf: 'Натуральне',
  heart: 'Турбота',
  drop: 'Вода',
  sun: 'Сонце',
  star: 'Зірка',
  check: 'Галочка',
  gift: 'Подарунок',
  home: 'Дім',
  ruler: 'Розмір',
}

/** By a field's key, or by its list's key and its own. */
export const LANDING_FIELD_LABELS: Labels = {
  kicker: 'Надзаголовок',
  fact: 'Факт',
  title: 'Заголовок',
  k: 'Мітка',
  intro: 'Вступ',
  v: 'Значення',
  headline: 'Заголовок',
  q: 'Питання',
  subheadline: 'Підзаголовок',
  a: 'Відповідь',
  cta_text: 'Текст кнопки',
  rows: 'Рядки',
  bullets: 'Пункти під заголовком',
  problem_title: 'Заголовок проблеми',
  highlights: 'Ключові цифри',
  problem: 'Проблема',
  value: 'Число',
  pull: 'Цитата-акцент',
  unit: 'Одиниця',
  solution_title: 'Заголовок рішення',
  label: 'Підпис',
  solution: 'Рішення',
  items: 'Пункти',
  'rows.k': 'Параметр',
  text: 'Текст',
  'rows.v': 'Значення',
  icon: 'Іконка',
  'items.k': 'Мітка (напр. 01)',
  image: 'Фото',
  images: 'Фото',
}

/**
 * Keyed by block type, and some types, such as `hero`, have no hint. Read it directly rather than
 * through `labelOf`, which would show the bare type as if it were a hint.
 */
export const SECTION_HINTS: Labels = {
  benefits: 'Лише факти з опису товару. Вигадані цифри знижують довіру і порушують правила реклами Meta.',
  delivery:
    'Рядки беруться з «Налаштувань продавця» (час відправки, гарантія). Порожні поля на сторінці не показуються.',
  guarantee: 'Термін гарантії береться з «Налаштувань продавця». Якщо не вказано — рядок не показується.',
  faq: 'Відповідайте лише тим, що справді робите: оплата при отриманні, повернення 14 днів тощо.',
  order_form: 'Форма веде прямо в CRM: імʼя, телефон, відділення Нової Пошти. Оплата при отриманні.',
  not_for: 'Чесний блок — підвищує довіру і зменшує відмови на пошті.',
  specs: 'Дані з опису товару. Перевірте, що все відповідає дійсності.',
  gallery: 'Фото обираються з вкладки «Фото».',
}

/**
 * Number keys become strings in an object and are listed in ascending order, however they are
 * written. Code that goes through the entries must turn a key back into a number before it stores
 * it as a radius.
 */
export const RADIUS_LABELS: Labels = { 0: 'Гострі', 8: 'Мʼякі', 20: 'Округлі' }

/**
 * With the radii, 8 gives 'Мʼякі' and 12, which has no entry, gives "12".
 */
export const labelOf = (labels: Labels, key: string | number) => labels[key] ?? String(key)
