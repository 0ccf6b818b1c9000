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

export function TourVideo({ name, label = '' }: { name: string; label?: string }) {
  const { src, poster } = tourVideoSources(name)
  return (
    <div className="site-clip">
      <video
        key={name}
        ref={playWhileVisible}
        src={playableFilm(src)}
        poster={poster}
        // The browser takes the poster away before a slow machine has the first frame.
        style={{ background: `center / cover url(${poster})` }}
        aria-label={label}
        muted
        loop
        playsInline
        preload="metadata"
      />
    </div>
  )
}
