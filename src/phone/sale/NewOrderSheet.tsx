/*
 * Loads the own products and hands them to the manual order sheet; until they arrive, a plain
 * sheet shows the waiting state or the error with a retry. A created order is confirmed by a
 * toast, and the sheet closes.
 */
import { showToast } from '@/core/events'
import { BottomSheet } from '../BottomSheet'
import { Waiting } from '../controls'
import { usePhone } from '../main/phoneContext'
import { ManualOrderSheet } from './ManualOrderSheet'
import { useOwnProducts } from './saleData'

/** For a buyer who has called: whoever works with orders may have no catalogue to begin from. */
export function NewOrderSheet({ onClose }: { onClose: () => void }) {
  const { data, error, mutate } = useOwnProducts()
  const { marketplace } = usePhone()
  const isListed = marketplace === 'all' || marketplace === 'manual'
  function handleCreated() {
    showToast({ ok: true, title: 'Замовлення створено', text: isListed ? undefined : 'Дивіться в картці «Ручні»' })
    onClose()
  }
  // Data is checked before the error, so a failed reread that still has older data doesn't replace
  // an order being typed.
  if (data) return <ManualOrderSheet products={data.items} onClose={onClose} onCreated={handleCreated} />
  return (
    <BottomSheet title="Нове замовлення" onClose={onClose}>
      <Waiting error={error} onRetry={mutate} />
    </BottomSheet>
  )
}
