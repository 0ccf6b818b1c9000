import { useState } from 'react'
import type { ListingDraftRecord } from '../listingDraft'
import { DRAFT_TABS, type DraftTab, type Platform, tabOf } from './draftRules'

/** A draft that has been shown on a tab stays there until a tab is picked: a row never leaves while it is worked on. */
export function useDraftTabs(drafts: ListingDraftRecord[], platforms: readonly Platform[]) {
  const [chosen, setChosen] = useState<DraftTab | null>(null)
  const [shown, setShown] = useState<DraftTab>()
  const [pins, setPins] = useState<Record<number, DraftTab>>({})
  const tabs = DRAFT_TABS.map((tab) => ({
    ...tab,
    drafts: drafts.filter((draft) => (pins[draft.id] ?? tabOf(draft, platforms)) === tab.key),
  })).filter((tab) => tab.key !== 'errors' || tab.drafts.length > 0)
  const filled = tabs.filter((tab) => tab.drafts.length > 0)
  // A new draft on an earlier tab takes no row away from whoever types in it.
  const isInUse = document.activeElement?.closest('.ai-drafts')
  const active =
    tabs.find(({ key }) => key === chosen) ?? filled.find(({ key }) => isInUse && key === shown) ?? filled[0]
  if (active?.key !== shown) setShown(active?.key)

  const unpinned = active?.drafts.filter(({ id }) => !pins[id]) ?? []
  if (active && unpinned.length > 0)
    setPins({ ...pins, ...Object.fromEntries(unpinned.map(({ id }) => [id, active.key])) })

  function pick(tab: DraftTab) {
    setPins({})
    setChosen(tab)
  }
  return { tabs, active, pick }
}
