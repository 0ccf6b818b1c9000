/*
 * Draws a turning ring with an optional caption, and brings the styles the ring needs along with
 * it. The styles are one string, which the component puts into the page's head when it mounts; a
 * flag shared by the whole module keeps that to a single time, however many rings are shown.
 */
import { type CSSProperties, useInsertionEffect } from 'react'

/** The start page draws the ring before any script has run. */
export const BOOT_CSS = `
@keyframes appleSpinRotate { to { transform: rotate(360deg) } }
.apple-spin { display: inline-block; width: var(--sz, 56px); height: var(--sz, 56px); animation: appleSpinRotate 0.95s linear infinite }
.apple-spin svg { display: block; width: 100%; height: 100% }
.apple-spin__track { stroke: currentColor; opacity: 0.14 }
.apple-spin__arc { stroke: currentColor; stroke-linecap: round }`

let hasBootCss = false
/** The ring turns before the kit's style sheet is on the page. */
export function injectBootSpinnerCss() {
  // Without a document the flag stays unset, so a later call in a browser can still add the
  // styles.
  if (hasBootCss || typeof document === 'undefined') return
  hasBootCss = true
  const style = document.createElement('style')
  style.id = 'apple-spin-css'
  style.textContent = BOOT_CSS
  document.head.append(style)
}

/**
 * Circumference of the ring, radius 24: about 150.8. The arc is a dash of a quarter, about 37.7,
 * and the gap after it is a full turn long, so no second dash appears.
 */
const AROUND = 2 * Math.PI * 24

export function BootSpinner({ size = 56, stroke = 3.5, label }: { size?: number; stroke?: number; label?: string }) {
  useInsertionEffect(injectBootSpinnerCss, [])
  return (
    <div
      role="status"
      style={{ display: 'flex', flexDirection: 'column', alignItems: 'center', gap: 14, color: 'var(--text)' }}
    >
      <span className="apple-spin" style={{ '--sz': `${size}px` } as CSSProperties}>
        <svg viewBox="0 0 56 56" fill="none" strokeWidth={stroke} aria-hidden="true">
          <circle className="apple-spin__track" cx="28" cy="28" r="24" />
          <circle
            className="apple-spin__arc"
            cx="28"
            cy="28"
            r="24"
            strokeDasharray={`${AROUND / 4} ${AROUND}`}
            transform="rotate(-90 28 28)"
          />
        </svg>
      </span>
      {label && <span style={{ color: 'var(--text-3)', font: '400 13px Geist, system-ui, sans-serif' }}>{label}</span>}
    </div>
  )
}
