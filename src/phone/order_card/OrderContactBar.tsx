import { ChevronDown, ChevronUp, MessageCircle, MessageSquare, Phone, Send } from 'lucide-react'
import { useState } from 'react'
import { findOrderThread } from '@/conversations/chatsData'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { copyText } from '@/core/clipboard'
import { UNSEEN_MS } from '@/core/doublePress'
import { useDebounced } from '@/core/useDebounced'
import { useLastKnown } from '@/core/useLastKnown'
import { dialLink } from '@/crm/foundBuyer'
import type { ViberTemplateRecord } from '@/orders/order'
import { reportTextCopied, useOrderTexts } from '@/orders/orderData'
import { GlassButton } from '../controls'
import { haptic } from '../native'
import { currentPermissions } from '../permissions'
import { FlashLine } from '../screen_kit/FlashLine'
import { Caption, tap } from '../screen_kit/pieces'
import { type Flasher, useFlash } from '../screen_kit/useFlash'
import type { CardOrder } from './cardRules'
import { LONG_FLASH_MS, NO_PHONE_TEXT, NOT_COPIED_TEXT, openTelegramChat, openViberChat } from './messengers'
import type { OrderCardProps } from './useOrderCard'

interface Props extends Pick<OrderCardProps, 'onOpenChat'> {
  order: CardOrder
  line: Flasher
}

export function OrderContactBar({ order, line, onOpenChat }: Props) {
  const { phone } = order
  const hasChat = currentPermissions.can('chats') && ['prom', 'rozetka'].includes(order.marketplace)
  const lookup = useWrite()
  const chatLine = useFlash()
  if (!phone && !hasChat) return null

  function openOrderChat() {
    chatLine.show(null)
    const find = () =>
      findOrderThread(order.id).then(
        (thread) => ({ thread }),
        (problem) => void chatLine.fail(errorText(problem), 3_000),
      )
    void lookup.write(find, { onDone: (found) => found && onOpenChat(found.thread, order) })
  }
  const inMessenger = (open: (phone: string) => boolean) => tap(() => open(phone) || line.fail(NO_PHONE_TEXT))

  return (
    <div className="ph-stack">
      <div className="pw-contacts">
        {phone && (
          <a className="ph-glass" href={dialLink(phone)} onClick={() => haptic()}>
            <Phone size={18} /> Дзвінок
          </a>
        )}
        {hasChat && (
          <button type="button" className="ph-glass" disabled={lookup.isBusy} onClick={tap(openOrderChat)}>
            <MessageSquare size={18} /> Чат
          </button>
        )}
        {phone && (
          <>
            <button type="button" className="ph-glass" onClick={inMessenger(openViberChat)}>
              <MessageCircle size={18} /> Viber
            </button>
            <button type="button" className="ph-glass" onClick={inMessenger(openTelegramChat)}>
              <Send size={18} /> Telegram
            </button>
          </>
        )}
      </div>
      <ViberTemplates order={order} line={line} />
      <FlashLine flash={chatLine.flash} />
    </div>
  )
}

function ViberTemplates({ order, line }: Pick<Props, 'order' | 'line'>) {
  const { data, error } = useOrderTexts(order, Boolean(order.phone))
  const hadSome = useLastKnown('viber_texts', data && data.items.length > 0)
  const [isOpen, setOpen] = useState(false)
  const templates = data?.items ?? []
  const [first] = templates
  // They may come unannounced, under a tap that is meant for «Запаковано».
  const isSeen = useDebounced(first !== undefined, UNSEEN_MS)
  if (order.phone && !data && !error && hadSome === 'true')
    return <GlassButton disabled>Шаблони для Viber…</GlassButton>
  if (!first) return null

  async function copyViberTemplate({ id, text }: ViberTemplateRecord) {
    setOpen(false)
    const isCopied = await copyText(text)
    if (isCopied) line.succeed('Текст у буфері, вставте в чат Viber', LONG_FLASH_MS)
    else line.fail(NOT_COPIED_TEXT, LONG_FLASH_MS)
    if (!openViberChat(order.phone)) line.fail(NO_PHONE_TEXT)
    if (isCopied) void reportTextCopied(order, id)
  }

  if (templates.length === 1)
    return (
      <GlassButton disabled={!isSeen} onClick={tap(() => copyViberTemplate(first))}>
        <span className="ph-cut">Шаблон у Viber: {first.label}</span>
      </GlassButton>
    )
  return (
    <>
      <GlassButton disabled={!isSeen} aria-expanded={isOpen} onClick={tap(() => setOpen(!isOpen))}>
        Шаблони для Viber: {templates.length} {isOpen ? <ChevronUp size={15} /> : <ChevronDown size={15} />}
      </GlassButton>
      {isOpen &&
        templates.map((template) => (
          <button key={template.id} type="button" className="ph-row" onClick={tap(() => copyViberTemplate(template))}>
            <Caption title={template.label}>{template.text}</Caption>
          </button>
        ))}
    </>
  )
}
