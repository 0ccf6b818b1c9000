import type { StockLedgerEntry } from './stock'

/** How the movements of an article are named and which of them are listed. */

const STOCK_LEDGER_SOURCES: Readonly<Record<string, string>> = {
  manual_topup: 'Ручна корекція',
  manual_topup_external: 'Зовнішній долив',
  manual_edit: 'Ручна правка',
  initial_import: 'Початковий залишок',
  incoming_receive: 'Надходження з дороги',
  api: 'Облікова програма (API)',
  kit_sync: 'Комплект: перерахунок зі складових',
  scan_intake: 'Прийом сканером',
  reconcile: 'Звірка з майданчиком',
  production: 'Виробництво',
  dropship: 'Дропшипінг',
}

function orderLabel({ source, had_ttn }: StockLedgerEntry): string | undefined {
  if (source === 'order_confirmed') return 'Продаж'
  if (source === 'manual_return') return 'Повернено вручну'
  if (source === 'customer_return') return 'Покупець повернув'
  if (source !== 'order_canceled') return undefined
  if (typeof had_ttn !== 'boolean') return 'Повернення'
  return had_ttn ? 'Повернення посилки' : 'Скасовано до відправки'
}

function plainNote(note: string): string {
  if (/^initial fill/i.test(note)) return 'перше заповнення'
  return /^scan_intake$/i.test(note) ? 'сканер' : note
}

interface EntryLabel {
  kind: 'sale' | 'return' | 'other'
  label: string
  note: string
}
export function entryLabel(entry: StockLedgerEntry): EntryLabel {
  const { source } = entry
  const note = entry.note ?? ''
  const ofOrder = orderLabel(entry)
  if (ofOrder) {
    const kind = source === 'order_confirmed' ? 'sale' : 'return'
    return { kind, label: ofOrder, note: note.startsWith('Комплект ') ? note : '' }
  }
  const label = STOCK_LEDGER_SOURCES[source] ?? (/^[a-z_]+$/.test(source) ? 'Зміна залишку' : source || 'Зміна')
  return { kind: 'other', label, note: plainNote(note) === label ? '' : plainNote(note) }
}

/** The arrival of a batch stands among the batches. */
export const isListedEntry = ({ source, note }: StockLedgerEntry) =>
  source !== 'manual_topup' || /коригування/i.test(note ?? '')

/** Whether its order has moved these goods before. */
export const isRepeat = ({ order_id, created_at }: StockLedgerEntry, all: readonly StockLedgerEntry[]) =>
  Boolean(order_id) && all.some((other) => other.order_id === order_id && other.created_at < created_at)
