/*
 * Shows a feed's error with a button that reads it again through mutate, or nothing without an
 * error.
 */
import { errorText } from '@/core/api/failures'
import { ReadProblem } from '@/ui_kit/ReadProblem'

export function FeedFailure({ feed }: { feed: { error?: unknown; mutate: () => unknown } }) {
  if (!feed.error) return null
  return (
    <ReadProblem tone="negative" onRetry={() => feed.mutate()}>
      {errorText(feed.error, 'Не вдалося завантажити дані.')}
    </ReadProblem>
  )
}
