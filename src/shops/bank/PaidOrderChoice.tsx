import { useState } from 'react'
import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { dotted, formatUah, orderNoLabel } from '@/core/format'
import { queryOf } from '@/core/query'
import { useShops } from '@/core/shop'
import { shortFop } from '@/core/shopNames'
import { useDebounced } from '@/core/useDebounced'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { buyerName, type OrderRecord } from '@/orders/order'
import '@/orders/ordersContract'
import { owes } from '@/orders/owes'
import { Button } from '@/ui_kit/Button'
import { FirstOnly } from '@/ui_kit/FirstOnly'
import { moneyOf } from '@/waybills/cashOnDelivery'

interface Props {
  /** What is to be credited. */
  sum: number
  /** It names an order already. */
  isOther: boolean
  isBusy: boolean
  onChoose: (order: OrderRecord) => void
}

/** Whoever sends money from card to card names no order: the seller says which one it is for. */
export function PaidOrderChoice({ isOther, ...search }: Props) {
  const [isOpen, setOpen] = useState(false)
  if (!isOpen)
    return (
      <button type="button" className="kx-op-link bank-choose" onClick={() => setOpen(true)}>
        {isOther ? 'За інше замовлення…' : 'Зарахувати за замовлення…'}
      </button>
    )
  return <Search {...search} />
}

type SearchProps = Omit<Props, 'isOther'>
function Search(props: SearchProps) {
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
      {search && <Found search={search} {...props} />}
    </div>
  )
}

export function priceText(order: OrderRecord): string {
  const { paid, missing } = moneyOf(order)
  const isPart = paid > 0 && missing > 0
  const known = isPart ? `, сплачено ${formatUah(paid, { digits: 'exact' })}` : owes(order).isPaid && ', уже оплачено'
  return formatUah(order.amount_total, { digits: 'exact' }) + (known || '')
}

/** Once its parcel has been collected, a prepayment that nobody had noted is still the order's. */
const mayNeed = (order: OrderRecord) =>
  !order.is_canceled && (!owes(order).isPaid || isCashOnDelivery(order.payment_option_name))
/** Whoever owes just this comes first, then those whose money is awaited; what is paid comes last. */
function needOf(order: OrderRecord, sum: number): number {
  const { isPaid, isDue } = owes(order)
  if (isPaid) return 3
  return moneyOf(order).missing === sum ? 0 : isDue ? 1 : 2
}
/** Whose it is, where there are several: a buyer may owe each of them the same. */
export function useFopNames() {
  const hasSeveral = (useShops().shops?.length ?? 0) > 1
  return (order: OrderRecord) => hasSeveral && shortFop(order.shop_name)
}
const MOST_READ = 200
const MOST_FOUND = 5

function Found({ search, sum, isBusy, onChoose }: SearchProps & { search: string }) {
  // Firms pay late, and have paid for most of their orders.
  const query = queryOf({ marketplace: 'all', days: 9999, period: 'all', page: 1, page_size: MOST_READ, search })
  const { data, error } = useRead(at('/api/orders/list', query), { shopId: 0 })
  const fopOf = useFopNames()
  if (!data) return <p className="kx-hint">{error ? 'Не вдалося знайти замовлення' : 'Шукаю…'}</p>
  const open = data.items.filter(mayNeed).sort((one, other) => needOf(one, sum) - needOf(other, sum))
  const isLong = data.total > data.items.length
  if (open.length === 0)
    return (
      <p className="kx-hint">
        {isLong ? 'Знайдено забагато замовлень: уточніть пошук' : 'Неоплаченого замовлення не знайдено'}
      </p>
    )
  const shown = open.slice(0, MOST_FOUND)
  return (
    <>
      {shown.map((order) => (
        <Button key={order.id} disabled={isBusy} onClick={() => onChoose(order)}>
          {dotted(orderNoLabel(order), buyerName(order), priceText(order), fopOf(order))}
        </Button>
      ))}
      {(isLong || open.length > MOST_FOUND) && <FirstOnly count={shown.length} most={shown.length} />}
    </>
  )
}
