import type { ReactNode } from 'react'
import { useWrite } from '@/core/api/useWrite'
import type { Question } from '@/core/askFirst'
import { formatUtcDateTime } from '@/core/time'
import { Button } from '@/ui_kit/Button'

interface Props {
  name: string
  lastUsedAt: string | null
  endLabel: string
  /** The row stays until the list, read anew, lacks it. */
  onEnd: () => unknown
  asks?: Question
  children: ReactNode
}
/** A program that has access, and the button that ends it. */
export function AccessRow({ name, lastUsedAt, endLabel, onEnd, asks, children }: Props) {
  const { write, isBusy } = useWrite()
  return (
    <li className="settings-item">
      <div>
        <b>{name}</b>
        <p className="settings-quiet">
          {children}
          {lastUsedAt ? ` · останній запит ${formatUtcDateTime(lastUsedAt)}` : ' · ще не користувались'}
        </p>
      </div>
      <Button className="settings-danger" disabled={isBusy} onClick={() => write(onEnd, { asks })}>
        {endLabel}
      </Button>
    </li>
  )
}
