import { ownChanges } from './merged'
import { useKept } from './unsaved'

interface Kept<T> {
  typed: Partial<T>
  /** The record as it was when the typing began. */
  opened?: T
}
const NOTHING = { typed: {} }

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
        const changed = ownChanges(before, { ...before, ...now.typed, ...part })
        return Object.keys(changed).length > 0 ? { typed: changed, opened: before } : NOTHING
      }),
    /** Once this is saved; what was typed since stays. */
    drop: () => dropKept(kept),
    /** By "Скасувати". */
    giveUp: () => dropKept(),
  }
}
