import { RefreshCw, TriangleAlert } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'

/** The wanted page did not come: what stood there before belongs to other filters. */
export function OrdersProblem({ text, onRetry }: { text: string; onRetry: () => void }) {
  return (
    <EmptyState role="status" icon={TriangleAlert} title="Не вдалося завантажити замовлення" text={text}>
      <Button size="lg" icon={RefreshCw} onClick={onRetry}>
        Спробувати ще раз
      </Button>
    </EmptyState>
  )
}
