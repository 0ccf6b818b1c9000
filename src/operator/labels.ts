/*
 * Maps status keys to Ukrainian labels with a colour or tone, and grades the cost of AI. The
 * bounds of that grade are strict: exactly 2 dollars has no tone, 2.5 is a warning, and exactly 10
 * is still a warning.
 */
import { entryOf } from '@/core/collections'
import type { Tone } from '@/ui_kit/Pill'

export type Table<Entry = string> = Readonly<Record<string, Entry>>

/**
 * A key missing from the table is shown as it is, so a new status stays visible before it has a
 * label.
 */
export const labelOf = (table: Table, key: string) => entryOf(table, key) ?? key

/**
 * These entries carry a colour of their own, unlike the tables below, which name a Pill tone.
 */
export const BALANCE_STATUS: Table<{ label: string; color: string }> = {
  ok: { label: 'Норма', color: '#16a34a' },
  warn: { label: 'Скоро закінчиться', color: '#f59e0b' },
  low: { label: 'Мало', color: '#ef4444' },
  empty: { label: 'Вичерпано', color: '#ef4444' },
  unknown: { label: 'Невідомо', color: '#9ca3af' },
}

export const VIBER_NUMBER_STATUS: Table<{ label: string; tone: Tone }> = {
  pending_activation: { label: 'чекає активації', tone: 'warning' },
  active: { label: 'активний', tone: 'positive' },
  suspended: { label: 'вимкнено', tone: 'negative' },
  disconnected: { label: 'відʼєднав клієнт', tone: 'neutral' },
}

export const MODERATION_STATUS: Table<{ label: string; tone: Tone }> = {
  allowed: { label: 'Дозволено', tone: 'positive' },
  restricted: { label: 'Обмежено', tone: 'warning' },
  prohibited: { label: 'Заборонено', tone: 'negative' },
}
export const MODERATION_SOURCE: Table = { rules: 'словник', ai: 'ШІ', admin: 'адмін' }

/** How much an account's use of AI should worry the operator. */
export const aiCostTone = (usd: number) => (usd > 10 ? 'negative' : usd > 2 ? 'warning' : undefined)
