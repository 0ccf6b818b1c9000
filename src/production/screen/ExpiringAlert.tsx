/*
 * Warns of batches that are past their date or close to it, as a collapsed summary that unfolds
 * into the list.
 */
import { ChevronDown, TriangleAlert } from 'lucide-react'
import { dotted } from '@/core/format'
import { isoToDmy } from '@/core/time'
import { formatQty } from '../figures'
import { Toned } from '../pieces'
import { useExpiring } from '../productionData'
import './screen.css'

export function ExpiringAlert() {
  // The defaults give zero counts until the data has come, so the alert stays hidden while loading
  // as well as when there is nothing to tell.
  const { expired_count = 0, soon_count = 0, items = [] } = useExpiring().data ?? {}
  if (expired_count + soon_count === 0) return null
  // A zero count leaves false in its place, and dotted gets both entries.
  const counts = [
    expired_count > 0 && `${expired_count} прострочено`,
    soon_count > 0 && `${soon_count} скоро протермінується`,
  ]
  // With undefined React omits the attribute altogether, so it marks only an alert with expired
  // batches. The sign of days_left is dropped for those: -3 reads as 3 days ago.
  return (
    <details className="prod-expiring" data-expired={expired_count > 0 || undefined}>
      <summary>
        <TriangleAlert size={15} aria-hidden="true" />
        <span>{dotted(...counts)}</span>
        <ChevronDown size={16} aria-hidden="true" />
      </summary>
      <ul>
        {items.map(({ batch_id, sku, qty, status, days_left, expires_at }) => (
          <li key={batch_id}>
            <span>
              {sku} · {formatQty(qty)} шт
            </span>
            <Toned tone={status === 'expired' ? 'negative' : 'warning'}>
              {status === 'expired' ? `прострочено ${Math.abs(days_left)} дн тому` : `через ${days_left} дн`} (
              {isoToDmy(expires_at)})
            </Toned>
          </li>
        ))}
      </ul>
    </details>
  )
}
