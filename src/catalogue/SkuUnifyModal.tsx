/*
 * Matches Prom cards with the goods of the seller's site and lets the user confirm which pairs
 * should share an article. `query` drives what is read, and each change of the site, tier or
 * search replaces it. The choice of pairs and all the actions live in `work`, which the pair list,
 * the file section and the footer share, so they see the same busy state and the same report. The
 * pairs and the toolbar appear only when the site has goods, while numbering cards without a pair
 * works without a site too.
 */
import { GitMerge, RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useDebounced } from '@/core/useDebounced'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { Toolbar } from '@/ui_kit/Screen'
import { SearchBox } from '@/ui_kit/SearchBox'
import { ShopCardLink } from '@/ui_kit/ShopCardLink'
import { PairList } from './unify/PairList'
import { PromFiles } from './unify/PromFiles'
import { UnifyCounters } from './unify/UnifyCounters'
import { type PairQuery, useSkuPairs } from './unify/unifyData'
import { count, TIER_FILTERS, unifySubtitle } from './unify/unifyTexts'
import { useUnifying } from './unify/useUnifying'
import './unify/unify.css'

/**
 * Both the first limit and the step by which "more" raises it.
 */
const PAGE_SIZE = 50

/** Gives Prom cards the articles of the seller's site, so that the stock counts the same goods together. */
export default function SkuUnifyModal({ onClose, onDone }: { onClose: () => void; onDone: () => void }) {
  // Kept apart from `query.q` so that the box follows each keystroke while the search itself
  // waits.
  const [text, setText] = useState('')
  // Everything the pairs are read by. `limit` is the length of the whole list from its start, not
  // of one further page, so the rows already shown are part of the next answer as well.
  const [query, setQuery] = useState<PairQuery>({ source: 'horoshop', tier: 'all', limit: PAGE_SIZE, q: '' })
  // Any narrowing returns the list to its first page. After three clicks on "more" the limit is
  // 200, and choosing another tier brings it back to 50 rather than reading 200 rows of a
  // different list.
  const narrow = (change: Partial<PairQuery>) => setQuery({ ...query, ...change, limit: PAGE_SIZE })
  const settled = useDebounced(text.trim(), 250)
  // Sets state during render, which React allows for a component's own state: it drops this pass
  // and renders again before anything is drawn. The comparison is what ends the loop, since
  // `query.q` equals `settled` on the next pass. Both sides are trimmed, so a trailing space
  // starts no new search.
  if (settled !== query.q) narrow({ q: settled })

  const pairs = useSkuPairs(query)
  const list = pairs.data
  // Takes the source and the list now shown, so the actions apply to the site that the user is
  // looking at.
  const work = useUnifying(query.source, list, onDone)
  // Also false while the list is being read, so the footer doesn't offer to confirm pairs before
  // it is known that there are any.
  const hasSite = Boolean(list?.stats.source_total)
  // The zeros keep the numbering and "mark all sure" buttons hidden until the statistics arrive.
  const { sure = 0, no_pair = 0 } = list?.stats ?? {}

  // Choosing the site that is already shown must do nothing, or a stray click on it would clear
  // the user's choice.
  function handleSource(source: string) {
    if (source === query.source) return
    // The chosen pairs name articles of the other site.
    work.clearChoice()
    narrow({ source })
  }

  return (
    <Dialog
      icon={GitMerge}
      title="Зведення артикулів"
      subtitle={unifySubtitle(list?.sources.find(({ marketplace }) => marketplace === query.source)?.label)}
      maxWidth={880}
      isDirty={work.hasOwnChoice}
      onClose={onClose}
    >
      <div className="lg-body unify-body">
        <Loaded read={pairs} loadingText="Шукаю пари серед карток… (десятки тисяч карток — кілька секунд)">
          {({ stats, sources, items, total }) => (
            <>
              <UnifyCounters stats={stats} />
              {sources.length > 1 && (
                <GlassSeg
                  size="sm"
                  ariaLabel="Сайт"
                  options={sources.map((site) => [site.marketplace, `${site.label} · ${count(site.count)}`] as const)}
                  value={query.source}
                  onChange={handleSource}
                />
              )}
              <ErrorNote error={pairs.error} otherwise={byStatus} />
              {hasSite ? (
                <>
                  <Toolbar>
                    <GlassSeg
                      size="sm"
                      ariaLabel="Впевненість"
                      options={TIER_FILTERS}
                      value={query.tier}
                      onChange={(tier) => narrow({ tier })}
                    />
                    <SearchBox placeholder="Назва, артикул або номер Prom" value={text} onChange={setText} />
                  </Toolbar>
                  <PairList
                    pairs={items}
                    more={total - items.length}
                    isStale={pairs.isLoading}
                    work={work}
                    onMore={() => setQuery({ ...query, limit: query.limit + PAGE_SIZE })}
                  />
                </>
              ) : (
                <NoSite />
              )}
            </>
          )}
        </Loaded>
        <PromFiles shops={list?.prom_shops ?? []} work={work} />
        <ErrorNote error={work.error} />
        {work.report && (
          <Note ref={bringIntoView} tone="positive">
            {work.report}
          </Note>
        )}
      </div>
      <DialogFooter>
        <fieldset className="unify-actions" disabled={work.isBusy || pairs.isLoading}>
          <Button size="lg" title="Перерахувати пари" onClick={work.recompute}>
            <RefreshCw size={15} className={work.isRunning('recompute') ? 'kx-spin' : undefined} />
          </Button>
          {no_pair > 0 && (
            <Button
              size="lg"
              title="Картки Prom без артикулу й без надійної пари: артикул = номер картки Prom"
              onClick={work.numberCards}
            >
              {work.isRunning('numbers') ? 'Записую…' : `Без пари — номер Prom як артикул (${count(no_pair)})`}
            </Button>
          )}
          <span />
          {hasSite && sure > 0 && (
            <Button size="lg" onClick={work.toggleAllSure}>
              {work.isAllSure ? 'Зняти позначку з упевнених' : `Позначити всі впевнені (${count(sure)})`}
            </Button>
          )}
          {hasSite && (
            <Button size="lg" kind="primary" disabled={work.chosenCount === 0} onClick={work.confirmChosen}>
              {work.isRunning('confirm') ? 'Зводжу…' : confirmLabel(work.chosenCount)}
            </Button>
          )}
        </fieldset>
      </DialogFooter>
    </Dialog>
  )
}

/**
 * With nothing chosen the number is left out, and the button is disabled as well: 0 gives
 * "Підтвердити", 12 gives "Підтвердити (12)". Being a constant, it may stand below the component
 * because it is called only at render, after the module has been evaluated.
 */
const confirmLabel = (chosen: number) => (chosen > 0 ? `Підтвердити (${count(chosen)})` : 'Підтвердити')

/**
 * Takes the place of the toolbar and the pair list when the chosen site has no goods. The Prom
 * files and the footer lie outside that choice and stay usable, which is what the last sentence of
 * the text relies on.
 */
const NoSite = () => (
  <Note>
    Товарів сайту з артикулами ще немає. Підключіть сайт (
    <ShopCardLink focus="horoshop">Налаштування → ФОПи → Horoshop</ShopCardLink>) — після синхронізації тут зʼявляться
    пари «картка Prom ↔ товар сайту». Поки можна дати карткам Prom без артикулу їхній номер як артикул — склад почне їх
    рахувати й списувати.
  </Note>
)
