/*
 * Draws one attachment of a message by how much of it can be reached. Instagram's go to a view of
 * their own, and one without a usable link becomes a label that cannot be clicked. Videos play in
 * place, and other files are links. A picture is first asked of the server's proxy. If that gives
 * nothing, its own address is used, and a picture that fails to load ends as a link.
 */
import { Image, Paperclip } from 'lucide-react'
import { useEffect, useState } from 'react'
import { dotted } from '@/core/format'
import { safeHref, safePictureSrc } from '@/core/safeLink'
import { type ChatAttachmentRecord, formatFileSize } from './attachments'
import { ChatAttachmentView, ChatPicture } from './ChatAttachmentView'
import { readAttachment } from './chatsData'
import { playAlone } from './playAlone'
import './attachments.css'

interface Props {
  attachment: ChatAttachmentRecord
  /** Where the server hands out this picture to a signed-in reader. */
  proxyUrl?: string
}

export function MessageAttachment({ attachment, proxyUrl }: Props) {
  // Comes before the check of the link, so an Instagram attachment without a `url` still reaches
  // its own view and not the label.
  if (attachment.source === 'instagram') return <ChatAttachmentView attachment={attachment} />
  const url = safeHref(attachment.url)
  if (!url) return <FileElsewhere attachment={attachment} />
  // The key mounts the picture anew when its proxy address changes. `useProxiedPicture` does not
  // go back to "on its way" by itself, and `isBroken` would otherwise pass from the old picture to
  // the new one.
  if (attachment.kind === 'image')
    return <ProxiedChatImage key={proxyUrl} attachment={attachment} proxyUrl={proxyUrl} />
  if (attachment.kind === 'video')
    // biome-ignore lint/a11y/useMediaCaption: what a buyer films comes without captions
    return <video className="chat-video" src={url} controls preload="metadata" onPlay={playAlone} />
  return (
    <a className="chat-file" href={url} target="_blank" rel="noreferrer" download={attachment.name}>
      <Paperclip size={14} />
      <span>{attachment.name || 'файл'}</span>
      <small>{formatFileSize(attachment.size)}</small>
    </a>
  )
}

/** The channel tells of a file, but does not hand it out. */
function FileElsewhere({ attachment: { source, kind, name, size } }: Props) {
  // Other kinds get no word of their own, and without a name the label falls back to "файл". The
  // size goes through `Boolean` because React would print a bare 0.
  const media = kind === 'image' ? 'Фото' : kind === 'video' ? 'Відео' : ''
  return (
    <span
      className="chat-file"
      data-dashed
      title={source === 'rozetka' ? 'Файл доступний у кабінеті Розетки' : undefined}
    >
      <Paperclip size={14} />
      <span>{dotted(media, name) || 'файл'}</span>
      {Boolean(size) && <small>· {formatFileSize(size)}</small>}
    </span>
  )
}

/** A local address of the picture; `undefined` while it is on its way, `null` where the server does not give it. */
export function useProxiedPicture(proxyUrl: string | undefined) {
  // Without a proxy address there is nothing to wait for, so the state starts at null and the
  // fallback is drawn at once.
  const [local, setLocal] = useState<string | null | undefined>(proxyUrl ? undefined : null)
  useEffect(() => {
    if (!proxyUrl) return
    // Bytes that arrive after the cleanup are dropped before an object URL is made of them. One
    // made earlier is revoked by the cleanup, as it would otherwise hold the bytes for as long as
    // the document lives.
    let isWanted = true
    let address: string | null = null
    void readAttachment(proxyUrl).then((bytes) => {
      if (!isWanted) return
      address = bytes && URL.createObjectURL(bytes)
      setLocal(address)
    })
    return () => {
      isWanted = false
      if (address) URL.revokeObjectURL(address)
    }
  }, [proxyUrl])
  return local
}

function ProxiedChatImage({ attachment: { url, name }, proxyUrl }: Props) {
  const local = useProxiedPicture(proxyUrl)
  const [isBroken, setBroken] = useState(false)
  if (local === undefined)
    return (
      <span className="chat-file" data-dashed>
        завантаження фото…
      </span>
    )
  // Only a null `local` leads to the picture's own address. A proxied picture that fails to load
  // sets `isBroken` and goes straight to the link.
  const src = local ?? safePictureSrc(url)
  if (src && !isBroken) return <ChatPicture src={src} name={name} onError={() => setBroken(true)} />
  return (
    <a className="chat-file" data-dashed href={safeHref(url)} target="_blank" rel="noreferrer">
      <Image size={14} />
      <span>{name || 'зображення'}</span>
      <small>· відкрити</small>
    </a>
  )
}
