/*
 * Sends the chosen drafts to a Rozetka shop, each with its own category. Suggestions are read for
 * the current shop, and the user can replace them draft by draft. Unlike the Prom dialog, this one
 * allows a partial send: drafts without a category or with a reason to skip stay behind, and the
 * rest go. On submit the drafts are saved first, then the request is made, and `onDone` gets the
 * count that was accepted and the count that was skipped.
 */
import { Send } from 'lucide-react'
import { useState } from 'react'
import type { CategoryRecord } from '@/catalogue/marketCategories'
import { byStatus, errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Loading } from '@/ui_kit/Loaded'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { publishToRozetka, rereadDrafts, rozetkaCategorySearch, useSuggestedCategories } from '../draftsData'
import { countedGoods, type ListingDraftRecord, rozetkaSkipReason } from '../listingDraft'
import { DraftCategories, type PublishProps, publishingShop, Section, ShopButtons } from './publishParts'

export default function RozetkaPublishDialog({ chosen, shops, beforePublish, onDone, onClose }: PublishProps) {
  // No last used shop is passed, so the choice is left to startingShop, with 0 when it finds none.
  const [shopId, setShopId] = useState(() => publishingShop(shops))
  // Keyed by draft id, and valid for the current shop only.
  const [picked, setPicked] = useState<Record<number, CategoryRecord>>({})
  const suggested = useSuggestedCategories('rozetka', shopId, chosen)
  const { write, error } = useWrite({ otherwise: byStatus, reread: rereadDrafts })

  // The user's pick wins, then the suggestion, then the category stored with the draft. The stored
  // one still allows a send when the suggestions can't be read.
  const categoryOf = ({ id, rozetka }: ListingDraftRecord) =>
    picked[id] ?? suggested.data?.items?.find((item) => item.id === id)?.category ?? rozetka?.category
  // Pairs of draft id and category, for the drafts that can go. Of three drafts, one without a
  // category and one with a skip reason, a single pair is left. The request, the submit button and
  // its label all rely on this list.
  const toSend = chosen.flatMap((draft) => {
    const category = categoryOf(draft)
    return category && !rozetkaSkipReason(draft) ? [[draft.id, category] as const] : []
  })

  function handleShop(id: number) {
    setShopId(id)
    // Category search runs against the chosen shop, so picks made for the former one are not
    // carried over.
    setPicked({})
  }
  async function publish() {
    // A failed save rejects here, before anything is sent.
    await beforePublish()
    // Besides the drafts held back in `toSend`, the answer can name skipped ones; they are added
    // to the message only if there are any.
    const { count, skipped } = await publishToRozetka({
      ids: toSend.map(([id]) => id),
      shop_id: shopId,
      categories: Object.fromEntries(toSend),
    })
    const rest = skipped?.length ? ` Пропущено: ${skipped.length}.` : ''
    onDone(
      `Rozetka: ${countedGoods(count)} у черзі на створення — за кілька хвилин зʼявиться в кабінеті й піде на модерацію.${rest}`,
    )
  }

  // The button shows a number only for a partial send: 2 of 3 drafts reads "Відправити · 2", while
  // 3 of 3 has no number. Submitting waits for the suggestions, as they may still change which
  // drafts can go.
  return (
    <FormDialog
      isFinal
      icon={Send}
      title="Опублікувати на Розетці"
      subtitle={countedGoods(chosen.length)}
      maxWidth={500}
      isDirty={toSend.some(([id]) => picked[id])}
      submitLabel={toSend.length > 0 && toSend.length < chosen.length ? `Відправити · ${toSend.length}` : 'Відправити'}
      busyLabel="Відправляю…"
      canSubmit={!suggested.isLoading && toSend.length > 0}
      error={error}
      onSubmit={() => write(publish)}
      onClose={onClose}
    >
      {shops.length > 1 && (
        <Section label="Магазин Rozetka">
          <ShopButtons shops={shops} value={shopId} onChange={handleShop} />
        </Section>
      )}
      <Section label="Категорія на Розетці">
        {suggested.data ? (
          <DraftCategories
            drafts={chosen}
            hasTitles
            missingText="Не знайшли — оберіть категорію"
            placeholder="Пошук категорії Rozetka, напр. «ліхтарі»"
            search={rozetkaCategorySearch(shopId)}
            settleMs={450}
            categoryOf={categoryOf}
            skipReasonOf={rozetkaSkipReason}
            onPick={(draftId, { id, name }) => setPicked({ ...picked, [draftId]: { id, name } })}
          />
        ) : suggested.error ? (
          <ReadProblem tone="negative" onRetry={suggested.mutate}>
            {errorText(suggested.error, 'Rozetka не відповіла')}
          </ReadProblem>
        ) : (
          <Loading text="Підбираємо категорію в довіднику Rozetka…" />
        )}
      </Section>
      <p className="ai-quiet">
        Товар створюється у вашому кабінеті Rozetka і йде на модерацію (зазвичай 1–3 дні). Назва й опис — українською й
        російською, характеристики зіставляємо з характеристиками категорії. Обовʼязкові характеристики Rozetka
        перевіряє лише на модерації — якщо чогось забракне, причину побачите тут або в кабінеті. Головне фото — краще
        «Фото на білому».
      </p>
    </FormDialog>
  )
}
