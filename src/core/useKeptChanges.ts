import { ownChanges } from './merged'
import { useKept } from './unsaved'

interface Kept<T> {
  typed: Partial<T>
  /** The record as it was when the typing began. */
  opened?: T
}
const NOTHING = { typed: {} }

function keptOver<T extends object>(opened: T, form: T): Kept<T> {
  const typed = ownChanges(opened, form)
  return Object.keys(typed).length > 0 ? { typed, opened } : NOTHING
}
/** Else the next save would take the user's own last one for a colleague's. */
export const typedSince = <T extends object>(saved: Required<Kept<T>>, now: Partial<T>): Kept<T> =>
  keptOver({ ...saved.opened, ...saved.typed }, { ...saved.opened, ...now })

/**
 * What is typed over a record and waits to be saved. Fields that nobody has touched follow the record; what a colleague
 * changes meanwhile can be told from the user's own work by `opened`, also when the form comes back later.
 */
export function useKeptChanges<T extends object>(key: string, stored: T) {
  const [kept, setKept, dropKept] = useKept<Kept<T>>(key, NOTHING)
  const { typed, opened = stored } = kept
  return {
    /** What the form shows. */
    form: { ...stored, ...typed },
    typed,
    opened,
    isTyped: kept !== NOTHING,
    change: (part: Partial<T>) =>
      setKept((now) => {
        const before = now.opened ?? stored
        return keptOver(before, { ...before, ...now.typed, ...part })
      }),
    /** Once this is saved; what was typed since stays, over the record as it was saved. */
    drop: (saved: Partial<T> = typed) =>
      setKept((now) => (now === kept || now === NOTHING ? NOTHING : typedSince({ typed: saved, opened }, now.typed))),
    /** By "Скасувати". */
    giveUp: () => dropKept(),
  }
}
