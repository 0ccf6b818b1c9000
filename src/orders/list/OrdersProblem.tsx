import { RefreshCw, TriangleAlert } from 'lucide-react'
import { EmptyState } from '@/ui_kit/EmptyState'
import { RetryButton } from '@/ui_kit/RetryButton'

/** The wanted page did not come: what stood there before belongs to other filters. */
export function OrdersProblem({ text, onRetry }: { text: string; onRetry: () => unknown }) {
  return (
    <EmptyState role="status" icon={TriangleAlert} title="Не вдалося завантажити замовлення" text={text}>
      <RetryButton size="lg" icon={RefreshCw} onRetry={onRetry} />
    </EmptyState>
  )
}
