import { userScopedKey } from '@/core/api/browserSession'
import { readText, removeKey, storedKeys, writeText } from '@/core/storage'
import { keyedStore, useKeyed } from './keyedStore'

/** Threads of two accounts may have the same number: each account finds only what it has written itself. */
const keyOf = (thread: number) => userScopedKey(`chat_draft_${thread}`)
/** Where older versions kept it for whoever came next. Who acts for a seller leaves what is his own there alone. */
const oldKeyOf = (thread: number) =>
  readText('kordyx_impersonation_email') ? keyOf(thread) : (`chat_draft_${thread}` as const)

const drafts = keyedStore((thread) => readText(keyOf(thread)) ?? readText(oldKeyOf(thread)) ?? '')

/** The unsent reply of a thread. It survives a reload, and the phone's layout finds it too. */
export const useReplyDraft = (thread: number) => useKeyed(drafts, thread)
export const draftOf = drafts.get

export function writeDraft(thread: number, text: string) {
  removeKey(oldKeyOf(thread))
  if (text) writeText(keyOf(thread), text)
  else removeKey(keyOf(thread))
  drafts.set(thread, text)
}

/** What another tab has sent must not be sent again from here, nor what it has written be written over. */
function followOtherTab({ key, newValue }: StorageEvent) {
  const thread = Number.parseInt(key?.split('chat_draft_')[1] ?? '', 10)
  if (key === keyOf(thread)) drafts.set(thread, newValue ?? '')
}
if (typeof window !== 'undefined') window.addEventListener('storage', followOtherTab)

/** For a session that ends on a shared phone. */
export function forgetDrafts() {
  for (const key of storedKeys('chat_draft_')) removeKey(key as `chat_draft_${number}`)
  drafts.clear()
}
