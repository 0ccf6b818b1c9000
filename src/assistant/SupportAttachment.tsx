/*
 * Shows the file of one support message in whatever state it is. A message still held locally has
 * nothing stored to look up, so its name or a waiting label is shown. Any other message goes to a
 * component that asks for the file's address by message id, and that address decides between a
 * notice, a download link and a photo for the lightbox.
 */
import { Download, FileText } from 'lucide-react'
import { sendEvent } from '@/core/events'
import { GradientSpinner } from '@/ui_kit/spinners'
import { useAttachmentUrl } from './support/supportData'
import { isLocal, type ShownSupportMessage } from './supportMessage'
import './support/SupportAttachment.css'

/** The file of one message. */
export function SupportAttachment({ msg }: { msg: ShownSupportMessage }) {
  if (!msg.attachment) return null
  const name = msg.attachment.name || 'файл'
  const isPhoto = msg.attachment.kind === 'photo'
  // The lookup hook sits in its own component, so it never runs for a local message. The key gives
  // another id a fresh component.
  if (!isLocal(msg)) return <StoredFile key={msg.id} id={msg.id} name={name} isPhoto={isPhoto} />
  if (msg.state === 'failed') return <span className="support-file">{name}</span>
  return <Awaited text={isPhoto ? 'фото…' : name} />
}

const Awaited = ({ text }: { text: string }) => (
  <span className="support-file">
    <GradientSpinner size={14} /> {text}
  </span>
)

function StoredFile({ id, name, isPhoto }: { id: number; name: string; isPhoto: boolean }) {
  const url = useAttachmentUrl(id, isPhoto)
  if (url === null) return <span className="support-file">⚠ файл недоступний</span>
  if (!isPhoto)
    return (
      <a className="support-file" href={url} download={name} target="_blank" rel="noopener noreferrer">
        <FileText size={15} aria-hidden />
        <span>{name}</span>
        <Download size={13} opacity={0.6} aria-hidden />
      </a>
    )
  // Null was handled above, so here an empty address means a photo still on its way. A document
  // does not wait for it: its link with the name is shown at once.
  if (!url) return <Awaited text="фото…" />
  return (
    <button type="button" className="support-photo" onClick={() => sendEvent('open-lightbox', { url, name })}>
      <img src={url} alt={name} />
    </button>
  )
}
