import { useState } from 'react'
import { dotted, formatUah, orderNoLabel } from '@/core/format'
import { queryOf } from '@/core/query'
import { useDebounced } from '@/core/useDebounced'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { buyerName, type OrderRecord } from '@/orders/order'
import { useOrderList } from '@/orders/orderListData'
import { Button } from '@/ui_kit/Button'

interface Props {
  /** It names an order already. */
  isOther: boolean
  isBusy: boolean
  onChoose: (order: OrderRecord) => void
}

/** Whoever sends money from card to card names no order: the seller says which one it is for. */
export function PaidOrderChoice({ isOther, isBusy, onChoose }: Props) {
  const [isOpen, setOpen] = useState(false)
  if (!isOpen)
    return (
      <button type="button" className="kx-op-link bank-choose" onClick={() => setOpen(true)}>
        {isOther ? 'За інше замовлення…' : 'Зарахувати за замовлення…'}
      </button>
    )
  return <Search isBusy={isBusy} onChoose={onChoose} />
}

type SearchProps = Omit<Props, 'isOther'>
function Search({ isBusy, onChoose }: SearchProps) {
  const [typed, setTyped] = useState('')
  const search = useDebounced(typed.trim())
  return (
    <div className="bank-choice">
      <input
        // biome-ignore lint/a11y/noAutofocus: its button was just pressed
        autoFocus
        type="search"
        className="lg-input"
        aria-label="Замовлення, за яке прийшли гроші"
        placeholder="Номер, імʼя або телефон покупця"
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
      />
      {search && <Found search={search} isBusy={isBusy} onChoose={onChoose} />}
    </div>
  )
}

/** Once its parcel has been collected, a prepayment that nobody had noted is still the order's. */
const mayNeed = (order: OrderRecord) =>
  !order.is_canceled && (order.payment_status !== 'paid' || isCashOnDelivery(order.payment_option_name))
const MOST_FOUND = 5

function Found({ search, isBusy, onChoose }: SearchProps & { search: string }) {
  // Firms pay late, and have paid for most of their orders.
  const query = queryOf({ marketplace: 'all', days: 9999, period: 'all', page: 1, page_size: 50, search })
  const { data, error } = useOrderList(query, false)
  const open = data?.items.filter(mayNeed)
  if (!open) return <p className="kx-hint">{error ? 'Не вдалося знайти замовлення' : 'Шукаю…'}</p>
  if (open.length === 0) return <p className="kx-hint">Неоплаченого замовлення не знайдено</p>
  return open.slice(0, MOST_FOUND).map((order) => (
    <Button key={order.id} disabled={isBusy} onClick={() => onChoose(order)}>
      {dotted(orderNoLabel(order), buyerName(order), formatUah(order.amount_total, { digits: 'exact' }))}
    </Button>
  ))
}
