/*
 * Draws one attachment of a chat message as a picture, a video, a sound, a link or a note that it
 * is gone. The first mode is chosen by the attachment's kind and then corrected by the browser: an
 * element that fails to load moves it on, in the end to the note. A press on a picture only sends
 * an event with its address, and the enlarged view is up to whoever listens.
 */
import { ImageOff, Link2, Paperclip } from 'lucide-react'
import { useState } from 'react'
import { sendEvent } from '@/core/events'
import { pickLang } from '@/core/lang'
import { safeHref } from '@/core/safeLink'
import { attachmentLabel, type ChatAttachmentRecord } from './attachments'
import { playAlone } from './playAlone'
import './attachments.css'

/** A press shows it large. */
export const ChatPicture = ({ src, name, onError }: { src: string; name?: string; onError: () => void }) => (
  <button type="button" className="chat-picture" onClick={() => sendEvent('open-lightbox', { url: src, name })}>
    <img
      src={src}
      alt={name || pickLang('Фото', 'Photo')}
      loading="lazy"
      referrerPolicy="no-referrer"
      onError={onError}
    />
  </button>
)

type Mode = 'picture' | 'video' | 'audio' | 'link' | 'gone'
/**
 * A kind that is absent here is shown as a link.
 */
const FIRST_MODES: Record<string, Mode> = { video: 'video', audio: 'audio', image: 'picture', story: 'picture' }
/**
 * These types have their label printed above the media, as stories do. Elsewhere it serves as the
 * picture's name, or as the text of a link that has no name.
 */
const CAPTIONED_TYPES = ['ig_reel', 'reel', 'share', 'ig_post']

/** An attachment from Instagram, whose links last only for a while. */
export function ChatAttachmentView({ attachment }: { attachment: ChatAttachmentRecord }) {
  const { kind, type = '', name } = attachment
  // Everything below uses this result, not attachment.url; when it is empty, the view starts as
  // gone.
  const url = safeHref(attachment.url)
  const label = attachmentLabel(attachment)
  // The starting value counts only on mount, so another attachment needs another key to start
  // over. From here a failing story goes from picture to video to gone, a failing image from
  // picture straight to gone.
  const [mode, setMode] = useState<Mode>(url ? (FIRST_MODES[kind] ?? 'link') : 'gone')
  // A story's link does not say whether it is a picture or a film.
  const handleError = () => setMode(mode === 'picture' && kind === 'story' ? 'video' : 'gone')
  const Sign = kind === 'link' ? Link2 : Paperclip

  // Only one mode holds at a time, so a change of mode swaps the element, and the new one loads
  // the same url afresh. A sound loads nothing before it is played, so an expired one turns into
  // the note only after a press on play. The url test beside the picture narrows the type, as its
  // src must be a string.
  return (
    <div className="chat-media">
      {(kind === 'story' || CAPTIONED_TYPES.includes(type)) && <small>{label}</small>}
      {mode === 'picture' && url && <ChatPicture src={url} name={label} onError={handleError} />}
      {mode === 'video' && (
        // biome-ignore lint/a11y/useMediaCaption: what a buyer films comes without captions
        <video className="chat-video" src={url} controls preload="metadata" onPlay={playAlone} onError={handleError} />
      )}
      {/* biome-ignore lint/a11y/useMediaCaption: a voice message comes without captions */}
      {mode === 'audio' && <audio src={url} controls preload="none" onPlay={playAlone} onError={handleError} />}
      {mode === 'link' && (
        <a className="chat-file" href={url} target="_blank" rel="noreferrer">
          <Sign size={14} />
          <span>{name || label || pickLang('Відкрити', 'Open')}</span>
        </a>
      )}
      {mode === 'gone' && (
        <span
          className="chat-file"
          data-dashed
          title={pickLang(
            'Посилання Instagram на медіа тимчасові — файл уже недоступний',
            'Instagram media links are temporary — this file has expired',
          )}
        >
          <ImageOff size={14} />
          {pickLang('Медіа недоступне', 'Media unavailable')}
        </span>
      )}
    </div>
  )
}
