import { normKey } from '@/core/format'
import { plainText } from '@/core/search'
import type { SupplierOpeningPreview } from '@/stock/accounting'
import { logAction } from '../core/actionLog'
import { field } from '../core/fields'
import { rounded, sumOf } from '../core/money'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { readTable } from '../core/tables'
import { namedSo } from '../production/purchaseFacts'
import { isTotalsLine, splitTable, sumReader, textAt } from './columns'
import { refuseFuture, supplierNamed } from './supplierFacts'

/** A sheet that has the balance at both ends of its period names the last one "на кінець". */
const TITLES = {
  name: [/контрагент/, /постачальник|поставщик/],
  debit: [/(кінець|конец).*(дт|дебет)/, /сальдо.*(дт|дебет)/],
  credit: [/(кінець|конец).*(кт|кредит)/, /сальдо.*(кт|кредит)/],
  debt: [/борг|долг/, /сальдо/],
}

/** The account's own line adds up its suppliers ("631"), and below each may stand its contracts ("Основний договір"). */
const isNoSupplier = (text: string) => isTotalsLine(text) || /^63\d?(,|$)|^(основн\S+ |без )?догов[оі]р/i.test(text)

/** On the account of suppliers a credit is what the seller owes, a debit what was paid ahead. */
function readDebts(table: string[][], keyOf: (name: string) => string): SupplierOpeningPreview['items'] {
  const { header, lines, columns } = splitTable(table, TITLES)
  const readSum = sumReader(header)
  const hasSides = columns.credit !== undefined || columns.debit !== undefined
  if (columns.name === undefined || (!hasSides && columns.debt === undefined))
    refuse(400, 'У файлі потрібні колонки «Контрагент» і «Борг» (або «Сальдо Дт» і «Сальдо Кт»)')
  const debts = new Map<string, { name: string; debt: number }>()
  for (const line of lines) {
    const name = textAt(line, columns.name).slice(0, 200)
    const sumAt = (column: number | undefined) => readSum(line, column)
    const debt = hasSides ? sumAt(columns.credit) - sumAt(columns.debit) : sumAt(columns.debt)
    if (!name || isNoSupplier(name)) continue
    const key = keyOf(name)
    const known = debts.get(key) ?? { name, debt: 0 }
    debts.set(key, { ...known, debt: rounded(known.debt + debt) })
  }
  return [...debts.values()]
}

export default [
  /** A second upload replaces the balances of those it names; it never adds to them. */
  route(
    'POST /api/accounting/suppliers/opening',
    {
      right: 'stock_edit',
      body: { date: field.day(), preview: field.flag().default(false) },
      prepare: ({ upload }) => readTable(upload.needFile()),
    },
    ({ store, now, at, body, prepared }) => {
      refuseFuture(body.date, now)
      const suppliers = store.supplier.all()
      const keyOf = (name: string) => normKey(namedSo(suppliers, name)?.name ?? plainText(name))
      const hadOpening = new Set(suppliers.flatMap(({ name, opening }) => (opening ? [keyOf(name)] : [])))
      const items = readDebts(prepared, keyOf).filter(({ name, debt }) => debt !== 0 || hadOpening.has(keyOf(name)))
      if (items.length === 0) refuse(400, 'У файлі немає постачальників із сальдо')
      const owed = (sign: 1 | -1) => sumOf(items, ({ debt }) => Math.max(0, sign * debt))
      if (body.preview)
        return { count: items.length, we_owe: owed(1), prepaid: owed(-1), items } satisfies SupplierOpeningPreview
      for (const { name, debt } of items)
        store.supplier.put({ ...supplierNamed(store, name), opening: { debt, date: body.date } })
      logAction(store, 'stock', `Перенесено борги постачальників: ${items.length}`, at)
      return { suppliers: items.length, replaced: items.filter(({ name }) => hadOpening.has(keyOf(name))).length }
    },
  ),
]
