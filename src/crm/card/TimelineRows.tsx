import {
  ListChecks,
  MessageCircle,
  PackageCheck,
  PackageX,
  PhoneIncoming,
  PhoneMissed,
  PhoneOutgoing,
  ShoppingBag,
  Truck,
  Undo2,
  Zap,
} from 'lucide-react'
import { useState } from 'react'
import { CallAiSummary } from '@/conversations/CallAiSummary'
import { isAnswered } from '@/conversations/call'
import { RecordingButton, RecordingPlayer, useRecordings } from '@/conversations/recordings'
import { dotted } from '@/core/format'
import { formatShortDateTime } from '@/core/time'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { callTitle, formatCallDuration } from '@/core/vocab/calls'
import { channelLabel } from '@/core/vocab/channels'
import { chatChannelStyle } from '@/core/vocab/chatChannels'
import { PARCEL_OUTCOME_ICONS } from '@/core/vocab/delivery'
import { orderStatusLabel } from '@/core/vocab/orderStatuses'
import type { CallItem, ChatGroup, ChatItem, CustomerTimelineItem, OrderItem, OrderRef } from '../timeline'
import { TimelineRow } from './TimelineRow'

const OUTCOME_ICONS = { received: PackageCheck, refused: PackageX, returned: Undo2 }

interface EventProps {
  item: Exclude<CustomerTimelineItem, ChatItem>
  onOpenOrder: ((ref: OrderRef) => void) | undefined
}

export function EventRow({ item, onOpenOrder }: EventProps) {
  const row = { at: item.at, onClick: onOpenOrder && 'ref' in item ? () => onOpenOrder(item.ref) : undefined }
  switch (item.kind) {
    case 'order':
      return <OrderRow item={item} onClick={row.onClick} />
    case 'call':
      return <CallRow item={item} />
    case 'delivery': {
      const outcome = PARCEL_OUTCOME_ICONS[item.meta.category]
      return (
        <TimelineRow
          {...row}
          icon={outcome ? OUTCOME_ICONS[outcome.icon] : Truck}
          color={outcome?.colour ?? 'var(--text-2)'}
          title={item.title}
          detail={`посилка #${item.ref.order_id}`}
          isTinted
        />
      )
    }
    case 'task': {
      const { done, due_at } = item.meta
      return (
        <TimelineRow at={item.at} icon={ListChecks} color={done ? 'var(--positive)' : '#f59e0b'} title={item.title}>
          <p>{dotted(done ? 'Задачу виконано' : 'Задача відкрита', due_at && `до ${formatShortDateTime(due_at)}`)}</p>
        </TimelineRow>
      )
    }
    case 'viber':
      return (
        <TimelineRow {...row} icon={MessageCircle} color="#7360f2" title={`Viber: скопійовано шаблон «${item.title}»`}>
          <p>Замовлення #{item.ref.order_id}</p>
        </TimelineRow>
      )
    case 'automation':
      return (
        <TimelineRow {...row} icon={Zap} color="rgb(139,92,246)" title={`Автоматизація «${item.title}»`}>
          <p>{dotted(item.text, `#${item.ref.order_id}`)}</p>
        </TimelineRow>
      )
    default:
      return null
  }
}

function OrderRow({ item: { at, ref, meta }, onClick }: { item: OrderItem; onClick?: () => void }) {
  const { money } = useMoneyFormat()
  return (
    <TimelineRow
      at={at}
      icon={ShoppingBag}
      color={meta.canceled ? 'var(--negative)' : 'rgb(var(--lg-accent))'}
      title={`Замовлення #${ref.order_id}`}
      detail={dotted(channelLabel(meta.marketplace), money(meta.price))}
      onClick={onClick}
    >
      <p data-tinted={meta.canceled || undefined}>
        {dotted(meta.status && orderStatusLabel(meta).label, meta.delivery, meta.shop)}
      </p>
    </TimelineRow>
  )
}

function CallRow({ item: { id, at, meta } }: { item: CallItem }) {
  const isTalk = isAnswered(meta)
  // A talk may be recorded though its seconds were not counted.
  const recording = { call: { id, billsec: meta.billsec || Number(isTalk) }, recordings: useRecordings() }
  const isMissed = meta.direction !== 'out' && !isTalk
  return (
    <TimelineRow
      at={at}
      icon={meta.direction === 'out' ? PhoneOutgoing : isMissed ? PhoneMissed : PhoneIncoming}
      color={isMissed ? 'var(--negative)' : '#10b981'}
      title={callTitle(meta)}
      detail={dotted(isTalk && formatCallDuration(meta.billsec), meta.employee)}
      isTinted={isMissed}
      action={<RecordingButton {...recording} />}
    >
      <RecordingPlayer {...recording} />
      <CallAiSummary ai={meta.ai} />
    </TimelineRow>
  )
}

const SHOWN_MESSAGES = 3

export function ChatGroupRow({ group: { messages }, onOpen }: { group: ChatGroup; onOpen?: (thread: number) => void }) {
  const [isExpanded, setExpanded] = useState(false)
  const [{ at, ref, meta }] = messages
  const channel = chatChannelStyle(meta.marketplace)
  const shown = isExpanded ? messages : messages.slice(0, SHOWN_MESSAGES)
  return (
    <TimelineRow
      at={at}
      icon={MessageCircle}
      color={`rgb(${channel.rgb})`}
      title={channel.label}
      detail={messages.length === 1 ? '1 повідомлення' : `${messages.length} повідомл.`}
      onClick={onOpen && (() => onOpen(ref.thread_id))}
    >
      {shown.length < messages.length && (
        <button type="button" className="kx-op-link history-expand" onClick={() => setExpanded(true)}>
          +{messages.length - shown.length} ще
        </button>
      )}
      {shown.toReversed().map((message) => (
        <p key={message.id} className="history-message" data-own={message.meta.direction === 'out' || undefined}>
          <span>{message.text || '(вкладення)'}</span>
        </p>
      ))}
    </TimelineRow>
  )
}
