/*
 * Draws a slide as an SVG picture and returns it as a data URL. buildSlideImage lists the shapes
 * in painting order, because in SVG later elements cover earlier ones. The stars are random, so
 * two calls for the same slide give different strings.
 */
import { BOLD, box, CENTRED, dot, fill, outline, rule, shape, WHITE, words } from './shapes'
import { drawSlideMock } from './slideMock'
import type { GallerySlide } from './slides'

const [WIDTH, HEIGHT] = [1280, 800]

const stop = (offset: number, colour: string, opacity = 1) =>
  shape('stop', { offset, 'stop-color': colour, 'stop-opacity': opacity })

/**
 * Paints three full-size boxes: the opaque night, then two glows of the accent over it. The zero
 * rx undoes the rounding that box applies by default. Ids may repeat between slides, as each
 * picture is a document of its own.
 */
function background(accent: string) {
  const glow = (id: string, centre: string, r: string, opacity: number) =>
    shape('radialGradient', { id, cx: centre, cy: centre, r }, stop(0, accent, opacity) + stop(1, accent, 0))
  return [
    shape('linearGradient', { id: 'night', x2: 1, y2: 1 }, stop(0, '#1a1a24') + stop(1, '#0E0E13')),
    glow('near', '20%', '50%', 0.3),
    glow('far', '80%', '40%', 0.18),
    ...['night', 'near', 'far'].map((id) => box(0, 0, WIDTH, HEIGHT, { fill: `url(#${id})`, rx: 0 })),
  ]
}

/**
 * Rounding keeps the markup short; without decimals the result is a whole number.
 */
const between = (least: number, most: number, decimals = 0) =>
  Number((least + Math.random() * (most - least)).toFixed(decimals))
const star = () => dot(between(0, WIDTH), between(0, HEIGHT), between(0.4, 1.6, 1), fill(WHITE, between(0.1, 0.5, 2)))

/**
 * The y of SVG text is its baseline, so the words sit 8 lower than the circle's centre to look
 * level with it.
 */
const bullet = (text: string, y: number, accent: string) => [
  dot(80, y, 13, { ...fill(accent, 0.15), ...outline(accent, 0.5) }),
  shape('path', { d: `M74 ${y}l4 4 8-8`, fill: 'none', stroke: accent, 'stroke-width': 2 }),
  words(124, y + 8, 22, text, fill(WHITE, 0.78)),
]

/**
 * The index counts from 0: index 2 shows 3 in the badge and "03 / 08" beside it.
 */
export function buildSlideImage({ title, sub, accent, bullets, mock }: GallerySlide, index: number): string {
  const shapes = [
    ...background(accent),
    ...Array.from({ length: 50 }, star),
    box(80, 90, 48, 48, { ...fill(accent, 0.1), ...outline(accent, 0.4) }),
    words(104, 122, 22, `${index + 1}`, { ...fill(accent), ...BOLD, ...CENTRED }),
    words(148, 115, 16, `${String(index + 1).padStart(2, '0')} / 08`, { ...fill(WHITE, 0.45), 'letter-spacing': 4 }),
    words(80, 240, 76, title, { ...fill(WHITE), ...BOLD, 'letter-spacing': -2 }),
    words(80, 300, 28, sub, fill(accent, 0.85)),
    ...bullets.flatMap((text, at) => bullet(text, 380 + 56 * at, accent)),
    drawSlideMock(mock, accent, WIDTH, HEIGHT),
    rule(80, 200, 720, { stroke: accent, 'stroke-width': 2 }),
    words(80, 750, 14, 'KORDYX', { ...fill(WHITE, 0.35), 'font-weight': 600, 'letter-spacing': 6 }),
    box(3, 3, WIDTH - 6, HEIGHT - 6, { fill: 'none', ...outline(WHITE, 0.1) }),
  ]
  // Without the namespace a browser would not render the SVG as an image.
  const sheet = {
    xmlns: 'http://www.w3.org/2000/svg',
    width: WIDTH,
    height: HEIGHT,
    'font-family': 'system-ui, sans-serif',
  }
  // Encoding is essential: a raw # from a colour or a gradient reference would start the URL's
  // fragment and cut the picture off.
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(shape('svg', sheet, shapes.join('')))}`
}
