/*
 * Draws a product card on a canvas, from a scene chosen by name. The layers go on from back to
 * front: a gradient ground, a decoration, the product and then the words, so each may cover the
 * one before. Positions and sizes are shares of the picture, which lets one scene serve every
 * aspect and resolution. The product is the reference photo if it can be read, else a drawn shape.
 * The canvas library and its fonts are loaded on the first use.
 */
import { createRequire } from 'node:module'
import type { Image, SKRSContext2D } from '@napi-rs/canvas'
import { drawPicture, type Shape } from '../demo/pictures'

interface Scene {
  ground: [top: string, bottom: string]
  /** The product's centre and size, as shares of the picture. */
  place: [x: number, y: number, size: number]
  /**
   * The kind has to be a key of DECORS; the colour may carry its own transparency, as in
   * '#ffffffd0'.
   */
  decor?: [kind: keyof typeof DECORS, colour: string]
  /** The colour of the words, where there are any. */
  ink?: string
  /**
   * Size of the title as a share of the shorter side. Above 0.2 just the first word is drawn, as
   * more would not fit.
   */
  headline?: number
  hasBenefits?: boolean
}

type Decor = (pen: SKRSContext2D, width: number, height: number) => void
const times = (count: number, draw: (step: number) => void) => {
  for (let step = 0; step < count; step++) draw(step)
}
function oval(pen: SKRSContext2D, x: number, y: number, across: number, down = across) {
  pen.beginPath()
  pen.ellipse(x, y, across, down, 0, 0, 2 * Math.PI)
  pen.fill()
}

/**
 * Each one paints with the fill colour that drawCard has set. Some reach past the edge, like the
 * floor, which starts at 70% and is a full height tall; the canvas cuts off the rest.
 */
const DECORS = {
  floor: (pen, w, h) => pen.fillRect(0, h * 0.7, w, h),
  figure: (pen, w, h) => {
    oval(pen, w / 2, h * 0.19, w * 0.085)
    times(2, (leg) => pen.fillRect(w * (0.4 + leg * 0.115), h * 0.62, w * 0.085, h * 0.34))
  },
  // 21 marks from 15% to 85% of the width, with every fifth one longer, the first and last
  // included.
  ruler: (pen, w, h) =>
    times(21, (mark) => pen.fillRect(w * (0.15 + mark * 0.035), h * 0.8, w * 0.005, h * (mark % 5 ? 0.03 : 0.07))),
  boxes: (pen, w, h) => times(3, (box) => pen.fillRect(w * 0.7, h * (0.17 + box * 0.24), w * 0.2, h * 0.18)),
  dots: (pen, w, h) =>
    times(9, (dot) =>
      oval(
        pen,
        w * (0.5 + 0.4 * Math.cos(dot * 0.7)),
        h * (0.5 + 0.38 * Math.sin(dot * 0.7)),
        w * (0.03 + (dot % 3) * 0.025),
      ),
    ),
  halo: (pen, w, h) => oval(pen, w / 2, h * 0.5, Math.min(w, h) * 0.33),
  // Each stripe is 70% wide; odd rows start at 30%, so they touch the right edge and the even ones
  // the left.
  stripes: (pen, w, h) =>
    times(4, (row) => pen.fillRect(row % 2 ? w * 0.3 : 0, h * (0.3 + row * 0.11), w * 0.7, h * 0.06)),
  waves: (pen, w, h) =>
    times(4, (wave) => oval(pen, w * wave * 0.35, h * (0.95 - (wave % 2) * 0.1), w * 0.4, h * 0.22)),
  plinth: (pen, w, h) => pen.fillRect(w * 0.24, h * 0.66, w * 0.52, h),
} satisfies Record<string, Decor>

/**
 * Has no ground, so each poster gives its own. It is spread first, which lets a poster override
 * the place or the headline.
 */
const POSTER = { place: [0.5, 0.5, 0.72], headline: 0.085, hasBenefits: true } satisfies Partial<Scene>

/** By a photo's task, or a poster's example. */
const SCENES: Record<string, Scene> = {
  model: { ground: ['#f3f0ec', '#e2dcd4'], place: [0.5, 0.48, 0.74], decor: ['figure', '#c9a98f'] },
  use: { ground: ['#f7ead6', '#ecd3b0'], place: [0.42, 0.54, 0.7], decor: ['floor', '#b98a5c'] },
  benefits: { ground: ['#eef4ff', '#dbe7fb'], place: [0.5, 0.38, 0.76], ink: '#1b2b4b', hasBenefits: true },
  size: { ground: ['#f6f7f4', '#e6e9e1'], place: [0.5, 0.44, 0.76], decor: ['ruler', '#555b50'] },
  close: { ground: ['#ecebf1', '#d4d2de'], place: [0.66, 0.62, 2] },
  set: { ground: ['#f8f8fa', '#eeeef2'], place: [0.35, 0.5, 0.66], decor: ['boxes', '#cfd2dc'] },
  flat: { ground: ['#f6e7e4', '#f0dcd8'], place: [0.5, 0.5, 0.7], decor: ['dots', '#d8b3a5'] },
  's-poster': { ...POSTER, ground: ['#7b3ff2', '#e4419b'], decor: ['halo', '#ffffffd0'], ink: '#ffffff' },
  's-p-minimal': { ...POSTER, ground: ['#f5f3f0', '#e4e0da'], ink: '#26242a', headline: 0.06 },
  's-p-adcreative': { ...POSTER, ground: ['#46372b', '#17161a'], decor: ['halo', '#ff8a00'], ink: '#ffffff' },
  's-p-dark': { ...POSTER, ground: ['#000000', '#0b1524'], decor: ['halo', '#4da3ff30'], ink: '#4da3ff' },
  's-p-street': { ...POSTER, ground: ['#dedbd4', '#aeaaa2'], decor: ['stripes', '#ff6a13'], ink: '#111111' },
  's-p-typography': {
    ...POSTER,
    ground: ['#f4f4f2', '#ebebe8'],
    place: [0.5, 0.58, 0.52],
    ink: '#111111',
    headline: 0.26,
  },
  'l-fabric': { ground: ['#f8e3ea', '#e9b9cb'], place: [0.5, 0.46, 0.84], decor: ['waves', '#b4497660'] },
  'l-water': { ground: ['#e5f6fb', '#b5e2f1'], place: [0.5, 0.5, 0.76], decor: ['dots', '#ffffffc0'] },
  'l-luxury': { ground: ['#3a3640', '#121114'], place: [0.5, 0.49, 0.76], decor: ['plinth', '#57525e'] },
  'l-colorpop': { ground: ['#ffd93b', '#ffb22e'], place: [0.5, 0.5, 0.8], decor: ['dots', '#f0386b'] },
}
/**
 * For any scene without an entry above. It has no ink, so no words are drawn.
 */
const ON_WHITE: Scene = { ground: ['#ffffff', '#ffffff'], place: [0.5, 0.5, 0.94] }

const LETTERS = ['cyrillic', 'latin']
/**
 * Each font file covers one alphabet. Naming both lets a mixed title take its Cyrillic letters
 * from the first and its Latin ones from the second.
 */
const FONT = LETTERS.map((letters) => `"card ${letters}"`).join(', ')

export async function newCanvas(width: number, height: number) {
  const { createCanvas, GlobalFonts } = await import('@napi-rs/canvas')
  // Registered fonts belong to the whole process, so later canvases find them there and skip this.
  for (const letters of LETTERS.filter((name) => !GlobalFonts.has(`card ${name}`))) {
    const file = `@fontsource/fira-sans-condensed/files/fira-sans-condensed-${letters}-600-normal.woff2`
    GlobalFonts.registerFromPath(createRequire(import.meta.url).resolve(file), `card ${letters}`)
  }
  const canvas = createCanvas(width, height)
  const pen = canvas.getContext('2d')
  pen.textAlign = 'center'
  pen.textBaseline = 'middle'
  // x and y are the middle of the line, because of the alignment set above. Text wider than 88% of
  // the picture is squeezed to fit, not wrapped.
  const write = (text: string, x: number, y: number, size: number) => {
    pen.font = `${Math.round(size)}px ${FONT}`
    pen.fillText(text, x, y, width * 0.88)
  }
  return { canvas, pen, write }
}

interface CardOrder {
  scene: string
  width: number
  height: number
  title: string
  benefits: readonly string[]
  /** The reference photo, where we hold its bytes; else the shape stands in. */
  photo?: Buffer
  shape: Shape
  hue: number
}

/**
 * Gives the picture and the factor to draw it at. With a side of 700, a photo of 2000 × 1000 gets
 * 0.252 and is drawn at 504 × 252, so its longer side takes 72%.
 */
async function productOf({ photo, shape, hue }: CardOrder, side: number): Promise<{ image: Image; scale: number }> {
  const { loadImage } = await import('@napi-rs/canvas')
  // A photo that cannot be decoded counts as none, and the shape is drawn instead of failing the
  // card.
  const own = photo && (await loadImage(photo).catch(() => undefined))
  // A shape brings its own margin; a photo gets one.
  if (own) return { image: own, scale: (0.72 * side) / Math.max(own.width, own.height) }
  // Leaves out the path filled with the gradient "g", and sets the size in the SVG itself so that
  // it is rendered at the final size and needs no scaling.
  const cutOut = drawPicture(shape, hue)
    .replace(/<path fill="url\(#g\)"[^>]*>/, '')
    .replace('<svg ', `<svg width="${side}" height="${side}" `)
  return { image: await loadImage(Buffer.from(cutOut)), scale: 1 }
}

/** The played image model: the product on a ground that tells the task. */
export async function drawCard(order: CardOrder) {
  const { width, height } = order
  const { ground, place, decor, ink, headline, hasBenefits } = SCENES[order.scene] ?? ON_WHITE
  const { canvas, pen, write } = await newCanvas(width, height)
  const side = Math.min(width, height)
  const fade = pen.createLinearGradient(0, 0, 0, height)
  fade.addColorStop(0, ground[0])
  fade.addColorStop(1, ground[1])
  pen.fillStyle = fade
  pen.fillRect(0, 0, width, height)
  if (decor) {
    pen.fillStyle = decor[1]
    DECORS[decor[0]](pen, width, height)
  }
  // The size is a share of the shorter side: 0.76 on a card of 768 × 1024 gives 584 pixels. The
  // 'close' scene uses 2, so its product runs off the picture.
  const { image, scale } = await productOf(order, Math.round(side * place[2]))
  const [across, down] = [image.width * scale, image.height * scale]
  pen.drawImage(image, width * place[0] - across / 2, height * place[1] - down / 2, across, down)
  // A scene without ink ends here, so a headline or benefits need an ink to show at all.
  if (!ink) return canvas
  pen.fillStyle = ink
  if (headline) {
    const words = order.title.split(/[\s,]+/).slice(0, headline > 0.2 ? 1 : 3)
    // The text is placed by its middle, so half its size is added to put its top at about 8% of
    // the height.
    write(words.join(' ').toUpperCase(), width / 2, height * 0.08 + (side * headline) / 2, side * headline)
  }
  // Up to three lines, starting at 80% of the height. On 768 × 1024 they are centred at about 819,
  // 869 and 919, in 37-pixel letters.
  if (hasBenefits)
    for (const [row, line] of order.benefits.slice(0, 3).entries())
      write(line, width / 2, height * 0.8 + row * side * 0.065, side * 0.048)
  return canvas
}
