import { useState } from 'react'
import { beginChat } from '@/conversations/replies'
import { useWrite } from '@/core/api/useWrite'
import type { OrderRecord } from '@/orders/order'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { BottomSheet } from '../BottomSheet'
import { PrimaryButton } from '../controls'
import { currentPermissions } from '../permissions'
import { buyerOf } from '../screen_kit/orderTexts'
import { TextArea, tap } from '../screen_kit/pieces'

interface Props {
  order: Pick<OrderRecord, 'id' | 'client_first_name' | 'client_last_name'>
  onClose: () => void
  onCreated: (threadId: number) => void
}

export function StartChatSheet({ order, onClose, onCreated }: Props) {
  const [text, setText] = useState('')
  const { write, isBusy, error } = useWrite({ staysBusy: true })
  const mayWrite = currentPermissions.act('chat_reply')
  return (
    <BottomSheet
      title="Почати чат"
      subtitle={`${buyerOf(order) || 'Клієнт'} · №${order.id}`}
      onClose={onClose}
      isBusy={isBusy}
    >
      <div className="pw-stack">
        <TextArea
          rows={3}
          placeholder={mayWrite ? 'Перше повідомлення…' : 'Немає права відповідати покупцям'}
          disabled={!mayWrite}
          value={text}
          onChange={setText}
        />
        <ErrorNote error={error} />
        <PrimaryButton
          disabled={!text.trim()}
          isBusy={isBusy}
          busyLabel="Надсилаю…"
          onClick={tap(() => write(() => beginChat(order.id, text.trim()), { onDone: onCreated }))}
        >
          Надіслати
        </PrimaryButton>
      </div>
    </BottomSheet>
  )
}
