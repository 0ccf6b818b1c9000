/** How many frames a page must show while its blur fades in; a screen could show eleven. */
const ENOUGH = 6
const FADE_MS = 180
const PLAIN = 'kx-plain'

/**
 * Without a graphics card a blurred page takes several frames' time for each frame, every key press in a dialog
 * included. Where two dialogs in a row have shown that, the page behind them is only dimmed from then on.
 */
export function watchGlass() {
  let slow = 0
  document.addEventListener('animationstart', ({ target, pseudoElement }) => {
    const page = document.documentElement
    const isBlur = pseudoElement === '::after' && target instanceof Element && target.classList.contains('kx-shade')
    if (!isBlur || page.classList.contains(PLAIN)) return
    let frames = 0
    let next = requestAnimationFrame(function count() {
      frames++
      next = requestAnimationFrame(count)
    })
    setTimeout(() => {
      cancelAnimationFrame(next)
      if (document.hidden) return
      slow = frames < ENOUGH ? slow + 1 : 0
      if (slow === 2) page.classList.add(PLAIN)
    }, FADE_MS)
  })
}
