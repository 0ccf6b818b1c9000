import { safePictureSrc } from '@/core/safeLink'

export function Thumb({ url, size = 36 }: { url?: string | null; size?: number }) {
  const src = safePictureSrc(url)
  const box = { width: size, height: size }
  if (!src) return <span className="kx-thumb" style={box} aria-hidden />
  return (
    <img
      className="kx-thumb"
      src={src}
      alt=""
      style={box}
      width={size}
      height={size}
      loading="lazy"
      // A picture that is gone leaves the placeholder, not the browser's torn page.
      onError={({ currentTarget }) => currentTarget.removeAttribute('src')}
    />
  )
}
