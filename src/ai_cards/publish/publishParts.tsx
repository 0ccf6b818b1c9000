/*
 * Holds what the publish dialogs share: the choice of the starting shop, labelled sections, shop
 * buttons and the category list. In that list DraftCategories remembers which draft has its search
 * open, and the search field keeps the typed text. A picked category goes up with its draft id,
 * the dialog stores it, and it comes back through `categoryOf`. So the list holds no categories of
 * its own.
 */
import { FolderTree } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import type { CategoryRecord } from '@/catalogue/marketCategories'
import { type CategorySearch, useCategorySearch } from '@/catalogue/marketCategoriesData'
import { type ShopRecord, startingShop } from '@/core/shop'
import { useDebounced } from '@/core/useDebounced'
import { Button } from '@/ui_kit/Button'
import { SearchPicker } from '@/ui_kit/SearchPicker'
import { isInPromShop, type ListingDraftRecord } from '../listingDraft'

export interface PublishProps {
  chosen: ListingDraftRecord[]
  shops: ShopRecord[]
  /** Saves what is typed into the drafts, or fails. */
  beforePublish: () => Promise<void>
  onDone: (message: string) => void
  onClose: () => void
}

/**
 * The last shop is used only if it is still in the list; otherwise startingShop chooses. The
 * result is 0 when there is no shop at all.
 */
export const publishingShop = (shops: ShopRecord[], lastId = 0) =>
  (shops.find(({ id }) => id === lastId) ?? startingShop(shops))?.id ?? 0

/** An update, also after a failure, stays in the shop that has the goods: another one would get them a second time. */
export function startingPromShop(
  chosen: ListingDraftRecord[],
  shops: ShopRecord[],
  toOtherShop: boolean | undefined,
  lastId: number,
) {
  // The shop of the first draft stands for all of them, and the next line checks whether the
  // others agree.
  const holder = chosen[0]?.published_shop_id ?? 0
  // Drafts published in shops 7 and 7 start in shop 7. With 7 and 9, or with 7 and one not
  // published yet, the last used shop is taken.
  const isUpdate = chosen.every((draft) => draft.published_shop_id === holder)
  // Looks for the first shop that has none of the chosen drafts. If each shop has at least one,
  // the usual choice below applies.
  const otherShop = toOtherShop && shops.find(({ id }) => !chosen.some((draft) => isInPromShop(draft, id)))
  return otherShop ? otherShop.id : publishingShop(shops, isUpdate ? holder : lastId)
}

export const Section = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="ai-stack">
    <span className="ai-label">{label}</span>
    {children}
  </div>
)

export const ShopButtons = ({
  shops,
  value,
  onChange,
}: {
  shops: ShopRecord[]
  value: number
  onChange: (id: number) => void
}) => (
  <div className="ai-line">
    {shops.map(({ id, name }) => (
      <Button
        key={id}
        size="lg"
        kind={id === value ? 'selected' : undefined}
        aria-pressed={id === value}
        onClick={() => onChange(id)}
      >
        {name}
      </Button>
    ))}
  </div>
)

/**
 * `settleMs` is how long typing must pause before the text is searched: the Prom dialog passes 0,
 * the Rozetka one 450.
 */
interface SearchProps {
  search: CategorySearch
  placeholder: string
  settleMs: number
  onPick: (category: CategoryRecord) => void
}

function CategorySearchField({ search, placeholder, settleMs, onPick }: SearchProps) {
  // The field is mounted only while its draft is open, so each opening starts with an empty text.
  const [text, setText] = useState('')
  // The request follows the settled text, not each key press. Until the two match, `isCurrent` is
  // false, because the rows still belong to the earlier text.
  const settled = useDebounced(text.trim(), settleMs)
  const { data, error, mutate } = useCategorySearch(search, settled)
  return (
    <SearchPicker
      isBare
      takesFocus
      isAwaited
      label="Пошук категорії"
      placeholder={placeholder}
      text={text}
      onText={setText}
      items={data?.items}
      isCurrent={settled === text.trim()}
      error={error}
      retry={mutate}
      empty="Нічого не знайдено — спробуйте інше слово"
      rowOf={({ name, path }) => ({ text: name, after: path })}
      onPick={onPick}
    />
  )
}

/**
 * Takes the search settings as they are, but replaces `onPick`: here it must also say which draft
 * the category is for.
 */
interface ChooserProps extends Omit<SearchProps, 'onPick'> {
  drafts: ListingDraftRecord[]
  hasTitles: boolean
  missingText: string
  /**
   * Null and undefined both count as no category; the row then shows `missingText` and is marked
   * as failing.
   */
  categoryOf: (draft: ListingDraftRecord) => CategoryRecord | null | undefined
  /**
   * A returned reason takes the place of the category and its button, so a search can't be opened
   * from that row.
   */
  skipReasonOf?: (draft: ListingDraftRecord) => string | null
  onPick: (draftId: number, category: CategoryRecord) => void
}

/** Each draft with its category at the marketplace; one search is open at a time. */
export function DraftCategories({
  drafts,
  hasTitles,
  missingText,
  categoryOf,
  skipReasonOf,
  onPick,
  ...search
}: ChooserProps) {
  // Id of the draft whose search is open, 0 for none. As there is only one id, opening another row
  // closes the former one.
  const [openId, setOpenId] = useState(0)
  function handlePick(category: CategoryRecord) {
    // One handler serves all rows, since the open row is the one that was picked for.
    onPick(openId, category)
    setOpenId(0)
  }
  return (
    <ul className="ai-categories">
      {drafts.map((draft) => {
        // The button of the open row closes it without a pick, so the draft keeps the category it
        // had.
        const [category, reason, isOpen] = [categoryOf(draft), skipReasonOf?.(draft), draft.id === openId]
        return (
          <li key={draft.id} className="ai-stack">
            {hasTitles && <p className="ai-quiet">{draft.title}</p>}
            {reason ? (
              <span data-kind="fail">{reason}</span>
            ) : (
              <div className="ai-alert" data-kind={category ? undefined : 'fail'}>
                <FolderTree size={16} aria-hidden />
                <div className="ai-grow">
                  {category?.name ?? missingText}
                  {category?.path && <p className="ai-quiet">{category.path}</p>}
                </div>
                <Button onClick={() => setOpenId(isOpen ? 0 : draft.id)}>{isOpen ? 'Готово' : 'Змінити'}</Button>
              </div>
            )}
            {isOpen && <CategorySearchField {...search} onPick={handlePick} />}
          </li>
        )
      })}
    </ul>
  )
}
