/*
 * Shows the drafts in tabs and holds what spans several rows: the selection, the row whose fields
 * or Russian version are open, the notice, the publish dialog and the export. Typed texts live in
 * `useDraftEdits`; a row gets its own through `edit` and the shared callbacks through one memoized
 * `context`. Publishing from a row, a bulk button or the selection bar goes through
 * `context.onPublish`, which opens a dialog or tells that no shop is connected. Both the export
 * and the dialog's `beforePublish` go through `saveTyped`.
 */
import { Package } from 'lucide-react'
import { lazy, Suspense, useCallback, useMemo, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { toggled } from '@/core/collections'
import { useShops } from '@/core/shop'
import { Button } from '@/ui_kit/Button'
import { CheckLine } from '@/ui_kit/CheckLine'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Note } from '@/ui_kit/Note'
import { Panel } from '@/ui_kit/Panel'
import { useStillRows } from '@/ui_kit/useStillRows'
import { exportPromXlsx } from '../draftsData'
import { countedGoods, type ListingDraftRecord } from '../listingDraft'
import { DraftRow, type RowContext } from './DraftRow'
import type { DraftTab, Platform } from './draftRules'
import { SelectionBar } from './SelectionBar'
import { useDraftEdits } from './useDraftEdits'
import { useDraftTabs } from './useDraftTabs'
import { usePromImports } from './usePromImports'
import './drafts.css'

/**
 * The dialogs load when one is first rendered; the `Suspense` around them has no fallback, so the
 * list stays as it is meanwhile.
 */
const PromPublishDialog = lazy(() => import('../publish/PromPublishDialog'))
const RozetkaPublishDialog = lazy(() => import('../publish/RozetkaPublishDialog'))

const PLATFORMS = ['prom', 'rz'] as const
const BULK_LABELS = { prom: 'Викласти всі на Prom', rz: 'Викласти всі на Розетку' }
const NO_SHOP = {
  prom: 'Немає магазину з API-токеном Prom — додайте токен у «Налаштування → ФОПи»',
  rz: 'Немає магазину з токеном Rozetka — додайте його в «Налаштування → ФОПи»',
}

interface Props {
  drafts: ListingDraftRecord[]
  currentId: number | null
  onOpen: (draft: ListingDraftRecord) => void
  /** Saves the card that the builder holds, where its draft is one of these. */
  saveCardAmong: (ids: number[]) => Promise<void>
}

export default function DraftList({ drafts, currentId, onOpen, saveCardAmong }: Props) {
  const { shops } = useShops()
  const still = useStillRows(drafts)
  const [notice, setNotice] = useState('')
  const [news, setNews] = useState('')
  // Sets both texts, so that `notice === news` marks a success and the note goes without the
  // 'ai-notice' class. A failure sets `notice` alone and the two differ.
  const tellNews = useCallback((text: string) => {
    setNotice(text)
    setNews(text)
  }, [])
  // Null means that selection mode is off; an empty array means that it is on with nothing chosen.
  // Both occur, so test for null or truthiness, not for length.
  const [selection, setSelection] = useState<number[] | null>(null)
  // One id for the whole list, 0 for none: opening the fields of one row closes those of another.
  // `russianId` works the same way.
  const [fieldsId, setFieldsId] = useState(0)
  const [russianId, setRussianId] = useState(0)
  // Holds ids, not records, so the dialog is given the drafts as they are now and not as they were
  // at the click.
  const [dialog, setDialog] = useState<{ platform: Platform; ids: number[]; toOtherShop?: boolean } | null>(null)
  // Kept here because the dialog unmounts when it closes and would lose the shop chosen last.
  const [lastPromShop, setLastPromShop] = useState(0)
  const { edits, editing } = useDraftEdits(drafts, setNotice)
  const { write, isBusy: isExporting } = useWrite()
  usePromImports(drafts, tellNews)

  // While the shops are still loading both lists are empty. A shop with both tokens is in both.
  const shopsAt = useMemo(
    () => ({ prom: shops?.filter((shop) => shop.has_prom) ?? [], rz: shops?.filter((shop) => shop.has_rozetka) ?? [] }),
    [shops],
  )
  // `DraftRow` is memoized, so a new object here renders every row again. Keep values that change
  // with each keystroke or click out of the dependencies.
  const context = useMemo((): RowContext => {
    // With only a Prom shop the rows show Prom alone. With no shop at all they show both
    // platforms, and a click on publish then answers with the `NO_SHOP` text.
    const connected = PLATFORMS.filter((platform) => shopsAt[platform].length > 0)
    return {
      platforms: connected.length > 0 ? connected : PLATFORMS,
      promShops: shopsAt.prom,
      editing,
      onOpen,
      onNotice: setNotice,
      onNews: tellNews,
      // Asks `connected`, not `platforms`, because the latter falls back to both platforms when
      // there are no shops.
      onPublish: (platform, ids, toOtherShop) =>
        connected.includes(platform) ? setDialog({ platform, ids, toOtherShop }) : setNotice(NO_SHOP[platform]),
      // The updater form reads the latest selection, which keeps `selection` out of the
      // dependencies above.
      onSelect: (id) => setSelection((ids) => toggled(ids ?? [], id)),
      onFields: setFieldsId,
      onRussian: setRussianId,
    }
  }, [shopsAt, editing, onOpen, tellNews])

  const { tabs, active, pick } = useDraftTabs(drafts, context.platforms)
  const shown = active?.drafts ?? []
  const shownIds = shown.map(({ id }) => id)
  // Filtered from the current drafts, so the id of a deleted draft may linger in `selection`
  // without being counted, published or exported.
  const selected = drafts.filter(({ id }) => selection?.includes(id))
  const selectedIds = selected.map(({ id }) => id)

  function handleTab(tab: DraftTab) {
    pick(tab)
    // Clears the choice but keeps the mode: [3, 5] becomes [], while null stays null.
    setSelection(selection && [])
    setFieldsId(0)
  }
  /** Before anything goes out; fails at the first draft that cannot be saved. */
  async function saveTyped(ids: number[]) {
    // The ids narrow down only the builder's card; `saveAll` takes none. Either call may reject,
    // and the caller must then stop before anything is sent.
    await saveCardAmong(ids)
    await editing.saveAll()
  }
  // Catches its own failures and shows them in the notice above the list; the surrounding `write`
  // serves for `isExporting`, which locks the rows and the selection bar.
  async function exportSelected() {
    setNotice('')
    try {
      // Has to finish before the export, which is given ids alone and so cannot carry texts that
      // are still only in the fields.
      await saveTyped(selectedIds)
      await exportPromXlsx(selectedIds)
      tellNews(`Файл готовий: ${countedGoods(selectedIds.length)}`)
    } catch (problem) {
      setNotice(errorText(problem))
    }
  }

  // Props common to both dialogs, null while none is open. `chosen` is worked out at each render,
  // so values saved by `beforePublish` reach the dialog once the drafts are refreshed.
  const publishing = dialog && {
    chosen: drafts.filter(({ id }) => dialog.ids.includes(id)),
    shops: shopsAt[dialog.platform],
    beforePublish: () => saveTyped(dialog.ids),
    onDone: tellNews,
    onClose: () => setDialog(null),
  }

  return (
    <Panel
      title={
        <span className="ai-line">
          <Package size={16} aria-hidden /> Товари для публікації ({drafts.length})
        </span>
      }
      actions={
        <Button onClick={() => setSelection(selection ? null : [])}>
          {selection ? 'Скасувати вибір' : 'Вибрати кілька'}
        </Button>
      }
    >
      <div className="ai-tabs">
        <GlassSeg
          size="sm"
          ariaLabel="Стан товарів"
          options={tabs.map((tab) => [tab.key, `${tab.label} ${tab.drafts.length}`] as const)}
          value={active?.key}
          onChange={handleTab}
        />
      </div>
      {notice && (
        <Note isNews className={notice === news ? undefined : 'ai-notice'}>
          {notice}
        </Note>
      )}
      {active?.key === 'ready' && !selection && shown.length > 1 && (
        <div className="ai-line">
          {context.platforms.map((platform) => (
            <Button
              key={platform}
              className="ai-publish"
              data-platform={platform}
              onClick={() => context.onPublish(platform, shownIds)}
            >
              {BULK_LABELS[platform]} · {shown.length}
            </Button>
          ))}
        </div>
      )}
      {selection && shown.length > 0 && (
        <CheckLine
          checked={shownIds.every((id) => selection.includes(id))}
          onChange={(isAll) => setSelection(isAll ? shownIds : [])}
        >
          Обрати всі на цій вкладці
        </CheckLine>
      )}
      {shown.length === 0 && <p className="ai-quiet">{active?.empty}</p>}
      <ul className="ai-drafts" {...still}>
        {shown.map((draft) => (
          <DraftRow
            key={draft.id}
            draft={draft}
            edit={edits[draft.id]?.typed}
            context={context}
            isCurrent={draft.id === currentId}
            isSelected={selection?.includes(draft.id)}
            areFieldsOpen={active?.key === 'all' ? draft.id === fieldsId : undefined}
            isRussianOpen={draft.id === russianId}
            isLocked={isExporting}
          />
        ))}
      </ul>
      {selected.length > 0 && (
        <SelectionBar
          drafts={selected}
          edits={edits}
          isExporting={isExporting}
          onPublish={(platform) => context.onPublish(platform, selectedIds)}
          onExport={() => write(exportSelected)}
        />
      )}
      <p className="ai-quiet">
        Товари зʼявляються у вашому магазині як нові, наявні товари не змінюються. На Prom товар видно після імпорту,
        знижка діє 30 днів і продовжується на Складі кнопкою «Продовжити». На Розетці товар іде на модерацію, зазвичай
        1–3 дні, акція ставиться після неї.
      </p>
      <Suspense>
        {publishing && dialog.platform === 'prom' && (
          <PromPublishDialog
            {...publishing}
            toOtherShop={dialog.toOtherShop}
            lastShopId={lastPromShop}
            onShop={setLastPromShop}
          />
        )}
        {publishing && dialog.platform === 'rz' && <RozetkaPublishDialog {...publishing} />}
      </Suspense>
    </Panel>
  )
}
