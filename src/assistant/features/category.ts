/*
 * Gives the feature lists their shared building blocks: the allowed category names, a helper that
 * stamps one category on a whole list, and a target that opens a given section of the settings by
 * an event instead of a page.
 */
import type { FeatureEntry, FeatureTarget } from '@/core/shell'

export type FeatureCategory =
  | 'Замовлення'
  | 'Склад'
  | 'Налаштування'
  | 'AI-картки товарів'
  | 'Чати'
  | 'Автоматизація'
  | 'Покупці'
  | 'Аналітика'
  | 'Аналітика товарів'
  | 'Огляд'
  | 'Підтримка'
  | 'Рахунки'
  | 'Фіскалізація / ФОП'
  | 'Виробництво'
  | 'Каса'
  | 'Мобільний застосунок'
  | 'Каталог'
  | 'AI-асистент'
  | 'Інтеграції'
  | 'Автоматизації'
  | 'Аналіз ринку'
  | 'Фінанси'
  | 'Нова Пошта'
  | 'Задачі'
  | 'Дзвінки'
  | 'Воронки'

export const category = (cat: FeatureCategory, entries: Omit<FeatureEntry, 'cat'>[]): FeatureEntry[] =>
  entries.map((entry) => ({ cat, ...entry }))

export const inSettings = (section: string): FeatureTarget => ({ event: 'kordyx:open-settings', detail: { section } })
