/*
 * Scatters partner logos behind the hero and makes them give way to the pointer. The places come
 * from one of two lists, for phones or for wide windows, and each logo floats with its own timing.
 * The movement goes around React: a listener writes CSS variables straight to the elements, and
 * the styles do the rest. Only a picture that fails to load changes state.
 */
import { useState } from 'react'
import { prefersStillness, type Spring, springTiming } from '@/ui_kit/movement'
import { partnerLogo } from '../content/logos'
import { FLOATING_LOGOS_PHONE, FLOATING_LOGOS_WIDE, type LogoPlace, shyOffset } from './logoPlaces'

/**
 * A physical spring with these numbers has a damping ratio of 20 / (2 × √300) ≈ 0.58. Below 1 it
 * overshoots a little before it settles.
 */
const SHY_SPRING: Spring = { stiffness: 300, damping: 20, mass: 1 }

/** Moves what stands in each place, never the place: so its centre can be measured, and nothing is drawn anew. */
function shyFromPointer(layer: HTMLDivElement) {
  // Nothing is attached for those who prefer stillness, so there is nothing to clean up either.
  if (prefersStillness()) return
  const { duration, easing } = springTiming(SHY_SPRING)
  layer.style.setProperty('--shy', `${duration}ms ${easing}`)
  // The logos and the hero's content are siblings, so a pointer over the text or the buttons sends
  // no events through the layer. The common parent receives them all by bubbling.
  const hero = layer.parentElement
  function handleMove({ clientX, clientY }: PointerEvent) {
    const places = [...layer.querySelectorAll<HTMLElement>('.hero-logo')]
    // All the boxes are measured before any style is written. Mixing the two could force the
    // browser to work out the layout again for each logo.
    const boxes = places.map((place) => place.getBoundingClientRect())
    boxes.forEach(({ x, y, width, height }, at) => {
      const [right, down] = shyOffset(x + width / 2 - clientX, y + height / 2 - clientY)
      places[at]?.style.setProperty('--away', `${right}px ${down}px`)
    })
  }
  hero?.addEventListener('pointermove', handleMove, { passive: true })
  // React runs this as the ref's cleanup when the layer goes. The ref function lives at module
  // level, so its identity is stable and a new render does not attach the listener twice.
  return () => hero?.removeEventListener('pointermove', handleMove)
}

function FloatingLogo({ place: { domain, at }, index }: { place: LogoPlace; index: number }) {
  const [isMissing, setMissing] = useState(false)
  return (
    <div className="hero-logo" style={{ ...at, animationDelay: `${index * 0.06}s` }}>
      <span style={{ animationDuration: `${6 + (index % 4)}s` }}>
        {isMissing ? (
          domain
            .replace(/^www\./, '')
            .charAt(0)
            .toUpperCase()
        ) : (
          <img src={partnerLogo(domain, 128)} alt="" loading="lazy" onError={() => setMissing(true)} />
        )}
      </span>
    </div>
  )
}

export function FloatingLogos({ isPhone }: { isPhone: boolean }) {
  return (
    <div ref={shyFromPointer} className="hero-logos" aria-hidden>
      {(isPhone ? FLOATING_LOGOS_PHONE : FLOATING_LOGOS_WIDE).map((place, index) => (
        <FloatingLogo key={place.domain} place={place} index={index} />
      ))}
    </div>
  )
}
