import type { Written } from '@/core/api/ownWrites'
import { useWrite } from '@/core/api/useWrite'
import { ownChanges } from '@/core/merged'
import { useKept } from '@/core/unsaved'
import { type FormWords, saveForm } from './saveForm'

interface Rules<T> extends FormWords<T>, NonNullable<Parameters<typeof useWrite>[0]> {
  lists?: readonly (keyof T & string)[]
  send: (whole: T, changes: Partial<T>) => Promise<unknown>
}
interface Kept<T> {
  opened: T
  typed: Partial<T>
}
const keptOver = <T extends object>(opened: T, form: Partial<T>): Kept<T> | null => {
  const typed = ownChanges(opened, { ...opened, ...form })
  return Object.keys(typed).length > 0 ? { opened, typed } : null
}

/** A form on a page. What is typed waits for its writer; fields that nobody has touched follow the record. */
export function useRecordForm<T extends object>(record: Written<T>, stored: T, { send, ...rules }: Rules<T>) {
  const [kept, setKept, drop] = useKept<Kept<T> | null>(`form:${record.key}`, null)
  const writing = useWrite(rules)
  const { opened, typed } = kept ?? { opened: stored, typed: {} }
  const form: T = { ...stored, ...typed }
  return {
    ...writing,
    form,
    isTyped: kept !== null,
    change: (part: Partial<T>) => setKept((now) => keptOver(now?.opened ?? stored, { ...now?.typed, ...part })),
    /** What is typed meanwhile stays, over the record as it was sent. */
    save: (wanted = form, by = send) =>
      writing.write(async () => {
        await saveForm(record, { ...rules, opened, typed: wanted }, by)
        setKept((now) => (now === kept || !now ? null : keptOver({ ...opened, ...wanted }, now.typed)))
      }),
    giveUp: () => drop(),
  }
}
