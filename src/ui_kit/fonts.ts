import delaCyrillic from '@fontsource/dela-gothic-one/files/dela-gothic-one-cyrillic-400-normal.woff2?url'
import delaLatin from '@fontsource/dela-gothic-one/files/dela-gothic-one-latin-400-normal.woff2?url'
import cyrillic from './fonts/geist-cyrillic.woff2?url'
import hryvnia from './fonts/geist-hryvnia.woff2?url'
import latin from './fonts/geist-latin.woff2?url'
import monoCyrillic from './fonts/geist-mono-cyrillic.woff2?url'
import monoHryvnia from './fonts/geist-mono-hryvnia.woff2?no-inline'
import monoLatin from './fonts/geist-mono-latin.woff2?url'

// Geist is cut to the characters that the product writes and to the weights 400 to 700: 23 kB instead of 52.
// Its 1 and 7 don't draw a full stop or comma towards them, as the original's do: 27.12 looked like 2712.
const LATIN = 'U+0020-007E, U+00A0-00FF, U+2000-206F, U+20AC, U+2122, U+2190-2193, U+2212, U+2248, U+2264-2265'
const CYRILLIC = 'U+0301, U+0400-045F, U+0490-0491, U+2116'
const HRYVNIA = 'U+20B4'
const FACES = [
  ['Geist', latin, LATIN, '400 700'],
  ['Geist', cyrillic, CYRILLIC, '400 700'],
  ['Geist', hryvnia, HRYVNIA, '400 700'],
  ['Geist Mono', monoLatin, LATIN, '400 700'],
  ['Geist Mono', monoCyrillic, CYRILLIC, '400 700'],
  ['Geist Mono', monoHryvnia, HRYVNIA, '400 700'],
  // Only the landing page's heading: nobody else fetches it.
  ['Dela Gothic One', delaLatin, 'U+0020-00FF, U+2000-206F', '400'],
  ['Dela Gothic One', delaCyrillic, 'U+0400-045F, U+0490-0491, U+2116', '400'],
] as const

let areKnown = false
/**
 * Each is fetched when a text first needs it. Not by `@font-face`: the browser forgets those with every style sheet that
 * a bundle brings, fetches them again, and lays out every text on the page once more.
 */
export function declareFonts() {
  if (areKnown || typeof FontFace === 'undefined') return
  areKnown = true
  for (const [family, file, unicodeRange, weight] of FACES)
    document.fonts.add(
      new FontFace(family, `url("${file}") format("woff2")`, { unicodeRange, weight, display: 'swap' }),
    )
  // Its letter first comes with the first sums, too late for them.
  document.fonts.load('1em Geist', '₴').catch(() => {})
}
