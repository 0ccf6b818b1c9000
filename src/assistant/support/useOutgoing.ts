import { useEffect, useRef } from 'react'
import { showToast } from '@/core/events'
import { keptAt, useKept } from '@/core/unsaved'
import {
  type LocalSupportMessage,
  newLocalMessage,
  type SupportMessageRecord,
  settled,
  unlistedOf,
} from '../supportMessage'
import { postSupportMessage, rereadSupportMessages } from './supportData'

const KEY = 'support-outgoing'
const NONE: LocalSupportMessage[] = []
const MAY_BE_LOST = {
  title: 'Повідомлення в підтримку могло не дійти',
  text: 'Відкрийте чат підтримки й перевірте.',
}

/** The messages that are on their way to support, or did not get there. They outlive the panel that they were written in. */
export function useOutgoing(listed: readonly SupportMessageRecord[], isShown = true) {
  const [locals, setLocals] = useKept(KEY, NONE)
  const isBusy = locals.some(({ state }) => state === 'sending')

  const isSeen = useRef(isShown)
  useEffect(() => {
    isSeen.current = isShown
    return () => {
      isSeen.current = false
    }
  }, [isShown])

  // An answer may have been lost: the list tells that its message is there.
  useEffect(() => {
    const now = keptAt<LocalSupportMessage[]>(KEY) ?? NONE
    if (unlistedOf(now, listed).length < now.length) setLocals((all) => settled(all, listed))
  })

  const mark = (id: string, state: LocalSupportMessage['state']) =>
    setLocals((all) => all.map((one) => (one.id === id ? { ...one, state } : one)))

  const isListed = (message: LocalSupportMessage, now: readonly SupportMessageRecord[]) =>
    !unlistedOf(keptAt<LocalSupportMessage[]>(KEY) ?? NONE, now).some(({ id }) => id === message.id)

  async function deliver(message: LocalSupportMessage, isRetry: boolean) {
    try {
      // Only the answer to the first attempt may have been lost.
      const isThere = isRetry && isListed(message, await rereadSupportMessages())
      if (!isThere) await postSupportMessage(message)
    } catch {
      if (!isSeen.current) showToast({ ok: false, ...MAY_BE_LOST })
      return mark(message.id, 'failed')
    }
    mark(message.id, 'sent')
    await rereadSupportMessages().then(
      (now) => setLocals((all) => settled(all, now).filter(({ id }) => id !== message.id)),
      () => {},
    )
  }

  return {
    unlisted: unlistedOf(locals, listed),
    isBusy,
    send(text: string, file?: File) {
      const message = newLocalMessage(text, file, listed)
      setLocals((all) => [...all, message])
      void deliver(message, false)
    },
    retry(message: LocalSupportMessage) {
      mark(message.id, 'sending')
      void deliver(message, true)
    },
  }
}
