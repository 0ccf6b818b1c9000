/*
 * Inbox of chats: a filtered list of conversations with the open one beside it or, on a phone, in
 * a sheet. The filter, the selection and newChatOrder decide what is seen, the last being the
 * order for which a first message is written. While it is set, the composer takes the pane and the
 * selection waits beneath, so cancelling brings the conversation back. Handovers from elsewhere
 * set the same state as clicks do.
 */
import { MessagesSquare } from 'lucide-react'
import { useCallback, useState } from 'react'
import { useHandoff } from '@/core/handoff'
import { pickLang } from '@/core/lang'
import { LazyPart } from '@/core/loading/LazyPart'
import { useIsMobile } from '@/core/useIsMobile'
import { BubbleNote } from '@/ui_kit/Bubble'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { type ThreadFilter, useChatCounts, useThreads } from './chatsData'
import { commentsPanel } from './commentsPart'
import { InstagramReconnectNotices } from './InstagramReconnect'
import { ChatMobileSheet } from './inbox/ChatMobileSheet'
import { InboxFilters } from './inbox/InboxFilters'
import { InboxHeader } from './inbox/InboxHeader'
import { type Selection, useMarkRead, useStoredHandover } from './inbox/selection'
import { ThreadList } from './inbox/ThreadList'
import { setupHints } from './lazyParts'
import { ChatThreadView } from './thread/ChatThreadView'
import { NewOrderChatComposer } from './thread/NewOrderChatComposer'
import './inbox/inbox.css'

const ALL_CHATS: ThreadFilter = { channel: 'all', isUnreadOnly: false, tag: '' }

export default function ChatsInbox() {
  const isMobile = useIsMobile()
  const [filter, setFilter] = useState(ALL_CHATS)
  const [search, setSearch] = useState('')
  const [selected, setSelected] = useState<Selection | null>(null)
  // The time makes each choice a new object, even for the conversation that is already open, and
  // useMarkRead gets that object whole.
  const select = useCallback((id: number | null) => setSelected(id === null ? null : { id, at: Date.now() }), [])
  const [newChatOrder, setNewChatOrder] = useState<number | null>(null)

  // Decides whether the list offers a way back to all chats; the search text does not count as
  // narrowing.
  const isNarrowed = filter.channel !== 'all' || filter.isUnreadOnly || filter.tag !== ''
  const isOnComments = filter.channel === 'ig_comments'
  const { data: counts, error: countsError } = useChatCounts()
  // On the comments tab null takes the filter's place, since that tab shows a panel of its own and
  // no list of threads.
  const list = useThreads(isOnComments ? null : filter, search)
  // A first message lies over the chosen conversation, which nobody has read then.
  const open = newChatOrder === null ? selected : null
  // Undefined when the open conversation is not among the loaded ones, for instance when the
  // filter leaves it out; the pane still opens it by id.
  const listed = list.data?.items.find(({ id }) => id === open?.id)
  useMarkRead(open, listed)

  // An earlier search or channel could hide what is asked for, so both are reset. A thread id
  // switches the unread filter off, unread without an id switches it on, and with neither it stays
  // as it was. Only a pressed handover closes a first message that is being written.
  useHandoff('chats-focus', ({ unread, threadId, isPressed }) => {
    setSearch('')
    setFilter((now) => ({ channel: 'all', tag: '', isUnreadOnly: !threadId && (unread || now.isUnreadOnly) }))
    if (threadId) select(threadId)
    if (isPressed) setNewChatOrder(null)
  })
  // With an order the composer covers the thread; when the order is null, the thread itself is
  // shown.
  useStoredHandover(({ orderPk, threadId }) => {
    setNewChatOrder(orderPk)
    select(threadId)
  })

  // Called from the comments panel. The channel has to change as well, because the pane is not
  // rendered on the comments tab.
  function openDirect(threadId: number) {
    setFilter((now) => ({ ...now, channel: 'instagram' }))
    openThread(threadId)
  }
  function openThread(threadId: number) {
    setNewChatOrder(null)
    select(threadId)
  }
  // Both must go: clearing only the order would uncover the conversation that is selected beneath
  // it.
  function backToList() {
    setNewChatOrder(null)
    select(null)
  }
  // The key gives each conversation a view of its own, so state kept inside one does not pass to
  // the next. Choosing the same conversation again keeps its view.
  const pane =
    newChatOrder !== null ? (
      <NewOrderChatComposer orderPk={newChatOrder} onCancel={() => setNewChatOrder(null)} onCreated={openThread} />
    ) : open ? (
      <ChatThreadView key={open.id} threadId={open.id} listed={listed} onBack={isMobile ? backToList : undefined} />
    ) : null

  // The unread number is 0 while the counts load and a dash if they fail with nothing to show. The
  // asked string is built from the filter and the trimmed search, so "ann" and "ann " are the same
  // question to the list.
  return (
    <div className="chats" data-columns={(!isMobile && !isOnComments) || undefined}>
      <InboxHeader unread={counts?.unread ?? (countsError ? '—' : 0)} isMobile={isMobile} />
      <InboxFilters
        filter={filter}
        search={search}
        counts={counts}
        isMobile={isMobile}
        onFilter={setFilter}
        onSearch={setSearch}
      />
      <ReservedPlace name="chats">
        <LazyPart part={setupHints} section="chats" />
        <InstagramReconnectNotices />
      </ReservedPlace>
      {isOnComments ? (
        <div className="kx-card chats-comments">
          <LazyPart part={commentsPanel} onOpenThread={openDirect} />
        </div>
      ) : (
        <div className="chats-body">
          <ThreadList
            list={list}
            asked={JSON.stringify([filter, search.trim()])}
            search={search}
            isUnreadOnly={filter.isUnreadOnly}
            selectedId={selected?.id}
            onSelect={select}
            onEverywhere={isNarrowed ? () => setFilter(ALL_CHATS) : undefined}
          />
          {!isMobile && <div className="kx-card chats-pane">{pane ?? <NothingChosen />}</div>}
          {isMobile && pane && <ChatMobileSheet onClose={backToList}>{pane}</ChatMobileSheet>}
        </div>
      )}
    </div>
  )
}

const NothingChosen = () => (
  <BubbleNote>
    <MessagesSquare size={34} strokeWidth={1.4} />
    <p>{pickLang('Обери розмову зліва', 'Select a conversation on the left')}</p>
  </BubbleNote>
)
