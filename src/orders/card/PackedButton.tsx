import { Check } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { formatShortDateTime, withStop } from '@/core/time'
import type { OrderDetail } from '../order'
import { refreshWithOrders, savePacked } from '../orderListData'

export function PackedButton({ order }: { order: OrderDetail }) {
  const { isBusy, write } = useWrite({ notice: 'Не вдалося змінити «Запаковано»' })
  const { packed_at } = order
  const handleToggle = () => write(() => savePacked(order, !packed_at, refreshWithOrders))
  return (
    <button
      type="button"
      className="ocard-packed"
      aria-pressed={Boolean(packed_at)}
      disabled={isBusy}
      title={
        packed_at
          ? `${withStop(`Запаковано ${formatShortDateTime(packed_at)}`)} Натисніть, щоб зняти позначку`
          : 'Позначити запакованим без сканера'
      }
      onClick={handleToggle}
    >
      <i>
        <Check size={11} strokeWidth={3} aria-hidden="true" />
      </i>
      Запаковано
    </button>
  )
}
