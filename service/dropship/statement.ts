import { addDays, dayStart, kyivDay, later } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { workbookFile } from '../core/tables'
import { bookedSum, type EntryFacts, entriesOf, entryLabel } from './balanceFacts'
import type { DropperLinkFacts } from './linkFacts'
import { sendingShop } from './shipper'

export const MONTH = field
  .text(7)
  .refine((month) => /^2\d{3}-(0[1-9]|1[0-2])$/.test(month), 'Некоректний місяць')
  .optional()

const dayOf = (time: string) => new Date(kyivDay(time))
const MONEY = '#,##0.00'

/** An act that both sides have stays true: what is voided in a later month shows there, as its reverse. */
function operationsOf(entry: EntryFacts) {
  const made = { ...entry, void: false, title: entryLabel(entry) }
  const { created_at, voided_at = created_at } = entry
  if (!entry.void) return [made]
  if (kyivDay(voided_at).slice(0, 7) === kyivDay(created_at).slice(0, 7)) return []
  return [made, { ...made, title: `Сторно: ${made.title}`, amount: -made.amount, created_at: voided_at }]
}

/** The act of a Kyiv month, the present one unless another is named. Above 0 the seller owes the dropper. */
export function statementFile(store: Store, link: DropperLinkFacts, at: string, month = kyivDay(at).slice(0, 7)) {
  const from = dayStart(`${month}-01`)
  const until = dayStart(`${addDays(`${month}-01`, 31).slice(0, 7)}-01`)
  const end = at < until ? at : later(until, -1)
  const known = entriesOf(store, link.id)
    .flatMap(operationsOf)
    .filter(({ created_at }) => created_at < until)
    .sort((one, other) => one.created_at.localeCompare(other.created_at))
  const operations = known
    .filter(({ created_at }) => created_at >= from)
    .map((entry) => [dayOf(entry.created_at), entry.title, entry.amount, entry.note])
  const seller = sendingShop(store, link.ship_shop_id)
  const parties = `Постачальник: ${seller?.legal_name || seller?.name || '—'}, дропер: ${link.name}`
  return workbookFile(`Акт звірки ${link.name} ${month}.xlsx`, [
    {
      name: `Акт звірки ${month}`,
      columns: [
        { title: 'Дата', width: 12 },
        { title: `Операція · ${link.name}`, width: 46 },
        { title: 'Сума, грн', width: 14, format: MONEY },
        { title: 'Коментар', width: 40 },
      ],
      rows: [
        [dayOf(from), 'Сальдо на початок', bookedSum(known.filter(({ created_at }) => created_at < from)), parties],
        ...operations,
        [dayOf(end), 'Сальдо на кінець', bookedSum(known), 'Плюс — винен постачальник, мінус — дропер'],
        ['', 'з них на холді', bookedSum(known.filter(({ available_at }) => available_at > end)), ''],
        ['', 'з них до виплати', bookedSum(known.filter(({ available_at }) => available_at <= end)), ''],
      ],
    },
  ])
}
