import type { CSSProperties } from 'react'

/** Hands a colour from data to the style sheets, as `--tint`. */
export const tint = (color: string): CSSProperties & { '--tint': string } => ({ '--tint': color })
