/** Icons of the list, one path each: a page holds a thousand of them, and every element costs. */
const PATHS = {
  printer:
    'M6 18H4a2 2 0 0 1-2-2v-5a2 2 0 0 1 2-2h16a2 2 0 0 1 2 2v5a2 2 0 0 1-2 2h-2M6 9V3a1 1 0 0 1 1-1h10a1 1 0 0 1 1 1v6M7 14h10a1 1 0 0 1 1 1v6a1 1 0 0 1-1 1H7a1 1 0 0 1-1-1v-6a1 1 0 0 1 1-1z',
  back: 'M9 14 4 9l5-5M4 9h10.5a5.5 5.5 0 0 1 0 11H11',
  tick: 'M20 6 9 17l-5-5',
  cross: 'M18 6 6 18M6 6l12 12',
  send: 'M2.5 11.5 21.5 2.5l-9 19-2.5-7.5zM21.5 2.5 10 14',
} as const

interface Props {
  name: keyof typeof PATHS
  size?: number
  strokeWidth?: number
}
/** A picture only: what it means stands on the element around it. */
export const RowIcon = ({ name, size = 14, strokeWidth = 2 }: Props) => (
  <svg className="oc-icon" viewBox="0 0 24 24" width={size} height={size} strokeWidth={strokeWidth} aria-hidden="true">
    <path d={PATHS[name]} />
  </svg>
)
