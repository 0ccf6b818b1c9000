/*
 * Lists the support threads with a search box, and under them offers users to whom nobody has
 * written yet. One trimmed query filters both groups through the same isFound. Users are offered
 * only during a search, and only when they have no thread. A click in either group passes a user
 * id to onSelect, so opening a thread and starting one are the same step for the parent.
 */
import { useState } from 'react'
import { dotted } from '@/core/format'
import { Loaded } from '@/ui_kit/Loaded'
import { SearchBox } from '@/ui_kit/SearchBox'
import type { AdminUserRecord } from '../adminUser'
import type { AdminRead } from '../consoleData'
import { AdminLabel, UnreadCount } from '../consoleParts'
import { fmtAgoShort, userDisplayName } from '../format'
import type { SupportThreadRecord, SupportThreads } from '../supportThread'
import { isFound, lastLineOf } from './inbox'
import { SupportAvatar, SupportTagChip } from './supportParts'

/**
 * Limits only the users offered for a new conversation; the threads that were found are not cut.
 */
const MOST_OFFERED = 20

interface Props {
  read: AdminRead<SupportThreads>
  users: AdminUserRecord[]
  selectedId: number | null
  onSelect: (id: number) => void
}

/**
 * The email and phone get a line of their own only when there is a full name, and a guest's email
 * is replaced there by a note that there is no account.
 */
function ThreadSummary({ thread }: { thread: SupportThreadRecord }) {
  // The default covers a record without tags, so the length can be read below.
  const { unread, tags = [], full_name, anon, email, phone } = thread
  return (
    <span className="adm-stack adm-grow">
      <span className="adm-row">
        <span className="adm-cut adm-grow" data-unread={unread > 0 || undefined}>
          {userDisplayName(thread)}
        </span>
        <span className="adm-dim" data-ink={unread > 0 && 'accent'}>
          {fmtAgoShort(thread.last_at)}
        </span>
      </span>
      {tags.length > 0 && (
        <span className="adm-row adm-wrap">
          {tags.map((tag) => (
            <SupportTagChip key={tag} tag={tag} />
          ))}
        </span>
      )}
      {full_name && <span className="adm-dim adm-cut">{dotted(anon ? 'без акаунта' : email, phone)}</span>}
      <span className="adm-row">
        <span className="adm-cut adm-grow">{lastLineOf(thread)}</span>
        <UnreadCount count={unread} />
      </span>
    </span>
  )
}

export function SupportThreadList({ read, users, selectedId, onSelect }: Props) {
  const [query, setQuery] = useState('')
  const wanted = query.trim()
  const threads = read.data?.threads ?? []
  const found = threads.filter((thread) => isFound(thread, wanted))
  // Looks through the full list of threads, not just the found ones. A user who matches the query
  // while their thread does not is therefore still not offered as somebody new.
  const hasNoThread = ({ id }: AdminUserRecord) => !threads.some(({ user_id }) => user_id === id)
  // The limit comes after both filters: with 50 matching users of whom 35 have threads, the other
  // 15 are offered, whatever their place among the 50.
  const offered = wanted
    ? users.filter((user) => isFound(user, wanted) && hasNoThread(user)).slice(0, MOST_OFFERED)
    : []
  // Shared by both groups, so a user picked from the offered ones is marked as current in the same
  // way as a thread.
  const row = (id: number) => ({
    className: 'adm-bare adm-pane-row',
    'aria-current': id === selectedId,
    onClick: () => onSelect(id),
  })
  // The empty note counts both groups: a search that finds no thread but three users shows the
  // users without a claim that nobody was found. The offered users are drawn outside Loaded, after
  // the threads.
  return (
    <section className="adm-pane" aria-label="Звернення">
      <header>
        <SearchBox placeholder="Пошук: email, телефон, імʼя" value={query} onChange={setQuery} />
      </header>
      <div className="adm-pane-list">
        <Loaded
          read={read}
          isEmpty={() => found.length + offered.length === 0}
          empty={wanted ? 'Нікого не знайдено' : 'Поки що немає звернень'}
        >
          {() =>
            found.map((thread) => (
              <button key={thread.user_id} type="button" {...row(thread.user_id)}>
                <SupportAvatar person={thread} />
                <ThreadSummary thread={thread} />
              </button>
            ))
          }
        </Loaded>
        {offered.length > 0 && <AdminLabel>Почати розмову</AdminLabel>}
        {offered.map((user) => (
          <button key={user.id} type="button" {...row(user.id)}>
            <SupportAvatar person={user} size={30} />
            <span className="adm-stack">
              <span className="adm-cut">{userDisplayName(user)}</span>
              <span className="adm-dim adm-cut">{dotted(user.full_name && user.email, user.phone)}</span>
            </span>
          </button>
        ))}
      </div>
    </section>
  )
}
