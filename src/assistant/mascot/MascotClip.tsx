/*
 * Plays a stretch of a video over and over, with buttons for sound and full screen. Playback
 * starts once the metadata is there, since only then can the player seek, and each time update
 * past the end sends it back to the start. The first loading error removes the whole clip.
 */
import { Maximize2, Volume2, VolumeX } from 'lucide-react'
import { useRef, useState } from 'react'
import { playableFilm } from '@/core/film'

const PRESENTATION_CLIP = '/promo/kordyx-presentation.mp4'
export const INTRO_FILM = '/promo/blymash-film-v2.mp4'
export const posterOf = (video: string) => video.replace(/\.mp4$/, '.jpg')

interface Props {
  from: number
  to: number
  source?: string
  poster?: string
}

/** Repeats a stretch of a video. One that can't be played leaves no trace. */
export function MascotClip({ from, to, source = PRESENTATION_CLIP, poster }: Props) {
  const frame = useRef<HTMLDivElement>(null)
  const video = useRef<HTMLVideoElement & { webkitEnterFullscreen?: () => void }>(null)
  // Browsers commonly refuse to start a video with sound unasked, so it begins muted.
  const [isMuted, setMuted] = useState(true)
  const [hasFailed, setFailed] = useState(false)

  // Also closes the loop. A `to` beyond the end of the video would never be reached, and playback
  // would stop there.
  function playFromStart(player: HTMLVideoElement) {
    player.currentTime = from
    // The browser may refuse or interrupt playback; the clip then just stands still.
    player.play().catch(() => {})
  }
  async function handleFullScreen() {
    try {
      // The frame fills the screen rather than the video, so the buttons stay with it.
      await (document.fullscreenElement ? document.exitFullscreen() : frame.current?.requestFullscreen())
    } catch {
      // An iPhone lets only the video itself fill the screen.
      video.current?.webkitEnterFullscreen?.()
    }
  }

  // A failure is never reset, so another source needs a new key to get its chance.
  if (hasFailed) return null
  return (
    <div ref={frame} className="gb-clip">
      <video
        ref={video}
        aria-label="Відео Kordyx"
        src={playableFilm(source)}
        poster={poster}
        preload="metadata"
        playsInline
        muted={isMuted}
        onLoadedMetadata={({ currentTarget }) => playFromStart(currentTarget)}
        onTimeUpdate={({ currentTarget }) => currentTarget.currentTime >= to && playFromStart(currentTarget)}
        onDoubleClick={handleFullScreen}
        onError={() => setFailed(true)}
      />
      <div>
        <button type="button" aria-label="На весь екран" title="На весь екран" onClick={handleFullScreen}>
          <Maximize2 size={13} />
        </button>
        <button
          type="button"
          aria-label={isMuted ? 'Увімкнути звук' : 'Вимкнути звук'}
          onClick={() => setMuted(!isMuted)}
        >
          {isMuted ? <VolumeX size={14} /> : <Volume2 size={14} />}
        </button>
      </div>
    </div>
  )
}
