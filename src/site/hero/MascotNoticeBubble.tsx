/*
 * Shows the mascot with a bubble that moves on to the next notice every 3.2 seconds. All the
 * notices are in the markup at once; the index in state only decides which is current and which
 * comes next, and the attributes pass that on to the styles and to screen readers.
 */
import { useEffect, useState } from 'react'
import { MASCOT_NOTICES } from '../content/landing'
import { Mascot } from '../frame/primitives'

const NOTICE_MS = 3_200

export function MascotNoticeBubble({ isPhone }: { isPhone: boolean }) {
  const [shown, setShown] = useState(0)
  useEffect(() => {
    // The updater form matters: the effect runs once, so a plain `shown` would stay 0 here for
    // good. The remainder leads from the last notice back to the first.
    const timer = setInterval(() => setShown((at) => (at + 1) % MASCOT_NOTICES.length), NOTICE_MS)
    return () => clearInterval(timer)
  }, [])
  return (
    <div className="hero-notice">
      <Mascot frame="point" size={isPhone ? 64 : 84} alt="Блимаш" />
      {/* All lie in one cell: the row is as tall as the longest, and the page below never moves. */}
      <div className="hero-bubbles">
        {MASCOT_NOTICES.map(({ t, d, b }, at) => (
          <div
            key={t}
            className="hero-bubble"
            aria-hidden={at !== shown}
            data-next={at === (shown + 1) % MASCOT_NOTICES.length || undefined}
          >
            <span className="site-eyebrow">Блимаш помітив</span>
            <b>{t}</b>
            <p>{d}</p>
            <span className="hero-bubble-action">{b}</span>
          </div>
        ))}
      </div>
    </div>
  )
}
