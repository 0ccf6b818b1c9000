/**
 * Holds the gallery's arithmetic, free of React and three.js. Slots start evenly spaced in depth,
 * moveSlot changes one in place, and opacity and blur are then derived from its z alone.
 */
export const GALLERY_DEPTH = 50
const GALLERY_SPREAD_X = 8
const GALLERY_SPREAD_Y = 8

interface Slot {
  number: number
  x: number
  y: number
  z: number
  picture: number
}

/** Shares of the depth. */
type Range = readonly [start: number, end: number]
export interface FadeSettings {
  fadeIn: Range
  fadeOut: Range
}
export interface BlurSettings {
  blurIn: Range
  blurOut: Range
  maxBlur: number
}
export const FADE: FadeSettings = { fadeIn: [0.05, 0.25], fadeOut: [0.4, 0.43] }
export const BLUR: BlurSettings = { blurIn: [0, 0.1], blurOut: [0.4, 0.43], maxBlur: 8 }

/**
 * Ten slots lie 5 apart, the last at 45 and not at 50, which is the same place as 0. Sine and
 * cosine of the number scatter x and y, yet give the same layout every time.
 */
export const firstSlots = (count: number, pictures: number): Slot[] =>
  Array.from({ length: count }, (_, number) => ({
    number,
    x: (Math.sin(2.618 * number) * (number % 3) * 1.2 * GALLERY_SPREAD_X) / 3,
    y: (Math.cos(1.618 * number + Math.PI / 3) * ((number + 1) % 4) * 0.8 * GALLERY_SPREAD_Y) / 4,
    z: (GALLERY_DEPTH / count) * number,
    picture: number % pictures,
  }))

/** A slot that passes an end comes back at the other with the picture that continues the sequence. */
export function moveSlot(slot: Slot, distance: number, count: number, pictures: number) {
  const z = slot.z + distance
  // Floor makes a backward pass a negative lap: z -1 is lap -1 and lands at 49.
  const laps = Math.floor(z / GALLERY_DEPTH)
  slot.z = z - laps * GALLERY_DEPTH
  // The remainder keeps its sign in JavaScript, so pictures is added before the second one: 1 - 10
  // = -9 gives -1, then 7.
  slot.picture = (((slot.picture + laps * count) % pictures) + pictures) % pictures
}

/**
 * Start and end must differ, or this divides by zero.
 */
const progress = (z: number, [start, end]: Range) =>
  Math.min(1, Math.max(0, (z / GALLERY_DEPTH - start) / (end - start)))

export const opacityAt = (z: number, { fadeIn, fadeOut }: FadeSettings) => progress(z, fadeIn) - progress(z, fadeOut)
/**
 * With BLUR, z 2.5 is 0.05 of the depth, halfway through blurIn, so the blur is 8 * 0.5 = 4.
 */
export const blurAt = (z: number, { blurIn, blurOut, maxBlur }: BlurSettings) =>
  maxBlur * (1 - progress(z, blurIn) + progress(z, blurOut))
