/*
 * Builds the pages that compare Kordyx with other products, one for each product and one for them
 * all, in either language. `comparisonPages` calls `comparisonPage` for each, which picks the
 * columns of the shared table, translates its cells and adds links to the other comparisons and
 * the steps for moving over. An undefined product stands for the common page throughout.
 */
import { COMPARE_PAGES, type ComparePage } from '../content/comparePages'
import { COMPARISON_AS_OF, COMPARISON_NOTE, COMPARISON_ROWS, KNOWN_PRODUCTS } from '../content/comparison'
import { type Card, readBlocks } from '../prose/blocks'
import { IN_RUSSIAN } from './comparisonInRussian'
import { inLanguage, type Language, type SitePage, signUpLink } from './sitePage'

/**
 * Spread once into an array, because a map's iterator could be used only once. The pages below
 * also compare these objects by identity.
 */
const PRODUCTS = [...COMPARE_PAGES.values()]

/**
 * Both languages need the same keys, since `comparisonPage` reads them without knowing which
 * language it has.
 */
const TEXTS = {
  uk: {
    index: 'Порівняння CRM',
    heading: (names: string) => `Kordyx чи ${names}: що перевірити, перш ніж обрати`,
    lead: (names: string) =>
      `Що вміє Kordyx і про що варто запитати в ${names}, перш ніж обрати CRM для маркетплейсів.`,
    feature: 'Функція',
    note: COMPARISON_NOTE,
    others: 'Інші порівняння',
    // Markup for `readBlocks`, which turns the heading and the numbered lines into blocks. It is a
    // function because the sign-up link depends on the page's path.
    moving: (signUp: string) => `## Як перейти на Kordyx

1. [Створіть акаунт](${signUp}) і підключіть майданчики: замовлення й товари завантажаться з них самі.
2. Вивантажте залишки й собівартість із попередньої системи та імпортуйте файл на Складі.
3. Вимкніть у попередній системі оновлення залишків і розсилки.
4. Увімкніть спільний склад і автоматизації в Kordyx.`,
    faq: [
      [
        'Як порівняти системи чесно?',
        'Проведіть у кожній одне справжнє замовлення: прийняття, накладна, чек, повернення. Так видно більше, ніж із будь-якої таблиці.',
      ],
      [
        'Чи можна якийсь час працювати у двох CRM?',
        'Так, але залишки на майданчиках і повідомлення покупцям має надсилати лише одна з них.',
      ],
    ],
  },
  ru: {
    index: 'Сравнение CRM',
    heading: (names: string) => `Kordyx или ${names}: что проверить, прежде чем выбрать`,
    lead: (names: string) =>
      `Что умеет Kordyx и о чём стоит спросить у ${names}, прежде чем выбрать CRM для маркетплейсов.`,
    feature: 'Функция',
    note: `Таблица составлена по описанию возможностей Kordyx, данные на ${COMPARISON_AS_OF}. Возможностей других сервисов мы не проверяли: спросите у них самих. Названия принадлежат их владельцам.`,
    others: 'Другие сравнения',
    moving: (signUp: string) => `## Как перейти на Kordyx

1. [Создайте аккаунт](${signUp}) и подключите площадки: заказы и товары загрузятся с них сами.
2. Выгрузите остатки и себестоимость из прежней системы и импортируйте файл в разделе «Склад».
3. Выключите в прежней системе обновление остатков и рассылки.
4. Включите общий склад и автоматизации в Kordyx.`,
    faq: [
      [
        'Как сравнить системы честно?',
        'Проведите в каждой один настоящий заказ: приём, накладная, чек, возврат. Так видно больше, чем из любой таблицы.',
      ],
      [
        'Можно ли какое-то время работать в двух CRM?',
        'Да, но остатки на площадки и сообщения покупателям должна отправлять только одна из них.',
      ],
    ],
  },
} as const

/** Without a product, the page of them all. */
function comparisonPage(language: Language, product?: ComparePage): SitePage {
  const texts = TEXTS[language]
  // The common page shows every product, so its heading lists all their names, joined by commas.
  const shown = product ? [product] : PRODUCTS
  const names = shown.map(({ name }) => name)
  // Columns keep the order of `KNOWN_PRODUCTS`. Kordyx is always let through, so a product's page
  // has its column and that product's, while a product missing from that table gets no column.
  const columns = KNOWN_PRODUCTS.filter(({ key }) => key === 'kordyx' || shown.some((one) => one.key === key))
  // Called without a product, this and `nameOf` describe the common page, which lets the cards
  // below treat it like any other.
  const pathOf = (one?: ComparePage) => inLanguage(language, one ? `/compare/${one.key}/` : '/compare/')
  const nameOf = (one?: ComparePage) => (one ? `Kordyx vs ${one.name}` : texts.index)
  // A missing cell becomes an empty string. In Russian a cell without a translation stays as it is
  // in the table, so a new Ukrainian text shows untranslated until `IN_RUSSIAN` has it.
  const translate = (cell = '') => (language === 'ru' && IN_RUSSIAN[cell]) || cell
  // The feature's name goes first and the cells follow in the order of `columns`, which the header
  // row shares; changing one order alone would put values under the wrong product.
  const rows = COMPARISON_ROWS.map((row) => [row.f, ...columns.map(({ key }) => row[key])].map(translate))
  // Removes the page itself. With three products, a product's page links to the two others and the
  // common page, while the common page, where `product` is undefined, links to the three.
  const others = [...PRODUCTS, undefined].filter((one) => one !== product)
  const [path, heading, lead] = [pathOf(product), texts.heading(names.join(', ')), texts.lead(names.join(', '))]
  return {
    path,
    name: nameOf(product),
    title: `${heading} | Kordyx`,
    heading,
    description: lead,
    lead,
    updated: '2026-11-03',
    faq: texts.faq,
    blocks: [
      { kind: 'table', rows: [[texts.feature, ...columns.map(({ name }) => name)], ...rows] },
      { kind: 'note', text: texts.note },
      { kind: 'h2', text: texts.others },
      { kind: 'cards', cards: others.map((one): Card => [nameOf(one), '', pathOf(one)]) },
      ...readBlocks(texts.moving(signUpLink({ path }))),
    ],
  }
}

/**
 * The trailing undefined adds the common page after the products.
 */
export const comparisonPages = (language: Language) =>
  [...PRODUCTS, undefined].map((product) => comparisonPage(language, product))
