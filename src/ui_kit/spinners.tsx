/*
 * Draws two busy indicators, sized by a name or by a number of pixels. One turns an SVG ring whose
 * halves fade through gradients, the other is a plain box that CSS animates. Both need keyframes
 * from the page's styles, `spin` and `smoothMorph`, and stand still without them. The caller's
 * `style` is spread last, so it wins over the computed values.
 */
import { type CSSProperties, type SVGAttributes, useId } from 'react'

export const SPINNER_SIZES = { sm: 16, default: 20, md: 24, lg: 32 }
export const SPINNER_SPEEDS = { slow: '2s', normal: '0.9s', fast: '0.5s' }
export const MORPH_SPINNER_SIZES = { sm: 24, md: 32, lg: 48 }

function lookUp<T>(table: Record<string, T>, key: string, otherwise: T): T {
  // Only own keys count: a name like 'constructor' would otherwise find what every object
  // inherits.
  return Object.hasOwn(table, key) ? (table[key] ?? otherwise) : otherwise
}

/**
 * What is left of the SVG attributes goes to the inner drawing; `className` and `style` go to the
 * span that turns.
 */
interface GradientSpinnerProps extends Omit<SVGAttributes<SVGSVGElement>, 'color' | 'style'> {
  size?: keyof typeof SPINNER_SIZES | number
  speed?: keyof typeof SPINNER_SPEEDS
  color?: string
  style?: CSSProperties
}

export function GradientSpinner({
  size = 'md',
  speed = 'normal',
  color = 'currentColor',
  style,
  className,
  ...drawing
}: GradientSpinnerProps) {
  // Ids of gradients are shared by the whole page: with fixed ones, a spinner could take its fill
  // from another.
  const id = useId()
  const px = typeof size === 'number' ? size : lookUp(SPINNER_SIZES, size, SPINNER_SIZES.md)
  const turn = lookUp(SPINNER_SPEEDS, speed, SPINNER_SPEEDS.normal)
  return (
    <span
      data-spinner
      className={className}
      style={{
        display: 'inline-block',
        flex: 'none',
        width: px,
        height: px,
        color,
        animation: `spin ${turn} linear infinite`,
        ...style,
      }}
    >
      <svg viewBox="0 0 24 24" width="100%" height="100%" fill="none" aria-hidden="true" {...drawing}>
        <defs>
          <linearGradient id={`${id}l`} x1="0" y1="0" x2="0" y2="1">
            <stop stopColor="currentColor" />
            <stop offset="1" stopColor="currentColor" stopOpacity="0.55" />
          </linearGradient>
          <linearGradient id={`${id}r`} x1="0" y1="0" x2="0" y2="1">
            <stop stopColor="currentColor" stopOpacity="0" />
            <stop offset="1" stopColor="currentColor" stopOpacity="0.55" />
          </linearGradient>
        </defs>
        <path d="M11.4 2a10 10 0 0 0 0 20v-3a7 7 0 0 1 0-14z" fill={`url(#${id}l)`} />
        <path d="M12.6 2a10 10 0 0 1 0 20v-3a7 7 0 0 0 0-14z" fill={`url(#${id}r)`} />
      </svg>
    </span>
  )
}

interface MorphSpinnerProps {
  size?: keyof typeof MORPH_SPINNER_SIZES | number
  color?: string
  style?: CSSProperties
  className?: string
}

export function MorphSpinner({ size = 'md', color = 'currentColor', style, className }: MorphSpinnerProps) {
  // The same names mean larger boxes here: 'md' gives 32 pixels, against 24 for the ring.
  const px = typeof size === 'number' ? size : lookUp(MORPH_SPINNER_SIZES, size, MORPH_SPINNER_SIZES.md)
  return (
    <span
      className={className}
      style={{
        display: 'inline-block',
        flex: 'none',
        width: px,
        height: px,
        background: color,
        animation: 'smoothMorph 3s ease-in-out infinite',
        ...style,
      }}
    />
  )
}
