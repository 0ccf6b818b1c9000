import { merged, mergedList } from '../merged'
import { chooseLast, useChoices } from './useChoices'

interface Shared<T> {
  /** Names it: "order-tags:7". */
  key: string
  /** As the user's record has it. */
  stored: T
  /** As it is now; nothing where the server doesn't say. */
  read: () => Promise<T | undefined>
  /** Takes the whole of it. */
  save: (value: T) => Promise<unknown>
  /** Reads the records again that show it, where `save` does not wait for them. */
  show?: () => Promise<unknown>
}
type Combine<T> = (begunFrom: T, wanted: T, now: T) => T

/** What the user had before them when the change began that is being sent. */
const begun = new Map<string, unknown>()

type Choose = (...choice: Parameters<typeof chooseLast<unknown>>) => Promise<boolean>
function change<T>({ key, stored, read, save, show }: Shared<T>, wanted: T, combine: Combine<T>, choose: Choose) {
  if (!begun.has(key)) begun.set(key, stored)
  const send = async (last: T) => {
    const begunFrom = begun.get(key) as T
    await save(combine(begunFrom, last, (await read()) ?? begunFrom))
    begun.set(key, last)
  }
  return choose(key, wanted, send as (last: unknown) => Promise<void>, () => {}, show).finally(() => begun.delete(key))
}

function useShared<T>(shared: Shared<T>, combine: Combine<T>, rules?: Parameters<typeof useChoices>[0]) {
  const { shown, choose, isSaving, error } = useChoices(rules)
  return {
    value: shown(shared.key, shared.stored),
    isSaving: isSaving(shared.key),
    error,
    /** False when it was refused. */
    change: (wanted: T) =>
      change(shared, wanted, combine, (key, value, save, _report, show) => choose(key, value, save, show)),
  }
}

/** Tags and other lists that several people add to: only what the user adds and takes away changes. */
export const useSharedList = <T>(shared: Shared<readonly T[]>, rules?: Parameters<typeof useChoices>[0]) =>
  useShared<readonly T[]>(shared, mergedList, rules)
/** The same outside of a component; a refusal shows by the list that comes back. */
export const changeSharedList = <T>(shared: Shared<readonly T[]>, list: readonly T[]) =>
  change<readonly T[]>(shared, list, mergedList, chooseLast)

/** Settings that are saved whole with each choice: only the chosen field changes. */
export const useSharedRecord = <T extends object>(shared: Shared<T>, rules?: Parameters<typeof useChoices>[0]) =>
  useShared<T>(shared, (begunFrom, wanted, now) => merged(begunFrom, wanted, now).value, rules)
