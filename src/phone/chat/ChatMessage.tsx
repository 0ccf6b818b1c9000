import { authorOf, brToNewline, type ChatMessageRecord } from '@/conversations/chat'
import { attachmentAddress } from '@/conversations/chatsData'
import { MessageAttachment, useProxiedPicture } from '@/conversations/MessageAttachment'
import { ReactionLine } from '@/conversations/ReactionLine'
import { Bubble } from '@/ui_kit/Bubble'
import { formatChatTime } from '../format'
import { currentPermissions } from '../permissions'
import { tap } from '../screen_kit/pieces'

interface Props {
  threadId: number
  buyer: string | null | undefined
  message: ChatMessageRecord & { created_at?: string }
  onEdit: (message: ChatMessageRecord) => void
}

export function ChatMessage({ threadId, buyer, message, onEdit }: Props) {
  const isOwn = message.direction === 'out'
  return (
    <div className="pw-message" data-own={isOwn || undefined}>
      <Bubble
        author={authorOf(message, buyer)}
        isOwn={isOwn}
        isMuted={message.is_deleted}
        text={brToNewline(message.text)}
      >
        {message.attachments?.map((attachment, idx) => {
          const address = attachmentAddress(threadId, message.id, idx)
          const isPhoto = attachment.source !== 'instagram' && attachment.kind === 'image' && attachment.url
          return isPhoto ? (
            <ChatPhotoView key={address} address={address} name={attachment.name} />
          ) : (
            <MessageAttachment key={address} attachment={attachment} />
          )
        })}
        <ReactionLine reaction={message.reaction} isOwn={isOwn} />
      </Bubble>
      <small>
        {message.editable && currentPermissions.act('chat_reply') && (
          <button type="button" onClick={tap(() => onEdit(message))}>
            Змінити
          </button>
        )}
        {message.edited && <span>змінено</span>}
        {formatChatTime(message.sent_at ?? message.created_at)}
      </small>
    </div>
  )
}

function ChatPhotoView({ address, name = '' }: { address: string; name?: string }) {
  const local = useProxiedPicture(address)
  if (local) return <img src={local} alt={name} />
  return <small>{local === null ? '⚠ фото недоступне' : 'завантаження фото…'}</small>
}
