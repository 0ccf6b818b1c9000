/*
 * Registers font files, which the bundler hands over as URLs, with `document.fonts`. Each row of
 * `FACES` becomes two faces of one family, Latin and Cyrillic, told apart by their `unicodeRange`,
 * so the browser fetches a file only once a text needs its characters. A flag of the module lets
 * the first call do the work and makes later ones do nothing.
 */
import alumniCyrillic from '@fontsource/alumni-sans/files/alumni-sans-cyrillic-800-normal.woff2?url'
import alumniLatin from '@fontsource/alumni-sans/files/alumni-sans-latin-800-normal.woff2?url'
import interCyrillic from '@fontsource/inter/files/inter-cyrillic-400-normal.woff2?url'
import interBoldCyrillic from '@fontsource/inter/files/inter-cyrillic-600-normal.woff2?url'
import hryvnia from '@fontsource/inter/files/inter-cyrillic-ext-700-normal.woff2?url'
import interLatin from '@fontsource/inter/files/inter-latin-400-normal.woff2?url'
import interBoldLatin from '@fontsource/inter/files/inter-latin-600-normal.woff2?url'
import monoCyrillic from '@fontsource/jetbrains-mono/files/jetbrains-mono-cyrillic-400-normal.woff2?url'
import monoLatin from '@fontsource/jetbrains-mono/files/jetbrains-mono-latin-400-normal.woff2?url'
import scriptCyrillic from '@fontsource/marck-script/files/marck-script-cyrillic-400-normal.woff2?url'
import scriptLatin from '@fontsource/marck-script/files/marck-script-latin-400-normal.woff2?url'
import unboundedCyrillic from '@fontsource/unbounded/files/unbounded-cyrillic-600-normal.woff2?url'
import unboundedLatin from '@fontsource/unbounded/files/unbounded-latin-600-normal.woff2?url'

/**
 * The second entry is the range of CSS weights that a row's files serve: Inter at 500 is drawn
 * from the 400 files, at 700 from the 600 ones.
 */
const FACES = [
  ['Alumni Sans', '700 900', alumniLatin, alumniCyrillic],
  ['Unbounded', '600 700', unboundedLatin, unboundedCyrillic],
  ['JetBrains Mono', '400 700', monoLatin, monoCyrillic],
  ['Inter', '400 500', interLatin, interCyrillic],
  ['Inter', '600 700', interBoldLatin, interBoldCyrillic],
  ['Marck Script', '400', scriptLatin, scriptCyrillic],
] as const

/**
 * With `swap`, text shows in a fallback font until the file is there.
 */
function declare(family: string, weight: string, file: string, unicodeRange: string, sizeAdjust = '100%') {
  const face = { unicodeRange, weight, sizeAdjust, display: 'swap' } as const
  document.fonts.add(new FontFace(family, `url("${file}") format("woff2")`, face))
}

/**
 * Each call would make new `FontFace` objects, and the set would take all 13 of them again.
 */
let areFontsKnown = false

/** The five families of the ad tools and the operator's console; nobody else fetches them. */
export function declareDisplayFonts() {
  if (areFontsKnown) return
  areFontsKnown = true
  // Alumni Sans has no hryvnia sign, and another font's at full size towers over its figures.
  declare('Alumni Sans', '700 900', hryvnia, 'U+20B4', '76%')
  for (const [family, weight, latin, cyrillic] of FACES) {
    // Neither this range nor the next holds U+20B4, so in Alumni Sans that sign is left to the
    // face declared above.
    declare(family, weight, latin, 'U+0020-00FF, U+02BC, U+2000-206F, U+2191, U+2193, U+2212')
    declare(family, weight, cyrillic, 'U+0301, U+0400-045F, U+0490-0491, U+2116')
  }
}
