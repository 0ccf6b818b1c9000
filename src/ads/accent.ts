/*
 * Keeps the accent colour of the ads pages: reads it from storage, derives the CSS variables from
 * it and sets them on the root element. An unreadable colour falls back to the default wherever it
 * comes in.
 */
import { readText, removeKey, writeText } from '@/core/storage'
import { contrastRatio, inkOn, mixHexColors, normalizeHexColor, rgbOf } from './colors'

export const ADS_DEFAULT_ACCENT = '#B6E356'
export const ADS_ACCENT_PRESETS = [
  { color: ADS_DEFAULT_ACCENT, name: 'Лайм' },
  { color: '#6366F1', name: 'Фірмовий фіолетовий' },
  { color: '#5C93F9', name: 'Синій' },
  { color: '#FF7A1A', name: 'Помаранчевий' },
  { color: '#FF4D8D', name: 'Рожевий' },
  { color: '#22C55E', name: 'Зелений' },
  { color: '#14B8A6', name: 'Бірюзовий' },
]

const READABLE_CONTRAST = 4.5
const LIGHTENING_STEPS = [0.15, 0.3, 0.45, 0.6, 0.75, 0.9]

/**
 * Lightens a dark accent until it can be read as text on black. Each step mixes the original
 * accent with white and not the previous result, so the steps don't add up; the loop stops at the
 * first one that reaches 4.5.
 */
function readableOnBlack(accent: string): string {
  let text = accent === ADS_DEFAULT_ACCENT ? '#C7F95C' : accent
  for (const step of LIGHTENING_STEPS) {
    if (contrastRatio(text, '#000000') >= READABLE_CONTRAST) break
    text = mixHexColors(accent, '#FFFFFF', step)
  }
  return text
}

export function accentCssVars(color: string) {
  const accent = normalizeHexColor(color) ?? ADS_DEFAULT_ACCENT
  const text = readableOnBlack(accent)
  // The rgb variable holds the readable text colour, not the accent itself, so the two can differ
  // for a dark accent.
  return {
    '--ah-accent': accent,
    '--ah-accent-rgb': rgbOf(text).join(','),
    '--ah-accent-text': text,
    '--ah-accent-ink': inkOn(accent),
    '--ah-accent-cell': mixHexColors(accent, '#000000', 0.93),
  }
}

export const loadAdsAccent = () => normalizeHexColor(readText('adshub_accent')) ?? ADS_DEFAULT_ACCENT

export function applyAdsAccent(color: string, persist = false) {
  const vars = accentCssVars(color)
  for (const [name, value] of Object.entries(vars)) document.documentElement.style.setProperty(name, value)
  // The default is stored as no entry at all, which loadAdsAccent reads back as the default.
  // Without persist the colour is set on the page but not remembered.
  if (persist && vars['--ah-accent'] === ADS_DEFAULT_ACCENT) removeKey('adshub_accent')
  else if (persist) writeText('adshub_accent', vars['--ah-accent'])
  return vars
}
