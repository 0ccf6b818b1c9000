import { readText, removeKey, storedKeys, writeText } from '@/core/storage'
import { keyedStore, useKeyed } from './keyedStore'

const drafts = keyedStore((thread) => readText(`chat_draft_${thread}`) ?? '')

/** The unsent reply of a thread. It survives a reload, and the phone's layout finds it too. */
export const useDraft = (thread: number) => useKeyed(drafts, thread)
export const draftOf = drafts.get

export function writeDraft(thread: number, text: string) {
  if (text) writeText(`chat_draft_${thread}`, text)
  else removeKey(`chat_draft_${thread}`)
  drafts.set(thread, text)
}

/** For a session that ends on a shared phone. */
export function forgetDrafts() {
  for (const key of storedKeys('chat_draft_')) removeKey(key as `chat_draft_${number}`)
  drafts.clear()
}
