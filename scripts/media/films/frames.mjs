// What a film shows at a given second: shots with camera, pointer and caption, and the mascot's title cards.
import { createCanvas, GlobalFonts, loadImage, Path2D } from '@napi-rs/canvas'
import { WINDOW } from './recording.mjs'

export const FRAME = { width: 1280, height: 720 }
const { width: WIDTH, height: HEIGHT } = FRAME
/**
 * Counted in the recorded window's units, not in frame pixels, because it limits the camera before
 * anything is scaled.
 */
const MENU_WIDTH = 210
const FADE_SECONDS = 0.25
const MOVE_SECONDS = 0.7
const PRESS_SECONDS = 0.4
/**
 * The tip of the arrow is at 0, 0, so moving the origin to a target puts the tip exactly on it.
 */
const POINTER = new Path2D('M0 0v34l9-8 6 14 7-3-6-14h12z')

// Each subset becomes a family of its own, and `font` lists both, so a letter missing from one is
// taken from the other. The path is relative to the folder from which node is started.
for (const part of ['cyrillic', 'latin'])
  GlobalFonts.registerFromPath(`node_modules/@fontsource/manrope/files/manrope-${part}-700-normal.woff2`, part)
const font = (size) => `${size}px cyrillic, latin`

/**
 * Every painter draws on this one canvas, so a frame has to be read from it before the next one is
 * painted.
 */
export const canvas = createCanvas(WIDTH, HEIGHT)
const pen = canvas.getContext('2d')

const within = (value, low, high) => Math.min(Math.max(value, low), high)
const mix = (from, to, share) => from + (to - from) * share
/**
 * The keys come from `to`; a key that `from` lacks would give NaN, while extra keys in `from` are
 * ignored.
 */
const mixPlaces = (from, to, share) =>
  Object.fromEntries(Object.keys(to).map((key) => [key, mix(from[key], to[key], share)]))
const middleOf = ({ x, y, width, height }) => ({ x: x + width / 2, y: y + height / 2 })
const mascotOf = (mood) => loadImage(`public/blymash/${mood}.webp`)

/**
 * Slow at both ends: a share of 0.25 gives about 0.16 and 0.5 gives 0.5. Callers pass shares below
 * 0 or above 1 and rely on the clamp to mean "not begun" and "finished".
 */
function eased(share) {
  const part = within(share, 0, 1)
  return part * part * (3 - 2 * part)
}

/** The part of the window that fills the frame; the menu stays outside. */
function viewOf({ box, zoom }) {
  const { x, y } = middleOf(box)
  // A zoom of 1.6 shows 900 by 506 units, with the left edge kept between 210 and 540. Below a
  // zoom of about 1.17 the limits cross and the upper one wins, so at zoom 1 the view starts at 0
  // and includes the menu.
  const width = WINDOW.width / zoom
  const height = WINDOW.height / zoom
  return {
    x: within(x - width / 2, MENU_WIDTH, WINDOW.width - width),
    y: within(y - height * 0.42, 0, WINDOW.height - height),
    width,
  }
}

function drawPicture(picture, view, opacity) {
  // One scale serves both axes because the window and the frame are both 16:9.
  const scale = WIDTH / view.width
  pen.globalAlpha = opacity
  pen.drawImage(picture, -view.x * scale, -view.y * scale, WINDOW.width * scale, WINDOW.height * scale)
  pen.globalAlpha = 1
}

function drawPointer({ x, y }, view, pressed) {
  const scale = WIDTH / view.width
  pen.save()
  pen.translate((x - view.x) * scale, (y - view.y) * scale)
  if (pressed > 0) {
    // The ring grows from 14 to 60 pixels while it fades: halfway through a press it is 37 wide
    // from the centre and 0.4 opaque.
    pen.fillStyle = `rgba(165, 155, 255, ${0.8 * (1 - pressed)})`
    pen.beginPath()
    pen.arc(0, 0, mix(14, 60, pressed), 0, 2 * Math.PI)
    pen.fill()
  }
  Object.assign(pen, { fillStyle: '#fff', strokeStyle: '#1e1754', lineWidth: 2.5, lineJoin: 'round' })
  pen.fill(POINTER)
  pen.stroke(POINTER)
  pen.restore()
}

/** Large enough to be read in the assistant's panel, and out of the way of what the camera looks at. */
function drawCaption(caption, mascot, isOnTop) {
  Object.assign(pen, { font: font(44), textAlign: 'left', textBaseline: 'middle', fillStyle: '#f4f2ff' })
  // Measured after the font is set, as the result depends on it. The 172 is 134 on the left for
  // the mascot and 38 of space on the right.
  const width = pen.measureText(caption).width + 172
  const left = (WIDTH - width) / 2
  const top = isOnTop ? 56 : HEIGHT - 136
  pen.beginPath()
  pen.roundRect(left, top, width, 84, 42)
  pen.fill()
  pen.drawImage(mascot, left, top - 40, 132, 132)
  pen.fillStyle = '#1e1754'
  pen.fillText(caption, left + 134, top + 42)
}

/** The last shot, which is the result, stays half as long again as the others. */
export async function clipPainter(shots, seconds) {
  const [pointing, happy] = await Promise.all(['right', 'happy'].map(mascotOf))
  // Five shots in 12 seconds give steps of 2.18 seconds, and the last shot keeps the remaining
  // 3.27. The `Math.min` below holds it there through the extra half step.
  const step = seconds / (shots.length + 0.5)
  const wholeWindow = { x: 0, y: 0, width: WINDOW.width }
  return (time) => {
    const at = Math.min(Math.floor(time / step), shots.length - 1)
    const [shot, previous] = [shots[at], shots[at - 1]]
    const passed = time - at * step
    // The camera waits for the cross-fade to end, or 0.6 seconds on the first shot. During a fade
    // both pictures are therefore drawn from the previous shot's view and don't slide apart.
    const moved = eased((passed - (previous ? FADE_SECONDS : 0.6)) / MOVE_SECONDS)
    const goal = viewOf(shot)
    const view = mixPlaces(previous ? viewOf(previous) : wholeWindow, goal, moved)
    const shown = previous ? eased(passed / FADE_SECONDS) : 1
    if (shown < 1) drawPicture(previous.picture, view, 1)
    drawPicture(shot.picture, view, shown)
    const target = middleOf(shot.box)
    // Judged by the view where the camera will stop, so the caption doesn't jump while it moves. A
    // target below 530 pixels of the frame's 720 sends the caption to the top.
    const isLow = ((target.y - goal.y) * WIDTH) / goal.width > HEIGHT - 190
    drawCaption(shot.caption, at === shots.length - 1 ? happy : pointing, isLow)
    if (!shot.isPress) return
    const start = middleOf(previous?.box ?? { x: 0, y: 0, ...WINDOW })
    // The press begins 0.4 seconds before the step ends; earlier the value is negative and no ring
    // is drawn.
    drawPointer(mixPlaces(start, target, moved), view, (passed - step + PRESS_SECONDS) / PRESS_SECONDS)
  }
}

export async function cardPainter({ mood, heading, lines }) {
  const mascot = await mascotOf(mood)
  const ground = pen.createLinearGradient(0, HEIGHT, WIDTH, 0)
  for (const [at, colour] of ['#5b2bb5', '#1b1640', '#1f47ad'].entries()) ground.addColorStop(at / 2, colour)
  return (time) => {
    Object.assign(pen, { fillStyle: ground, textAlign: 'left', textBaseline: 'middle' })
    pen.fillRect(0, 0, WIDTH, HEIGHT)
    pen.drawImage(mascot, 70, 160 + 10 * Math.sin(time * 2.4), 384, 384)
    for (const [at, text] of [heading, ...lines].entries()) {
      // The heading arrives between 0.2 and 0.7 seconds, and each following line starts half a
      // second after the one before it.
      const arrived = eased((time - 0.2 - at * 0.5) / 0.5)
      Object.assign(pen, { font: font(at ? 42 : 72), fillStyle: at ? '#d9d4ff' : '#fff', globalAlpha: arrived })
      pen.fillText(text, 490, (at ? 310 + at * 64 : 270) + 20 * (1 - arrived), WIDTH - 540)
    }
    // Otherwise the next frame's ground would be painted with the opacity of the last line.
    pen.globalAlpha = 1
  }
}
