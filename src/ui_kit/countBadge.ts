import type { CSSProperties } from 'react'

/** A small count at the top right corner of a button. */
export const COUNT_BADGE_STYLE: CSSProperties = {
  position: 'absolute',
  top: -6,
  right: -6,
  display: 'grid',
  placeItems: 'center',
  minWidth: 16,
  height: 16,
  padding: '0 4px',
  borderRadius: 999,
  background: 'var(--negative, #e5484d)',
  color: '#fff',
  font: '700 10px/1 Geist, system-ui, sans-serif',
  fontVariantNumeric: 'tabular-nums',
  boxShadow: '0 0 0 2px var(--card)',
}
