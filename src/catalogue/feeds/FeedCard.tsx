import { RefreshCw, Rss, Settings2 } from 'lucide-react'
import { formatNumber } from '@/core/format'
import { useNow } from '@/core/useNow'
import { Button } from '@/ui_kit/Button'
import { IconButton } from '@/ui_kit/IconButton'
import { Pill } from '@/ui_kit/Pill'
import { FORCE_WORDS, type SupplierFeedRecord } from '../supplierFeed'
import { feedName, formatFetchedAgo } from './feedTexts'

interface Props {
  feed: SupplierFeedRecord
  isChosen: boolean
  onChoose: () => void
  onFetch: (isForced: boolean) => void
  onSettings: () => void
}

export function FeedCard({ feed, isChosen, onChoose, onFetch, onSettings }: Props) {
  const error = feed.status === 'error' ? feed.last_error : null
  const now = useNow(60_000)
  return (
    <article className="kx-card feed-card" aria-label={feedName(feed)} data-chosen={isChosen || undefined}>
      <header>
        <Rss size={15} aria-hidden="true" />
        {/* Its press area covers the whole card, under the other buttons. */}
        <button type="button" className="feed-choose" aria-pressed={isChosen} onClick={onChoose}>
          {feedName(feed)}
        </button>
        <FeedStatusBadge feed={feed} />
      </header>
      <p className="feed-counts">
        <Count value={feed.items}>товарів</Count>
        <Count value={feed.available}>в наявності</Count>
        <Count value={feed.linked} tone={feed.linked > 0 ? 'positive' : undefined}>
          звʼязано
        </Count>
        {feed.gone > 0 && (
          <Count value={feed.gone} tone="warning">
            зникли
          </Count>
        )}
      </p>
      {error && <p className="feed-error">{error}</p>}
      {error?.includes(FORCE_WORDS) && !feed.running && <Button onClick={() => onFetch(true)}>Оновити все одно</Button>}
      <footer>
        <span>
          {feed.status === 'error' ? 'Остання спроба' : 'Оновлено'} {formatFetchedAgo(feed.last_fetched_at, now)}
          {!feed.enabled && ' · автооновлення вимкнено'}
        </span>
        <button
          type="button"
          className="kx-icon-btn"
          title="Оновити зараз"
          aria-label="Оновити зараз"
          disabled={feed.running}
          onClick={() => onFetch(false)}
        >
          <RefreshCw size={15} className={feed.running ? 'kx-spin' : undefined} />
        </button>
        <IconButton icon={Settings2} title="Налаштування" onClick={onSettings} />
      </footer>
    </article>
  )
}

const Count = ({ value, tone, children }: { value: number; tone?: string; children: string }) => (
  <span>
    <b data-tone={tone}>{formatNumber(value, 0)}</b> {children}
  </span>
)

function FeedStatusBadge({ feed: { running, status } }: { feed: SupplierFeedRecord }) {
  if (running) return <Pill tone="accent">Оновлюється…</Pill>
  if (status === 'error') return <Pill tone="negative">Помилка</Pill>
  return status === 'ok' ? <Pill tone="positive">Працює</Pill> : <Pill>Новий</Pill>
}
