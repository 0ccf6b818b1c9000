/*
 * Holds the client's messages from the moment of sending until the server's list has them. `send`
 * adds one to the kept `locals`, `deliver` posts it and marks it 'sent' or 'failed', and `settled`
 * drops it once its copy is listed. An answer can be lost after the server has taken a message, so
 * a retry rereads the list first and posts only if no copy is there.
 */
import { useEffect, useRef } from 'react'
import { showToast } from '@/core/events'
import { neverCarried, readKept } from '@/core/kept'
import { useKept } from '@/core/useKept'
import {
  BEFORE_LIST,
  type LocalSupportMessage,
  lastIdOf,
  newLocalMessage,
  type SupportMessageRecord,
  settled,
  unlistedOf,
} from '../supportMessage'
import { postSupportMessage, rereadSupportMessages } from './supportData'

const KEY = neverCarried('support-outgoing')
const NONE: LocalSupportMessage[] = []
const NOTHING: SupportMessageRecord[] = []
const MAY_BE_LOST = {
  title: 'Повідомлення в підтримку могло не дійти',
  text: 'Відкрийте чат підтримки й перевірте.',
}

/** The messages that are on their way to support, or did not get there. They outlive the panel that they were written in. */
export function useOutgoing(known: readonly SupportMessageRecord[] | undefined, isShown = true) {
  const listed = known ?? NOTHING
  const [locals, setLocals] = useKept(KEY, NONE)
  const isBusy = locals.some(({ state }) => state === 'sending')

  // A delivery may end after the panel is hidden or the hook unmounted. It asks this ref at the
  // moment of failure, and shows a toast only if the chat is out of view.
  const isSeen = useRef(isShown)
  useEffect(() => {
    isSeen.current = isShown
    return () => {
      isSeen.current = false
    }
  }, [isShown])

  // An answer may have been lost: the list tells that its message is there.
  useEffect(() => {
    // Runs after every render, so it may set state only when a copy was found: `settled` can
    // return a new array each time, and the renders would not end.
    const now = readKept<LocalSupportMessage[]>(KEY) ?? NONE
    if (unlistedOf(now, listed).length < now.length) setLocals((all) => settled(all, listed))
  })

  const change = (id: string, change: Partial<LocalSupportMessage>) =>
    setLocals((all) => all.map((one) => (one.id === id ? { ...one, ...change } : one)))

  // Matches all the kept messages together, so a copy that stands for another one isn't taken for
  // this one.
  const isListed = (message: LocalSupportMessage, now: readonly SupportMessageRecord[]) =>
    !unlistedOf(readKept<LocalSupportMessage[]>(KEY) ?? NONE, now).some(({ id }) => id === message.id)

  async function deliver(message: LocalSupportMessage, isRetry: boolean) {
    try {
      // Nothing has an id above infinity, so such a message could never find its copy. The newest
      // id read before posting takes its place: if that is 40, the copy has to be 41 or later.
      if (message.after === BEFORE_LIST) change(message.id, { after: lastIdOf(await rereadSupportMessages()) })
      // Only the answer to the first attempt may have been lost.
      const isThere = isRetry && isListed(message, await rereadSupportMessages())
      if (!isThere) await postSupportMessage(message)
    } catch {
      if (!isSeen.current) showToast({ ok: false, ...MAY_BE_LOST })
      return change(message.id, { state: 'failed' })
    }
    // Marked before the reread, so if that fails the message still shows as sent and waits for a
    // later list.
    change(message.id, { state: 'sent' })
    await rereadSupportMessages().then(
      (now) => setLocals((all) => settled(all, now).filter(({ id }) => id !== message.id)),
      () => {},
    )
  }

  return {
    unlisted: unlistedOf(locals, listed),
    isBusy,
    send(text: string, file?: File) {
      const message = newLocalMessage(text, file, known)
      setLocals((all) => [...all, message])
      void deliver(message, false)
    },
    retry(message: LocalSupportMessage) {
      change(message.id, { state: 'sending' })
      void deliver(message, true)
    },
  }
}
