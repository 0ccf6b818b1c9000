/**
 * Holds the feature comparison and works out how much of it may be shown. Each row starts with the
 * other products marked as unchecked, and a product earns a column once one of its cells says
 * something else. From that split follow KNOWN_PRODUCTS, UNKNOWN_PRODUCTS and the wording of
 * COMPARISON_NOTE. All of it is computed once at load, so the rows must be declared before the
 * lists drawn from them.
 */
export type ComparedKey = 'kordyx' | 'keycrm' | 'salesdrive' | 'sitniks'
export interface ComparedProduct {
  key: ComparedKey
  name: string
}
/** A cell is "✓", "✓" with a qualifier, "—" (not found on that product's site) or a short text. */
export type ComparisonEntry = { f: string } & Partial<Record<ComparedKey, string>>

export const COMPARED_PRODUCTS: readonly ComparedProduct[] = [
  { key: 'kordyx', name: 'Kordyx' },
  { key: 'keycrm', name: 'KeyCRM' },
  { key: 'salesdrive', name: 'SalesDrive' },
  { key: 'sitniks', name: 'SITNIKS' },
]

/**
 * Printed in the note as it stands and not computed, so it has to be changed by hand along with
 * the rows.
 */
export const COMPARISON_AS_OF = '06.11.2026'

/** In another product's cell until somebody has checked it on that product's own site. */
const UNCHECKED = 'уточнюйте'

/**
 * What was checked is spread last and so replaces the default. Passing { keycrm: '—' } sets that
 * one cell and leaves "уточнюйте" for the other two products.
 */
const row = (f: string, kordyx: string, checked: Partial<ComparisonEntry> = {}): ComparisonEntry => ({
  f,
  kordyx,
  keycrm: UNCHECKED,
  salesdrive: UNCHECKED,
  sitniks: UNCHECKED,
  ...checked,
})

/**
 * No row passes a third argument yet, so Kordyx is the only known product. The note then leaves
 * out the meaning of "—" and says that the other services were not checked.
 */
export const COMPARISON_ROWS: readonly ComparisonEntry[] = [
  row('Маркетплейси', 'Prom, Rozetka, Епіцентр, Kasta'),
  row('Спільний склад для кількох майданчиків', '✓'),
  row('Оплата посиланням у чат', '✓ на IBAN або карткою'),
  row('Чеки Checkbox і Вчасно.Каса', '✓'),
  row('ШІ-картки товару: опис і фото', '✓'),
  row('ШІ-чернетки відповідей покупцям', '✓'),
  row('Ціни конкурентів щоночі', '✓'),
  row('Облік виробництва: сировина, рецепти, собівартість', '✓'),
  row('ШІ-помічник у кабінеті веде кроками й підказує, що зробити', '✓ Блимаш'),
  row('Викуп покупця за телефоном: забрав / відмовився', '✓'),
  row('Запит відгуку на Prom після отримання посилки', '✓'),
  row('Посилання на чек саме на Prom і Rozetka', '✓'),
  row('Накладна й чек від іншого ФОПа', '✓'),
  row('Продовжити знижки Prom одним натиском', '✓'),
  row('Аналіз ринку: товар → конкуренти й ніша', '✓'),
  row('Мобільний застосунок', '✓ iPhone'),
  row('Дзвінки з номера Viber компанії (Viber-телефонія)', '✓ через E-chat'),
  row('WhatsApp у чатах', '✓ через E-chat'),
  row('Особистий Telegram у чатах', '✓ без Premium'),
  row('TikTok у чатах', '✓ через E-chat'),
  row('Телефонія', 'Binotel, Stream Telecom'),
  row('Звʼязок з BAS, 1С чи своєю програмою (API)', '✓ API й вебхуки'),
]

/**
 * One checked cell is enough for a column; the product's remaining cells then still read
 * "уточнюйте".
 */
const isChecked = (key: ComparedKey) => COMPARISON_ROWS.some((row) => row[key] !== UNCHECKED)
/** Only what is known gets a column; the others are to be asked themselves. */
export const KNOWN_PRODUCTS = COMPARED_PRODUCTS.filter(({ key }) => isChecked(key))
/**
 * The exact complement of the known ones, so each product falls into one of the two lists.
 */
export const UNKNOWN_PRODUCTS = COMPARED_PRODUCTS.filter(({ key }) => !isChecked(key))

/** The small print under every comparison table. */
export const COMPARISON_NOTE = [
  `Таблицю складено з опису можливостей Kordyx, дані на ${COMPARISON_AS_OF}.`,
  KNOWN_PRODUCTS.length > 1 && '«—» означає, що функцію не знайдено на сайті сервісу.',
  UNKNOWN_PRODUCTS.length > 0 && 'Можливостей інших сервісів ми не перевіряли: запитайте в них самих.',
  'Назви належать їхнім власникам.',
]
  .filter(Boolean)
  .join(' ')
