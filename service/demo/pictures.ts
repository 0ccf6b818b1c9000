/** Small pictures of goods, drawn by code: a tinted ground and a simple shape on a grid of 96. */
const SHAPES = {
  cup: '<path d="M30 30h34v28a14 14 0 0 1-14 14h-6a14 14 0 0 1-14-14z"/><path d="M64 38h6a8 8 0 0 1 0 18h-7" class="l"/>',
  knife: '<path d="M28 62 62 20c8 10 4 24-8 34L42 66z"/><path d="m30 66 10 8-8 6-8-8z" class="d"/>',
  board: '<rect x="26" y="22" width="44" height="54" rx="9"/><circle cx="61" cy="31" r="3.5" class="h"/>',
  pan: '<circle cx="42" cy="50" r="21"/><circle cx="42" cy="50" r="14" class="h"/><path d="m58 37 17-14" class="l"/>',
  box: '<path d="m48 20 26 12v28L48 74 22 60V32z"/><path d="m22 32 26 13 26-13M48 45v29" class="s"/>',
  towel: '<path d="M26 26h38a8 8 0 0 1 8 8v36H34V34a8 8 0 0 0-8-8z"/><path d="M34 58h38" class="s"/>',
  pillow: '<path d="M22 32q26-8 52 0 8 16 0 32-26 8-52 0-8-16 0-32z"/><path d="M32 42q16-5 32 0" class="s"/>',
  candle:
    '<rect x="32" y="42" width="32" height="32" rx="6"/><path d="M48 18c7 8 7 13 0 18-7-5-7-10 0-18z" class="d"/>',
  basket: '<path d="M24 42h48l-6 32H30z"/><path d="M32 42c2-24 30-24 32 0M38 50v16M48 50v16M58 50v16" class="s"/>',
  battery: '<rect x="30" y="20" width="36" height="56" rx="8"/><path d="m50 30-11 20h9l-2 16 11-20h-9z" class="h"/>',
  cable:
    '<path d="M24 64c0-34 24 4 28-18s20-14 20 8" class="l"/><rect x="18" y="62" width="12" height="14" rx="3"/><rect x="66" y="52" width="12" height="14" rx="3"/>',
  charger:
    '<rect x="28" y="34" width="40" height="40" rx="9"/><path d="M40 34V22M56 34V22" class="l"/><circle cx="48" cy="54" r="5" class="h"/>',
  headphones:
    '<path d="M26 56v-8a22 22 0 0 1 44 0v8" class="l"/><rect x="20" y="50" width="15" height="24" rx="6"/><rect x="61" y="50" width="15" height="24" rx="6"/>',
  phone:
    '<rect x="32" y="18" width="32" height="60" rx="7"/><rect x="37" y="26" width="22" height="40" rx="2" class="h"/>',
  lamp: '<path d="M34 44 44 20h22l8 24z"/><path d="M54 44v26M40 74h28" class="l"/>',
  speaker:
    '<rect x="28" y="18" width="40" height="60" rx="9"/><circle cx="48" cy="56" r="12" class="h"/><circle cx="48" cy="32" r="5" class="h"/>',
  mouse: '<rect x="31" y="20" width="34" height="56" rx="17"/><path d="M48 28v12" class="s"/>',
  tool: '<path d="m26 68 24-24a15 15 0 0 1 20-18l-9 9 3 6 7 2 8-9a15 15 0 0 1-19 19L36 78z" transform="translate(-4 -2)"/>',
  puzzle: '<path d="M24 34h15c-4-14 16-14 12 0h17v15c14-4 14 16 0 12v15H24z"/>',
  backpack:
    '<path d="M30 40a18 18 0 0 1 36 0v30a6 6 0 0 1-6 6H36a6 6 0 0 1-6-6z"/><path d="M38 56h20v12H38zM42 22c0-8 12-8 12 0" class="s"/>',
  gift: '<rect x="26" y="40" width="44" height="34" rx="4"/><path d="M48 40v34M26 52h44" class="s"/><path d="M48 38c-20-2-14-22 0-6 14-16 20 4 0 6z" class="d"/>',
  shirt: '<path d="m36 20-18 12 7 14 8-4v34h30V42l8 4 7-14-18-12c-4 8-20 8-24 0z"/>',
  sock: '<path d="M40 18h20v30l12 12c8 10-6 20-14 14L40 58z"/><path d="M40 28h20" class="s"/>',
  hat: '<path d="M26 58a22 26 0 0 1 44 0z"/><rect x="22" y="56" width="52" height="14" rx="6" class="d"/><circle cx="48" cy="28" r="7" class="d"/>',
  mat: '<path d="M24 36h40v34H24z"/><circle cx="64" cy="53" r="17" class="d"/><circle cx="64" cy="53" r="7" class="h"/>',
  bottle:
    '<path d="M40 34c0-6 3-6 3-14h10c0 8 3 8 3 14 6 4 6 8 6 14v24a5 5 0 0 1-5 5H39a5 5 0 0 1-5-5V48c0-6 0-10 6-14z"/><path d="M34 56h28" class="s"/>',
  tube: '<path d="M32 20h32l-5 44H37z"/><rect x="40" y="66" width="16" height="11" rx="3" class="d"/>',
  paw: '<path d="M48 46c12 0 20 12 18 21-2 8-11 4-18 4s-16 4-18-4c-2-9 6-21 18-21z"/><circle cx="29" cy="42" r="6.5"/><circle cx="41" cy="30" r="7"/><circle cx="56" cy="30" r="7"/><circle cx="67" cy="42" r="6.5"/>',
} as const
export type Shape = keyof typeof SHAPES

export function drawPicture(shape: Shape, hue: number): string {
  const tint = (saturation: number, light: number) => `hsl(${hue} ${saturation}% ${light}%)`
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96"><defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${tint(46, 94)}"/><stop offset="1" stop-color="${tint(42, 84)}"/></linearGradient><linearGradient id="f" x2="0" y2="1"><stop stop-color="${tint(48, 56)}"/><stop offset="1" stop-color="${tint(50, 42)}"/></linearGradient></defs><style>.d{fill:${tint(52, 34)}}.h{fill:${tint(46, 88)}}.l{fill:none;stroke:${tint(50, 42)};stroke-width:6;stroke-linecap:round;stroke-linejoin:round}.s{fill:none;stroke:${tint(46, 84)};stroke-width:3;stroke-linecap:round}</style><path fill="url(#g)" d="M0 0h96v96H0z"/><g fill="url(#f)">${SHAPES[shape]}</g></svg>`
}
