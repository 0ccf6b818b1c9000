/*
 * Draws the body of each marketplace tab in the publishing dialog. The Prom and Rozetka tabs are
 * driven by a target object that the dialog creates and keeps, so a choice made here changes what
 * the dialog later sends. The Epicentr tab has no shop or categories; it reads the outgoing feed
 * itself and shows the result text it is handed.
 */
import { namedFields } from '@/core/api/fieldRefusals'
import { CopyField } from '@/ui_kit/CopyField'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { SelectField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { useOutgoingFeeds } from '../feeds/feedsData'
import { OUTFEED_HINTS } from '../feeds/feedTexts'
import { CategoryRows } from './CategoryRows'
import type { MarketTarget, PromTarget } from './marketTargets'
import { rozetkaCategorySearch } from './publishData'

/**
 * Select values are strings, so ids become text here and the change handlers turn them back with
 * Number.
 */
const optionsOf = (list: readonly { id: number; name: string }[]) =>
  list.map(({ id, name }) => [String(id), name] as const)

function ShopSelect({ label, target }: { label: string; target: MarketTarget }) {
  // With a single shop there is nothing to choose; the target has already fallen back to a
  // starting shop.
  if (target.shops.length < 2) return null
  return (
    <SelectField
      label={label}
      value={String(target.shopId)}
      options={optionsOf(target.shops)}
      onChange={(id) => target.chooseShop(Number(id))}
    />
  )
}

export function PromTab({ target }: { target: PromTarget }) {
  const { shopId, groups, groupsError, groupId, chooseGroup, matches } = target
  if (!shopId)
    return <Note tone="warning">Немає магазину Prom з API-токеном. Додайте токен у «Налаштування → ФОПи».</Note>
  // Stands as the one option, with an empty value, while there are no groups. It matches the empty
  // value the select gets when no group id is known, and the select is disabled meanwhile.
  const waiting = groupsError ? 'Не вдалося завантажити групи' : 'Завантажую групи…'
  return (
    <>
      <ShopSelect label="Магазин Prom" target={target} />
      <ErrorNote error={groupsError} otherwise={namedFields} />
      <SelectField
        label="Група на сайті Prom"
        hint="Без групи Prom не створює нові товари."
        disabled={groups.length === 0}
        value={String(groupId ?? '')}
        options={groups.length > 0 ? optionsOf(groups) : [['', waiting]]}
        onChange={(id) => chooseGroup(Number(id))}
      />
      <CategoryRows matches={matches} />
    </>
  )
}

export function RozetkaTab({ target }: { target: MarketTarget }) {
  const { shopId, matches } = target
  if (!shopId)
    return <Note tone="warning">Немає підключеного магазину Rozetka. Підключіть його в «Налаштування → ФОПи».</Note>
  // The category search is bound to the chosen shop, so choosing another shop also changes where
  // the picker searches. The Prom tab passes no search of its own.
  return (
    <>
      <p className="kx-hint">
        Створимо товари прямо в кабінеті Rozetka через API: назва, опис, фото, виробник і характеристики, що збіглися з
        категорією. Потім Rozetka перевіряє їх на модерації.
      </p>
      <ShopSelect label="Магазин Rozetka" target={target} />
      <CategoryRows matches={matches} search={rozetkaCategorySearch(shopId)} />
    </>
  )
}

export function EpicentrTab({ result }: { result: string | null }) {
  // The link is shown as soon as the feed is known, even before anything is added from this
  // dialog.
  const feed = useOutgoingFeeds().data?.epicentr
  return (
    <>
      <p className="kx-hint">{OUTFEED_HINTS.epicentr}</p>
      {feed && (
        <CopyField
          label={`Ваше посилання для Епіцентр (зараз у ньому ${feed.count} товарів)`}
          value={feed.url}
          copiedMs={1500}
        />
      )}
      {result && <Note tone="positive">{result}</Note>}
    </>
  )
}
