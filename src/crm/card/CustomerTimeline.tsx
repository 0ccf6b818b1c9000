import { useEffect, useEffectEvent, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { orderListOf } from '@/core/chosenChannels'
import { handOff } from '@/core/handoff'
import { canSeePage } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loading } from '@/ui_kit/Loaded'
import { readTimeline } from '../customerData'
import { dayLabel, type OrderRef, type TimelinePage, timelineEntries } from '../timeline'
import { ChatGroupRow, EventRow } from './TimelineRows'
import './timeline.css'

/** Mount it with the buyer as its key. `onLeave` follows a press that leads to another screen. */
export function CustomerTimeline({ customerId, onLeave }: { customerId: number; onLeave: () => void }) {
  const [pages, setPages] = useState<TimelinePage[]>([])
  const { write: read, isBusy: isLoading, error } = useWrite()
  const cursor = pages.at(-1)?.next_before
  const entries = timelineEntries(pages.flatMap(({ items }) => items ?? []))

  const readMore = () => read(async () => setPages([...pages, await readTimeline(customerId, cursor)]))
  const readFirst = useEffectEvent(readMore)
  useEffect(() => void readFirst(), [])

  function openOrder({ order_id, marketplace }: OrderRef) {
    handOff('open-order', { q: order_id }, () => location.assign(`#orders/${orderListOf(marketplace)}`))
    onLeave()
  }
  function openChat(threadId: number) {
    handOff('chats-focus', { threadId, at: Date.now() }, () => location.assign('#chats'))
    onLeave()
  }

  return (
    <>
      {entries.length > 0 && (
        <ol className="history" aria-label="Історія">
          {entries.map((entry) => {
            if (entry.kind === 'chat')
              return <ChatGroupRow key={entry.key} group={entry} onOpen={canSeePage('chats') ? openChat : undefined} />
            if (entry.kind === 'event')
              return (
                <EventRow
                  key={entry.key}
                  item={entry.item}
                  onOpenOrder={canSeePage('orders') ? openOrder : undefined}
                />
              )
            return (
              <li key={entry.key} className="crm-caption history-day">
                {dayLabel(entry.at)}
              </li>
            )
          })}
        </ol>
      )}
      {pages.length > 0 && entries.length === 0 && <p className="kx-waiting">Історії поки немає</p>}
      <ErrorNote error={error} />
      {isLoading && <Loading />}
      {!isLoading && (cursor || error) && (
        <Button className="history-more" onClick={readMore}>
          {cursor ? 'Показати ще' : 'Спробувати ще раз'}
        </Button>
      )}
    </>
  )
}
