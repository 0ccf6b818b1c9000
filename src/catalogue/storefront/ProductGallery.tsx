import { ChevronLeft, ChevronRight, Heart } from 'lucide-react'
import { useState } from 'react'
import { safePictureSrc } from '@/core/safeLink'
import { readText, removeKey, writeText } from '@/core/storage'
import { Thumb } from '@/ui_kit/Thumb'
import type { StorefrontItem } from '../storefront'

export function ProductGallery({ product, isSoldOut }: { product: StorefrontItem; isSoldOut: boolean }) {
  const given = product.images?.length ? product.images : [product.image_url]
  const pictures = given.flatMap((address) => safePictureSrc(address) ?? [])
  const [wanted, setWanted] = useState(0)
  const shown = wanted < pictures.length ? wanted : 0
  const step = (by: number) => setWanted((shown + by + pictures.length) % pictures.length)

  return (
    <div className="sf-gallery">
      <Thumb url={pictures[shown]} size="100%" />
      {isSoldOut && <span className="sf-sold-out">Немає в наявності</span>}
      <WishButton productId={product.id} />
      {pictures.length > 1 && (
        <>
          <button type="button" className="sf-round sf-previous" aria-label="Попереднє фото" onClick={() => step(-1)}>
            <ChevronLeft size={17} />
          </button>
          <button type="button" className="sf-round sf-next" aria-label="Наступне фото" onClick={() => step(1)}>
            <ChevronRight size={17} />
          </button>
          <div className="sf-dots">
            {pictures.map((_, place) => (
              <button
                // biome-ignore lint/suspicious/noArrayIndexKey: a dot stands for a place, and one picture may come twice
                key={place}
                type="button"
                aria-label={`Фото ${place + 1}`}
                aria-current={place === shown}
                onClick={() => setWanted(place)}
              />
            ))}
          </div>
        </>
      )}
    </div>
  )
}

function WishButton({ productId }: { productId: number }) {
  const key = `kx_sf_wish_${productId}` as const
  const [isWished, setWished] = useState(() => readText(key) === '1')
  function handleClick() {
    if (isWished) removeKey(key)
    else writeText(key, '1')
    setWished(!isWished)
  }
  return (
    <button
      type="button"
      className="sf-round sf-wish"
      aria-label="Обране"
      aria-pressed={isWished}
      onClick={handleClick}
    >
      <Heart size={16} />
    </button>
  )
}
