/*
 * Keeps line icons as SVG path data and draws one by its key. The outlines go into the page
 * itself, so showing an icon needs no further request.
 */
import { html } from './html'

/**
 * The closing z returns the pen to 12,3, so what follows in target and clock starts there: "m0 4"
 * moves to 12,7, and "v5" then draws the hand down to the centre at 12,12.
 */
const RING = 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18z'

/** Strokes on a grid of 24. */
export const ICONS: Record<string, string> = {
  truck: 'M5 17H2V6h12v11H9m5-8h4l4 4v4h-3M7 15a2 2 0 1 0 0 4 2 2 0 0 0 0-4zm10 0a2 2 0 1 0 0 4 2 2 0 0 0 0-4z',
  card: 'M3 6h18v13H3zm0 4h18M7 15h4',
  return: 'M8 4 3 9l5 5M3 9h12a5.5 5.5 0 0 1 0 11h-5',
  shield: 'm12 3 8 3v6c0 5-4 8-8 9-4-1-8-4-8-9V6zm-3 9 2 2 4-4',
  bolt: 'M13 2 4 14h7l-1 8 10-12h-7z',
  target: `${RING}m0 5a4 4 0 1 0 0 8 4 4 0 0 0 0-8zm0 4h.01`,
  weight: 'M7 9h10l3 12H4zm5-6a3 3 0 1 0 0 6 3 3 0 0 0 0-6z',
  wifi: 'M2 9a15 15 0 0 1 20 0M5 13a10 10 0 0 1 14 0M8.5 16.5a5 5 0 0 1 7 0M12 20h.01',
  sliders: 'M3 6h18M3 12h18M3 18h18M15 4v4M8 10v4m9 2v4',
  box: 'm12 2 9 5v10l-9 5-9-5V7zM3 7l9 5 9-5m-9 5v10',
  clock: `${RING}m0 4v5l3 2`,
  leaf: 'M6 18C3 9 10 4 20 4c0 10-5 17-14 14zm-3 3L14 10',
  heart: 'M12 20 4.5 12.5A4.8 4.8 0 0 1 12 6.5a4.8 4.8 0 0 1 7.5 6z',
  drop: 'M12 3c4 5 7 8 7 11a7 7 0 0 1-14 0c0-3 3-6 7-11z',
  sun: 'M12 8a4 4 0 1 0 0 8 4 4 0 0 0 0-8zm0-6v2m0 16v2M2 12h2m16 0h2M5 5l1 1m12 12 1 1M5 19l1-1M18 6l1-1',
  star: 'm12 3 3 6 6 1-4.5 4.5L18 21l-6-3-6 3 1.5-6.5L3 10l6-1z',
  check: 'm4 13 5 5L20 7',
  gift: 'M3 8h18v4H3zm2 4v9h14v-9m-7-4v13m0-13C10 1 4 4 8 8m4 0c2-7 8-4 4 0',
  home: 'm3 11 9-8 9 8v10h-6v-7H9v7H3z',
  ruler: 'M2 16 16 2l6 6L8 22zm5-5 2 2m2-6 2 2',
}

/**
 * Object.hasOwn keeps inherited names such as "constructor" from counting as icons. An unknown key
 * gives false, which the template writes as nothing.
 */
export const icon = (key: unknown) =>
  typeof key === 'string' &&
  Object.hasOwn(ICONS, key) &&
  html`<svg class="icon" viewBox="0 0 24 24" aria-hidden="true"><path d="${ICONS[key]}"/></svg>`
