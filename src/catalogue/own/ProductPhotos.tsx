/*
 * Shows a product's photos as buttons and lets the user add, remove and reorder them. Order
 * carries meaning: the photo in the first place is the main one. The parent holds the list and
 * gets a new one on a change, while picked files go to it untouched for uploading.
 */
import { ImagePlus, X } from 'lucide-react'
import { safePictureSrc } from '@/core/safeLink'
import { FileButton } from '@/ui_kit/FileButton'
import { Picture } from '@/ui_kit/Picture'
import { withMainPhoto } from './productForm'

interface Props {
  images: readonly string[]
  isUploading: boolean
  onChange: (images: string[]) => void
  onFiles: (files: File[]) => void
}

/**
 * A photo is removed by its place, not its address, since one picture may stand twice: removing
 * place 2 of a, b, a leaves a, b. If the first goes, the next one becomes the main photo.
 */
export function ProductPhotos({ images, isUploading, onChange, onFiles }: Props) {
  return (
    <div className="kx-field">
      <div className="kx-buttons">
        {images.map((address, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: one picture may stand twice
          <div key={`${address} ${place}`} className="own-photo">
            <button
              type="button"
              aria-label={`Фото ${place + 1}`}
              aria-pressed={place === 0}
              onClick={() => onChange(withMainPhoto(images, place))}
            >
              <Picture src={safePictureSrc(address)} />
              {place === 0 && <span>Головне</span>}
            </button>
            <button
              type="button"
              aria-label={`Прибрати фото ${place + 1}`}
              onClick={() => onChange(images.filter((_, other) => other !== place))}
            >
              <X size={12} strokeWidth={2.6} />
            </button>
          </div>
        ))}
        <FileButton className="own-photo-add" accept="image/*" disabled={isUploading} onFiles={onFiles}>
          <ImagePlus size={20} strokeWidth={1.6} />
          {isUploading ? '…' : 'Додати'}
        </FileButton>
      </div>
      {images.length > 1 && <span className="kx-hint">Клікни на фото щоб зробити головним</span>}
    </div>
  )
}
