import { commentsPanel } from '@/conversations/commentsPart'
import { LazyPart } from '@/core/loading/LazyPart'
import { LatestOnly } from '@/ui_kit/LatestOnly'
import { ChatList } from '../chat/ChatList'
import { Chip, toneOf, Waiting } from '../controls'
import { InstagramNotices } from '../main/laterParts'
import { usePhone } from '../main/phoneContext'
import { CHANNEL_COLOURS, type ChatFilter } from '../vocab'
import { COMMENTS, MOST, useThreads } from './inboxData'

const CHANNELS = [
  ['prom', 'Prom'],
  ['rozetka', 'Розетка'],
  ['telegram', 'Telegram'],
  ['olx', 'OLX'],
  ['instagram', 'Instagram'],
  [COMMENTS, 'Коментарі'],
] as const

export function ChatsTab({ filter, onFilter }: { filter: ChatFilter; onFilter: (filter: ChatFilter) => void }) {
  const { sheets, counters } = usePhone()
  const { data, error, mutate } = useThreads(filter)
  const { channel, isUnreadOnly } = filter
  const newComments = counters.chats?.ig_comments_unread ?? 0

  function body() {
    if (channel === COMMENTS)
      return (
        <div className="ph-card ph-comments">
          <LazyPart part={commentsPanel} onOpenThread={(id: number) => sheets.open('thread', { id })} />
        </div>
      )
    if (!data) return <Waiting error={error} onRetry={mutate} />
    return (
      <>
        <ChatList threads={data.items} onOpen={(thread) => sheets.open('thread', thread)} />
        <LatestOnly count={data.items.length} most={MOST} />
      </>
    )
  }

  return (
    <>
      <div className="kx-hscroll">
        <Chip isOn={channel === null} onPress={() => onFilter({ ...filter, channel: null })}>
          Усі
        </Chip>
        {CHANNELS.map(([key, label]) => (
          <Chip
            key={key}
            isOn={key === channel}
            style={toneOf(CHANNEL_COLOURS[key === COMMENTS ? 'instagram' : key])}
            onPress={() => onFilter({ ...filter, channel: key === channel ? null : key })}
          >
            {key === COMMENTS && newComments > 0 ? `${label} ${newComments}` : label}
          </Chip>
        ))}
        <Chip data-tone="red" isOn={isUnreadOnly} onPress={() => onFilter({ ...filter, isUnreadOnly: !isUnreadOnly })}>
          Непрочитані
        </Chip>
      </div>
      <LazyPart part={InstagramNotices} />
      {body()}
    </>
  )
}
