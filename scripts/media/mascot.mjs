// node scripts/media/mascot.mjs: draws Блимаш's frames into public/blymash/.
import { mkdirSync, writeFileSync } from 'node:fs'
import { createCanvas, loadImage } from '@napi-rs/canvas'

/**
 * The side of the finished picture in pixels. The drawing itself is done on a 200 by 200 grid, so
 * one unit becomes 1.92 pixels.
 */
const SIZE = 384
const INK = '#1e1754'
const LIMB = '#6d5ef0'

const line = (d, colour, width) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
const dot = (x, y, r, fill) => `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"/>`
const oval = (x, y, rx, ry, fill, opacity = 1) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}" opacity="${opacity}"/>`
/**
 * The two centres lie 21 units either side of the middle line, x = 100. `draw` has to return a
 * string, since the results are joined with a plus.
 */
const both = (draw) => draw(79) + draw(121)

/**
 * The glints are shifted the same way in both eyes rather than mirrored, so the light seems to
 * come from one side. Their places are fixed: only the dark oval follows `height` and `width`.
 */
const openEyes = (height = 12.5, width = 9.5) =>
  both((x) => oval(x, 108, width, height, INK) + dot(x + 3, 103, 3.8, '#fff') + dot(x - 3, 113.5, 1.7, '#b9b2ff'))
/**
 * A finished string, unlike `openEyes`, which is called by each mood for its own size.
 */
const smilingEyes = both((x) => line(`M${x - 9} 111q9-14 18 0`, INK, 5.5))
const smile = line('M91 127q9 9 18 0', INK, 4.2)
const laugh = `<path d="M87 123h26c0 20-26 20-26 0z" fill="${INK}"/>${oval(100, 134, 6.5, 3.6, '#ff7d9c')}`

/** From the shoulder over a bend to the hand. */
const arm = (shoulder, bend, [x, y]) => line(`M${shoulder}Q${bend} ${x} ${y}`, LIMB, 13) + dot(x, y, 9.5, '#8c7fff')
/**
 * The shoulder and the bend go into the path as they are, but the hand is a pair of numbers
 * because it also places the dot at the end. Right arms mirror left ones around x = 100: 42
 * becomes 158, 30 becomes 170 and 28 becomes 172.
 */
const leftDown = arm('42 128', '30 136', [28, 149])
const rightDown = arm('158 128', '170 136', [172, 149])
const leftUp = arm('42 122', '24 114', [19, 94])
const rightUp = arm('158 122', '176 114', [181, 94])
/**
 * A star with four points, each `r` away from x, y. Every side is a curve that has the centre as
 * its control point, which pulls the sides inwards.
 */
const spark = (x, y, r) =>
  `<path d="M${x} ${y - r}q0 ${r} ${r} ${r}q${-r} 0 ${-r} ${r}q0 ${-r} ${-r} ${-r}q${r} 0 ${r} ${-r}z" fill="#ffc53d"/>`
/**
 * It spans x from 72 to 128, and the hands of `hold` end at 70 and 130, so they grip its edges.
 * Moving one means moving the other.
 */
const parcel = `<rect x="72" y="143" width="56" height="40" rx="6" fill="#e9a85c"/><path d="M72 149a6 6 0 0 1 6-6h44a6 6 0 0 1 6 6v4H72z" fill="#f6c482"/><path d="M94 143h12v19l-6-4-6 4z" fill="#fff3dc"/>`

/** `gaze` moves the face, `bulb` is where the light on the head stands; `behind` and `before` are seen from the body. */
const MOODS = {
  idle: { face: openEyes() + smile, behind: leftDown + rightDown },
  happy: { face: smilingEyes + laugh, behind: leftUp + rightUp, before: spark(30, 56, 11) + spark(170, 52, 8) },
  think: {
    face: openEyes(11) + line('M93 131l14-3', INK, 4.2) + line('M112 89q9-6 18 0', INK, 3.6),
    gaze: [5, -4],
    bulb: [88, 24],
    behind: leftDown,
    before:
      arm('156 140', '146 164', [122, 149]) +
      dot(156, 54, 4, '#a59bff') +
      dot(168, 42, 6, '#a59bff') +
      dot(183, 25, 8.5, '#a59bff'),
  },
  point: {
    face: openEyes() + laugh,
    gaze: [-5, 0],
    behind: arm('44 126', '32 124', [22, 116]) + line('M20 114 8 106', '#8c7fff', 7.5) + rightDown,
  },
  wow: {
    face: openEyes(15, 12) + oval(100, 134, 7, 8.5, INK),
    bulb: [100, 21],
    behind: leftUp + rightUp,
    before: line('M72 16 62 11M72 31l-11 3M128 16l10-5M128 31l11 3', '#ffc53d', 4.5),
  },
  sad: {
    face: `${openEyes(10.5) + line('M91 134q9-8 18 0', INK, 4.2) + line('M68 95l17-6M132 95l-17-6', INK, 3.6)}<path d="M132 118c8 11 6 17 0 17s-8-6 0-17z" fill="#5cc2ff"/>`,
    gaze: [0, 3],
    bulb: [134, 40],
    isDim: true,
    behind: arm('44 134', '35 144', [37, 159]) + arm('156 134', '165 144', [163, 159]),
  },
  hold: {
    face: openEyes() + smile,
    gaze: [0, -2],
    before: parcel + arm('44 138', '48 162', [70, 164]) + arm('156 138', '152 162', [130, 164]),
  },
  look: {
    face: openEyes() + oval(100, 129, 4.5, 4, INK),
    gaze: [-3, -7],
    bulb: [110, 24],
    behind: leftDown + rightDown,
  },
  left: { face: openEyes() + smile, gaze: [-11, 0], bulb: [112, 24], behind: leftDown + rightDown },
  right: { face: openEyes() + smile, gaze: [11, 0], bulb: [88, 24], behind: leftDown + rightUp },
  peek: { face: openEyes(14, 11) + smile, gaze: [-9, 0], bulb: [84, 24], behind: leftUp, lean: -12 },
}

/**
 * Spreads the colours evenly: three of them stand at 0, 0.5 and 1. At least two are needed,
 * because a single one would divide zero by zero.
 */
const stops = (...colours) =>
  colours.map((colour, place) => `<stop offset="${place / (colours.length - 1)}" stop-color="${colour}"/>`).join('')

/**
 * Turns one mood into a whole SVG. A mood gives just what differs: without `gaze` the face looks
 * straight ahead, without `bulb` the light stands at 104, 23, and missing arms or extras add
 * nothing.
 */
function drawMascot({
  face,
  gaze: [dx, dy] = [0, 0],
  bulb: [x, y] = [104, 23],
  behind = '',
  before = '',
  isDim,
  lean = 0,
}) {
  // Later shapes cover earlier ones, so the order is feet, stalk and light, `behind`, body, face,
  // `before`. The face plate moves by half of `gaze` and the features by all of it: 11 to the
  // right shifts the plate by 5.5, which makes the head seem to turn. `lean` rotates everything
  // together around 100, 110.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}" viewBox="0 0 200 200">
    <defs>
      <radialGradient id="body" cx=".36" cy=".24" r=".9">${stops('#b0a5ff', '#7565f5', '#4a3cc9')}</radialGradient>
      <linearGradient id="face" x2="0" y2="1">${stops('#ffffff', '#e6e2ff')}</linearGradient>
      <radialGradient id="bulb" cx=".38" cy=".32" r=".75">${stops('#fff8d6', '#ffd04d', '#ffa51f')}</radialGradient>
      <radialGradient id="glow"><stop offset=".3" stop-color="#ffd04d" stop-opacity=".7"/><stop offset="1" stop-color="#ffd04d" stop-opacity="0"/></radialGradient>
    </defs>
    <g transform="rotate(${lean} 100 110)">
      ${oval(77, 181, 17, 10, '#4c3fcb') + oval(123, 181, 17, 10, '#4c3fcb')}
      ${line(`M100 56Q100 ${y + 10} ${x} ${y}`, LIMB, 6)}
      ${isDim ? dot(x, y, 10, '#c4bde8') : dot(x, y, 21, 'url(#glow)') + dot(x, y, 11, 'url(#bulb)')}
      ${behind}
      <path d="M100 50c42 0 66 30 66 70 0 38-24 59-66 59s-66-21-66-59c0-40 24-70 66-70z" fill="url(#body)"/>
      <path d="M56 76q13-16 34-18" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".4"/>
      <rect x="${50 + dx / 2}" y="${79 + dy / 2}" width="100" height="70" rx="35" fill="url(#face)"/>
      <g transform="translate(${dx} ${dy})">${oval(67, 125, 7.5, 4.8, '#ff8fb3', 0.55) + oval(133, 125, 7.5, 4.8, '#ff8fb3', 0.55) + face}</g>
      ${before}
    </g>
  </svg>`
}

/**
 * Resolved from this script's own place, so it works from whichever folder node is started.
 */
const folder = new URL('../../public/blymash/', import.meta.url)
mkdirSync(folder, { recursive: true })
// The mood's key becomes the file name. The film painters and the landing's poster load these
// files by name, so renaming a mood here breaks them.
for (const [name, mood] of Object.entries(MOODS)) {
  // A new canvas for each mood keeps the ground transparent and free of the previous drawing.
  const canvas = createCanvas(SIZE, SIZE)
  canvas.getContext('2d').drawImage(await loadImage(Buffer.from(drawMascot(mood))), 0, 0)
  writeFileSync(new URL(`${name}.webp`, folder), canvas.toBuffer('image/webp', 86))
}
