import { useState } from 'react'
import { hasArrived, type LocalSupportMessage, newLocalMessage, type SupportMessageRecord } from '../supportMessage'
import { postSupportMessage, rereadSupportMessages } from './supportData'

/** The messages that are on their way to support, or did not get there. */
export function useOutgoing(listed: readonly SupportMessageRecord[]) {
  const [locals, setLocals] = useState<LocalSupportMessage[]>([])
  const isBusy = locals.some(({ state }) => state === 'sending')

  const mark = (id: string, state: LocalSupportMessage['state']) =>
    setLocals((all) => all.map((one) => (one.id === id ? { ...one, state } : one)))

  async function deliver(message: LocalSupportMessage, isRetry: boolean) {
    try {
      // Only the answer to the first attempt may have been lost.
      const isThere = isRetry && hasArrived(message, await rereadSupportMessages())
      if (!isThere) await postSupportMessage(message)
    } catch {
      return mark(message.id, 'failed')
    }
    mark(message.id, 'sent')
    await rereadSupportMessages().then(
      () => setLocals((all) => all.filter(({ id }) => id !== message.id)),
      () => {},
    )
  }

  return {
    unlisted: locals.filter((local) => !hasArrived(local, listed)),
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
