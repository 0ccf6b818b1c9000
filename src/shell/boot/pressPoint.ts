/** The kit lights a button where it is pressed. */
export function markPressPoint() {
  document.addEventListener(
    'pointerdown',
    ({ target, clientX, clientY }) => {
      const button = target instanceof Element ? target.closest<HTMLElement>('.lg-btn') : null
      if (!button) return
      const { left, top } = button.getBoundingClientRect()
      // The page may be drawn smaller than it is laid out.
      const zoom = button.currentCSSZoom ?? 1
      button.style.setProperty('--px', `${(clientX - left) / zoom}px`)
      button.style.setProperty('--py', `${(clientY - top) / zoom}px`)
    },
    { passive: true },
  )
}
