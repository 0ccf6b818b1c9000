import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'

type Face = readonly [family: string, weight: number]
interface FontPair {
  key: string
  name: string
  headings: Face
  text: string
  /** Narrow letters are set larger, wide ones smaller. */
  scale: number
}

const INTER: FontPair = { key: 'inter', name: 'Inter', headings: ['inter', 700], text: 'inter', scale: 1 }
export const FONT_PAIRS: readonly FontPair[] = [
  INTER,
  { key: 'manrope', name: 'Manrope', headings: ['manrope', 800], text: 'manrope', scale: 1 },
  { key: 'alumni', name: 'Alumni Sans + Inter', headings: ['alumni-sans', 800], text: 'inter', scale: 1.5 },
  { key: 'unbounded', name: 'Unbounded + Manrope', headings: ['unbounded', 600], text: 'manrope', scale: 0.78 },
]
export const fontPairOf = (key: string) => FONT_PAIRS.find((pair) => pair.key === key) ?? INTER

const RANGES = {
  latin: 'U+0020-00FF,U+02BC,U+2000-206F,U+2212',
  cyrillic: 'U+0400-045F,U+0490-0491,U+2116',
}

/**
 * Each pair needs three faces, its heading weight and the text in 400 and 600, and each face has a
 * file per script: 3 × 2 = 6 entries.
 */
function filesOf({ headings, text }: FontPair) {
  const faces: Face[] = [headings, [text, 400], [text, 600]]
  return faces.flatMap(([family, weight]) =>
    Object.entries(RANGES).map(([script, range]) => ({
      family,
      weight,
      range,
      name: `${family}-${script}-${weight}-normal.woff2`,
    })),
  )
}

export const fontRules = (pair: FontPair) =>
  filesOf(pair)
    .map(
      ({ family, weight, range, name }) =>
        `@font-face{font-family:${family};font-weight:${weight};font-display:swap;unicode-range:${range};src:url(/lp/fonts/${name})}`,
    )
    .join('')

/**
 * The name must equal one of the listed files before a path is built from it; any other name, or
 * none, gives undefined and nothing is read.
 */
export function fontBytes(name: string | undefined) {
  const file = FONT_PAIRS.flatMap(filesOf).find((one) => one.name === name)
  return file && readFileSync(createRequire(import.meta.url).resolve(`@fontsource/${file.family}/files/${file.name}`))
}
