import { MODAL_SPRING, move, springTiming } from './movement'

interface DragRules {
  towards?: 'down' | 'right'
  /** The only part that it can be taken by; by default, all of it. */
  handle?: HTMLElement
  /** The share of the finger's way that the sheet follows. */
  give?: number
  /** In pixels, and in pixels a second. */
  closingTravel?: number
  closingSpeed?: number
}

/** What scrolls under the finger keeps the gesture until it has reached its top. */
function isScrolled(from: EventTarget | null, sheet: HTMLElement): boolean {
  for (let one = from instanceof Element ? from : null; one; one = one.parentElement) {
    if (one.scrollTop > 0) return true
    if (one === sheet) return false
  }
  return false
}

/** Lets a sheet be pulled away with a finger: far or fast enough closes it, else it springs back. */
export function dragToClose(sheet: HTMLElement, close: () => void, rules: DragRules = {}): () => void {
  const { towards = 'down', handle = sheet, give = 0.4, closingTravel = 120, closingSpeed = 600 } = rules
  const moveBy = towards === 'right' ? 'translateX' : 'translateY'
  /** Across the pull and along it. */
  const pointOf = ({ clientX: x, clientY: y }: { clientX: number; clientY: number }): [number, number] =>
    towards === 'right' ? [y, x] : [x, y]
  let start: { x: number; y: number } | null = null
  let isDragging = false
  let last = { y: 0, time: 0, speed: 0 }

  function begin(event: { target: EventTarget | null }, x: number, y: number) {
    const target = event.target instanceof Element ? event.target : null
    if (target?.closest('input, textarea, select, [contenteditable="true"], [data-no-drag]')) return
    start = isScrolled(target, sheet) ? null : { x, y }
    isDragging = false
    last = { y, time: performance.now(), speed: 0 }
  }
  function follow(event: Event, x: number, y: number) {
    if (!start) return
    const travel = y - start.y
    if (!isDragging) {
      if (Math.hypot(travel, x - start.x) < 6) return
      isDragging = travel > Math.abs(x - start.x)
      if (!isDragging) {
        start = null
        return
      }
    }
    if (event.cancelable) event.preventDefault()
    const time = performance.now()
    if (time > last.time) last = { y, time, speed: ((y - last.y) / (time - last.time)) * 1000 }
    sheet.style.transform = `${moveBy}(${Math.max(0, travel * give)}px)`
  }
  function release() {
    if (!start || !isDragging) {
      start = null
      return
    }
    const travel = last.y - start.y
    const speed = performance.now() - last.time < 80 ? last.speed : 0
    start = null
    isDragging = false
    if (travel <= closingTravel && speed <= closingSpeed) {
      springBack()
      return
    }
    close()
    // Its owner may ask about unsaved text and stay; a sheet that leaves is inert by then.
    requestAnimationFrame(() => !sheet.closest('[inert]') && springBack())
  }
  function springBack() {
    const from = sheet.style.transform
    sheet.style.transform = ''
    move(sheet, [{ transform: from }, { transform: 'none' }], springTiming(MODAL_SPRING))
  }

  const listeners = new AbortController()
  const { signal } = listeners
  const touch = (event: TouchEvent) => event.touches[0] ?? { clientX: 0, clientY: 0 }
  handle.addEventListener('touchstart', (event) => begin(event, ...pointOf(touch(event))), {
    signal,
    passive: true,
  })
  handle.addEventListener('touchmove', (event) => follow(event, ...pointOf(touch(event))), {
    signal,
    passive: false,
  })
  handle.addEventListener('touchend', release, { signal })
  handle.addEventListener('touchcancel', release, { signal })
  handle.addEventListener('pointerdown', (event) => event.pointerType === 'mouse' && begin(event, ...pointOf(event)), {
    signal,
  })
  window.addEventListener('pointermove', (event) => event.pointerType === 'mouse' && follow(event, ...pointOf(event)), {
    signal,
  })
  window.addEventListener('pointerup', (event) => event.pointerType === 'mouse' && release(), { signal })
  return () => listeners.abort()
}
