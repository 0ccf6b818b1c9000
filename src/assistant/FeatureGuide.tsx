/*
 * Shows a searchable guide to the functions and takes the user to the chosen one. Entries are
 * first narrowed to the pages the user may see, then grouped into sections by the query. Every
 * block reports a choice to the same handler, which closes the guide before going anywhere.
 */
import { Compass } from 'lucide-react'
import { useState } from 'react'
import { isWayOut, runFeatureTarget } from '@/core/featureTarget'
import { canSeePage } from '@/core/rights'
import type { EventDialogProps, FeatureEntry, FeatureTarget } from '@/core/shell'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Dialog } from '@/ui_kit/Dialog'
import { closeLayers } from '@/ui_kit/layers'
import { SearchBox } from '@/ui_kit/SearchBox'
import { FEATURE_ENTRIES } from './featureTable'
import { GuideBlock } from './guide/GuideBlock'
import { matchingSections, newestEntries, starterEntries } from './guide/guideSections'
import './guide/FeatureGuide.css'

/**
 * Only an entry that leads to a page depends on rights; one with no target, or with another kind
 * of target, is shown to everybody.
 */
const isVisible = ({ go }: FeatureEntry) => !go || !('page' in go) || canSeePage(go.page)

export default function FeatureGuide({ detail, shell, onClose }: EventDialogProps<'open-feature-guide'>) {
  // The query sent with the event is only the starting value: a later `detail` does not change the
  // field while the guide stays mounted.
  const [query, setQuery] = useState(detail?.q ?? '')
  // Spaces alone do not count as a search, so the starter and newest blocks stay and the sections
  // stay folded.
  const isSearching = query.trim() !== ''
  const visible = FEATURE_ENTRIES.filter(isVisible)
  // Searches the filtered entries, not the full table, or a query could bring up a page the user
  // has no right to.
  const sections = matchingSections(visible, query)

  function handleGo(target: FeatureTarget) {
    onClose()
    // The order of the conditions matters: a target that is no way out runs at once and leaves
    // open layers alone. For a way out the layers are closed first, and if `closeLayers` does not
    // succeed the target is not run, though the guide is already gone.
    if (!isWayOut(target) || closeLayers()) runFeatureTarget(target, shell)
  }
  return (
    <Dialog
      icon={Compass}
      title="Путівник по функціях"
      subtitle="Усе, що вміє Kordyx: шукайте або гортайте розділи, як у меню"
      maxWidth={640}
      onClose={onClose}
    >
      <div className="guide">
        <SearchBox
          label="Пошук по функціях"
          placeholder="Пошук по функціях…"
          autoFocus={!NO_AUTO_KEYBOARD}
          value={query}
          onChange={setQuery}
        />
        {/* The key puts every block back as it was when a search begins or ends. */}
        <div key={String(isSearching)} className="guide-list kx-scroll-thin">
          {!isSearching && (
            <>
              <GuideBlock heading="З чого почати" entries={starterEntries(visible)} isOpenAtFirst onGo={handleGo} />
              <GuideBlock heading={<mark>Нове</mark>} entries={newestEntries(visible)} onGo={handleGo} />
            </>
          )}
          {sections.map(({ name, entries }) => (
            <GuideBlock key={name} heading={name} entries={entries} isOpenAtFirst={isSearching} onGo={handleGo} />
          ))}
          {sections.length === 0 && <p className="guide-nothing">Нічого не знайдено</p>}
        </div>
      </div>
    </Dialog>
  )
}
