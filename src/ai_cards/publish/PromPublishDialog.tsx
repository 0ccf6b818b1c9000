/*
 * Publishes the chosen drafts to one Prom shop, into one group, with a category for each draft.
 * The shop decides which groups and suggested categories are read, and the user's own picks take
 * precedence over both stored and suggested values. On submit, `write` runs `publish`, which saves
 * the drafts, sends those that aren't on their way yet, remembers the group for that shop and
 * passes a message to `onDone`. A failure on the way shows up as the dialog's error.
 */
import { Send, ShieldCheck } from 'lucide-react'
import { useState } from 'react'
import type { CategoryRecord } from '@/catalogue/marketCategories'
import { promCategorySearch, usePromGroups } from '@/catalogue/marketCategoriesData'
import { byStatus, errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { readText, writeText } from '@/core/storage'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Loading } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { publishToProm, rereadDrafts, useSuggestedCategories } from '../draftsData'
import { countedGoods, isGoingToProm, isInPromShop, isOnProm, type ListingDraftRecord } from '../listingDraft'
import { PromGroups } from './PromGroups'
import { DraftCategories, type PublishProps, Section, ShopButtons, startingPromShop } from './publishParts'

const QUEUED = 'Prom зараз зайнятий іншим імпортом — публікацію поставлено в чергу, повторюємо автоматично кожні 3 хв.'

interface Props extends PublishProps {
  toOtherShop?: boolean
  lastShopId: number
  onShop: (id: number) => void
}

export default function PromPublishDialog({
  chosen,
  shops,
  toOtherShop,
  lastShopId,
  beforePublish,
  onShop,
  onDone,
  onClose,
}: Props) {
  // The starting shop is worked out once, when the dialog opens. After that only handleShop
  // changes it.
  const [shopId, setShopId] = useState(() => startingPromShop(chosen, shops, toOtherShop, lastShopId))
  // 0 means that no group has been picked in this dialog for the current shop.
  const [groupId, setGroupId] = useState(0)
  // Keyed by draft id. Unlike the group, these picks stay when the shop changes.
  const [picked, setPicked] = useState<Record<number, CategoryRecord>>({})
  const groupsRead = usePromGroups(shopId)
  const suggested = useSuggestedCategories('prom', shopId, chosen)
  const { write, error } = useWrite({ otherwise: byStatus, reread: rereadDrafts })

  // Empty until the groups are read, which leaves `group` undefined and the submit button
  // disabled.
  const groups = groupsRead.data?.groups ?? []
  // A pick made here wins over the group remembered in the browser for this shop.
  const wantedGroup = groupId || Number(readText(`kordyx_prom_group_${shopId}`))
  // The remembered group may no longer exist in the shop. Then the first root group is taken, or
  // the first of all if none is a root; only an empty list gives undefined.
  const group = groups.find(({ id }) => id === wantedGroup) ?? groups.find(({ parent_id }) => !parent_id) ?? groups[0]
  // The user's pick comes first, then the suggestion for this shop, then the category stored with
  // the draft. A suggestion without a category falls through to the stored one.
  const categoryOf = ({ id, prom_category }: ListingDraftRecord) =>
    picked[id] ?? suggested.data?.items?.find((item) => item.id === id)?.category ?? prom_category
  // Some may be on their way already: by this dialog, too, where the answer was lost.
  const waiting = chosen.filter((draft) => !isGoingToProm(draft))
  // Shops that already have at least one of the chosen drafts. They are named in a hint and stay
  // available.
  const holders = shops.filter(({ id }) => chosen.some((draft) => isOnProm(draft) && isInPromShop(draft, id)))

  // A group id belongs to one shop, so the pick is dropped, and the new shop falls back to its own
  // remembered or root group.
  function handleShop(id: number) {
    setShopId(id)
    setGroupId(0)
    onShop(id)
  }
  async function publish(group_id: number) {
    // Must come first: if the drafts can't be saved, the rejection stops here and nothing is sent
    // with outdated text.
    await beforePublish()
    // Ids and categories are both built from `waiting`, so a draft already on its way is left out
    // of both. The submit button requires a category for each waiting draft, so 0 is just a
    // fallback.
    const categories = Object.fromEntries(waiting.map((draft) => [draft.id, categoryOf(draft)?.id ?? 0]))
    const { count, queued } = await publishToProm({
      ids: waiting.map(({ id }) => id),
      shop_id: shopId,
      group_id,
      categories,
    })
    // Reached only after the request succeeds, so a failed attempt doesn't change the remembered
    // group.
    writeText(`kordyx_prom_group_${shopId}`, String(group_id))
    onShop(shopId)
    onDone(queued ? QUEUED : `Відправлено в Prom: ${countedGoods(count)}. Prom обробляє імпорт — статус оновиться сам.`)
  }

  // The check for waiting drafts is needed because `every` is true for an empty list, which would
  // allow a submit with nothing to send. Only category picks for waiting drafts make the dialog
  // dirty; a change of shop or group does not.
  return (
    <FormDialog
      isFinal
      icon={Send}
      title="Опублікувати в Prom"
      subtitle={countedGoods(chosen.length)}
      maxWidth={500}
      isDirty={waiting.some(({ id }) => picked[id])}
      submitLabel="Опублікувати"
      busyLabel="Публікую…"
      canSubmit={Boolean(group) && waiting.length > 0 && !suggested.isLoading && waiting.every(categoryOf)}
      error={error}
      onSubmit={() => group && write(() => publish(group.id))}
      onClose={onClose}
    >
      {shops.length > 1 && (
        <Section label="Магазин Prom">
          {holders.length > 0 && (
            <p className="ai-quiet">
              Уже є в «{holders.map(({ name }) => name).join('», «')}». Щоб викласти ще й в інший, оберіть його нижче.
            </p>
          )}
          <ShopButtons shops={shops} value={shopId} onChange={handleShop} />
        </Section>
      )}
      <Section label="Група в магазині">
        {groupsRead.data ? (
          <PromGroups key={shopId} groups={groups} value={group?.id} onChange={setGroupId} />
        ) : groupsRead.error ? (
          <ReadProblem tone="negative" onRetry={groupsRead.mutate}>
            {errorText(groupsRead.error, 'Не вдалося отримати групи з Prom')}
          </ReadProblem>
        ) : (
          <Loading text="Завантажуємо групи з Prom…" />
        )}
        <p className="ai-quiet">Без групи Prom не створює нові товари. Обрану групу запамʼятаємо для цього магазину.</p>
      </Section>
      <Section label="Категорія на Prom">
        {suggested.error && !suggested.data && !suggested.isLoading && (
          <ReadProblem tone="negative" onRetry={suggested.mutate}>
            {errorText(suggested.error, 'Не вдалося підібрати категорію')}
          </ReadProblem>
        )}
        {suggested.isLoading ? (
          <Loading text="Підбираємо категорію…" />
        ) : (
          <DraftCategories
            drafts={chosen}
            hasTitles={chosen.length > 1}
            missingText="Не визначено — оберіть категорію"
            placeholder="Пошук категорії, напр. «мікрофони»"
            search={promCategorySearch}
            settleMs={0}
            categoryOf={categoryOf}
            skipReasonOf={(draft) => (isGoingToProm(draft) ? 'вже публікується' : null)}
            onPick={(id, category) => setPicked({ ...picked, [id]: category })}
          />
        )}
        <p className="ai-quiet">
          Без категорії Prom не створює товар. Підібрали за назвою і схожими товарами вашого магазину.
        </p>
      </Section>
      <Note className="ai-alert">
        <ShieldCheck size={16} aria-hidden />
        <span>
          Товари буде <b>ДОДАНО</b> в магазин «{shops.find(({ id }) => id === shopId)?.name}». Наявні товари магазину не
          зміняться: ми не приховуємо, не видаляємо і не редагуємо їх. Повторна публікація тієї ж чернетки оновить лише
          створений нею товар.
        </span>
      </Note>
      <p className="ai-quiet">
        Prom обробляє імпорт від кількох хвилин до години, фото підтягуються після товарів. Статус оновиться тут сам.
      </p>
    </FormDialog>
  )
}
