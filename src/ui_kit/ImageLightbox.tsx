import { useState } from 'react'
import { type KordyxEvents, useKordyxEvent } from '@/core/events'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { safePictureSrc } from '@/core/safeLink'

const PictureViewer = loadable(() => import('./PictureViewer'))

/** The one picture viewer: any part of the workspace opens it with the event `open-lightbox`. */
export function ImageLightbox() {
  const [picture, setPicture] = useState<KordyxEvents['open-lightbox'] | null>(null)
  useKordyxEvent('open-lightbox', (detail) => setPicture(detail?.url ? detail : null))
  const src = safePictureSrc(picture?.url)
  return picture && src ? (
    <LazyPart part={PictureViewer} src={src} name={picture.name} onClose={() => setPicture(null)} />
  ) : null
}
