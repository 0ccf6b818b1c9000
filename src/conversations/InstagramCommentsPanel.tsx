/*
 * Shows the Instagram comments under a chosen filter, with a button that fetches new ones and a
 * notice for each shop that must reconnect. The filter decides which list `useComments` reads.
 * Each time a filter is shown, its list is read again, and only when that has gone through are the
 * comments marked seen and the parent told. A manual refresh runs through `useWrite`, and its
 * refusal shares one alert line with a failed read.
 */
import { RefreshCw } from 'lucide-react'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { pickLang } from '@/core/lang'
import { LatestOnly } from '@/ui_kit/LatestOnly'
import { useStillRows } from '@/ui_kit/useStillRows'
import { statusText } from './chatsData'
import { IgActionButton } from './comments/IgActionButton'
import { InstagramCommentRow } from './comments/InstagramCommentRow'
import { ReconnectNotice } from './InstagramReconnect'
import { COMMENT_FILTERS, type CommentFilter, type InstagramCommentsPage } from './instagram'
import { fetchNewComments, MOST_COMMENTS, markCommentsSeen, useComments } from './instagramData'
import './comments/comments.css'

const FILTER_LABELS: Record<CommentFilter, string> = {
  all: pickLang('Усі', 'All'),
  unanswered: pickLang('Без відповіді', 'Unanswered'),
  hidden: pickLang('Приховані', 'Hidden'),
}

/**
 * A missing connection is told first, whatever the filter, because an empty list then says nothing
 * about the comments. With a connection, an empty "hidden" list gives "Nothing found", and only
 * "all" promises that new ones will come.
 */
function emptyText({ connected }: InstagramCommentsPage, filter: CommentFilter) {
  if (!connected)
    return pickLang(
      'Instagram не підключений. Підключіть його в Налаштуваннях ФОПа → Instagram.',
      'Instagram is not connected. Connect it in Settings → Business profile → Instagram.',
    )
  if (filter !== 'all') return pickLang('Нічого не знайдено', 'Nothing found')
  return pickLang(
    'Коментарів ще немає. Нові зʼявляться тут автоматично.',
    'No comments yet. New ones will appear here automatically.',
  )
}

interface Props {
  onOpenThread: (threadId: number) => void
  /** The server knows that the comments were seen. */
  onSeen?: () => void
}

export function InstagramCommentsPanel({ onOpenThread, onSeen }: Props) {
  const [filter, setFilter] = useState<CommentFilter>('all')
  const { data: page, error, isValidating, mutate: reread } = useComments(filter)
  const refresh = useWrite({ otherwise: statusText })
  // The next good answer puts an end to what a refused refresh has said.
  const forgetRefusal = useEffectEvent(refresh.forgetFailure)
  // Fires when a read ends: `isValidating` has turned false and there is no error. During a read,
  // or after a failed one, the refusal stays on the screen.
  useEffect(() => {
    if (!isValidating && !error) forgetRefusal()
  }, [isValidating, error])
  const still = useStillRows(page)
  // What a refused refresh said goes before a failed read, as only one text is shown.
  const problem = refresh.error ?? (error && errorText(error, statusText))
  // Rows name their shop only when the page mixes shops: ids 3, 3 and 7 make a set of two, so the
  // names appear. Before the first answer the set is empty and this is false.
  const hasManyShops = new Set(page?.items.map(({ shop_id }) => shop_id)).size > 1

  // The effect below calls `onSeen` through this ref. As a dependency, a function that the parent
  // makes anew on each render would reread the list and mark it seen every time.
  const latestOnSeen = useRef(onSeen)
  latestOnSeen.current = onSeen
  // biome-ignore lint/correctness/useExhaustiveDependencies: each filter is read, and then marked seen, anew
  useEffect(() => {
    // Looked at once, after the reread: if the filter changed or the panel closed meanwhile, this
    // run marks nothing. A marking that has already begun is not stopped, and still ends in
    // `onSeen`.
    let isShown = true
    async function readThenMark() {
      await reread()
      if (!isShown) return
      await markCommentsSeen()
      latestOnSeen.current?.()
    }
    // The tab's number then stays, which says enough.
    readThenMark().catch(() => {})
    return () => {
      isShown = false
    }
  }, [filter, reread])

  // Rows already read stay below an alert, so a failed reread does not empty the panel. "Loading"
  // needs both no page and no problem.
  return (
    <section className="ig-comments" aria-label={pickLang('Коментарі Instagram', 'Instagram comments')} {...still}>
      <header>
        {COMMENT_FILTERS.map((key) => (
          <IgActionButton
            key={key}
            tone={key === filter ? 'pink' : undefined}
            aria-pressed={key === filter}
            onClick={() => setFilter(key)}
          >
            {FILTER_LABELS[key]}
          </IgActionButton>
        ))}
        <small title="Comments arrive via webhooks; all replies are sent manually by the seller">
          Instagram comments
        </small>
        <IgActionButton
          icon={RefreshCw}
          title={pickLang('Підтягнути коментарі останніх 10 дописів', 'Fetch comments from the last 10 posts')}
          disabled={refresh.isBusy}
          onClick={() => refresh.write(fetchNewComments)}
        >
          {refresh.isBusy ? pickLang('Оновлюю…', 'Refreshing…') : pickLang('Оновити', 'Refresh')}
        </IgActionButton>
      </header>
      {page?.needs_reconnect.map(({ id, name, ig_username }) => (
        <ReconnectNotice key={id} shopId={id}>
          <b>{ig_username ? `@${ig_username}` : name}</b>:{' '}
          {pickLang('щоб отримувати коментарі — перепідключіть Instagram.', 'reconnect Instagram to receive comments.')}
        </ReconnectNotice>
      ))}
      {problem && <p role="alert">{problem}</p>}
      {!page && !problem && <p>{pickLang('Завантаження…', 'Loading…')}</p>}
      {page && (!page.connected || page.items.length === 0) && <p>{emptyText(page, filter)}</p>}
      {page?.items.map((comment) => (
        <InstagramCommentRow key={comment.id} comment={comment} showShop={hasManyShops} onOpenThread={onOpenThread} />
      ))}
      {page && <LatestOnly count={page.items.length} most={MOST_COMMENTS} />}
    </section>
  )
}
