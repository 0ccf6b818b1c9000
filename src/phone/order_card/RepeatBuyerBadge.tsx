import { Users } from 'lucide-react'
import type { OrderDetail } from '@/orders/order'
import { mobileFormatMoney, pluralOrders } from '../format'
import { currentPermissions } from '../permissions'

interface Props {
  history: OrderDetail['buyer_repeat'] | undefined
  onOpen?: () => void
}

export function RepeatBuyerBadge({ history, onOpen }: Props) {
  if (!history) return null
  if (!history.repeat) return <small className="ph-hint">Новий покупець</small>
  const { orders, spent = 0 } = history
  const showsSpent = spent > 0 && !currentPermissions.fin.has('revenue') && !currentPermissions.fin.has('ltv')
  return (
    <button type="button" className="pw-repeat" data-ink="accent" data-no-drag disabled={!onOpen} onClick={onOpen}>
      <Users size={13} /> <b>Повторний</b> · {orders} {pluralOrders(orders)}
      {showsSpent && ` · ${mobileFormatMoney(spent)}`}
    </button>
  )
}
