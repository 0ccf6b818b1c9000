/**
 * Says where the hero's floating logos stand and how far each moves away from the pointer.
 * `FloatingLogos` picks one of the two lists by window width and spreads `at` into the inline
 * style of each place. On pointer moves it passes each centre's offset to `shyOffset` and writes
 * the result as a shift in pixels.
 */
export interface LogoPlace {
  domain: string
  at: Partial<Record<'top' | 'bottom' | 'left' | 'right', string>>
}

/**
 * The two halves mirror each other: the first six hang on the left edge, and the last six repeat
 * the same heights and insets on the right. Domains serve as React keys, so none may occur twice
 * in a list.
 */
export const FLOATING_LOGOS_WIDE: readonly LogoPlace[] = [
  { domain: 'novaposhta.ua', at: { top: '10%', left: '9%' } },
  { domain: 'prom.ua', at: { top: '25%', left: '4%' } },
  { domain: 'ukrposhta.ua', at: { top: '40%', left: '12%' } },
  { domain: 'vchasno.ua', at: { top: '55%', left: '5%' } },
  { domain: 'checkbox.ua', at: { top: '70%', left: '11%' } },
  { domain: 'kasta.ua', at: { top: '85%', left: '6%' } },
  { domain: 'rozetka.com.ua', at: { top: '10%', right: '9%' } },
  { domain: 'olx.ua', at: { top: '25%', right: '4%' } },
  { domain: 'telegram.org', at: { top: '40%', right: '12%' } },
  { domain: 'monobank.ua', at: { top: '55%', right: '5%' } },
  { domain: 'epicentrk.ua', at: { top: '70%', right: '11%' } },
  { domain: 'novapay.ua', at: { top: '85%', right: '6%' } },
]
export const FLOATING_LOGOS_PHONE: readonly LogoPlace[] = [
  { domain: 'novaposhta.ua', at: { top: '15%', left: '3%' } },
  { domain: 'rozetka.com.ua', at: { top: '15%', right: '3%' } },
  // Beside the link to the film; higher up, the mascot's bubble would leave a sliver of them.
  { domain: 'telegram.org', at: { bottom: '31%', right: '2%' } },
  { domain: 'olx.ua', at: { bottom: '31%', left: '2%' } },
  { domain: 'prom.ua', at: { bottom: '4%', left: '4%' } },
  { domain: 'monobank.ua', at: { bottom: '4%', right: '4%' } },
]

/**
 * Both numbers are in pixels: the distance at which the pointer is first felt, and the largest
 * shift.
 */
const REACH = 150
const FARTHEST = 55

/** How far a logo gives way, when its centre lies at (x, y) from the pointer. */
export function shyOffset(x: number, y: number): [x: number, y: number] {
  const distance = Math.hypot(x, y)
  // At 150 or more the shift is zero, which also sends a logo home once the pointer has moved off.
  if (distance >= REACH) return [0, 0]
  const push = FARTHEST * (1 - distance / REACH)
  // For (60, 80) the distance is 100 and the push 55 × (1 − 100 / 150) ≈ 18.3, giving about [11,
  // 14.7], straight away from the pointer. Exactly on the centre there is no direction and the
  // division would give NaN, so the full 55 goes to the right.
  return distance ? [(push * x) / distance, (push * y) / distance] : [push, 0]
}
