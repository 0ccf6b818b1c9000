import { useSyncExternalStore } from 'react'
import { makeHearers } from '../hearers'
import { mergedList, ownChanges } from '../merged'
import { type Typed, useWritten, type Written, writeRecord } from './ownWrites'
import { useWrite } from './useWrite'

/** By record, what has been chosen and is not sent yet, or on its way. */
const wishes = new Map<string, object>()
const hearers = makeHearers()
function wish(key: string, part: object) {
  wishes.set(key, part)
  hearers.tell()
}

type Rules<T> = Pick<Typed<T>, 'lists'> & NonNullable<Parameters<typeof useWrite>[0]>

/**
 * For settings and tags that are saved as they are chosen, over what colleagues have chosen meanwhile; `stored` is the
 * record as the screen has it. It is never locked: the last choice shows all along, and is the last one sent. A single
 * value that has an address of its own needs no more than `useChoice`.
 *
 *     const { value, choose } = useRecordChoice(orderTags(id), { tags }, saveTags, { lists: ['tags'] })
 *     choose({ tags: [...value.tags, 'vip'] })
 */
export function useRecordChoice<T extends object>(
  record: Written<T>,
  stored: T,
  send: (whole: T) => Promise<unknown>,
  { lists = [], ...rules }: Rules<T> = {},
) {
  const { key } = record
  const { write, isBusy, error } = useWrite(rules)
  const read = () => wishes.get(key)
  const value: T = { ...useWritten(key, stored), ...useSyncExternalStore(hearers.listen, read, read) }

  async function save(chosen: Partial<T>) {
    // What stays as it was shown is no choice: a colleague may have changed it since.
    const part = ownChanges(value, { ...value, ...chosen })
    wish(key, { ...wishes.get(key), ...part })
    const make = (now: T) => {
      const wanted: T = { ...now, ...wishes.get(key) }
      for (const name of lists) {
        const [before, own, theirs] = [value, wanted, now].map((one) => (one[name] ?? []) as unknown[])
        wanted[name] = mergedList(before ?? [], own ?? [], theirs ?? []) as T[typeof name]
      }
      return wanted
    }
    try {
      await writeRecord(record, { make, send })
    } finally {
      const isLater = ([name, wished]: [string, unknown]) => !(name in part) || wished !== Reflect.get(part, name)
      wish(key, Object.fromEntries(Object.entries(wishes.get(key) ?? {}).filter(isLater)))
    }
  }
  return {
    value,
    isSaving: isBusy,
    error,
    /** False when it was refused. */
    choose: (part: Partial<T>) => write(() => save(part), { isChoice: true }),
  }
}
