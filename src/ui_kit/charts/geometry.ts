type Point = readonly [x: number, y: number]
/** One value a day; a missing one is a gap. */
export type ChartValues = readonly (number | null | undefined)[]

export const isValue = (value: number | null | undefined): value is number => Number.isFinite(value)
export const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(most, value))

/** About `count` round steps that take in both ends. */
export function niceTicks(bottom: number, top: number, count: number): number[] {
  const end = top > bottom ? top : bottom + 1
  const raw = (end - bottom) / count
  const magnitude = 10 ** Math.floor(Math.log10(raw))
  const step = magnitude * ([1, 2, 2.5, 5].find((factor) => factor >= raw / magnitude) ?? 10)
  const first = Math.floor(bottom / step)
  const length = Math.ceil(end / step) - first + 1
  return Array.from({ length }, (_, index) => Number(((first + index) * step).toPrecision(12)))
}

/** The ticks of an axis that shows these values: from zero, or with a little air around them. */
export function axisTicks(values: ChartValues, isFromZero: boolean): number[] {
  const known = values.filter(isValue)
  if (known.length === 0) return niceTicks(0, 1, 3)
  const [least, most] = [Math.min(...known), Math.max(...known)]
  if (isFromZero) return niceTicks(Math.min(least, 0), Math.max(most, 1), 3)
  const air = (most - least || Math.abs(most)) / 10 || 1
  return niceTicks(least - air, most + air, 3)
}

const written = ([x, y]: Point) => `${x.toFixed(1)} ${y.toFixed(1)}`

/** Straight segments from the first point on. */
export const polylinePath = (points: readonly Point[]): string =>
  points
    .slice(1)
    .map((point) => `L${written(point)} `)
    .join('')

interface Segment {
  from: Point
  to: Point
  gap: number
  slope: number
}

/** The weighted harmonic mean of Fritsch and Carlson: with it the curve never overshoots its points. */
function tangentBetween(before: Segment, after: Segment): number {
  if (before.slope * after.slope <= 0) return 0
  const weights = (2 * after.gap + before.gap) / before.slope + (after.gap + 2 * before.gap) / after.slope
  return (3 * (before.gap + after.gap)) / weights
}

/** A smooth curve from the first point on. */
export function monotoneSplinePath(points: readonly Point[]): string {
  if (points.length <= 2) return polylinePath(points)
  const segments = points.slice(1).map((to, index): Segment => {
    const from = points[index] ?? to
    const gap = to[0] - from[0]
    return { from, to, gap, slope: gap === 0 ? 0 : (to[1] - from[1]) / gap }
  })
  return segments
    .map((segment, index) => {
      const [before, after] = [segments[index - 1], segments[index + 1]]
      const leaving = before ? tangentBetween(before, segment) : segment.slope
      const arriving = after ? tangentBetween(segment, after) : segment.slope
      const { from, to } = segment
      const third = segment.gap / 3
      const first = written([from[0] + third, from[1] + leaving * third])
      const second = written([to[0] - third, to[1] - arriving * third])
      return `C${first} ${second} ${written(to)} `
    })
    .join('')
}

/** The path through the first `count` values; it breaks off at every gap. */
export function svgLinePath(
  values: ChartValues,
  xOf: (index: number) => number,
  yOf: (value: number) => number,
  count = values.length,
  isStraight = false,
): string {
  const runs: Point[][] = [[]]
  for (const [index, value] of values.slice(0, count).entries()) {
    if (isValue(value)) runs.at(-1)?.push([xOf(index), yOf(value)])
    else runs.push([])
  }
  const pathOf = isStraight ? polylinePath : monotoneSplinePath
  return runs.map((run) => (run[0] && run[1] ? `M${written(run[0])} ${pathOf(run)}` : '')).join('')
}

/** A bar between two heights, with its upper corners rounded; nothing for one too short to be seen. */
export function barPath(left: number, width: number, baseline: number, end: number): string {
  const [top, bottom] = [Math.min(baseline, end), Math.max(baseline, end)]
  if (bottom - top < 0.5) return ''
  const radius = Math.min(2, width / 2, bottom - top)
  const right = left + width
  return [
    `M${written([left, bottom])}`,
    `L${written([left, top + radius])}`,
    `Q${written([left, top])} ${written([left + radius, top])}`,
    `L${written([right - radius, top])}`,
    `Q${written([right, top])} ${written([right, top + radius])}`,
    `L${written([right, bottom])}Z`,
  ].join('')
}

/** Where the pointer is in an element's own pixels: the page may be zoomed. */
export function pointerX({ clientX, currentTarget }: { clientX: number; currentTarget: HTMLElement }): number {
  const { left, width } = currentTarget.getBoundingClientRect()
  return (clientX - left) * (width > 0 ? currentTarget.offsetWidth / width : 1)
}
