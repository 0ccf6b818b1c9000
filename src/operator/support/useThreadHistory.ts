import { useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { SupportMessageRecord } from '@/assistant/supportMessage'
import { useWrite } from '@/core/api/useWrite'
import type { SupportPage } from '../supportThread'
import { mergedMessages } from './inbox'
import { readOlderPage } from './inboxData'

const NEAR_BOTTOM = 160

/** All messages seen of one thread, and where their list is scrolled to. */
export function useThreadHistory(threadId: number, page: SupportPage | undefined) {
  const list = useRef<HTMLDivElement>(null)
  const isNearBottom = useRef(true)
  const [messages, setMessages] = useState<SupportMessageRecord[]>([])
  const [merged, setMerged] = useState<SupportPage>()
  const [olderHasMore, setOlderHasMore] = useState<boolean>()
  const older = useWrite({ notice: 'Раніші повідомлення не завантажились' })

  if (page && page !== merged) {
    setMerged(page)
    setMessages(mergedMessages(messages, page.messages))
  }

  const { id: lastId, direction: lastDirection } = messages.at(-1) ?? {}
  useLayoutEffect(() => {
    if (lastId && (isNearBottom.current || lastDirection === 'out'))
      list.current?.scrollTo(0, list.current.scrollHeight)
  }, [lastId, lastDirection])

  function onScroll() {
    const { scrollHeight = 0, scrollTop = 0, clientHeight = 0 } = list.current ?? {}
    isNearBottom.current = scrollHeight - scrollTop - clientHeight < NEAR_BOTTOM
  }
  /** A picture that comes late makes the list longer. */
  function onLoad() {
    if (isNearBottom.current) list.current?.scrollTo(0, list.current.scrollHeight)
  }

  async function loadOlder() {
    const [first] = messages
    if (!first) return
    const answer = await readOlderPage(threadId, first.id)
    const box = list.current
    if (!box) return
    const fromBottom = box.scrollHeight - box.scrollTop
    flushSync(() => {
      setMessages((known) => mergedMessages(answer.messages, known))
      setOlderHasMore(answer.has_more)
    })
    box.scrollTop = box.scrollHeight - fromBottom
  }

  return {
    messages,
    listProps: { ref: list, onScroll, onLoad },
    hasOlder: olderHasMore ?? page?.has_more ?? false,
    isLoadingOlder: older.isBusy,
    loadOlder: () => older.write(loadOlder),
    /** The poll brings a correction only for the newest page. */
    correct: (id: number, text: string) =>
      setMessages((known) => known.map((one) => (one.id === id ? { ...one, text } : one))),
  }
}
