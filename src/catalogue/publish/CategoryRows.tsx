/*
 * Shows which marketplace category was matched to each supplier category and lets the user pick
 * another. The rows, the failure and the change handler come from the matches object; the
 * component holds no state of its own. Below the list it counts the offers that would be left out
 * for want of a category.
 */
import { Button } from '@/ui_kit/Button'
import { Loading } from '@/ui_kit/Loaded'
import { CategoryPicker } from '../CategoryPicker'
import type { CategorySearch } from '../marketCategoriesData'
import type { CategoryMatches } from './useCategoryMatches'

/**
 * Keyed by the same names as the market field, which also names the field of a row that holds its
 * category.
 */
const TEXTS = {
  prom: {
    label: 'Prom',
    title: 'Категорії Prom',
    hint: 'Підібрали за категоріями постачальника — перевірте. Запамʼятаємо для наступних публікацій.',
    skipped: 'товарів без категорії Prom буде пропущено.',
  },
  rozetka: {
    label: 'Rozetka',
    title: 'Категорії Rozetka',
    hint: 'Підібрали за категоріями постачальника — перевірте. Запамʼятаємо для наступних разів.',
    skipped: 'товарів без категорії Rozetka буде пропущено.',
  },
}

/** Each of the supplier's categories, and where its offers will go. */
export function CategoryRows({ matches, search }: { matches: CategoryMatches; search?: CategorySearch }) {
  const { market, rows, error, retry, choose } = matches
  const { label, title, hint, skipped } = TEXTS[market]
  // A failed request leaves the rows null, so this has to come before the loading check, or the
  // spinner would hide the retry button. The reason for the failure is not shown here; the
  // publishing dialog prints it.
  if (error)
    return (
      <Button className="publish-retry" onClick={retry}>
        Спробувати ще
      </Button>
    )
  if (!rows) return <Loading text="Підбираю категорії…" />

  // Counts offers, not rows: two rows without a category that hold 3 and 2 offers give 5.
  const homeless = rows.filter((row) => !row[market]).reduce((sum, { count }) => sum + count, 0)
  return (
    <div className="kx-field">
      <span className="lg-label lg-label--soft">{title}</span>
      <ul className="publish-rows" aria-label={title}>
        {rows.map((row) => (
          <li key={row.category ?? ''}>
            <span>
              <b>{row.category || 'Без категорії'}</b> · {row.count}
            </span>
            <CategoryPicker
              label={label}
              search={search}
              value={row[market]}
              onChange={(category) => choose(row, category)}
            />
          </li>
        ))}
      </ul>
      <span className="kx-hint">{hint}</span>
      {homeless > 0 && (
        <p className="feed-warning">
          {homeless} {skipped}
        </p>
      )}
    </div>
  )
}
