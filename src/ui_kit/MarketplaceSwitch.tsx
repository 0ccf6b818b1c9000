/*
 * Draws one pill per channel, plus one for all of them when there are several, and a separate way
 * to the stock page. The chosen marketplace comes in as `value` and goes out through `onChange`;
 * nothing is kept here. `marked` drives both the sliding pill and `aria-pressed`, so the two
 * agree.
 */
import { useChannels } from '@/core/chosenChannels'
import { canSeePage } from '@/core/rights'
import { ALL_MARKETPLACES_PAGES, type MarketplaceKey, type PageKey } from '@/core/shell'
import { CHANNELS } from '@/core/vocab/channels'
import { SlidingPill } from './SlidingPill'

interface Props {
  value: MarketplaceKey
  onChange: (marketplace: MarketplaceKey) => void
  screen: PageKey
  /** Adds the way to the stock page. */
  onSetPage?: (page: PageKey) => void
}

export function MarketplaceSwitch({ value, onChange, screen, onSetPage }: Props) {
  const channels = useChannels()
  // On these two screens the stock pill is marked in place of any marketplace, though `value`
  // still holds one.
  const isStock = screen === 'stock' || screen === 'suppliers'
  const isAllOpen = ALL_MARKETPLACES_PAGES.includes(screen)
  const pills: { key: MarketplaceKey; label: string }[] = [
    // Also where it can't be chosen: the others keep their places from page to page.
    ...(channels.length > 1 ? [{ key: 'all' as const, label: 'Усі' }] : []),
    ...channels.map((key) => ({ key, label: CHANNELS[key].label })),
  ]
  const marked = isStock ? 'stock' : value

  function choose(key: MarketplaceKey) {
    // Stock screens mark no marketplace, so a pick there also moves to the overview: the page is
    // asked for first, then the marketplace. Without `onSetPage` just the marketplace changes.
    if (isStock) onSetPage?.('overview')
    onChange(key)
  }

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset draws its own frame
    <div className="kx-market-switch" role="group" aria-label="Майданчик">
      <SlidingPill at={marked} />
      {pills.map(({ key, label }) => (
        <button
          key={key}
          type="button"
          data-pill={key}
          title={key === 'all' ? (isAllOpen ? 'Усі майданчики разом' : 'Тут показано один майданчик') : undefined}
          disabled={key === 'all' && !isAllOpen}
          aria-pressed={marked === key}
          onClick={() => choose(key)}
        >
          {label}
        </button>
      ))}
      {onSetPage && canSeePage('stock') && (
        <button type="button" data-pill="stock" aria-pressed={isStock} onClick={() => onSetPage('stock')}>
          Склад
        </button>
      )}
    </div>
  )
}
