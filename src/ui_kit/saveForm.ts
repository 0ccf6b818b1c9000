import { isConflict, laidOver, type Typed, type Written, writeRecord } from '@/core/api/ownWrites'
import { ownChanges } from '@/core/merged'

export interface FormWords<T> {
  /** How the fields are called in the form. */
  names: Readonly<Partial<Record<keyof T, string>>>
  /** How a value reads there, where it isn't a plain text or number. */
  textOf?: (field: keyof T & string, value: unknown, other: unknown) => string | undefined
}

const asText = (value: unknown): string => {
  if (value === null || value === undefined || value === '') return '—'
  if (typeof value === 'boolean') return value ? 'так' : 'ні'
  if (Array.isArray(value)) return value.map(asText).join(', ') || '—'
  if (typeof value === 'object') return Object.values(value).map(asText).join(' · ')
  return String(value)
}

/** `whole` is for an address that takes the whole record; `changes`, what differs from now, for one that takes parts. */
export type Send<T> = (whole: T, changes: Partial<T>) => Promise<unknown>

/**
 * Saves a dialog's form without undoing a colleague's work: where both have changed the same field, the user chooses.
 * Nothing is sent where nothing would change. It gives the record as it is saved, for a form that goes on from there.
 *
 *     write(() => saveForm(taskAt(id), { opened, typed, names: TASK_FIELD_NAMES }, (task) => saveTask(id, task)))
 */
export async function saveForm<T extends object>(
  record: Written<NoInfer<T>>,
  form: Typed<T> & FormWords<T>,
  send: Send<T>,
): Promise<T> {
  let saved = form.typed
  try {
    await writeRecord(record, {
      make(now) {
        saved = laidOver(record.key, form, now)
        return saved
      },
      send: (whole, now) => send(whole, ownChanges(now, whole)),
    })
    return saved
  } catch (problem) {
    if (!isConflict<T>(problem)) throw problem
    const { fields, mine, theirs, now } = problem.found
    const { askWhichStays } = await import('./ConflictDialog')
    const shown = (field: keyof T & string, { [field]: value }: T, { [field]: other }: T) =>
      form.textOf?.(field, value, other) ?? asText(value)
    const mineStay = await askWhichStays(
      fields.map((field) => ({
        label: form.names[field] ?? field,
        mine: shown(field, mine, theirs),
        theirs: shown(field, theirs, mine),
      })),
    )
    const typed = { ...mine }
    for (const [index, field] of fields.entries()) if (!mineStay[index]) typed[field] = theirs[field]
    return saveForm(record, { ...form, opened: now, typed }, send)
  }
}
