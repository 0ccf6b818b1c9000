import { useRead } from './api/reads'
import { HOUR } from './durations'
import './coreContract'
import { type ShopEditorFocus, sendEvent } from './events'
import { handOff } from './handoff'
import { SHELL_PAGES } from './shell'
import { readJson, writeJson } from './storage'

/** Something that the server found worth the seller's attention. */
export interface SetupHint {
  id: string
  /** The page that it belongs to, or "global". */
  section: string
  severity: 'critical' | 'error' | 'warning' | 'info'
  title: string
  description?: string
  cta_label?: string
  /** What `runHintAction` carries out. */
  cta_action?: string
  dismissable: boolean
}

const useSetupStatus = (isWanted = true) =>
  useRead(isWanted ? '/api/me/setup-status' : null, { refreshInterval: 60_000 })
export const useSetupHints = () => useSetupStatus().data?.hints ?? []

/** Whether a page asks for a connection without which its work stands still. Until that is known, it may. */
export function useAsksToConnect(page: string, isWanted: boolean): boolean {
  const { data, error } = useSetupStatus(isWanted)
  if (!data) return !error
  const dismissed = activeHintDismissals()
  return data.hints.some(
    ({ id, section, severity, cta_action }) =>
      section === page && severity === 'warning' && cta_action?.startsWith('open_shop') && !(id in dismissed),
  )
}

const KEY = 'setup_hints_dismissed_until_v1'

/** Hints that stay hidden, with the time until which they do. */
export function activeHintDismissals(): Record<string, number> {
  const stored = readJson(KEY)
  if (!stored || typeof stored !== 'object') return {}
  return Object.fromEntries(
    Object.entries(stored).filter(([, until]) => typeof until === 'number' && until > Date.now()),
  )
}
export function dismissHint(key: string, hours = 24) {
  writeJson(KEY, { ...activeHintDismissals(), [key]: Date.now() + hours * HOUR })
}

/** Filters whose goods lie on one marketplace, whichever was chosen last. */
const FILTER_ADDRESSES: Partial<Record<string, string>> = { 'filter:products:discount_ending': 'products/prom' }

/** "open_shop:<id>:<focus>", "open_settings:<section>", "navigate:<page>" or "filter:<page>:<key>". */
export function runHintAction(action: string | null | undefined) {
  const [kind, target, detail] = (action ?? '').split(':')
  const address = FILTER_ADDRESSES[action ?? ''] ?? target ?? ''
  const goThere = () => {
    if (location.hash !== `#${address}`) location.hash = address
  }
  const page = SHELL_PAGES.find((key) => key === target)
  if (kind === 'open_shop')
    sendEvent('open-shops', { shopId: Number(target), focus: detail as ShopEditorFocus | undefined, isErrand: true })
  else if (kind === 'open_settings') sendEvent('open-settings', target ? { section: target } : undefined)
  else if (kind === 'navigate' && target) goThere()
  else if (kind === 'filter' && page && detail) handOff(`apply-filter:${page}`, { key: detail }, goThere)
}
