import { Check } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { notMine } from '@/core/notMine'
import type { OrderRecord } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { refreshWithOrders, savePacked } from '@/orders/orderListData'
import { savePaidMark } from '@/payments/orderMoneyData'
import { haptic } from '../native'
import { currentPermissions } from '../permissions'
import { Caption } from '../screen_kit/pieces'
import type { Flasher } from '../screen_kit/useFlash'
import { type CardOrder, paymentOf } from './cardRules'

interface Props {
  order: CardOrder
  line: Flasher
  onPatch: (fields: Partial<Pick<OrderRecord, 'packed' | 'payment_status'>>) => void
}

export function OrderFlagToggles({ order, line, onPatch }: Props) {
  const { write, isRunning } = useWrite()
  /** Shown while the server has not answered. */
  const [wantedPacked, setWantedPacked] = useState<boolean | null>(null)
  const isPacked = wantedPacked ?? order.packed
  const { isReconciled, isPaidByMarketplace } = paymentOf(order)

  async function toggleOrderPacked() {
    const packed = !isPacked
    haptic()
    setWantedPacked(packed)
    try {
      await savePacked(order, packed, refreshWithOrders)
      onPatch({ packed })
    } catch (problem) {
      line.fail(`Не вдалося змінити «Запаковано»: ${errorText(problem)}`)
    }
    setWantedPacked(null)
  }
  async function toggleOrderPaid() {
    const isMarking = !isReconciled
    if (isMarking) {
      const question = `Позначити замовлення №${order.id} оплаченим? Робіть це, коли гроші вже прийшли на рахунок.`
      // Without a network, neither the order nor this part of the application comes: the question does all the same.
      const setOff = await Promise.all([import('@/automations/isPaidMeant'), rereadOrder(order.id)])
        .then(([asks, now]) => asks.setOffByPayment(now))
        .catch(() => '')
      if (!confirm([question, notMine('bank', 'перевірити рахунок'), setOff].filter(Boolean).join(' '))) return
    }
    haptic(true)
    line.show(null)
    try {
      await savePaidMark(order, isMarking)
      const now = await rereadOrder(order.id).catch(() => null)
      onPatch({ payment_status: now?.payment_status ?? (isMarking ? 'paid' : order.payment_status) })
      line.succeed(isMarking ? 'Позначено як оплачене' : 'Позначку оплати знято')
    } catch (problem) {
      line.fail(errorText(problem))
    }
  }

  return (
    <div className="ph-two">
      <Flag
        title="Запаковано"
        tone="accent"
        isOn={isPacked}
        disabled={isRunning('pack')}
        onClick={() => write(toggleOrderPacked, { key: 'pack' })}
      />
      <Flag
        title="Оплачено"
        tone="green"
        isOn={isReconciled || isPaidByMarketplace}
        note={isPaidByMarketplace ? 'майданчиком' : undefined}
        disabled={isPaidByMarketplace || isRunning('paid') || !currentPermissions.act('order_status')}
        onClick={() => write(toggleOrderPaid, { key: 'paid' })}
      />
    </div>
  )
}

interface FlagProps extends ComponentProps<'button'> {
  title: string
  tone: 'accent' | 'green'
  isOn: boolean
  note?: string
}
const Flag = ({ title, tone, isOn, note, ...button }: FlagProps) => (
  <button type="button" className="ph-row pw-flag" data-tone={tone} aria-pressed={isOn} {...button}>
    <i>{isOn && <Check size={13} strokeWidth={3} />}</i>
    <Caption title={title}>{note ?? (isOn ? 'так · зняти' : 'ні · позначити')}</Caption>
  </button>
)
