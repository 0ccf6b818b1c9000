/*
 * Lists the suppliers' price feeds with their totals and shows the offers of the one that is
 * chosen. Adding, changing, deleting and refreshing a feed all report through one shared toast,
 * which the offers view uses too. The chosen feed comes from the list that was read, and its
 * offers are keyed by its id, so switching feeds starts that view afresh. When no feed is chosen,
 * the first steps take the place of the cards.
 */
import { ArrowLeft, Plus, Rss } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { namedFields } from '@/core/api/fieldRefusals'
import { formatNumber } from '@/core/format'
import { useOpened } from '@/core/useOpened'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { CopyField } from '@/ui_kit/CopyField'
import { EmptyState } from '@/ui_kit/EmptyState'
import { useFloatingToast } from '@/ui_kit/FloatingToast'
import { KpiCard } from '@/ui_kit/KpiCard'
import { Loaded } from '@/ui_kit/Loaded'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { Screen, ScreenHeader } from '@/ui_kit/Screen'
import { AddFeedDialog } from './feeds/AddFeedDialog'
import { FeedCard } from './feeds/FeedCard'
import { FeedSettingsDialog } from './feeds/FeedSettingsDialog'
import { fetchFeed, useFeeds, useOutgoingFeeds } from './feeds/feedsData'
import { feedName, OUTFEED_HINTS } from './feeds/feedTexts'
import { type Notice, SuppliersToast } from './feeds/SuppliersToast'
import { SupplierOffersView } from './offers/SupplierOffersView'
import type { SupplierFeedRecord } from './supplierFeed'
import './feeds/feeds.css'

/** Suppliers' price lists, and the offers of the chosen one. */
export default function SuppliersScreen() {
  const read = useFeeds()
  const [isAdding, setAdding] = useState(false)
  // Holds the record as it was when the settings were opened, so reading the list again doesn't
  // replace it under the open dialog.
  const [edited, setEdited] = useState<SupplierFeedRecord | null>(null)
  // A single notice for the whole screen: a newer message replaces the one before it.
  const [notice, setNotice] = useFloatingToast<Notice>()
  const feeds = read.data?.feeds ?? []
  // The cards are compared with `chosen` by identity, so it has to be the very record from
  // `feeds`; a copy with the same id would leave every card unmarked. The empty state depends on
  // it too, not on the length of the list.
  const [chosen, choose] = useOpened(feeds)

  // A resolved call means that the refresh has been taken on, not that it is finished, hence the
  // wording of the message. Failures are caught here and become a toast, so the cards needn't
  // handle a rejected promise.
  async function handleFetch(id: number, isForced: boolean) {
    try {
      await fetchFeed(id, isForced)
      setNotice({ ok: true, msg: 'Оновлюємо прайс — це займе до хвилини' })
    } catch (problem) {
      setNotice({ ok: false, msg: errorText(problem, namedFields) })
    }
  }
  // Moves straight to the new feed, so its offers are what the user sees next. It leaves
  // `isAdding` alone: only the dialog's `onClose` clears that.
  function handleAdded(id: number) {
    choose(id)
    setNotice({ ok: true, msg: 'Прайс додано — товари зʼявляться протягом хвилини' })
  }
  // The settings close first, because the record they were opened for no longer exists.
  function handleDeleted() {
    setEdited(null)
    setNotice({ ok: true, msg: 'Прайс видалено' })
  }

  // One element used in two places, the header and the empty state, so the label and the action
  // stay the same in both.
  const addButton = (
    <Button icon={Plus} kind="primary" onClick={() => setAdding(true)}>
      Додати прайс
    </Button>
  )
  return (
    <Screen>
      <div className="feed-head">
        <ButtonLink icon={ArrowLeft} href="#stock" title="Назад до Складу" aria-label="Назад до Складу"></ButtonLink>
        <ScreenHeader
          title="Постачальники"
          subtitle="Прайси постачальників за посиланням. Публікуйте їхні товари на Prom і Rozetka (через API) та Епіцентр (прайсом) — ціна з вашою націнкою й залишок оновлюються самі."
        >
          {addButton}
        </ScreenHeader>
      </div>
      <Loaded
        read={read}
        isEmpty={() => !chosen}
        empty={
          <EmptyState icon={Rss} title="Додайте перший прайс постачальника" text={<FirstSteps />}>
            {addButton}
          </EmptyState>
        }
      >
        {() => (
          <>
            <Totals feeds={feeds} />
            <ReservedPlace name="suppliers">
              <OutgoingFeed />
            </ReservedPlace>
            <div className="feed-grid">
              {feeds.map((feed) => (
                <FeedCard
                  key={feed.id}
                  feed={feed}
                  isChosen={feed === chosen}
                  onChoose={() => choose(feed.id)}
                  onFetch={(isForced) => handleFetch(feed.id, isForced)}
                  onSettings={() => setEdited(feed)}
                />
              ))}
            </div>
          </>
        )}
      </Loaded>
      {chosen && (
        <>
          <h2 className="feed-offers-title">{feedName(chosen)}: товари</h2>
          <SupplierOffersView key={chosen.id} feed={chosen} toast={setNotice} />
        </>
      )}

      {isAdding && <AddFeedDialog onAdded={handleAdded} onClose={() => setAdding(false)} />}
      {edited && (
        <FeedSettingsDialog
          feed={edited}
          onSaved={() => setNotice({ ok: true, msg: 'Збережено. Ціни й залишки перерахуємо при оновленні.' })}
          onDeleted={handleDeleted}
          onClose={() => setEdited(null)}
        />
      )}
      <SuppliersToast notice={notice} onChange={setNotice} />
    </Screen>
  )
}

/**
 * Built from spans alone, so it remains valid markup even inside a paragraph.
 */
const FirstSteps = () => (
  <span className="feed-steps">
    <span>1. Вставте посилання, яке дав постачальник: XML/YML, CSV, Excel або Google-таблиця.</span>
    <span>2. Задайте націнку — ми порахуємо вашу ціну.</span>
    <span>
      3. Оберіть товари → «Опублікувати» на Prom, Rozetka чи Епіцентр, або звʼяжіть з товарами, які вже продаєте.
    </span>
    <span>Далі залишок і ціна оновлюються самі: закінчився у постачальника — зникає з продажу у вас.</span>
  </span>
)

/**
 * The first entry of each pair is a field of the feed record. `as const` keeps these names as
 * literals; as plain strings they couldn't index a record with its types intact. A further total
 * needs only another pair with a numeric field.
 */
const TOTALS = [
  ['items', 'Товарів у прайсах'],
  ['available', 'В наявності'],
  ['linked', 'Звʼязано з вашими'],
] as const

/**
 * Adds up the feeds already read, so the totals need no request of their own and change together
 * with the cards.
 */
const Totals = ({ feeds }: { feeds: readonly SupplierFeedRecord[] }) => (
  <div className="feed-totals">
    {TOTALS.map(([count, label]) => {
      // Feeds with 120 and 80 items give 200. The starting 0 also makes an empty list sum to 0
      // instead of throwing.
      const total = feeds.reduce((sum, feed) => sum + feed[count], 0)
      return <KpiCard key={count} size="sm" label={label} value={formatNumber(total, 0)} />
    })}
  </div>
)

/**
 * The seller's own outgoing price list, with an address to copy. It is read separately from the
 * suppliers' feeds, so the cards don't wait for it.
 */
function OutgoingFeed() {
  const epicentr = useOutgoingFeeds().data?.epicentr
  // Covers three cases at once: still being read, no such list, and a list with 0 goods. In each
  // of them the section is left out, so an address for an empty list isn't offered.
  if (!epicentr?.count) return null
  return (
    <section className="kx-card feed-outgoing">
      <h2>Ваш прайс для Епіцентру · {epicentr.count} товарів</h2>
      <p className="kx-hint">{OUTFEED_HINTS.epicentr}</p>
      <CopyField value={epicentr.url} copiedMs={1500} />
    </section>
  )
}
