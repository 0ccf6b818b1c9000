import { createRequire } from 'node:module'
import type { SKRSContext2D } from '@napi-rs/canvas'
import { inkOn } from '@/ads/colors'
import { shownSum } from '../core/money'

export interface PictureRecipe {
  name: string
  price: number
  old_price: number | null
  image: string
  /** Of the ground, the text and the price tag. */
  colors: readonly [string, string, string]
  size: string
}

const WIDTH = 1080
const HEIGHTS: Record<string, number> = { '1x1': 1080, '4x5': 1350, '9x16': 1920 }
const MARGIN = 80
const LINE = 70
/** The font comes in several files; the hryvnia's sign is in the last. */
const SUBSETS = ['latin', 'latin-ext', 'cyrillic', 'cyrillic-ext']
const font = (size: number) => `${size}px ${SUBSETS.map((subset) => `"ad ${subset}"`).join(', ')}`

let library: ReturnType<typeof loadLibrary> | undefined
async function loadLibrary() {
  const canvas = await import('@napi-rs/canvas')
  const { resolve } = createRequire(import.meta.url)
  for (const subset of SUBSETS)
    canvas.GlobalFonts.registerFromPath(
      resolve(`@fontsource/manrope/files/manrope-${subset}-800-normal.woff2`),
      `ad ${subset}`,
    )
  return canvas
}

function linesOf(pen: SKRSContext2D, text: string): string[] {
  const lines: string[] = []
  for (const word of text.split(/\s+/)) {
    const longer = `${lines.at(-1)} ${word}`
    if (lines.length > 0 && pen.measureText(longer).width <= WIDTH - 2 * MARGIN) lines[lines.length - 1] = longer
    else lines.push(word)
  }
  return lines
}
/** The largest letters in which the whole name fits; of one that never does, the end is told to be missing. */
function nameOn(pen: SKRSContext2D, name: string) {
  for (const size of [58, 52, 46, 40, 36]) {
    pen.font = font(size)
    const lines = linesOf(pen, name)
    if (lines.length <= 3) return lines
  }
  const [first = '', second = '', ...rest] = linesOf(pen, name)
  const [third = ''] = rest
  return [first, second, `${third.replace(/[\s,.·-]+\S{0,3}$/, '')}…`]
}

function drawOffer(pen: SKRSContext2D, { price, old_price, colors: [, ink, tag] }: PictureRecipe, top: number) {
  pen.font = font(76)
  const width = pen.measureText(shownSum(price)).width + 80
  pen.fillStyle = tag
  pen.beginPath()
  pen.roundRect(MARGIN, top, width, 130, 65)
  pen.fill()
  pen.fillStyle = inkOn(tag)
  pen.fillText(shownSum(price), MARGIN + 40, top + 92)
  pen.fillStyle = ink
  pen.font = font(34)
  const way = 'Оплата при отриманні'
  // A long price leaves no room beside it.
  const isBelow = MARGIN + width + 30 + pen.measureText(way).width > WIDTH - MARGIN
  pen.textAlign = isBelow ? 'left' : 'right'
  const left = isBelow ? MARGIN + 40 : WIDTH - MARGIN
  if (isBelow) return pen.fillText(old_price ? `${way} · було ${shownSum(old_price)}` : way, left, top + 172)
  pen.fillText(way, left, top + (old_price ? 104 : 78))
  if (old_price) pen.fillText(`було ${shownSum(old_price)}`, left, top + 54)
}

/** The product's name, photo and price as a JPEG; `scale` makes a preview of it. */
export async function drawAdPicture(recipe: PictureRecipe, photoBytes: Buffer | null, scale = 1): Promise<Buffer> {
  library ??= loadLibrary()
  const { createCanvas, loadImage } = await library
  const height = HEIGHTS[recipe.size] ?? WIDTH
  const canvas = createCanvas(WIDTH * scale, height * scale)
  const pen = canvas.getContext('2d')
  pen.scale(scale, scale)
  pen.fillStyle = recipe.colors[0]
  pen.fillRect(0, 0, WIDTH, height)

  // Stories cover their upper and lower edge with buttons.
  const edge = height > 1500 ? 290 : MARGIN
  pen.fillStyle = recipe.colors[1]
  // The font has no emoji: each would be an empty box.
  const lines = nameOn(pen, recipe.name.replace(/\p{Emoji_Presentation}/gu, '').trim())
  for (const [place, line] of lines.entries()) pen.fillText(line, MARGIN, edge + 50 + place * LINE, WIDTH - 2 * MARGIN)

  const offerTop = height - edge - 130
  const top = edge + lines.length * LINE + 30
  const room = offerTop - 40 - top
  const photo = photoBytes && (await loadImage(photoBytes).catch(() => null))
  if (photo) {
    const fit = Math.min((WIDTH - 2 * MARGIN) / photo.width, room / photo.height)
    const [wide, high] = [photo.width * fit, photo.height * fit]
    const box = [(WIDTH - wide) / 2, top + (room - high) / 2, wide, high] as const
    pen.save()
    pen.beginPath()
    pen.roundRect(...box, 44)
    pen.clip()
    pen.drawImage(photo, ...box)
    pen.restore()
  }
  drawOffer(pen, recipe, offerTop)
  return canvas.encode('jpeg', 86)
}
