/*
 * Shows the loaded conversations that match the search, or else why there are none: still loading,
 * failed or nothing found. The search narrows what `useThreads` has already delivered; choosing a
 * row and widening the search are handed to the parent.
 */
import { MessagesSquare, Search } from 'lucide-react'
import { useLayoutEffect, useRef } from 'react'
import { pickLang } from '@/core/lang'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import { LatestOnly } from '@/ui_kit/LatestOnly'
import { LoadFailed } from '@/ui_kit/Loaded'
import { searchThreads } from '../chat'
import type { useThreads } from '../chatsData'
import { ChatThreadRow } from './ChatThreadRow'
import '@/ui_kit/slidingRows.css'

/**
 * A search explains an empty list before the unread filter does, when both are on.
 */
function emptyText(isSearching: boolean, isUnreadOnly: boolean) {
  if (isSearching) return pickLang('Нічого не знайдено', 'Nothing found')
  if (isUnreadOnly) return pickLang('Немає непрочитаних повідомлень', 'No unread messages')
  return pickLang('Чатів ще немає. Оновлюються кожні 5 хв.', 'No chats yet. Syncs every 5 min.')
}

interface Props {
  list: ReturnType<typeof useThreads>
  /** Names filter and search together. */
  asked: string
  search: string
  isUnreadOnly: boolean
  selectedId: number | undefined
  onSelect: (id: number) => void
  /** Takes off the filters that may hide whom somebody searches for. */
  onEverywhere: (() => void) | undefined
}
export function ThreadList({ list, asked, search, isUnreadOnly, selectedId, onSelect, onEverywhere }: Props) {
  const { data, error, isStale, most, mutate } = list
  // Undefined means nothing has loaded yet, while an empty array means nothing matched; the
  // branches below depend on that difference.
  const threads = data && searchThreads(data.items, search)
  const place = useRef<HTMLElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is found anew is read from its beginning
  useLayoutEffect(() => void place.current?.scrollTo(0, 0), [asked])
  // A failure is shown only while there are no rows to show, so a failed reload leaves the loaded
  // ones in place. `inert` keeps stale rows visible but out of reach of clicks and focus.
  // `LatestOnly` is given the number of loaded threads, not of those the search has left.
  return (
    <section
      ref={place}
      className="kx-card chats-list kx-scroll-thin kx-sliding"
      aria-label={pickLang('Розмови', 'Conversations')}
      inert={isStale}
    >
      {!threads && error && <LoadFailed error={error} onRetry={mutate} />}
      {!threads && !error && <p>{pickLang('Завантаження…', 'Loading…')}</p>}
      {threads?.length === 0 && (
        <EmptyState icon={MessagesSquare} title={emptyText(search.trim() !== '', isUnreadOnly)}>
          {search.trim() && onEverywhere && (
            <Button icon={Search} onClick={onEverywhere}>
              {pickLang('Шукати в усіх розмовах', 'Search all conversations')}
            </Button>
          )}
        </EmptyState>
      )}
      {threads?.map((thread) => (
        <ChatThreadRow key={thread.id} thread={thread} isActive={thread.id === selectedId} onSelect={onSelect} />
      ))}
      {data && !isStale && <LatestOnly count={data.items.length} most={most} />}
    </section>
  )
}
