/** Long enough for the next key press of somebody who searches, and for the next turn of a wheel. */
const TYPING_REST = 600
const SCROLLING_REST = 1000
/** A page that moves says so in every frame. */
const TWO_FRAMES = 34

// They outlive a list: each answer to a search is a new one.
let typedAt = Number.NEGATIVE_INFINITY
let scrolled = { at: Number.NEGATIVE_INFINITY, top: 0, speed: 0 }

function hearTyping() {
  typedAt = performance.now()
}
function hearScrolling() {
  const [at, top] = [performance.now(), window.scrollY]
  scrolled = { at, top, speed: Math.abs(top - scrolled.top) / Math.min(at - scrolled.at || 1, TWO_FRAMES) }
}

/** Returns the function that ends it. */
export function watchPace() {
  window.addEventListener('input', hearTyping)
  window.addEventListener('scroll', hearScrolling)
  return () => {
    window.removeEventListener('input', hearTyping)
    window.removeEventListener('scroll', hearScrolling)
  }
}

/** What the user is doing just now; `speed` is in pixels a millisecond. */
export function userPace() {
  const now = performance.now()
  return {
    isTyping: now - typedAt < TYPING_REST,
    isScrolling: now - scrolled.at < SCROLLING_REST,
    speed: now - scrolled.at < 2 * TWO_FRAMES ? scrolled.speed : 0,
  }
}
