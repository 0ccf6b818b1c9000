import { useSyncExternalStore } from 'react'
import { makeHearers } from '../hearers'
import { forgetting } from '../kept'
import { asStored, isSameValue } from '../merged'

// What this user has changed in each record since the page was loaded. By it his own doing is told from a colleague's, and
// a list shows it before it has been read again. Records go by their `key`.

/** What one write has left in a record's fields. */
interface Edit {
  fields: object
  /** The lists tell of it by now, or will tell better. */
  isListed?: boolean
}
/** By record, one after the other. */
const edits = new Map<string, Edit[]>()
const MOST_EDITS = 20
/** By record, the fields that have been chosen and are not stored yet. */
const choices = new Map<string, object>()
/** By record, what the lists don't know yet: the edits and, over them, the choices. */
const unlisted = new Map<string, object>()
const hearers = makeHearers()

function update(key: string) {
  const fields = (edits.get(key) ?? []).flatMap((edit) => (edit.isListed ? [] : [edit.fields]))
  unlisted.set(key, Object.assign({}, ...fields, choices.get(key)))
  hearers.tell()
}
forgetting.listen(() => {
  for (const known of [edits, choices, unlisted]) known.clear()
  hearers.tell()
})

export function noteEdit(key: string, fields: object): Edit {
  const edit = { fields }
  edits.set(key, [...(edits.get(key) ?? []), edit].slice(-MOST_EDITS))
  update(key)
  return edit
}
/** For an edit of which more is known by now. */
export function correctEdit(key: string, edit: Edit, part: Partial<Edit>) {
  Object.assign(edit, part)
  update(key)
}
/** Once the lists have been read again. */
export function noteListed(key: string) {
  for (const edit of edits.get(key) ?? []) edit.isListed = true
  update(key)
}

export const choiceFor = (key: string) => choices.get(key)
export function setChoice(key: string, fields: object) {
  choices.set(key, fields)
  update(key)
}

/** A row as its list shows it, with what this user has chosen or written since the list was read. */
export const withOwnEdits = <T extends object>(key: string, listed: T): T => ({ ...listed, ...unlisted.get(key) })
/**
 * The same for a component.
 *
 *     const card = useOwnEdits(cardPrice(listed).key, listed)
 */
export function useOwnEdits<T extends object>(key: string, listed: T): T {
  const read = () => unlisted.get(key)
  return { ...listed, ...useSyncExternalStore(hearers.listen, read, read) }
}

/**
 * What somebody knows who saw `seen` and has written since: a field is his own doing when his writes have left there
 * what it holds now. What still differs is somebody else's.
 *
 *     const now = await rereadOrder(seen.id)
 *     if (knownToUser(orderAddress(seen.id), seen, now).amount_total !== now.amount_total) // a colleague has changed it
 */
export function knownToUser<T extends object>(key: string, seen: T, now: T): T {
  const all = edits.get(key) ?? []
  const lastThatLeft = (name: string, record: object) =>
    all.findLastIndex(
      ({ fields }) => name in fields && isSameValue(Reflect.get(fields, name), Reflect.get(record, name), asStored),
    )
  const isOwn = (name: string) => name in seen && lastThatLeft(name, now) > lastThatLeft(name, seen)
  return { ...seen, ...Object.fromEntries(Object.entries(now).filter(([name]) => isOwn(name))) }
}
