/*
 * Draws two lightboxes: one steps through the photos of a card, the other shows an example picture
 * with its label and description. Neither keeps state. PhotoViewer is given its place and asks the
 * caller for another one through `onPlace`, where null closes it.
 */
import { dotted } from '@/core/format'
import { safePictureSrc } from '@/core/safeLink'
import { LightboxLayer } from '@/ui_kit/PictureViewer'
import type { BuilderPhoto } from '../productCard'

interface Props {
  photos: BuilderPhoto[]
  place: number
  onPlace: (place: number | null) => void
}

export function PhotoViewer({ photos, place, onPlace }: Props) {
  const photo = photos[place]
  // The list can get shorter while the viewer is open; a place past its end draws nothing.
  if (!photo) return null
  const src = safePictureSrc(photo.source)
  // Adding the length keeps the remainder from going negative: of 5 photos, a step back from place
  // 0 gives 4, and a step on from 4 gives 0.
  const step = (by: number) => onPlace((place + by + photos.length) % photos.length)
  const origin = photo.kind === 'generated' ? ['AI', photo.style || 'studio', photo.quality] : ['оригінал з джерела']
  return (
    <LightboxLayer className="ai-viewer" onClose={() => onPlace(null)}>
      <img src={src} alt="" />
      <p>{dotted(`${place + 1} / ${photos.length}`, ...origin)}</p>
      <div className="ai-line">
        <a href={src} download={`image-${place + 1}-${Date.now()}.png`} target="_blank" rel="noopener noreferrer">
          Скачати
        </a>
        <button type="button" onClick={() => step(-1)}>
          Попереднє
        </button>
        <button type="button" onClick={() => step(1)}>
          Наступне
        </button>
        <button type="button" onClick={() => onPlace(null)}>
          Закрити
        </button>
      </div>
    </LightboxLayer>
  )
}

export const ExamplePreview = ({
  src,
  label,
  desc,
  onClose,
}: Record<'src' | 'label' | 'desc', string> & { onClose: () => void }) => (
  <LightboxLayer name={label} className="ai-viewer ai-example" onClose={onClose}>
    <img src={src} alt="" />
    <b>{label} — приклад</b>
    <p>{desc}</p>
  </LightboxLayer>
)
