/*
 * Draws a creative as a video, a picture or, when there is none, an icon. CreativeName puts the
 * small form beside the number and title, and copes with a missing creative in the same way.
 */
import { ImageIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { safeHref } from '@/core/safeLink'
import { Picture } from '@/ui_kit/Picture'
import { type CreativeRecord, creativeNumber } from '../creative'
import { Figure } from '../hub/parts'

export function CreativeMedia({ creative }: { creative?: CreativeRecord }) {
  if (!creative) return <ImageIcon size={18} />
  const { kind, url, thumb_url } = creative
  // The fragment #t=0.1 points the browser at an early frame, which gives a film without a poster
  // something to show.
  if (kind === 'video')
    return <video src={safeHref(`${url}#t=0.1`)} poster={safeHref(thumb_url)} preload="metadata" muted playsInline />
  // Without a thumbnail the full picture is shown.
  return <Picture src={safeHref(thumb_url || url)} />
}

const CreativeThumb = ({ creative }: { creative?: CreativeRecord }) => (
  <span className="ah-thumb" data-kind={creative?.kind}>
    <CreativeMedia creative={creative} />
  </span>
)

export const CreativeName = ({ creative, note }: { creative?: CreativeRecord; note: ReactNode }) => (
  <div className="ah-named">
    <CreativeThumb creative={creative} />
    <Figure note={note}>
      <span data-ink="accent">{creativeNumber(creative)}</span> {creative?.title}
    </Figure>
  </div>
)
