/*
 * Draws a swatch for each listed colour variable, then sample text that shows headings, Ukrainian
 * letters, digits and the fainter text colours in use.
 */
import { Section } from './Show'

/**
 * Names stand without their leading dashes: 'card-2' is painted as var(--card-2). Each is also the
 * React key, so none may repeat. A name the styles don't define raises no error; its swatch just
 * stays transparent.
 */
const TOKENS = [
  'bg',
  'card',
  'card-2',
  'text',
  'text-2',
  'text-3',
  'acc-soft',
  'prom',
  'rozetka',
  'positive',
  'positive-soft',
  'negative',
  'negative-soft',
  'warning',
  'warning-soft',
  'info',
  'lg-surface',
  'lg-surface-2',
  'viz-series-1',
  'viz-series-2',
  'viz-bar',
]

export default function Tokens() {
  return (
    <Section title="Кольори">
      <div style={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(104px, 1fr))', gap: '14px 12px' }}>
        {TOKENS.map((name) => (
          <span key={name} className="gallery-swatch">
            <i style={{ background: `var(--${name})` }} />
            {name}
          </span>
        ))}
      </div>
      <div>
        <h1 style={{ fontSize: 28 }}>Замовлення № 318 — ґанок, їжак, 1 250 ₴</h1>
        <p style={{ color: 'var(--text-2)', maxWidth: 620 }}>
          Продавець бачить цей текст вісім годин на день: він має читатися без зусиль. The quick brown fox, 0123456789.
        </p>
        <p className="kx-mono" style={{ color: 'var(--text-3)' }}>
          20 4500 1234 5678 · UA21 3223 1300 0002 6007 2335 6600 1
        </p>
      </div>
    </Section>
  )
}
