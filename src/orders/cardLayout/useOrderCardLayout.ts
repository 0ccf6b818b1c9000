import { showToast } from '@/core/events'
import { merged, mergedList } from '@/core/merged'
import { storedUser } from '@/core/session'
import type { OrderCardLayout } from '../order'
import {
  dropOrderCardLayout,
  rereadOrderCardPrefs,
  saveOrderCardLayout,
  saveTeamOrderCardLayout,
  showOrderCardPrefs,
  useOrderCardPrefs,
} from '../orderData'
import { type CardLayout, DEFAULT_ORDER_CARD_LAYOUT, normalizeOrderCardLayout } from './layout'

const SAVE_DELAY = 600
/** One for the whole page: the card and its dialog change the same layout. */
let pending: { layout: CardLayout; timer: ReturnType<typeof setTimeout> } | undefined

/** What is stored could not be read, and the usual layout stood in for it. */
let isUnread = false

async function savePending(isLeaving = false) {
  if (!pending) return
  const { layout, timer } = pending
  clearTimeout(timer)
  pending = undefined
  try {
    await saveOrderCardLayout(isUnread ? await laidOverStored(layout) : layout, isLeaving)
  } catch {
    showToast({ ok: false, title: 'Не вдалося зберегти вигляд картки' })
  }
}
window.addEventListener('pagehide', () => savePending(true))

/** Only what was changed in the layout that stood in: the rest of an own arrangement would be lost. */
async function laidOverStored(layout: CardLayout): Promise<CardLayout> {
  const stored = await rereadOrderCardPrefs()
  const usual = DEFAULT_ORDER_CARD_LAYOUT
  const known = normalizeOrderCardLayout(stored.mine ?? stored.team)
  const mine = {
    ...merged(usual, layout, known).value,
    hidden: mergedList(usual.hidden, layout.hidden, known.hidden),
    collapsed: mergedList(usual.collapsed, layout.collapsed, known.collapsed),
  }
  if (!pending) {
    showOrderCardPrefs({ ...stored, mine })
    isUnread = false
  }
  return mine
}

function setLayout(changed: OrderCardLayout) {
  const layout = normalizeOrderCardLayout(changed)
  showOrderCardPrefs({ mine: layout })
  clearTimeout(pending?.timer)
  pending = { layout, timer: setTimeout(savePending, SAVE_DELAY) }
}

function reset() {
  clearTimeout(pending?.timer)
  pending = undefined
  isUnread = false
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
    setLayout: (changed) => {
      isUnread ||= !data
      setLayout(changed)
    },
    reset,
    setTeam,
  }
}
