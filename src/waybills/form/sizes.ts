import { toHundredths } from '@/core/format'
import { PARCEL_PRESETS, type ParcelDims } from '@/core/vocab/delivery'

export const presetOf = (dims: ParcelDims) =>
  PARCEL_PRESETS.find(([, ...sides]) => sides.every((side, index) => side === dims[index]))

/** What a box counts as in kg, by its size. */
export const volumetricWeight = ([length, width, height]: ParcelDims): number =>
  toHundredths((length * width * height) / 4000)

const MOST_CM = 300
/** Three typed sides in whole centimetres, or nothing when one of them is no side of a box. */
export function readSides(texts: readonly string[]): ParcelDims | null {
  const [length = 0, width = 0, height = 0] = texts.map((text) => Math.round(Number(text.trim().replace(',', '.'))))
  const isBox = [length, width, height].every((side) => side > 0 && side <= MOST_CM)
  return isBox ? [length, width, height] : null
}
