import { useSyncExternalStore } from 'react'

type Breakpoint = 'sm' | 'md' | 'lg' | 'xl'

function breakpointOf(width: number): Breakpoint {
  if (width < 768) return 'sm'
  if (width < 1280) return 'md'
  return width < 1440 ? 'lg' : 'xl'
}
function onResize(changed: () => void) {
  window.addEventListener('resize', changed)
  return () => window.removeEventListener('resize', changed)
}
export const useBreakpoint = () => useSyncExternalStore(onResize, () => breakpointOf(window.innerWidth))

const COLUMNS = { sm: 1, md: 8, lg: 12, xl: 12 }

/** Row and weight count on wide windows; below them each card has a row of its own, on phones at its `phone` place. */
const OVERVIEW_GRID = [
  { key: 'main', row: 1, weight: 5, phone: 1 },
  { key: 'helpers', row: 1, weight: 7, phone: 2 },
  { key: 'chart', row: 2, weight: 7, phone: 7 },
  { key: 'money', row: 2, weight: 5, phone: 3 },
  { key: 'buyout', row: 3, weight: 7, phone: 5 },
  { key: 'transit', row: 3, weight: 5, phone: 4 },
  { key: 'markets', row: 4, weight: 6, phone: 8 },
  { key: 'shops', row: 4, weight: 6, phone: 9 },
  { key: 'hits', row: 5, weight: 7, phone: 10 },
  { key: 'low', row: 5, weight: 5, phone: 6 },
  { key: 'cross', row: 6, weight: 12, phone: 11 },
] as const
export type CardKey = (typeof OVERVIEW_GRID)[number]['key']

/** The cards that are present, in their order, with the columns that each takes. One alone in its row takes them all. */
export function layoutOverviewGrid(isPresent: (key: CardKey) => boolean, tier: Breakpoint) {
  const present = OVERVIEW_GRID.filter(({ key }) => isPresent(key))
  const isWide = tier === 'lg' || tier === 'xl'
  if (tier === 'sm') present.sort((one, other) => one.phone - other.phone)
  return present.map(({ key, row, weight }) => {
    const hasNeighbour = isWide && present.some((other) => other.row === row && other.key !== key)
    return { key, span: hasNeighbour ? weight : COLUMNS[tier] }
  })
}
