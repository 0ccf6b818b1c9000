import { useState } from 'react'
import { safePictureSrc } from '@/core/safeLink'
import './Thumb.css'

export function Thumb({ url, size = 36 }: { url?: string | null; size?: number | string }) {
  const src = safePictureSrc(url)
  /** Marketplaces drop pictures: the placeholder is calmer than the browser's torn page. */
  const [gone, setGone] = useState<string>()
  const box = { width: size, height: size }
  // No span: rules for the words beside it would stretch it.
  if (!src || src === gone) return <i className="kx-thumb" style={box} aria-hidden />
  return (
    <img
      className="kx-thumb"
      src={src}
      alt=""
      style={box}
      width={size}
      height={size}
      loading="lazy"
      onError={() => setGone(src)}
    />
  )
}
