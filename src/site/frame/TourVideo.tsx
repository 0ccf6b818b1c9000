import type { ComponentProps } from 'react'
import { playableFilm } from '@/core/film'
import { tourVideoSources } from '../content/films'

const VISIBLE_SHARE = 0.35

function playWhileVisible(video: HTMLVideoElement) {
  if (typeof IntersectionObserver === 'undefined') return
  const observer = new IntersectionObserver(
    (changes) => {
      // A clip that may not or cannot play leaves its poster.
      if ((changes.at(-1)?.intersectionRatio ?? 0) >= VISIBLE_SHARE) video.play().catch(() => {})
      else video.pause()
    },
    { threshold: VISIBLE_SHARE },
  )
  observer.observe(video)
  return () => observer.disconnect()
}

/** Where several stand side by side: the poster tells the point, and the film follows whoever points at it. */
const PLAYED_ON_POINTING: ComponentProps<'video'> = {
  preload: 'none',
  onPointerEnter: ({ currentTarget }) => void currentTarget.play().catch(() => {}),
  // Brings the poster back.
  onPointerLeave: ({ currentTarget }) => currentTarget.load(),
}
const PLAYED_IN_SIGHT: ComponentProps<'video'> = { preload: 'metadata', ref: playWhileVisible }

interface Props {
  name: string
  label?: string
  isOneOfMany?: boolean
}
export function TourVideo({ name, label = '', isOneOfMany = false }: Props) {
  const { src, poster } = tourVideoSources(name)
  return (
    <div className="site-clip">
      <video
        key={name}
        src={playableFilm(src)}
        poster={poster}
        // The browser takes the poster away before a slow machine has the first frame.
        style={{ background: `center / cover url(${poster})` }}
        aria-label={label}
        muted
        loop
        playsInline
        {...(isOneOfMany ? PLAYED_ON_POINTING : PLAYED_IN_SIGHT)}
      />
    </div>
  )
}
