import { Eye, EyeOff, Image, Reply, Send, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useWrite, writeGuard } from '@/core/api/useWrite'
import { dropKept } from '@/core/kept'
import { pickLang } from '@/core/lang'
import { canDo } from '@/core/rights'
import { safeHref, safePictureSrc } from '@/core/safeLink'
import { formatChatDate } from '../chat'
import { statusText } from '../chatsData'
import type { InstagramCommentRecord } from '../instagram'
import { deleteComment, hideComment, replyInDirect, replyToComment, rereadComments } from '../instagramData'
import { IgActionButton } from './IgActionButton'
import { IgCommentReplyBox } from './IgCommentReplyBox'

type Mode = 'public' | 'direct' | 'delete'
type OfComment = { comment: InstagramCommentRecord }

const BADGES: [text: string, tone: string, isShown: (comment: InstagramCommentRecord) => unknown][] = [
  [pickLang('Новий', 'New'), 'pink', ({ is_read }) => !is_read],
  [pickLang('Прямий ефір', 'Live'), 'grey', ({ media_type }) => media_type === 'LIVE'],
  [pickLang('Приховано', 'Hidden'), 'red', ({ hidden }) => hidden],
  [pickLang('Є відповідь', 'Replied'), 'green', ({ replied_at }) => replied_at],
  [pickLang('Написали в Direct', 'Messaged in Direct'), 'green', ({ private_reply_at }) => private_reply_at],
]

function directTitle({ can_private_reply, private_reply_deadline, private_reply_reason }: InstagramCommentRecord) {
  if (!can_private_reply) return private_reply_reason ?? undefined
  const deadline = formatChatDate(private_reply_deadline)
  return deadline ? pickLang(`Можна до ${deadline}`, `Available until ${deadline}`) : undefined
}

const guard = writeGuard()

interface Props extends OfComment {
  showShop: boolean
  onOpenThread: (threadId: number) => void
}

export function InstagramCommentRow({ comment, showShop, onOpenThread }: Props) {
  const { id, hidden, private_thread_id: directThread } = comment
  const [mode, setMode] = useState<Mode | null>(null)
  const { write, isBusy, error } = useWrite({ otherwise: statusText, guard })
  const isLocked = isBusy || !canDo('chat_reply')
  const toggle = (asked: Mode) => setMode(mode === asked ? null : asked)

  const dropReply = () => dropKept(`comment-reply:${id}:${mode}`)
  function closeReply() {
    dropReply()
    setMode(null)
  }
  async function reply(text: string) {
    const thread =
      mode === 'public' ? void (await replyToComment(comment, text)) : (await replyInDirect(id, text)).thread_id
    // Whoever has left meanwhile must not find it there, to be sent again.
    dropReply()
    return thread
  }
  const handleSend = (text: string) =>
    write(() => reply(text), {
      key: `${mode}:${id}`,
      reread: rereadComments,
      onDone(thread) {
        if (thread) onOpenThread(thread)
        closeReply()
      },
    })

  return (
    <article className="ig-comment" data-hidden={hidden || undefined}>
      <IgCommentThumb comment={comment} />
      <div>
        <CommentText comment={comment} showShop={showShop} />
        {mode === 'delete' ? (
          <div className="ig-notice" data-tone="closed">
            <span>
              {pickLang('Видалити коментар в Instagram назавжди?', 'Delete this comment on Instagram permanently?')}
            </span>
            <IgActionButton autoFocus disabled={isBusy} onClick={() => setMode(null)}>
              {pickLang('Скасувати', 'Cancel')}
            </IgActionButton>
            <IgActionButton
              solid
              tone="red"
              disabled={isBusy}
              onClick={() => write(() => deleteComment(id), { key: `delete:${id}`, onDone: () => setMode(null) })}
            >
              {isBusy ? pickLang('Видаляю…', 'Deleting…') : pickLang('Так, видалити', 'Yes, delete')}
            </IgActionButton>
          </div>
        ) : (
          <div className="ig-comment-actions">
            <IgActionButton
              icon={Reply}
              aria-expanded={mode === 'public'}
              disabled={isLocked}
              onClick={() => toggle('public')}
            >
              {pickLang('Відповісти', 'Reply')}
            </IgActionButton>
            {directThread ? (
              <IgActionButton icon={Send} tone="pink" onClick={() => onOpenThread(directThread)}>
                {pickLang('Відкрити Direct', 'Open Direct')}
              </IgActionButton>
            ) : (
              <IgActionButton
                icon={Send}
                tone="pink"
                title={directTitle(comment)}
                aria-expanded={mode === 'direct'}
                disabled={isLocked || !comment.can_private_reply}
                onClick={() => toggle('direct')}
              >
                {pickLang('Відповісти в Direct', 'Reply in Direct')}
              </IgActionButton>
            )}
            <IgActionButton
              icon={hidden ? Eye : EyeOff}
              disabled={isLocked}
              onClick={() => write(() => hideComment(id, !hidden), { key: `hide:${id}` })}
            >
              {hidden ? pickLang('Показати', 'Unhide') : pickLang('Приховати', 'Hide')}
            </IgActionButton>
            <IgActionButton icon={Trash2} tone="red" disabled={isLocked} onClick={() => setMode('delete')}>
              {pickLang('Видалити', 'Delete')}
            </IgActionButton>
          </div>
        )}
        {(mode === 'public' || mode === 'direct') && (
          <IgCommentReplyBox
            key={mode}
            commentId={id}
            mode={mode}
            busy={isBusy}
            onSend={handleSend}
            onCancel={closeReply}
          />
        )}
        {error && <p role="alert">{error}</p>}
      </div>
    </article>
  )
}

const CommentText = ({ comment, showShop }: Omit<Props, 'onOpenThread'>) => (
  <>
    <header>
      <b>@{comment.author_username || 'instagram'}</b>
      <time>{formatChatDate(comment.commented_at)}</time>
      {showShop && comment.shop_name && <span>· {comment.shop_name}</span>}
      {BADGES.filter(([, , isShown]) => isShown(comment)).map(([text, tone]) => (
        <span key={text} className="ig-badge" data-tone={tone}>
          {text}
        </span>
      ))}
    </header>
    {comment.media_caption && <p className="ig-comment-caption">{comment.media_caption}</p>}
    <p className="ig-comment-text">{comment.text}</p>
    {comment.reply_text && (
      <p className="ig-comment-reply">
        {pickLang('Ваша відповідь: ', 'Your reply: ')}
        {comment.reply_text}
      </p>
    )}
  </>
)

function IgCommentThumb({ comment }: OfComment) {
  const [isBroken, setBroken] = useState(false)
  const src = isBroken ? undefined : safePictureSrc(comment.media_thumb)
  const href = safeHref(comment.media_permalink)
  const picture = src ? (
    <img src={src} alt="" loading="lazy" referrerPolicy="no-referrer" onError={() => setBroken(true)} />
  ) : (
    <Image size={20} />
  )
  if (!href) return <span className="ig-thumb">{picture}</span>
  const title = pickLang('Відкрити допис в Instagram', 'Open post on Instagram')
  return (
    <a className="ig-thumb" href={href} target="_blank" rel="noreferrer" title={title} aria-label={title}>
      {picture}
    </a>
  )
}
