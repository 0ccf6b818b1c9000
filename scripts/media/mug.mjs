// node scripts/media/mug.mjs: four views of one thermal mug, for the landing's sample AI card.
import { launchBrowser, saveDrawing } from './drawing.mjs'

/**
 * Colours are spread evenly, so five stand at 0, 0.25, 0.5, 0.75 and 1. With no `direction` the
 * gradient runs from left to right, which shades the mug as a round body.
 */
const gradient = (id, colours, direction = '') =>
  `<linearGradient id="${id}" ${direction}>${colours.map((colour, at) => `<stop offset="${at / (colours.length - 1)}" stop-color="${colour}"/>`).join('')}</linearGradient>`
/**
 * Both ends are needed for a vertical gradient. `advert` sets just `y2`, so its `x2` stays at the
 * far side and the colours run diagonally.
 */
const DOWN = 'x2="0" y2="1"'
/**
 * Goes into every drawing, as the shapes refer to these ids. The `soft` filter has an enlarged
 * region because the shadow is a flat ellipse: the usual margin of a tenth of its height would cut
 * the blur off.
 */
const DEFS = `<defs>
  ${gradient('paint', ['#0d4f52', '#3fb3a8', '#1b8a85', '#12696a', '#093a3e'])}
  ${gradient('steel', ['#7d858c', '#fff', '#c3cad0', '#8f979e', '#5f666c'])}
  ${gradient('lid', ['#15181c', '#4a5058', '#262a30', '#0e1013'])}
  ${gradient('studio', ['#fff', '#f1f3f5', '#dde1e6'], DOWN)}
  ${gradient('advert', ['#4c1d95', '#c026d3', '#fb923c'], 'y2="1"')}
  ${gradient('sky', ['#7cc0ee', '#ffe0b0', '#ffb27a'], DOWN)}
  <filter id="soft" x="-1" y="-3" width="3" height="7"><feGaussianBlur stdDeviation="2"/></filter>
  <filter id="far"><feGaussianBlur stdDeviation=".7"/></filter></defs>`

/**
 * Kept apart from the mug so that `advert` can leave it out and let the mug float.
 */
const SHADOW = '<ellipse cx="53" cy="85" rx="19" ry="3" opacity=".4" filter="url(#soft)"/>'
/**
 * Drawn on a 100 by 100 grid, from y = 14.5 down to 86. The lid comes after the steel rim and the
 * knob and covers their inner edges.
 */
const MUG = `<path d="M34 30h32l-3.6 49H37.6z" fill="url(#paint)"/>
  <path d="M37.5 78h25l-.4 5q-.3 3-12.1 3t-12.1-3z" fill="url(#steel)"/>
  <path d="M33.6 27h32.8l-.3 5q-16 2-32.2 0z" fill="url(#steel)"/>
  <rect x="43" y="14.5" width="14" height="6" rx="2" fill="#3b4048"/>
  <path d="M35 18h30q2 0 2 3v6q-17 2.4-34 0v-6q0-3 2-3" fill="url(#lid)"/>
  <rect x="46.5" y="21" width="7" height="4" rx="2" fill="url(#steel)"/>
  <path d="m44 58 4.5-8 3 5 1.5-2.4L56.5 58z" fill="none" stroke="#fff" stroke-linejoin="round" opacity=".85"/>`
/**
 * Ends at y = 12, just above the knob, so it has to be placed inside the same transformed group as
 * the mug.
 */
const STEAM =
  '<path d="M46 12c-4-4 3-6 0-10M54 12c-4-4 3-6 0-10" fill="none" stroke="#fff" stroke-width="1.6" stroke-linecap="round" opacity=".7" filter="url(#far)"/>'
/**
 * Wider than the picture by 5 on each side, which keeps blurred edges out of sight. Blurred views
 * also pass -5 as `top` for the same reason, while `life` passes 76 to get a table.
 */
const ground = (fill, top = 0) => `<rect x="-5" y="${top}" width="110" height="110" fill="${fill}"/>`

/**
 * Keys become file names. Transforms apply from right to left: in `own` the mug is shrunk, then
 * moved, which takes its centre from 50, 50 to 48, 54, and then tilted. The last rectangle there
 * lies over the mug too and tints the whole picture.
 */
const VIEWS = {
  own: `<g filter="url(#far)">${ground('#a39b8b', -5)}<path d="M0 20h100M0 42h100M22 0v64M52 0v64M82 0v64" stroke="#8d8576"/>
    <path d="M-5 66 105 58v50H-5z" fill="#6f5841"/><rect x="76" y="38" width="30" height="30" fill="#b08d5c"/><path d="m2 80 20-4 6 14-22 5z" fill="#cfc9bb"/>
    </g><g transform="rotate(-5 50 50) translate(6 12) scale(.84)">${SHADOW}${MUG}</g><rect width="100" height="100" fill="#4a3a10" opacity=".22"/>`,
  studio: `${ground('url(#studio)')}${SHADOW}${MUG}`,
  advert: `${ground('url(#advert)')}<circle cx="50" cy="50" r="37" fill="#fff" opacity=".16"/><circle cx="50" cy="50" r="27" fill="#fff" opacity=".16"/>
    <g transform="rotate(14 50 50) translate(0 2)">${MUG}${STEAM}</g><path d="M16 18q0 6 6 6-6 0-6 6 0-6-6-6 6 0 6-6M84 66q0 5 5 5-5 0-5 5 0-5-5-5 5 0 5-5" fill="#fff"/>`,
  life: `<g filter="url(#far)">${ground('url(#sky)', -5)}<circle cx="80" cy="40" r="9" fill="#fff6d8"/><path d="m-5 58 22-26 20 20 18-12 26 18 24-10v50H-5z" fill="#7f97b8"/>
    <path d="m-5 66 24-12 30 12 30-9 26 9v30H-5z" fill="#41705f"/></g>${ground('#a9713f', 76)}<path d="M0 83h100M0 93h100" stroke="#80522b" stroke-width=".7"/>
    <g transform="translate(-2 12) scale(.9)">${SHADOW}${MUG}${STEAM}</g>`,
}

const browser = await launchBrowser()
const page = await browser.newPage()
// One page serves all the drawings, so they are made one after another.
for (const [name, view] of Object.entries(VIEWS))
  await saveDrawing(page, `public/promo/mug/${name}.webp`, `<svg viewBox="0 0 100 100">${DEFS}${view}</svg>`, 320)
await browser.close()
