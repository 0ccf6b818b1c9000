import { FINGER_PX, notePress, UNSEEN_MS, wasLastPressIn } from '@/core/doublePress'

/**
 * The glass lens that lies over a row or a grid of choices.
 * It writes styles on animation frames and never asks React to render: a drag stays at full frame rate
 * however heavy the screen around it is.
 */
export interface LensCell {
  /** Centre and size, in the bar's own unscaled pixels. */
  x: number
  y: number
  w: number
  h: number
}
export interface LensLayout {
  cells: LensCell[]
  /** The box in which the copies of the choices are laid out, so that they cover the real ones. */
  copy: { w: number; h: number; padX: number; padY: number }
  /** Corner of the row of real choices inside the bar. */
  row: { x: number; y: number }
}
export interface LensShape {
  stiffness: number
  damping: number
  /** Added to the width and taken from the height of the choice under the lens. */
  wider: number
  lower: number
  magnify: number
  /** How fast the lens takes the size of another choice; absent: at once. */
  sizeRate?: number
  stretch: (vx: number, vy: number, isCalm: boolean) => [number, number]
  /** Whether a press at this distance takes hold of the lens. */
  isGrabbed: (distance: number, layout: LensLayout) => boolean
  /** The lens comes to the finger at the press, not only once it moves. */
  isPulled: boolean
  measure: () => LensLayout | null
  cellAt: (layout: LensLayout, x: number, y: number) => number
  sizeAt: (layout: LensLayout, x: number, y: number) => { w: number; h: number }
  hold: (layout: LensLayout, x: number, y: number) => [number, number]
}
export interface LensCalls {
  onSelect: (index: number) => void
  onPressStart?: () => void
  onHoverIndex?: (index: number) => void
  onPressEnd?: () => void
}
export interface Lens {
  setActive: (index: number) => void
  remove: () => void
}

const SETTLE_AFTER = 180
const RETURN_AFTER = 260
const FULL_SPEED = 1600

const calm = window.matchMedia('(prefers-reduced-motion: reduce)')
export const speedShare = (speed: number) => Math.min(1, Math.abs(speed) / FULL_SPEED)
const clamp = (value: number, low: number, high: number) => Math.max(low, Math.min(high, value))

/** How much the bar is drawn larger or smaller than it is laid out (page zoom, an opening dialog). */
export function drawnScale(element: HTMLElement) {
  const scale = element.offsetWidth ? element.getBoundingClientRect().width / element.offsetWidth : 1
  return Math.abs(scale - 1) < 0.005 || !scale ? 1 : scale
}

export function createLens(
  bar: HTMLElement,
  row: HTMLElement,
  watched: Element[],
  shape: LensShape,
  calls: () => LensCalls,
  firstActive: number,
): Lens {
  const lens = bar.querySelector<HTMLElement>(':scope > .gtb-lens')
  const part = (name: string) => lens?.querySelector<HTMLElement>(`:scope > .${name}`)
  const [magnified, red, blue, rim, shine] = ['gtb-m', 'gtb-r', 'gtb-b', 'gtb-rim', 'gtb-spec'].map(part)
  if (!lens || !magnified || !red || !blue || !rim || !shine) throw new Error('The bar has no lens')

  let layout: LensLayout | null = null
  let active = firstActive
  let x = 0
  let y = 0
  let w = 0
  let h = 0
  let vx = 0
  let vy = 0
  let targetX = 0
  let targetY = 0
  let swell = 0
  let swellSpeed = 0
  let swellGoal = 0
  let seen = 0
  let seenGoal = 0
  let isDragged = false
  let isHeld = false
  let pressedBy: number | null = null
  let hovered = -1
  // From the finger to the drawn lens: it is taken up in a few frames, so a lens grabbed at its edge does not hop.
  let slipX = 0
  let slipY = 0
  let lastFrame = 0
  let lastSample = 0
  let settleAt = 0
  let frame = 0
  let returnTimer = 0
  let last = { choice: -1, at: 0 }
  /** Taken at the press: asked for at every move, the browser would lay the page out each time. */
  let origin = { x: 0, y: 0, scale: 1 }
  let isRemoved = false

  function start() {
    if (frame || isRemoved) return
    lastFrame = performance.now()
    frame = requestAnimationFrame(step)
  }

  function step(now: number) {
    frame = 0
    if (!layout) return
    const dt = clamp((now - lastFrame) / 1000, 0, 0.032)
    lastFrame = now
    if (isDragged) {
      // A finger that stands still sends nothing: without this the lens would stay stretched under it.
      if (now - lastSample > 48) {
        vx *= 1 - Math.min(1, 14 * dt)
        vy *= 1 - Math.min(1, 14 * dt)
      }
      slipX *= 1 - Math.min(1, 18 * dt)
      slipY *= 1 - Math.min(1, 18 * dt)
    } else {
      vx += (shape.stiffness * (targetX - x) - shape.damping * vx) * dt
      vy += (shape.stiffness * (targetY - y) - shape.damping * vy) * dt
      x += vx * dt
      y += vy * dt
      if (Math.hypot(targetX - x, targetY - y) < 0.4 && Math.hypot(vx, vy) < 6 && now > settleAt) {
        x = targetX
        y = targetY
        vx = vy = 0
        swellGoal = 0
      }
    }
    const [stiffness, damping] = swellGoal ? [520, 26] : [260, 30]
    swellSpeed += (stiffness * (swellGoal - swell) - damping * swellSpeed) * dt
    swell = Math.max(0, swell + swellSpeed * dt)
    if (!swellGoal && swell < 0.004 && Math.abs(swellSpeed) < 0.05) swell = swellSpeed = 0
    seen += (seenGoal - seen) * Math.min(1, 14 * dt)
    if (Math.abs(seenGoal - seen) < 0.01) seen = seenGoal
    const size = shape.sizeAt(layout, x + slipX, y + slipY)
    const rate = shape.sizeRate ? Math.min(1, shape.sizeRate * dt) : 1
    w += (size.w - w) * rate
    h += (size.h - h) * rate
    const isResized = Math.abs(size.w - w) <= 0.3 && Math.abs(size.h - h) <= 0.3
    if (isResized) ({ w, h } = size)
    const isMoving = Boolean(isDragged || vx || vy || x !== targetX || y !== targetY || swell || swellSpeed)
    lens?.classList.toggle('gtb-live', isMoving)
    draw(layout)
    if (isMoving || seen !== seenGoal || !isResized) start()
  }

  function draw({ row: corner }: LensLayout) {
    if (!lens || !magnified || !red || !blue || !rim || !shine) return
    const centreX = x + slipX
    const centreY = y + slipY
    const isResting = !swell && !vx && !vy
    const width = w + shape.wider + swell * h * 0.35
    const height = h - shape.lower + swell * h * 0.5
    const [scaleX, scaleY] = shape.stretch(vx, vy, calm.matches)
    const left = isResting ? Math.round(centreX - width / 2) : centreX - width / 2
    const top = isResting ? Math.round(centreY - height / 2) : centreY - height / 2
    const speed = calm.matches ? 0 : speedShare(Math.hypot(vx, vy))
    const act = Math.min(1, swell + speed)

    lens.style.width = `${width}px`
    lens.style.height = `${height}px`
    lens.style.borderRadius = `${height / 2}px`
    lens.style.opacity = String(seen)
    lens.style.transform = `translate(${left}px, ${top}px) scale(${scaleX}, ${scaleY})`
    lens.style.setProperty('--act', act.toFixed(3))

    const magnification = 1 + (shape.magnify - 0.9) * swell
    const shift = (0.5 + 1.5 * speed) * act
    const place = (layer: HTMLElement, scale: number, shiftX: number) => {
      layer.style.transformOrigin = `${centreX}px ${centreY}px`
      layer.style.transform = `translate(${shiftX - left}px, ${-top}px)${scale === 1 ? '' : ` scale(${scale})`}`
    }
    place(magnified, magnification, 0)
    place(red, magnification * (1 + 0.02 * act), shift)
    place(blue, magnification * (1 - 0.02 * act), -shift)
    for (const fringe of [red, blue]) {
      fringe.style.opacity = String(0.22 * act)
      fringe.style.maskSize = `${width}px ${height}px`
      fringe.style.maskPosition = `${left}px ${top}px`
      // Blending costs a layer of its own even when nothing of it can be seen.
      fringe.style.visibility = act ? '' : 'hidden'
    }
    rim.style.opacity = String(0.5 * act)
    shine.style.opacity = String(act)

    // The hole: a middle piece between two round ends, in the coordinates of the row.
    row.classList.toggle('gtb-cut', seen > 0)
    if (!seen) return
    const holeW = width * scaleX
    const holeH = height * scaleY
    const holeX = left + width / 2 - holeW / 2 - corner.x
    const holeY = top + height / 2 - holeH / 2 - corner.y
    const end = Math.min(holeW, holeH * (scaleX / scaleY)) / 2
    row.style.setProperty('--gtb-hole', String(seen))
    row.style.maskSize = `100% 100%, ${end}px ${holeH}px, ${holeW - 2 * end + 1}px ${holeH}px, ${end}px ${holeH}px`
    row.style.maskPosition = `0 0, ${holeX}px ${holeY}px, ${holeX + end - 0.5}px ${holeY}px, ${holeX + holeW - end}px ${holeY}px`
  }

  function jumpTo(index: number) {
    const cell = layout?.cells[index]
    if (!cell) return
    x = targetX = cell.x
    y = targetY = cell.y
    w = cell.w
    h = cell.h
    vx = vy = 0
  }

  function aimAt(index: number) {
    const cell = layout?.cells[index]
    if (!cell) return
    targetX = cell.x
    targetY = cell.y
  }

  function returnToActive() {
    clearTimeout(returnTimer)
    if (layout?.cells[active]) {
      aimAt(active)
      seenGoal = 1
      if (seen < 0.05) jumpTo(active)
    } else seenGoal = 0
    start()
  }

  /** Nothing may glide here: the lens is where the choice is, whatever the new size. */
  function settle() {
    layout = shape.measure()
    if (!layout) return
    const { copy, cells } = layout
    for (const box of lens?.querySelectorAll<HTMLElement>('.gtb-clone') ?? []) {
      box.style.width = `${copy.w}px`
      box.style.height = `${copy.h}px`
      box.style.padding = `${copy.padY}px ${copy.padX}px 0`
    }
    const isKnown = Boolean(cells[active])
    jumpTo(isKnown ? active : 0)
    seenGoal = isKnown ? 1 : 0
    if (!isKnown || !seen) seen = seenGoal
    draw(layout)
    start()
  }

  function pointOf(event: PointerEvent): [number, number] {
    return [event.clientX / origin.scale - origin.x, event.clientY / origin.scale - origin.y]
  }

  function handlePress(event: PointerEvent) {
    if (event.button !== 0 || !layout || pressedBy !== null) return
    const box = bar.getBoundingClientRect()
    const scale = drawnScale(bar)
    origin = {
      x: box.left / scale + bar.clientLeft - bar.scrollLeft,
      y: box.top / scale + bar.clientTop - bar.scrollTop,
      scale,
    }
    bar.setPointerCapture(event.pointerId)
    clearTimeout(returnTimer)
    pressedBy = event.pointerId
    swellGoal = calm.matches ? 0 : 1
    lastSample = performance.now()
    const [px, py] = pointOf(event)
    hovered = shape.cellAt(layout, px, py)
    if (seen < 0.05) jumpTo(hovered)
    seenGoal = 1
    if (shape.isGrabbed(px - x, layout)) {
      isDragged = true
      vx = vy = 0
      if (shape.isPulled) follow(layout, px, py)
    }
    start()
    calls().onPressStart?.()
  }

  function follow(at: LensLayout, px: number, py: number) {
    const now = performance.now()
    const seconds = Math.max(8, now - lastSample) / 1000
    const [heldX, heldY] = shape.hold(at, px, py)
    if (isHeld) {
      vx = (heldX - x) / seconds / 2 + vx / 2
      vy = (heldY - y) / seconds / 2 + vy / 2
    } else {
      isHeld = true
      slipX = x - heldX
      slipY = y - heldY
    }
    x = heldX
    y = heldY
    lastSample = now
  }

  function handleMove(event: PointerEvent) {
    if (!isDragged || !layout || event.pointerId !== pressedBy) return
    follow(layout, ...pointOf(event))
    const under = shape.cellAt(layout, x, y)
    if (under !== hovered) {
      hovered = under
      calls().onHoverIndex?.(under)
    }
    start()
  }

  function letGo() {
    pressedBy = null
    isDragged = isHeld = false
    x += slipX
    y += slipY
    slipX = slipY = 0
    settleAt = performance.now() + SETTLE_AFTER
  }

  function handleRelease(event: PointerEvent) {
    if (!layout || event.pointerId !== pressedBy) return
    const [, py] = pointOf(event)
    // A finger that only wanted to scroll lets go far above or below; so does who thinks better of it.
    if (py < -FINGER_PX || py > bar.clientHeight + FINGER_PX) return handleCancel(event)
    // Not what lies under the lens: it may have been taken hold of beside the finger, or been put back by a new size.
    const chosen = shape.cellAt(layout, ...shape.hold(layout, ...pointOf(event)))
    letGo()
    aimAt(chosen)
    // When the parent keeps its old choice, the lens goes back to it.
    returnTimer = window.setTimeout(returnToActive, RETURN_AFTER)
    start()
    // The second half of a double press would fold what the first one has unfolded.
    const isRepeated = wasLastPressIn(bar) && chosen === last.choice && event.timeStamp - last.at < UNSEEN_MS
    notePress(event)
    last = { choice: chosen, at: event.timeStamp }
    calls().onPressEnd?.()
    if (!isRepeated) calls().onSelect(chosen)
  }

  function handleCancel(event: PointerEvent) {
    if (event.pointerId !== pressedBy) return
    letGo()
    returnToActive()
    calls().onPressEnd?.()
  }

  /** A finger's click comes after the choice: it would press whatever the choice has put under the finger. */
  function handleTouchEnd(event: TouchEvent) {
    if (!event.cancelable) return
    event.preventDefault()
    // The click would also have taken the focus, and the phone's keyboard with it.
    const field = document.activeElement
    if (field instanceof HTMLElement && field.matches('input, textarea, [contenteditable="true"]')) field.blur()
  }

  /** The keyboard and screen readers click without a pointer; the pointer's own click was answered on release. */
  function handleClick(event: MouseEvent) {
    if (event.detail) return
    const item = event.target instanceof Element ? event.target.closest('.gtb-item') : null
    const index = item ? [...row.children].indexOf(item) : -1
    if (index >= 0) calls().onSelect(index)
  }

  const observer = new ResizeObserver(settle)
  // A turned phone changes only the bar's padding, which its content box does not tell of.
  observer.observe(bar, { box: 'border-box' })
  for (const element of watched) observer.observe(element)
  const listeners = new AbortController()
  const { signal } = listeners
  bar.addEventListener('pointerdown', handlePress, { signal })
  bar.addEventListener('pointermove', handleMove, { signal })
  bar.addEventListener('pointerup', handleRelease, { signal })
  bar.addEventListener('pointercancel', handleCancel, { signal })
  bar.addEventListener('touchend', handleTouchEnd, { signal })
  bar.addEventListener('click', handleClick, { signal })
  // To ask for `fonts.ready` would have the browser lay out the page at once.
  document.fonts?.addEventListener('loadingdone', settle, { signal })

  return {
    setActive(index) {
      if (index === active) return
      active = index
      returnToActive()
    },
    remove() {
      isRemoved = true
      observer.disconnect()
      cancelAnimationFrame(frame)
      clearTimeout(returnTimer)
      listeners.abort()
    },
  }
}
