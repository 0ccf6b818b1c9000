import {
  Ellipsis,
  ExternalLink,
  Landmark,
  Link2,
  type LucideIcon,
  MessageCircle,
  Printer,
  ReceiptText,
  RefreshCw,
  SquarePen,
  Tag,
  Trash2,
  Truck,
  Undo2,
  Wallet,
} from 'lucide-react'
import { useState } from 'react'
import { useIsGone } from '@/core/useIsGone'
import { orderFacts } from '@/orders/order'
import { mayDeleteOrder } from '@/orders/orderData'
import { owes } from '@/orders/owes'
import { BottomSheet } from '../BottomSheet'
import { GlassButton, PrimaryButton, StateNote } from '../controls'
import { Presence } from '../Presence'
import { FlashLine } from '../screen_kit/FlashLine'
import { IconButton, tap } from '../screen_kit/pieces'
import { confirmDeleteManualOrder } from '../screen_kit/workData'
import {
  type CardAction,
  type CardEntry,
  cardMoreEntries,
  hasLeft,
  isReceiptAwaited,
  otherOrdersText,
  othersWork,
  primaryCardAction,
} from './cardRules'
import type { OrderCard, OrderCardProps } from './useOrderCard'

const ICONS: Record<CardAction, LucideIcon> = {
  waybill: Truck,
  ukrposhta: Truck,
  print: Printer,
  fiscal: ReceiptText,
  reissue: ReceiptText,
  refund: ReceiptText,
  paylink: Link2,
  req: Landmark,
  reqViber: MessageCircle,
  status: RefreshCw,
  return: Undo2,
  prom: ExternalLink,
  prepaid: Wallet,
  prepay: Wallet,
  told: Tag,
  form: SquarePen,
  remove: Trash2,
}

interface Props extends Pick<OrderCardProps, 'onDeleted' | 'onClose'> {
  card: OrderCard
}

export function CardFooter({ card: { order, state, actions, line }, onDeleted, onClose }: Props) {
  const [isMoreOpen, setMoreOpen] = useState(false)
  const [isDeleting, setDeleting] = useState(false)
  const isGone = useIsGone()
  const primary = primaryCardAction(state)
  const otherOrders = otherOrdersText(state)
  const othersTurn = othersWork(state)
  const more = cardMoreEntries(state)
  const mayDelete = mayDeleteOrder(order)
  const { isUnsold, isUntaken } = orderFacts(order)
  const { isLate, doubt } = owes(order)
  const isDone = hasLeft(order) && !isReceiptAwaited(state) && !(isUnsold || isUntaken || isLate || doubt)

  function entryButton({ key, label, busyLabel }: CardEntry, Look: typeof PrimaryButton = GlassButton) {
    const { run, isBusy } = actions[key]
    const Icon = ICONS[key]
    function handlePress() {
      setMoreOpen(false)
      run()
    }
    return (
      <Look key={key} disabled={isBusy} onClick={handlePress}>
        <Icon size={18} /> {(isBusy && busyLabel) || label}
      </Look>
    )
  }
  async function handleDelete() {
    setMoreOpen(false)
    setDeleting(true)
    if (!(await confirmDeleteManualOrder(order))) return setDeleting(false)
    onDeleted?.(order)
    if (!isGone.current) onClose()
  }

  return (
    <div className="ph-stack ph-grow">
      <FlashLine flash={line.flash} />
      {otherOrders && <p className="ph-hint">{otherOrders}</p>}
      <div className="pw-card-foot">
        {primary ? (
          entryButton(primary, PrimaryButton)
        ) : othersTurn ? (
          <p className="ph-hint">{othersTurn}</p>
        ) : (
          <p data-ink="green">{isDone && 'Замовлення оброблено'}</p>
        )}
        <IconButton label="Ще" onClick={tap(() => setMoreOpen(true))}>
          <Ellipsis size={20} />
        </IconButton>
      </div>
      <Presence>
        {isMoreOpen && (
          <BottomSheet title="Ще" onClose={() => setMoreOpen(false)}>
            <div className="ph-stack pw-more">
              {more.map((entry) => entryButton(entry))}
              {more.length === 0 && !mayDelete && <StateNote>Інших дій для цього замовлення немає</StateNote>}
              {mayDelete && (
                <GlassButton isAccent data-tone="red" disabled={isDeleting} onClick={handleDelete}>
                  <Trash2 size={18} /> {isDeleting ? 'Видаляю…' : 'Видалити замовлення'}
                </GlassButton>
              )}
            </div>
          </BottomSheet>
        )}
      </Presence>
    </div>
  )
}
