/*
 * Works out where the dock and its orb stand beside a target's box, kept within the window's
 * height.
 */
import type { PageBox } from '../mascot/pageBox'

/** Where the dock stands in flight, and on which side of its target. */
export interface Placement {
  left: number
  top: number
  orbTop: number
  side: 'left' | 'right'
}

const MARGIN = 12
/** The gaps, the orb and the bubble. */
const HINT_WIDTH = 12 + 74 + 12 + 270

/**
 * The margin is applied first and `most` last, so `most` wins when it is the smaller.
 */
const within = (value: number, most: number) => Math.min(Math.max(value, MARGIN), most)
const middleOf = ({ top, height }: PageBox) => top + height / 2

/**
 * In a window 800 high, a target centred at 700 puts the orb at 669, but the dock at 368, so that
 * a panel of 420 still fits above the margin.
 */
export function besideStop(target: PageBox, windowHeight: number, panelHeight = 420): Placement {
  const orbTop = within(middleOf(target) - 31, windowHeight - 74)
  const top = within(orbTop - 28, Math.max(MARGIN, windowHeight - panelHeight - MARGIN))
  return { left: Math.round(target.right + 14), top, orbTop, side: 'right' }
}

/**
 * `HINT_WIDTH` is 368: a target at 500 puts the dock at 132, and the bound of 420 keeps the left
 * side from running out of the window.
 */
export function besideHint(target: PageBox, windowHeight: number): Placement {
  const side = target.left > 420 ? 'left' : 'right'
  const orbTop = within(middleOf(target) - 37, windowHeight - 86)
  const left = Math.round(side === 'left' ? target.left - HINT_WIDTH : target.right + 12)
  return { left, top: within(orbTop - 30, windowHeight - 190), orbTop, side }
}
