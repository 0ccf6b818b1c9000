/*
 * A set of small outline icons, each with its own default size. They hand their paths to one
 * shared frame, which sets the stroke, the scale and the hiding from screen readers, so a button
 * that holds nothing else needs a label of its own.
 */
import type { ReactNode } from 'react'

interface MiniIconProps {
  /** Size in px. */
  s?: number
}

/**
 * Paths are drawn on a 24 by 24 grid and scaled to `s`, the stroke with them: at 12 px the 2-unit
 * line comes out 1 px thick. `currentColor` takes the text's colour.
 */
function Drawing({ s, children }: { s: number; children: ReactNode }) {
  return (
    <svg
      width={s}
      height={s}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={2}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      {children}
    </svg>
  )
}

/** Small line icons in the colour of the text around them. */
export const MINI_ICONS = {
  Search: ({ s = 13 }: MiniIconProps) => (
    <Drawing s={s}>
      <circle cx="11" cy="11" r="7" />
      <path d="m20 20-4-4" />
    </Drawing>
  ),
  Sync: ({ s = 12 }: MiniIconProps) => (
    <Drawing s={s}>
      <path d="M3 12a9 9 0 0 1 15.3-6.4L21 8M21 3v5h-5M21 12a9 9 0 0 1-15.3 6.4L3 16M3 21v-5h5" />
    </Drawing>
  ),
  X: ({ s = 12 }: MiniIconProps) => (
    <Drawing s={s}>
      <path d="M18 6 6 18M6 6l12 12" />
    </Drawing>
  ),
  Link: ({ s = 11 }: MiniIconProps) => (
    <Drawing s={s}>
      <path d="M10 13a5 5 0 0 0 7.5.5l3-3a5 5 0 0 0-7-7l-1.7 1.7M14 11a5 5 0 0 0-7.5-.5l-3 3a5 5 0 0 0 7 7l1.7-1.7" />
    </Drawing>
  ),
  Box: ({ s = 13 }: MiniIconProps) => (
    <Drawing s={s}>
      <path d="M21 8v8l-9 5-9-5V8l9-5zM3.3 7.8 12 12.7l8.7-4.9M12 21.5v-8.8" />
    </Drawing>
  ),
  Tag: ({ s = 12 }: MiniIconProps) => (
    <Drawing s={s}>
      <path d="M12.6 2.6A2 2 0 0 0 11.2 2H4a2 2 0 0 0-2 2v7.2a2 2 0 0 0 .6 1.4l8.7 8.7a2.4 2.4 0 0 0 3.4 0l6.6-6.6a2.4 2.4 0 0 0 0-3.4z" />
      <circle cx="7.5" cy="7.5" r="1" />
    </Drawing>
  ),
}
