/*
 * Sums up the goods by class in one line: how many are in class A and what share of revenue they
 * bring, then the count of each class. The tooltip gives every class that has goods its share and
 * advice.
 */
import type { Feed } from '@/core/api/useFeed'
import { formatNumber, pluralUk } from '@/core/format'
import type { AbcClass, AbcRow } from '../feeds'
import { FeedProblem, type Pages } from '../overview/OverviewCard'

const ABC_CLASS_HINTS: Record<AbcClass, string> = {
  A: 'головні товари — тримайте в наявності',
  B: 'дозамовляйте за попитом',
  C: 'продаються рідко — кандидати на розпродаж',
}

/**
 * A share that is missing counts as zero, and only the sum is rounded: three goods of 0.4% give
 * 1%, where rounding each would give 0%.
 */
function classOf(rows: readonly AbcRow[], letter: AbcClass) {
  const own = rows.filter((row) => row.class === letter)
  return { letter, count: own.length, share: Math.round(own.reduce((sum, row) => sum + (row.share_pct ?? 0), 0)) }
}

/** How few of the goods bring most of the revenue. */
export function AbcSummary({ abc, hasPage, onNavigate }: Pages & { abc: Feed<AbcRow[]> }) {
  const rows = abc.data
  // An empty list ends here too, so there is no line about zero goods.
  if (!rows?.length) return <FeedProblem feed={abc} what="групи товарів" />
  const main = classOf(rows, 'A')
  // Class A is counted apart because the headline needs it even when it is empty and dropped from
  // this list.
  const classes = [main, classOf(rows, 'B'), classOf(rows, 'C')].filter(({ count }) => count > 0)
  const hints = classes.map(({ letter, count, share }) => {
    const goods = pluralUk(count, 'товар', 'товари', 'товарів')
    return `${letter}: ${count} ${goods} · ${share}% виручки — ${ABC_CLASS_HINTS[letter]}`
  })
  return (
    <p className="ov-foot ov-abc" title={hints.join('\n')}>
      <span>
        <b>{formatNumber(main.count)}</b> {pluralUk(main.count, 'товар дає', 'товари дають', 'товарів дають')}{' '}
        {main.share}% виручки
      </span>
      <span className="ov-muted">{classes.map(({ letter, count }) => `${letter} ${count}`).join(' · ')}</span>
      {hasPage('products') && (
        <button type="button" className="ov-link" onClick={() => onNavigate('products')}>
          Групи товарів
        </button>
      )}
    </p>
  )
}
