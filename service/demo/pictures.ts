import { isTestMode } from '../core/clock'

/** Small pictures of goods, drawn by code: a tinted ground and a simple shape on a grid of 96. */
const SHAPES = {
  board: '<rect x="26" y="22" width="44" height="54" rx="9"/><circle cx="61" cy="31" r="3.5" class="h"/>',
  pan: '<circle cx="42" cy="50" r="21"/><circle cx="42" cy="50" r="14" class="h"/><path d="m58 37 17-14" class="l"/>',
  box: '<path d="m48 20 26 12v28L48 74 22 60V32z"/><path d="m22 32 26 13 26-13M48 45v29" class="s"/>',
  towel: '<path d="M26 26h38a8 8 0 0 1 8 8v36H34V34a8 8 0 0 0-8-8z"/><path d="M34 58h38" class="s"/>',
  pillow: '<path d="M22 32q26-8 52 0 8 16 0 32-26 8-52 0-8-16 0-32z"/><path d="M32 42q16-5 32 0" class="s"/>',
  candle:
    '<rect x="32" y="42" width="32" height="32" rx="6"/><path d="M48 18c7 8 7 13 0 18-7-5-7-10 0-18z" class="d"/>',
  basket:
    '<path d="M24 42h48l-6 32H30z"/><path d="M32 42c2-24 30-24 32 0" class="k"/><path d="M38 50v16M48 50v16M58 50v16" class="s"/>',
  battery: '<rect x="30" y="20" width="36" height="56" rx="8"/><path d="m50 30-11 20h9l-2 16 11-20h-9z" class="h"/>',
  cable:
    '<path d="M24 64c0-34 24 4 28-18s20-14 20 8" class="l"/><rect x="18" y="62" width="12" height="14" rx="3"/><rect x="66" y="52" width="12" height="14" rx="3"/>',
  charger:
    '<rect x="28" y="34" width="40" height="40" rx="9"/><path d="M40 34V22M56 34V22" class="l"/><circle cx="48" cy="54" r="5" class="h"/>',
  headphones:
    '<path d="M26 56v-8a22 22 0 0 1 44 0v8" class="l"/><rect x="20" y="50" width="15" height="24" rx="6"/><rect x="61" y="50" width="15" height="24" rx="6"/>',
  lamp: '<path d="M34 44 44 20h22l8 24z"/><path d="M54 44v26M40 74h28" class="l"/>',
  speaker:
    '<rect x="28" y="18" width="40" height="60" rx="9"/><circle cx="48" cy="56" r="12" class="h"/><circle cx="48" cy="32" r="5" class="h"/>',
  mouse: '<rect x="31" y="20" width="34" height="56" rx="17"/><path d="M48 28v12" class="s"/>',
  puzzle: '<path d="M24 34h15c-4-14 16-14 12 0h17v15c14-4 14 16 0 12v15H24z"/>',
  backpack:
    '<path d="M30 40a18 18 0 0 1 36 0v30a6 6 0 0 1-6 6H36a6 6 0 0 1-6-6z"/><path d="M38 56h20v12H38zM42 22c0-8 12-8 12 0" class="s"/>',
  shirt: '<path d="m36 20-18 12 7 14 8-4v34h30V42l8 4 7-14-18-12c-4 8-20 8-24 0z"/>',
  sock: '<path d="M40 18h20v30l12 12c8 10-6 20-14 14L40 58z"/><path d="M40 28h20" class="s"/>',
  hat: '<path d="M26 58a22 26 0 0 1 44 0z"/><rect x="22" y="56" width="52" height="14" rx="6" class="d"/><circle cx="48" cy="28" r="7" class="d"/>',
  mat: '<path d="M24 36h40v34H24z"/><circle cx="64" cy="53" r="17" class="d"/><circle cx="64" cy="53" r="7" class="h"/>',
  bottle:
    '<path d="M40 34c0-6 3-6 3-14h10c0 8 3 8 3 14 6 4 6 8 6 14v24a5 5 0 0 1-5 5H39a5 5 0 0 1-5-5V48c0-6 0-10 6-14z"/><path d="M34 56h28" class="s"/>',
  tube: '<path d="M32 20h32l-5 44H37z"/><rect x="40" y="66" width="16" height="11" rx="3" class="d"/>',
  thermos:
    '<path d="M34 30h28l-3 44a4 4 0 0 1-4 4H41a4 4 0 0 1-4-4z"/><rect x="32" y="20" width="32" height="10" rx="4" class="d"/><path d="m40 58 5-9 4 6 3-4 4 7" class="t"/>',
  knifeBlock:
    '<path d="M34 42 40 20M46 42l6-24M57 44l6-20" class="l"/><path d="M28 40h38l6 36H28z"/><path d="M36 66h26" class="s"/>',
  containers:
    '<rect x="36" y="22" width="24" height="12" rx="4"/><rect x="31" y="39" width="34" height="15" rx="4"/><rect x="25" y="59" width="46" height="17" rx="5"/><path d="M34 22h28M29 39h38M23 59h50" class="k"/>',
  teapot:
    '<path d="M64 44c14-2 12 20-2 20M32 56 20 42" class="l"/><path d="M36 36h24c12 14 10 38-4 38H40c-14 0-16-24-4-38z"/><rect x="37" y="30" width="22" height="6" rx="3" class="d"/><circle cx="48" cy="26" r="3.5" class="d"/><rect x="42" y="42" width="12" height="20" rx="3" class="h"/>',
  muffinTray:
    '<rect x="18" y="28" width="60" height="42" rx="8"/><circle cx="28" cy="37" r="4.6" class="h"/><circle cx="28" cy="49" r="4.6" class="h"/><circle cx="28" cy="61" r="4.6" class="h"/><circle cx="41.3" cy="37" r="4.6" class="h"/><circle cx="41.3" cy="49" r="4.6" class="h"/><circle cx="41.3" cy="61" r="4.6" class="h"/><circle cx="54.6" cy="37" r="4.6" class="h"/><circle cx="54.6" cy="49" r="4.6" class="h"/><circle cx="54.6" cy="61" r="4.6" class="h"/><circle cx="68" cy="37" r="4.6" class="h"/><circle cx="68" cy="49" r="4.6" class="h"/><circle cx="68" cy="61" r="4.6" class="h"/>',
  blanket:
    '<rect x="22" y="56" width="52" height="16" rx="8"/><rect x="22" y="42" width="52" height="15" rx="7.5" class="d"/><rect x="22" y="28" width="52" height="15" rx="7.5"/><path d="M56 28v44M63 28v44" class="t"/>',
  bed: '<rect x="22" y="22" width="52" height="20" rx="6" class="d"/><rect x="27" y="30" width="19" height="12" rx="4" class="h"/><rect x="50" y="30" width="19" height="12" rx="4" class="h"/><rect x="20" y="42" width="56" height="32" rx="6"/><circle cx="34" cy="56" r="3" class="h"/><circle cx="48" cy="64" r="3" class="h"/><circle cx="62" cy="55" r="3" class="h"/>',
  organiser:
    '<path d="M32 44V26M44 44V20" class="l"/><rect x="55" y="26" width="10" height="18" rx="3" class="d"/><rect x="24" y="42" width="48" height="32" rx="5"/><path d="M24 58h48M44 50h8M44 66h8" class="t"/>',
  rug: '<rect x="18" y="32" width="60" height="36" rx="10"/><path d="M30 42h36M30 50h36M30 58h36" class="t"/>',
  wirelessBattery:
    '<rect x="29" y="22" width="38" height="52" rx="10"/><circle cx="48" cy="44" r="11" class="s"/><circle cx="48" cy="44" r="4" class="h"/><path d="M41 65h14" class="s"/>',
  hub: '<path d="M30 44c0-20 20-22 34-20" class="k"/><rect x="62" y="20" width="13" height="8" rx="3" class="d"/><rect x="18" y="44" width="60" height="22" rx="7"/><rect x="25" y="52" width="11" height="6" rx="1" class="h"/><rect x="41" y="52" width="11" height="6" rx="1" class="h"/><rect x="57" y="52" width="14" height="6" rx="3" class="h"/>',
  holder:
    '<path d="M48 52v20M34 75h28" class="l"/><circle cx="48" cy="38" r="19"/><circle cx="48" cy="38" r="11" class="s"/><circle cx="48" cy="38" r="3" class="h"/>',
  phoneCase:
    '<rect x="32" y="18" width="32" height="60" rx="8"/><rect x="36" y="22" width="15" height="15" rx="4" class="h"/><circle cx="40.5" cy="26.5" r="2.5" class="d"/><circle cx="46.5" cy="32.5" r="2.5" class="d"/>',
  glass:
    '<rect x="27" y="22" width="32" height="56" rx="7" class="d"/><rect x="37" y="18" width="32" height="56" rx="7"/><path d="m44 50 16-22M47 58l10-14" class="s"/>',
  socket:
    '<rect x="24" y="24" width="48" height="48" rx="14"/><circle cx="48" cy="48" r="16" class="h"/><circle cx="41" cy="48" r="3" class="d"/><circle cx="55" cy="48" r="3" class="d"/>',
  headlamp:
    '<ellipse cx="48" cy="44" rx="28" ry="15" class="l"/><rect x="33" y="46" width="30" height="24" rx="8" class="d"/><circle cx="48" cy="58" r="8" class="h"/>',
  garland:
    '<path d="M14 30q34 22 68 0M14 54q34 22 68 0" class="k"/><circle cx="24" cy="42" r="5"/><circle cx="40" cy="47" r="5"/><circle cx="56" cy="47" r="5"/><circle cx="72" cy="42" r="5"/><circle cx="24" cy="66" r="5"/><circle cx="40" cy="71" r="5"/><circle cx="56" cy="71" r="5"/><circle cx="72" cy="66" r="5"/>',
  screwdrivers:
    '<path d="M32 50v26M48 50v26M64 50v26" class="k"/><rect x="26" y="20" width="12" height="32" rx="5"/><rect x="42" y="26" width="12" height="26" rx="5" class="d"/><rect x="58" y="20" width="12" height="32" rx="5"/>',
  compressor:
    '<path d="M66 56c16 0 14 20 2 20" class="k"/><rect x="20" y="42" width="48" height="30" rx="7"/><circle cx="40" cy="36" r="13" class="d"/><circle cx="40" cy="36" r="9" class="h"/><path d="m40 36 4-5" class="k"/><path d="M30 60h26M30 66h26" class="t"/>',
  rope: '<ellipse cx="44" cy="44" rx="22" ry="16" class="l"/><ellipse cx="44" cy="52" rx="22" ry="16" class="l"/><path d="M66 54c8 2 8 8 8 12 8 4 4 13-3 11" class="k"/>',
  pocketKnife:
    '<path d="M62 56 44 22c14 2 22 16 24 32zM32 56l-8-22 6-2 9 22z" class="d"/><rect x="20" y="54" width="56" height="17" rx="8.5"/><path d="M48 58v9M43.5 62.5h9" class="s"/>',
  blocks:
    '<rect x="24" y="54" width="22" height="22" rx="3"/><rect x="50" y="54" width="22" height="22" rx="3" class="d"/><rect x="30" y="40" width="36" height="11" rx="3"/><path d="m48 18 16 19H32z" class="d"/>',
  house:
    '<rect x="27" y="42" width="42" height="34" rx="3"/><path d="m48 18 28 26H20z" class="d"/><circle cx="38" cy="54" r="5" class="h"/><rect x="51" y="56" width="12" height="20" rx="2" class="h"/><circle cx="38" cy="68" r="2.5" class="h"/>',
  bucket:
    '<path d="M26 44c0-24 34-24 34 0M72 24v32" class="k"/><path d="M24 42h38l-5 33H29z"/><path d="M65 56h14v12l-7 8-7-8z" class="d"/><path d="M32 58q5-5 11 0t11 0" class="t"/>',
  paints:
    '<rect x="18" y="34" width="60" height="36" rx="6"/><circle cx="29.0" cy="45" r="5" fill="hsl(0 80% 72%)"/><circle cx="41.7" cy="45" r="5" fill="hsl(45 80% 72%)"/><circle cx="54.4" cy="45" r="5" fill="hsl(90 80% 72%)"/><circle cx="67.1" cy="45" r="5" fill="hsl(135 80% 72%)"/><circle cx="29.0" cy="59" r="5" fill="hsl(180 80% 72%)"/><circle cx="41.7" cy="59" r="5" fill="hsl(225 80% 72%)"/><circle cx="54.4" cy="59" r="5" fill="hsl(270 80% 72%)"/><circle cx="67.1" cy="59" r="5" fill="hsl(315 80% 72%)"/><path d="M26 26h44" class="k"/>',
  doll: '<path d="M26 46h44" class="l"/><path d="M42 38h12l12 40H30z"/><circle cx="48" cy="28" r="11" class="d"/><path d="M48 20v16M40 28h16" class="s"/><path d="M43 56h10l3 16H40z" class="h"/>',
  embroidered:
    '<path d="m37 20-14 8-7 28 10 3 7-18v35h30V41l7 18 10-3-7-28-14-8c-4 7-18 7-22 0z"/><path d="M44 30v24M52 30v24M26 34l-5 19M70 34l5 19M36 70h24" stroke="#c62f3b" stroke-width="3.5" stroke-dasharray="3 2"/>',
  hoodie:
    '<path d="m36 26-13 7-7 35 9 2 7-22v30h32V48l7 22 9-2-7-35-13-7z"/><path d="M35 28c0-18 26-18 26 0L48 38z" class="d"/><path d="M44 38v9M52 38v9M41 60h14l3 10H38z" class="t"/>',
  glove:
    '<path d="M38 46V26M46 44V21M54 44V23M61 48V30M36 56l-9-12" class="l"/><rect x="34" y="42" width="30" height="26" rx="8"/><rect x="36" y="67" width="26" height="10" rx="3" class="d"/>',
  bands:
    '<rect x="22" y="22" width="52" height="8" rx="4"/><rect x="25" y="33" width="46" height="8" rx="4" class="d"/><rect x="28" y="44" width="40" height="8" rx="4"/><rect x="31" y="55" width="34" height="8" rx="4" class="d"/><rect x="34" y="66" width="28" height="8" rx="4"/>',
  dropper:
    '<rect x="43" y="16" width="10" height="16" rx="5" class="d"/><rect x="40" y="30" width="16" height="9" rx="2" class="d"/><rect x="33" y="39" width="30" height="38" rx="8"/><path d="M48 49c8 10 6 17 0 17s-8-7 0-17z" class="h"/>',
  petBed:
    '<ellipse cx="48" cy="56" rx="31" ry="18"/><ellipse cx="48" cy="52" rx="22" ry="10" class="h"/><path d="M37 54V32l7 6h8l7-6v22q-11 7-22 0z" class="d"/>',
  collar:
    '<ellipse cx="48" cy="42" rx="26" ry="16" class="l"/><rect x="41" y="53" width="14" height="10" rx="3" class="d"/><circle cx="48" cy="71" r="6"/>',
} as const
export type Shape = keyof typeof SHAPES
export const isShape = (name: string): name is Shape => Object.hasOwn(SHAPES, name)

/** A place on the colour wheel (0 to 359), or one of the colours that are too quiet for it. */
export type Hue = number | keyof typeof NEUTRALS

interface Tints {
  ground: [from: string, to: string]
  body: [from: string, to: string]
  dark: string
  light: string
}

const NEUTRALS = {
  khaki: { ground: ['#f3f1e6', '#dfdbc6'], body: ['#8d885f', '#6a6644'], dark: '#4b482f', light: '#e3dfc8' },
  black: { ground: ['#f0f0f3', '#d9dae0'], body: ['#37383f', '#1d1e23'], dark: '#0e0e11', light: '#8b8d98' },
  graphite: { ground: ['#eff1f4', '#d6dae1'], body: ['#6b717d', '#4b505b'], dark: '#383c45', light: '#d3d7de' },
  white: { ground: ['#d8dee8', '#b4bfd0'], body: ['#ffffff', '#eef0f4'], dark: '#66728a', light: '#8f9bb0' },
} satisfies Record<string, Tints>

function tintsOf(hue: Hue): Tints {
  if (typeof hue === 'string') return NEUTRALS[hue]
  const tint = (saturation: number, light: number) => `hsl(${hue}, ${saturation}%, ${light}%)`
  return {
    ground: [tint(46, 94), tint(42, 84)],
    body: [tint(48, 56), tint(50, 42)],
    dark: tint(52, 34),
    light: tint(46, 88),
  }
}

/** Photos of one and the same thing: from the front, leaning, close up. */
const VIEWS = ['rotate(0)', 'rotate(-14 48 52)', 'translate(-25 -14) scale(1.5)']

export function drawPicture(shape: Shape, hue: Hue, view = 0): string {
  const { ground, body, dark, light } = tintsOf(hue)
  const stops = ([from, to]: Tints['body']) => `<stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/>`
  const line = (colour: string, width: number) =>
    `fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"`
  // As attributes, not a style sheet: the canvas that composes posters from these pictures reads none.
  const paints: Record<string, string> = {
    d: `fill="${dark}"`,
    h: `fill="${light}"`,
    l: line(body[1], 6),
    k: line(dark, 3),
    s: line(light, 3),
    t: line(light, 1.8),
  }
  const figure = SHAPES[shape].replace(/class="(\w)"/g, (_, name: string) => paints[name] ?? '')
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96"><defs><linearGradient id="g" x2="1" y2="1">${stops(ground)}</linearGradient><linearGradient id="f" x2="0" y2="1">${stops(body)}</linearGradient></defs><path fill="url(#g)" d="M0 0h96v96H0z"/><g fill="url(#f)" transform="${VIEWS[view]}">${figure}</g></svg>`
}

/** As a marketplace sends them. The tests' browsers would spend more on unpacking fifty of these than on the rest of a list. */
const SIDE = isTestMode ? 96 : 480
const photos = new Map<string, Promise<Buffer>>()

/** As a marketplace has it: a browser opens a whole document for each drawing, and a table full of them scrolls badly. */
export function photoOf(shape: Shape, hue: Hue): Promise<Buffer> {
  const drawing = drawPicture(shape, hue).replace('<svg', `<svg width="${SIDE}" height="${SIDE}"`)
  const photo = photos.get(drawing) ?? photographed(drawing)
  photos.set(drawing, photo)
  return photo
}
async function photographed(drawing: string) {
  const { createCanvas, loadImage } = await import('@napi-rs/canvas')
  const canvas = createCanvas(SIDE, SIDE)
  canvas.getContext('2d').drawImage(await loadImage(Buffer.from(drawing)), 0, 0)
  return canvas.encode('webp', 88)
}
