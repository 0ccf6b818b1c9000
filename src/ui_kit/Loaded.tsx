import { CloudOff } from 'lucide-react'
import type { ReactNode } from 'react'
import { readProblemText } from '@/core/api/readProblemText'
import { EmptyState } from './EmptyState'
import { RetryButton } from './RetryButton'
import { GradientSpinner } from './spinners'
import './Loaded.css'

interface Read<T> {
  data: T | undefined
  /** `data` answers an earlier question: that it was empty says nothing of this one. */
  isStale?: boolean
  /** The same, said by the cache where it keeps the last answer. */
  isLoading?: boolean
  error?: unknown
  mutate: () => unknown
}
interface Props<T> {
  read: Read<T>
  /** By default only an empty array is. */
  isEmpty?: (data: T) => boolean
  /** A text, or an `EmptyState`. */
  empty?: ReactNode
  loadingText?: string
  /** In place of the spinner: a skeleton of what will come. */
  loading?: ReactNode
  failedText?: string
  children: (data: T) => ReactNode
}
const hasNoItems = (data: unknown) => Array.isArray(data) && data.length === 0

/** Loading, failed and empty are three different things to see. A failed re-read leaves the last answer standing. */
export function Loaded<T>(props: Props<T>) {
  const { read, isEmpty = hasNoItems, empty, loadingText, loading, failedText, children } = props
  const waiting = loading ?? <Loading text={loadingText} />
  if (read.data === undefined)
    return read.error ? <LoadFailed title={failedText} error={read.error} onRetry={() => read.mutate()} /> : waiting
  if (empty === undefined || !isEmpty(read.data)) return children(read.data)
  if (read.isStale || read.isLoading) return waiting
  return typeof empty === 'string' ? <p className="kx-waiting">{empty}</p> : empty
}

export const Loading = ({ text = 'Завантаження…' }: { text?: string }) => (
  <p className="kx-waiting" role="status">
    <GradientSpinner size="sm" />
    {text}
  </p>
)

interface FailedProps {
  title?: string
  error: unknown
  onRetry: () => unknown
}
export const LoadFailed = ({ title = 'Не вдалося завантажити', error, onRetry }: FailedProps) => (
  <EmptyState role="alert" icon={CloudOff} title={title} text={readProblemText(error)}>
    <RetryButton onRetry={onRetry} />
  </EmptyState>
)
