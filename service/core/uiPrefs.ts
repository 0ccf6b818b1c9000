import type { UiPrefs } from '@/core/session'
import { accountOf, commonBeside, type Store } from './facts'

/** The preferences are the owner's, whoever of the team asks. */
export const uiPrefsOf = (store: Store): UiPrefs => commonBeside(store).account.get(accountOf(store))?.ui_prefs ?? {}

export function changeUiPrefs(store: Store, change: UiPrefs): UiPrefs {
  const { account } = commonBeside(store)
  const owner = account.get(accountOf(store))
  const ui_prefs = { ...owner?.ui_prefs, ...change }
  if (owner) account.put({ ...owner, ui_prefs })
  return ui_prefs
}
