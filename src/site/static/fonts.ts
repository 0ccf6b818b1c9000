/**
 * Crosses families, weights and character ranges into 12 faces. The file map and the CSS both come
 * from that one list, so their names agree.
 */
const FAMILIES = { Manrope: [500, 600, 700, 800], Unbounded: [600, 700] }
const RANGES = { latin: 'U+0000-00FF,U+02BC,U+2000-206F', cyrillic: 'U+0400-045F,U+0490-0491,U+2116' }

const FACES = Object.entries(FAMILIES).flatMap(([family, weights]) =>
  weights.flatMap((weight) =>
    Object.entries(RANGES).map(([subset, range]) => {
      const folder = family.toLowerCase()
      return { family, weight, range, folder, name: `${folder}-${subset}-${weight}-normal.woff2` }
    }),
  ),
)

/** By the name in the build, the package's file. */
export const FONT_FILES = new Map(
  FACES.map(({ folder, name }) => [`fonts/${name}`, `@fontsource/${folder}/files/${name}`]),
)

/**
 * With unicode-range, a browser fetches a face's file when the text has a character in that range.
 */
export const FONT_CSS = FACES.map(
  ({ family, weight, range, name }) =>
    `@font-face{font-family:${family};font-weight:${weight};font-display:swap;src:url(/fonts/${name});unicode-range:${range}}`,
).join('')
