/*
 * Keeps a sign-up button at hand on narrow screens, sliding it in and out as the scroll position
 * changes.
 */
import { type Spring, springTiming } from '@/ui_kit/movement'
import { SignupButton } from '../frame/primitives'
import { useWindowFact } from '../frame/useWindowFact'

/**
 * springTiming turns these spring settings into a CSS duration and easing.
 */
const SLIDE: Spring = { stiffness: 380, damping: 32, mass: 1 }

/** On a phone, between the hero's own button and the footer. */
const isWanted = () =>
  innerWidth <= 768 && scrollY > 650 && scrollY < document.documentElement.scrollHeight - innerHeight - 500

/**
 * `undefined` removes data-shown altogether, whereas `false` would be written out as an attribute.
 * Visibility runs as long as the slide, so the button does not vanish before it has left.
 */
export function StickySignupButton({ onSignup }: { onSignup: () => void }) {
  const isShown = useWindowFact(isWanted)
  const { duration, easing } = springTiming(SLIDE)
  return (
    <div
      className="sticky-signup"
      data-shown={isShown || undefined}
      style={{ transition: `translate ${duration}ms ${easing}, visibility ${duration}ms` }}
    >
      <SignupButton onSignup={onSignup}>Зареєструватися в Kordyx</SignupButton>
    </div>
  )
}
