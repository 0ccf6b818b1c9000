/*
 * Puts together the page on which a product card is built, from a link or by hand, and saved as a
 * draft. The card's state lives in a builder object outside React: the page subscribes to it and
 * passes both to the cards, which appear as the state fills up. Drafts opened from the list
 * replace the builder's card, after a check that the present one may be left. The page itself
 * keeps just the manual entry and whether its dialog is open.
 */
import { CircleAlert, Sparkles } from 'lucide-react'
import { lazy, Suspense, useCallback, useState, useSyncExternalStore } from 'react'
import type { SessionUser } from '@/core/session'
import type { ShellContext } from '@/core/shell'
import { useKept } from '@/core/useKept'
import { useMe } from '@/settings/meData'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Screen, ScreenHeader } from '@/ui_kit/Screen'
import { PriceBatchPanel } from './batch/PriceBatchPanel'
import { builderOf } from './builder/Builder'
import { BuilderSteps } from './builder/BuilderSteps'
import { draftToBuilderState } from './builder/builderState'
import { SaveBar } from './builder/SaveBar'
import { isInWork, mayLeaveCard, saveOpenCard, useDraftPhotos } from './builder/saveToDrafts'
import { ListingDraftsPanel } from './drafts/ListingDraftsPanel'
import type { ListingDraftRecord } from './listingDraft'
import { PhotoCard } from './photos/PhotoCard'
import { MOST_DRAFT_PHOTOS } from './productCard'
import { LinkCard } from './text/LinkCard'
import { ListingTextCard } from './text/ListingTextCard'
import { ProductDataCard } from './text/ProductDataCard'
import { mayEnterByHand } from './text/textActions'
import './aiCards.css'

/**
 * Loaded when the dialog is first opened; the Suspense around it has no fallback, so nothing is
 * shown in the meantime.
 */
const ManualEntryDialog = lazy(() => import('./text/ManualEntryDialog'))
const NO_ENTRY = { name: '', description: '', links: '' }

/**
 * The key gives another user a fresh page, and with it a new call of builderOf, instead of the
 * state of the user before.
 */
export default function AiCardBuilder({ marketplace }: ShellContext) {
  return <Loaded read={useMe()}>{(user) => <BuilderPage key={user.id} user={user} marketplace={marketplace} />}</Loaded>
}

function BuilderPage({ user, marketplace }: { user: SessionUser; marketplace: string }) {
  // Asked for once per mount, so the subscription below stays with one builder.
  const [builder] = useState(() => builderOf(user))
  const state = useSyncExternalStore(builder.subscribe, () => builder.state)
  const [isEntryOpen, setEntryOpen] = useState(false)
  // The last entry that was used, with the number of the card it went to. Once the builder moves
  // on to another card number, the comparison below fails and the dialog starts from NO_ENTRY.
  const [used, setUsed] = useState({ entry: NO_ENTRY, cardNumber: state.cardNumber })
  const [entry, setEntry, dropEntry] = useKept(
    'manual-card',
    used.cardNumber === state.cardNumber ? used.entry : NO_ENTRY,
  )
  const { scraped, generated } = state
  const card = { builder, state }
  useDraftPhotos(builder, state)

  // A draft that is already open and in work is not loaded again, as that would put the draft over
  // the work; the page just scrolls up. An open draft that is not in work is loaded anew like any
  // other.
  const openDraftInBuilder = useCallback(
    async (draft: ListingDraftRecord) => {
      // Read from the builder at the time of the click, not from the render, so the callback can
      // stay the same while the state changes.
      const isOpen = draft.id === builder.state.draftId
      if (!isOpen || !isInWork(builder.state)) {
        if (!(await mayLeaveCard(builder))) return
        const card = draftToBuilderState(draft, builder.knownPhotos)
        // savedPhotos is cut to MOST_DRAFT_PHOTOS, however many photos the draft lists.
        builder.beginCard({ ...card, savedPhotos: draft.photos.slice(0, MOST_DRAFT_PHOTOS) })
      }
      window.scrollTo({ top: 0, behavior: 'smooth' })
    },
    [builder],
  )

  // Lets the drafts panel have the open card saved when its draft is among the given ids. A card
  // without a draft, or with one outside the list, is left alone.
  const saveCardAmong = useCallback(
    async (ids: number[]) => {
      const { draftId } = builder.state
      if (draftId !== null && ids.includes(draftId)) await saveOpenCard(builder)
    },
    [builder],
  )

  /** It stands there still when the dialog opens again for this card, which has it: no reload asks about it. */
  function handleEntryUsed() {
    // Keeps the entry under the present card number as the new starting value, and then drops the
    // kept copy.
    setUsed({ entry, cardNumber: state.cardNumber })
    dropEntry()
  }
  async function openEntry() {
    // A no leaves the dialog shut and the error in place.
    if (!(await mayEnterByHand(builder))) return
    builder.set({ error: '' })
    setEntryOpen(true)
  }

  // Product data needs a scraped product, while text and saving need a generated listing. Photos
  // need either a scraped product or at least one image, so a card begun by hand from photos gets
  // its photo card too. Demo users see neither the price batch nor the drafts.
  return (
    <Screen className="ai-page">
      <div className="kx-card ai-head">
        <ScreenHeader
          title={
            <>
              <Sparkles size={20} aria-hidden /> AI-картки товарів
            </>
          }
          subtitle="Посилання на товар → опис → AI-фото → публікація на Prom і Розетку. Одна картка = опис + AI-фото"
        />
        <BuilderSteps state={state} />
        {!user.is_demo && <PriceBatchPanel />}
      </div>
      <LinkCard {...card} onManualEntry={openEntry} />
      {state.error && (
        <ErrorNote className="ai-line">
          <CircleAlert size={16} aria-hidden />
          <span className="ai-grow">{state.error}</span>
          <Button onClick={openEntry}>Ввести назву або фото вручну</Button>
        </ErrorNote>
      )}
      {scraped && <ProductDataCard {...card} product={scraped} />}
      {generated && <ListingTextCard {...card} listing={generated} />}
      {(scraped || state.images.length > 0) && <PhotoCard {...card} marketplace={marketplace} />}
      {generated && <SaveBar {...card} listing={generated} />}
      {!user.is_demo && (
        <ListingDraftsPanel currentId={state.draftId} onOpen={openDraftInBuilder} saveCardAmong={saveCardAmong} />
      )}
      <Suspense>
        {isEntryOpen && (
          <ManualEntryDialog
            {...card}
            entry={entry}
            onEntry={setEntry}
            onUsed={handleEntryUsed}
            onClose={() => setEntryOpen(false)}
          />
        )}
      </Suspense>
    </Screen>
  )
}
