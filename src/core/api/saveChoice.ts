import { whileBusy } from '../events'
import { ownChanges } from '../merged'
import { mergedField, type TypedForm } from './mergedForm'
import { choiceFor, knownToUser, setChoice, withOwnEdits } from './ownEdits'
import type { SharedRecord } from './sharedRecord'
import { writeRecord } from './writeRecord'

/**
 * For what is saved as it is chosen, over what colleagues have chosen meanwhile. `useOwnEdits` shows it at once; of quick
 * choices the last one is stored. `choose` gets the record as the screen has it, with what was chosen before.
 *
 *     saveChoice(chatTags(id), thread, ({ tags }) => ({ tags: toggled(tags, tag) }), saveTags, ['tags'])
 */
export async function saveChoice<T extends object>(
  record: SharedRecord<NoInfer<T>>,
  listed: T,
  choose: (shown: T) => Partial<T>,
  send: (whole: T) => Promise<unknown>,
  lists: TypedForm<T>['lists'] = [],
) {
  const { key } = record
  const shown = withOwnEdits(key, listed)
  // What stays as it was shown is no choice: a colleague may have changed it since.
  const chosen = ownChanges(shown, { ...shown, ...choose(shown) })
  setChoice(key, { ...choiceFor(key), ...chosen })
  function make(now: T) {
    const wanted: T = { ...now, ...choiceFor(key) }
    // What an earlier choice has stored since is the user's own to take away.
    const known = knownToUser(key, shown, now)
    for (const name of lists) wanted[name] = mergedField(known, wanted, now, name)
    return wanted
  }
  try {
    await whileBusy(writeRecord(record, { make, send }))
  } finally {
    const isLater = ([name, value]: [string, unknown]) => !(name in chosen) || value !== Reflect.get(chosen, name)
    setChoice(key, Object.fromEntries(Object.entries(choiceFor(key) ?? {}).filter(isLater)))
  }
}
