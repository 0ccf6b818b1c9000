import type { TypedForm } from '@/core/api/mergedForm'
import { useOwnEdits } from '@/core/api/ownEdits'
import type { SharedRecord } from '@/core/api/sharedRecord'
import { useWrite } from '@/core/api/useWrite'
import { isWriting } from '@/core/api/writeRecord'
import { neverCarried } from '@/core/kept'
import { ownChanges } from '@/core/merged'
import { useKept } from '@/core/useKept'
import { type FormWords, type Send, saveForm } from './saveForm'

interface Rules<T>
  extends FormWords<T>,
    Pick<TypedForm<T>, 'lists' | 'emptyIsAll'>,
    NonNullable<Parameters<typeof useWrite>[0]> {
  send: Send<T>
  /** A password, a key or a token is typed here: it never leaves the page, not even for a new version of it. */
  hasSecret?: boolean
}
/** Where its text waits: for a hint beside a closed form, and to drop it with its record. */
export const formKey = ({ key }: Pick<SharedRecord<object>, 'key'>, hasSecret = false) =>
  hasSecret ? neverCarried(key) : `form:${key}`

interface Kept<T> {
  /** The record as it was when the typing began. */
  opened: T
  typed: Partial<T>
}
const keptOver = <T extends object>(opened: T, form: T): Kept<T> | null => {
  const typed = ownChanges(opened, form)
  return Object.keys(typed).length > 0 ? { opened, typed } : null
}

/**
 * A form on a page: `stored` is the record as the screen has it. What is typed waits for its writer, also while the form
 * is closed; fields that nobody has touched follow the record.
 *
 *     const { form, change, save, isBusy, error } =
 *       useRecordForm(TELEGRAM_CHANNEL, { channel }, { names: { channel: 'Канал' }, send: saveTelegramChannel })
 */
export function useRecordForm<T extends object>(
  record: SharedRecord<NoInfer<T>>,
  stored: T,
  { send, hasSecret, ...rules }: Rules<T>,
) {
  const now = useOwnEdits(record.key, stored)
  const [kept, setKept, giveUp] = useKept<Kept<T> | null>(formKey(record, hasSecret), null)
  const writing = useWrite(rules)
  const { opened, typed } = kept ?? { opened: now, typed: {} }

  function change(part: Partial<T>) {
    setKept((was) => {
      const from = was?.opened ?? now
      const typed = { ...was?.typed, ...part }
      // What is typed back during a save differs from what that will have stored.
      return isWriting(record.key) ? { opened: from, typed } : keptOver(from, { ...from, ...typed })
    })
  }
  /** `part`: what a button adds to the form; `by` takes the place of `send`. */
  const save = (part: Partial<T> = {}, by = send) =>
    writing.write(async () => {
      const sent = { ...opened, ...typed, ...part }
      let saved: T | undefined
      try {
        await saveForm(record, { ...rules, opened, typed: sent }, by)
        saved = sent
      } finally {
        setKept((was) => {
          if (saved && was === kept) return null
          return was && keptOver(saved ?? was.opened, { ...was.opened, ...was.typed })
        })
      }
    })
  function handleGiveUp() {
    giveUp()
    writing.forgetFailure()
  }
  return { ...writing, form: { ...now, ...typed }, isTyped: kept !== null, change, save, giveUp: handleGiveUp }
}
