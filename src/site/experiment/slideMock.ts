/*
 * Draws the schematic illustration beside a slide's text. drawSlideMock finds the drawing by its
 * kind, gives it the accent and the panel's size, and moves the result into place, so a drawing
 * knows nothing of its position on the slide. A slide of 1280 by 800 gives a panel of 560 by 340
 * at 680, 280.
 */
import { BOLD, box, CENTRED, dot, fill, outline, rule, shape, WHITE, words } from './shapes'

const CARD = { ...fill(WHITE, 0.05), ...outline(WHITE, 0.14) }
const PALE = fill(WHITE, 0.6)
const FROM_RIGHT = { 'text-anchor': 'end' }
const bar = (x: number, y: number, width: number, opacity = 0.2) => box(x, y, width, 10, fill(WHITE, opacity))

/** Each draws from the panel's top left corner. */
type Drawing = (accent: string, width: number, height: number) => string[]

/**
 * The three bars shorten by 60 each: 420, 360 and 300 in a panel 560 wide.
 */
const listing: Drawing = (accent, width) => [
  box(width / 2 - 100, 20, 200, 120, { ...fill(accent, 0.16), ...outline(accent, 0.5) }),
  words(width / 2, 102, 60, 'AI', { ...fill(accent), ...BOLD, ...CENTRED }),
  box(40, 180, width - 80, 18, fill(WHITE, 0.4)),
  ...[1, 2, 3].map((line) => bar(40, 200 + line * 28, width - 80 - line * 60)),
]

/**
 * Rows are 64 high at steps of 80, so the fourth ends at 304, within the panel's 340.
 */
const stock: Drawing = (accent, width) =>
  [0, 80, 160, 240].flatMap((y) => [
    box(0, y, width, 64, CARD),
    bar(24, y + 16, 240, 0.4),
    bar(24, y + 38, 140),
    box(width - 104, y + 20, 80, 24, fill(accent, 0.5)),
  ])

/**
 * The four stripes alternate between 6 and 3 in height, which gives them the look of a barcode.
 */
const ttn: Drawing = (accent, width) => {
  const x = width / 2 - 90
  return [
    box(x, 40, 180, 240, CARD),
    ...[0, 1, 2].map((line) => bar(x + 20, 64 + line * 22, 140 - line * 30)),
    ...[0, 1, 2, 3].map((line) => box(x + 20, 150 + line * 14, 140, line % 2 ? 3 : 6, PALE)),
    box(x + 20, 230, 140, 30, fill(accent, 0.5)),
  ]
}

/**
 * The boxes on the right are placed from the width and end 28 before the edge, the same margin as
 * on the left: 560 - 348 + 320 = 532.
 */
const chat: Drawing = (accent, width, height) => [
  box(0, 0, width, height, CARD),
  box(28, 36, 300, 68, fill(WHITE, 0.14)),
  box(width - 348, 132, 320, 84, fill(accent, 0.35)),
  box(width - 92, 240, 64, 36, fill(accent, 0.18)),
  words(width - 60, 265, 20, 'AI', { ...fill(accent), ...BOLD, ...CENTRED }),
]

/**
 * SVG's y runs downwards, so a column starts at 290 less its height to stand on a common base:
 * share 60 is 150 high and starts at 140.
 */
const market: Drawing = (accent) => [
  words(30, 24, 20, 'Розподіл попиту', PALE),
  ...[60, 90, 75, 45, 25].flatMap((share, at) => [
    box(30 + at * 104, 290 - share * 2.5, 76, share * 2.5, fill(accent, 0.3 + at / 10)),
    words(68 + at * 104, 322, 17, `${200 * (at + 1)}₴`, { ...PALE, ...CENTRED }),
  ]),
]

const GRADES = [
  ['A', 40],
  ['B', 36],
  ['C', 30],
] as const
/**
 * The first circle takes the accent at opacity 0.5, the next two white at about 0.3 and 0.1.
 */
const analytics: Drawing = (accent, width) => [
  words(30, 24, 20, 'SKU velocity', PALE),
  ...GRADES.flatMap(([grade, radius], at) => [
    dot(110 + at * 170, 130, radius, fill(at ? WHITE : accent, 0.5 - at * 0.2)),
    words(110 + at * 170, 140, 28, grade, { ...fill(WHITE), ...BOLD, ...CENTRED }),
  ]),
  box(30, 230, width - 60, 16, fill(WHITE, 0.1)),
  box(30, 230, (width - 60) * 0.65, 16, fill(accent, 0.8)),
  words(30, 288, 18, '+12% week-over-week', PALE),
]

/**
 * The rows cost 250, 500, 750 and 1000, which add up to the 2 500 written as the total; change
 * them together.
 */
const fiscal: Drawing = (accent, width) => {
  const [left, right] = [width / 2 - 66, width / 2 + 66]
  return [
    box(width / 2 - 80, 40, 160, 240, CARD),
    words(width / 2, 72, 13, 'ФIСКАЛЬНИЙ ЧЕК', { ...PALE, ...BOLD, ...CENTRED }),
    rule(left, right, 88, { ...outline(WHITE, 0.3), 'stroke-dasharray': '4 4' }),
    ...[1, 2, 3, 4].flatMap((line) => [
      words(left, 90 + line * 26, 13, `Товар ${line}`, PALE),
      words(right, 90 + line * 26, 13, `${250 * line}₴`, { ...PALE, ...FROM_RIGHT }),
    ]),
    rule(left, right, 218, outline(WHITE, 0.3)),
    words(right, 254, 22, '2 500 ₴', { ...fill(accent), ...BOLD, ...FROM_RIGHT }),
  ]
}

/**
 * Each message is drawn at the origin and moved as a group, so its parts share one shift and
 * opacity. The third is 440 wide in a panel of 560, moved to 40, 150 at opacity 0.5, and covers
 * the lower 40 of the second.
 */
const sms: Drawing = (accent, width) =>
  [0, 1, 2].map((at) => {
    const message = [
      box(0, 0, width - 40 - at * 40, 90, CARD),
      dot(32, 28, 10, fill(accent)),
      bar(58, 14, 220, 0.4),
      bar(58, 32, 150),
    ]
    return shape('g', { transform: `translate(${at * 20} ${50 + at * 50})`, opacity: 1 - at / 4 }, message.join(''))
  })

/**
 * The constant names double as the keys that a slide's mock refers to, so renaming one means
 * changing the slides. A Map, unlike a plain object, does not answer to inherited names such as
 * constructor.
 */
const DRAWINGS = new Map(Object.entries({ listing, stock, ttn, chat, market, analytics, fiscal, sms }))

/** The illustration on the right half of a picture of this size. */
export function drawSlideMock(kind: string, accent: string, width: number, height: number): string {
  const shapes = DRAWINGS.get(kind)?.(accent, width / 2 - 80, height - 460)
  // An unknown kind adds nothing, and the slide is drawn without an illustration.
  return shapes ? shape('g', { transform: `translate(${width / 2 + 40} 280)` }, shapes.join('')) : ''
}
