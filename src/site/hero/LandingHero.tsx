/*
 * Puts together the first screen: floating logos, the promise, the mascot's notices, the two
 * actions and the film. It owns the ref to the film, which `HeroVideo` attaches to its element, so
 * that the second button here can start the same player.
 */
import { Play } from 'lucide-react'
import { useRef, useState } from 'react'
import { SignupButton } from '../frame/primitives'
import { useWindowFact } from '../frame/useWindowFact'
import { FloatingLogos } from './FloatingLogos'
import { HERO_SIGNUP_LABEL, HeroPromise } from './HeroPromise'
import { HeroVideo, playFilm } from './HeroVideo'
import { MascotNoticeBubble } from './MascotNoticeBubble'
import './hero.css'

/**
 * An element hidden with `display: none` has no client rects, so the answer is false both when the
 * preview is hidden and when it is absent.
 */
const isPreviewShown = () => Boolean(document.querySelector('.site-preview')?.getClientRects().length)

export function LandingHero({ onSignup }: { onSignup: () => void }) {
  // The function itself is passed, so the page is asked once, at the first render. The answer then
  // holds even if the preview disappears later; asking again could restart the entrance of what is
  // already visible.
  const [isShown] = useState(isPreviewShown)
  // 768 still counts as a phone, 769 does not.
  const isPhone = useWindowFact(() => innerWidth <= 768)
  const film = useRef<HTMLVideoElement>(null)
  return (
    <section className="hero">
      <div className="hero-backdrop" />
      <FloatingLogos isPhone={isPhone} />
      <div className="hero-content">
        <HeroPromise isShown={isShown} />
        <MascotNoticeBubble isPhone={isPhone} />
        <div className="hero-actions" data-shown={isShown || undefined}>
          <SignupButton onSignup={onSignup}>{HERO_SIGNUP_LABEL}</SignupButton>
          <button type="button" className="site-button hero-second" data-quiet onClick={() => playFilm(film.current)}>
            <Play size={15} fill="currentColor" />
            Як працює Блимаш (1,5 хв)
          </button>
        </div>
        <HeroVideo film={film} />
      </div>
    </section>
  )
}
