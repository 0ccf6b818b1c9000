import { showToast } from '@/core/events'
import { storedUser } from '@/core/session'
import type { OrderCardLayout } from '../order'
import {
  dropOrderCardLayout,
  saveOrderCardLayout,
  saveTeamOrderCardLayout,
  showOrderCardPrefs,
  useOrderCardPrefs,
} from '../orderData'
import { type CardLayout, normalizeOrderCardLayout } from './layout'

const SAVE_DELAY = 600
/** One for the whole page: the card and its dialog change the same layout. */
let pending: { layout: CardLayout; timer: ReturnType<typeof setTimeout> } | undefined

function savePending(isLeaving = false) {
  if (!pending) return
  const { layout, timer } = pending
  clearTimeout(timer)
  pending = undefined
  saveOrderCardLayout(layout, isLeaving).catch(() =>
    showToast({ ok: false, title: 'Не вдалося зберегти вигляд картки' }),
  )
}
window.addEventListener('pagehide', () => savePending(true))

function setLayout(changed: OrderCardLayout) {
  const layout = normalizeOrderCardLayout(changed)
  showOrderCardPrefs({ mine: layout })
  clearTimeout(pending?.timer)
  pending = { layout, timer: setTimeout(savePending, SAVE_DELAY) }
}

function reset() {
  clearTimeout(pending?.timer)
  pending = undefined
  showOrderCardPrefs({ mine: null })
  dropOrderCardLayout().catch(() => {})
}

const setTeam = (layout: OrderCardLayout) => saveTeamOrderCardLayout(normalizeOrderCardLayout(layout))

export interface OrderCardLayoutStore {
  layout: CardLayout
  /** Until the stored layouts are known the blocks have no place yet. */
  isLoading: boolean
  source: 'mine' | 'team' | 'default'
  hasTeam: boolean
  canSetTeam: boolean
  setLayout: (layout: OrderCardLayout) => void
  reset: () => void
  setTeam: (layout: OrderCardLayout) => Promise<void>
}

/** This person's own arrangement of the card, else the team's, else the usual one. */
export function useOrderCardLayout(): OrderCardLayoutStore {
  const { data, isLoading } = useOrderCardPrefs()
  const { mine, team } = data ?? {}
  const user = storedUser()
  return {
    layout: normalizeOrderCardLayout(mine ?? team),
    isLoading,
    source: mine ? 'mine' : team ? 'team' : 'default',
    hasTeam: Boolean(team),
    canSetTeam: data?.can_set_team ?? Boolean(user && !user.is_sub),
    setLayout,
    reset,
    setTeam,
  }
}
