/*
 * Lets the user search for a product and creates an ad project for the one clicked. The delayed
 * search text feeds the candidate read, whose items become buttons; a click runs createAdProject
 * and passes the new project to onCreated. A single write state serves the whole dialog, so one
 * creation at a time can run, and its error is shown above the list. The dialog does not close
 * itself; that is up to the parent.
 */
import { Megaphone } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { dotted } from '@/core/format'
import { useDebounced } from '@/core/useDebounced'
import { goodsPlace } from '@/core/vocab/goodsPlaces'
import { Dialog } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { FirstOnly } from '@/ui_kit/FirstOnly'
import { Loaded } from '@/ui_kit/Loaded'
import { SearchBox } from '@/ui_kit/SearchBox'
import { Thumb } from '@/ui_kit/Thumb'
import { Spinner } from '../AdsControls'
import { type AdCandidateRecord, type AdProjectRecord, MOST_CANDIDATES } from '../adProject'
import { adsFormatUah } from '../adsFormat'
import { createAdProject, useAdCandidates } from '../projectData'
import { ModerationBadge } from './ModerationBadge'

export function CreateAdDialog({
  onClose,
  onCreated,
}: {
  onClose: () => void
  onCreated: (project: AdProjectRecord) => void
}) {
  const [search, setSearch] = useState('')
  // Trimmed before the delay, so adding a space at the end does not start another search.
  const read = useAdCandidates(useDebounced(search.trim()))
  const { write, isBusy, isRunning, error } = useWrite()

  // Shows a candidate as a button that is disabled for prohibited or out-of-stock goods, and also
  // while any creation is running. The same key marks the write, so the spinner replaces the price
  // only on the candidate being created.
  function candidateButton(candidate: AdCandidateRecord) {
    const { marketplace, id, sku, qty, moderation } = candidate
    // Joins marketplace and id, since the id is meaningful only together with its marketplace: id
    // 7 may occur in two of them. The server request takes the same pair.
    const key = `${marketplace}:${id}`
    const isProhibited = moderation?.verdict === 'prohibited'
    // An absent quantity counts as none, so a product with qty null cannot be chosen.
    const isInStock = (qty ?? 0) > 0
    return (
      <button
        key={key}
        type="button"
        disabled={isBusy || isProhibited || !isInStock}
        title={isProhibited ? moderation.reason || moderation.category : undefined}
        onClick={() => write(() => createAdProject(candidate), { key, onDone: onCreated })}
      >
        <Thumb url={candidate.image} size={48} />
        <span className="ad-about">
          <b>{candidate.name}</b>
          <span className="ad-facts">
            {dotted(goodsPlace(marketplace), sku, isInStock ? `${qty} шт` : 'немає в наявності')}
            <ModerationBadge moderation={moderation} />
          </span>
        </span>
        {isRunning(key) ? <Spinner /> : <b>{adsFormatUah(candidate.price)}</b>}
      </button>
    )
  }

  return (
    <Dialog
      icon={Megaphone}
      title="Створити рекламу"
      subtitle="Оберіть товар — зробимо для нього сторінку з формою замовлення"
      maxWidth={560}
      isBusy={isBusy}
      onClose={onClose}
    >
      <div className="lg-body">
        <SearchBox autoFocus placeholder="Назва або артикул" value={search} onChange={setSearch} />
        <ErrorNote error={error} />
        <div className="ad-candidates">
          <Loaded
            read={read}
            loadingText="Шукаю…"
            isEmpty={({ items }) => items.length === 0}
            empty="Нічого не знайдено. Підходять лише товари з фото і ціною."
          >
            {({ items }) => (
              <>
                {items.map(candidateButton)}
                <FirstOnly count={items.length} most={MOST_CANDIDATES} />
              </>
            )}
          </Loaded>
        </div>
      </div>
    </Dialog>
  )
}
