import { isConflict, mergedForm, type TypedForm } from '@/core/api/mergedForm'
import type { SharedRecord } from '@/core/api/sharedRecord'
import { writeRecord } from '@/core/api/writeRecord'
import { parseAmount } from '@/core/format'
import { asStored, isSameValue, ownChanges } from '@/core/merged'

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
export type Send<T, Answer = unknown> = (whole: T, changes: Partial<T>) => Promise<Answer>

/**
 * Saves a dialog's form without undoing a colleague's work: where both have changed the same field, the user chooses.
 * Nothing is sent where nothing would change, and then there is no `answer`. A form that stays open goes on from `whole`.
 *
 *     write(() => saveForm(taskAt(id), { opened, typed, names: TASK_FIELD_NAMES }, (task) => saveTask(id, task)))
 */
export async function saveForm<T extends object, Answer>(
  record: SharedRecord<NoInfer<T>>,
  form: TypedForm<T> & FormWords<T>,
  send: Send<T, Answer>,
): Promise<{ whole: T; answer?: Answer }> {
  let whole = form.typed
  try {
    const answer = await writeRecord(record, {
      make: (now) => (whole = mergedForm(record.key, form, now)),
      send: (wanted, now) => send(wanted, ownChanges(now, wanted)),
      isDone: (after, before) => hasArrived(after, ownChanges(before, whole), form.names),
    })
    return { whole, answer }
  } catch (problem) {
    return saveForm(record, { ...form, ...(await chosen(form, problem)) }, send)
  }
}

/** A key or a password is neither told back nor named in a question: the fields that were sent with it tell of it too. */
function hasArrived<T extends object>(after: T, own: Partial<T>, names: FormWords<T>['names']): boolean {
  const sent = Object.keys(own) as (keyof T)[]
  const named = sent.filter((field) => field in names)
  return (named.length > 0 ? named : sent).every((field) => isSameValue(after[field], own[field], asStoredSum))
}

/** "1 200,50" comes back as "1200,5". What begins with a nought is a phone or an article, unless a fraction follows. */
function asStoredSum(value: unknown) {
  const text = asStored(value)
  return typeof text === 'string' && /^(0|[1-9][\d\s]*)([.,]\d+)?$/.test(text) ? String(parseAmount(text)) : text
}

/**
 * The question alone, for a form that has heard of both states: the record as it is now, with the user's changes over it.
 * Who can name the record saves by `saveForm`.
 */
export async function overKnown<T extends object>(form: TypedForm<T> & FormWords<T>, now: T): Promise<T> {
  try {
    return mergedForm('', form, now)
  } catch (problem) {
    return (await chosen(form, problem)).typed
  }
}

/** Where both have changed the same field, the user chooses; any other problem stays one. */
async function chosen<T>(form: FormWords<T>, problem: unknown): Promise<{ opened: T; typed: T }> {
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
  return { opened: now, typed }
}
