import { Play } from 'lucide-react'
import { type RefObject, useEffect } from 'react'
import { playableFilm } from '@/core/film'
import { HERO_VIDEO_POSTER, HERO_VIDEO_SRC } from '../content/films'

/** With what older Safari and the iPhone have in place of the standard. */
type Film = HTMLVideoElement & { webkitRequestFullscreen?: () => void; webkitEnterFullscreen?: () => void }
const page: Document & { webkitFullscreenElement?: Element | null } = document

export function playFilm(film: Film | null) {
  // A film that did not load would fill the screen with a broken player.
  if (!film || film.error) return
  film.muted = false
  film.controls = true
  film.currentTime = 0
  film.play().catch(() => {})
  if (film.requestFullscreen) film.requestFullscreen().catch(() => {})
  else (film.webkitRequestFullscreen ?? film.webkitEnterFullscreen)?.call(film)
}

export function HeroVideo({ film }: { film: RefObject<HTMLVideoElement | null> }) {
  useEffect(() => {
    const video = film.current
    if (!video) return
    const rest = () => {
      if (page.fullscreenElement || page.webkitFullscreenElement) return
      video.pause()
      video.controls = false
    }
    const end = new AbortController()
    for (const name of ['fullscreenchange', 'webkitfullscreenchange'])
      page.addEventListener(name, rest, { signal: end.signal })
    video.addEventListener('webkitendfullscreen', rest, { signal: end.signal })
    return () => end.abort()
  }, [film])
  return (
    <div className="site-clip hero-film">
      {/* biome-ignore lint/a11y/useMediaCaption: the captions are part of the film's picture */}
      <video
        ref={film}
        className="kx-hero-video"
        src={playableFilm(HERO_VIDEO_SRC)}
        poster={HERO_VIDEO_POSTER}
        preload="metadata"
        playsInline
      />
      {/* Beside the video, not around it: a press on the player's own controls must not start it over. */}
      <button type="button" aria-label="Дивитись відео про Kordyx" onClick={() => playFilm(film.current)}>
        <span className="hero-film-play">
          <Play size={24} fill="currentColor" />
        </span>
        <span className="hero-film-caption">Блимаш і Kordyx · 1:40</span>
      </button>
    </div>
  )
}
