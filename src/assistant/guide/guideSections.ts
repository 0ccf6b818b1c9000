/*
 * Sorts the features into the sections of the guide and picks the starter, newest and matching
 * ones. An entry carries only its category; guideSectionOf derives the section from it, with the
 * title taking precedence. The functions leave the list they are given unchanged.
 */
import { matches } from '@/core/search'
import type { FeatureEntry } from '@/core/shell'
import type { FeatureCategory } from '../features/category'

/**
 * Sections are shown in this order, whatever the order of the entries.
 */
export const GUIDE_SECTIONS = [
  'Огляд',
  'Продажі',
  'Товари',
  'Аналітика',
  'Ще',
  'Автоматизації',
  'Налаштування',
  'Підтримка',
] as const
type GuideSection = (typeof GUIDE_SECTIONS)[number]

/**
 * A misspelt category fails the type check, but a left out one doesn't: 'Каса' has no line here
 * and so falls to 'Налаштування'.
 */
const GUIDE_SECTION_BY_CATEGORY: Record<string, GuideSection> = {
  Огляд: 'Огляд',
  Замовлення: 'Продажі',
  Покупці: 'Продажі',
  Чати: 'Продажі',
  Задачі: 'Продажі',
  Рахунки: 'Продажі',
  'Фіскалізація / ФОП': 'Продажі',
  Склад: 'Товари',
  Каталог: 'Товари',
  'AI-картки товарів': 'Товари',
  Аналітика: 'Аналітика',
  'Аналітика товарів': 'Аналітика',
  'Аналіз ринку': 'Аналітика',
  'AI-асистент': 'Аналітика',
  Воронки: 'Ще',
  Виробництво: 'Ще',
  Автоматизація: 'Автоматизації',
  Налаштування: 'Налаштування',
  Інтеграції: 'Налаштування',
  Підтримка: 'Підтримка',
  'Мобільний застосунок': 'Підтримка',
} satisfies Partial<Record<FeatureCategory, GuideSection>>

/**
 * The title is tested first, so an entry about dropshipping lands in 'Ще' even when its category
 * is 'Склад'.
 */
export const guideSectionOf = ({ title, cat }: FeatureEntry): GuideSection =>
  /Дропшипінг|Постачальники/.test(title) ? 'Ще' : (GUIDE_SECTION_BY_CATEGORY[cat] ?? 'Налаштування')

export const GUIDE_STARTER_TITLES = [
  'Перший запуск: «Підключіть магазин»',
  'Чек-лист «Початок роботи»',
  'Список замовлень',
  'Налаштувати Нову Пошту: ключ і відправник',
  'ТТН Нової Пошти одним натисканням',
  'Один залишок на всі маркетплейси',
  'Готові автоматизації одним тумблером',
  'Сповіщення в Telegram одним натиском',
  'Блимаш — помічник і AI-асистент',
]

/**
 * Titles have to match to the letter; one without an entry is dropped silently, and the list gets
 * shorter.
 */
export const starterEntries = (entries: readonly FeatureEntry[]) =>
  GUIDE_STARTER_TITLES.flatMap((title) => entries.find((entry) => entry.title === title) ?? [])

/**
 * Dates are compared as text, so they must be written with the year first. The sort is stable:
 * entries of one date keep their given order.
 */
export const newestEntries = (entries: readonly FeatureEntry[]) =>
  entries.toSorted((one, other) => other.addedAt.localeCompare(one.addedAt)).slice(0, 5)

/** The sections with entries that hold every word of the query. */
export function matchingSections(entries: readonly FeatureEntry[], query: string) {
  const matching = entries.filter(({ title, desc, cat }) => matches(query, title, desc, cat))
  return GUIDE_SECTIONS.map((name) => ({
    name,
    entries: matching.filter((entry) => guideSectionOf(entry) === name),
  })).filter((section) => section.entries.length > 0)
}
