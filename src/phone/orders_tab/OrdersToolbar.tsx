/*
 * Draws the search field, the sort, period and filter buttons, and a row of chips for what narrows
 * the list. The sort, the period and the chips send just the part they alter to `change` from the
 * phone context, and a later render reads it back from `asked`. The search goes its own way,
 * through `typed` and `setTyped`.
 */
import { ArrowDownWideNarrow, ArrowUpNarrowWide, SlidersHorizontal, X } from 'lucide-react'
import { countBadge } from '@/core/format'
import { Chip, RoundButton, SearchField } from '../controls'
import { usePhone } from '../main/phoneContext'
import { activeOrderFilterChips } from '../orderFilters'
import { PeriodButton } from '../PeriodButton'
import { activeFilterCount, type Narrowing } from './ordersQuery'

/** Each with the change that takes it off. */
function chipsOf(asked: Narrowing, marketplace: string): { label: string; off: Partial<Narrowing> }[] {
  const { filters, isAwaitingReceipt, isReturning, focus } = asked
  const ofFilters = activeOrderFilterChips(filters, marketplace)
  // The filters sit one level deeper than the other fields, so their `off` carries a full copy
  // with one key set to 'all': taking off `status` sends `delivery` and the rest along unchanged.
  return [
    ...ofFilters.map(({ key, label }) => ({ label, off: { filters: { ...filters, [key]: 'all' } } })),
    ...(isAwaitingReceipt ? [{ label: 'Чекають чек', off: { isAwaitingReceipt: false } }] : []),
    ...(isReturning ? [{ label: 'Повернення', off: { isReturning: false } }] : []),
    ...(focus ? [{ label: focus.label, off: { focus: null } }] : []),
  ]
}

export function OrdersToolbar() {
  const { orders, marketplace, sheets } = usePhone()
  const { asked, change, list } = orders
  const { isOldestFirst } = asked
  const active = activeFilterCount(asked)
  // Active filters come before returns: 2 filters and 5 returns show an accent 2, no filters and 5
  // returns an amber 5. With neither, or before an answer, it is 0 and the badge is hidden.
  const badge = active || list.answer?.returns_count || 0
  const chips = chipsOf(asked, marketplace)
  const SortIcon = isOldestFirst ? ArrowUpNarrowWide : ArrowDownWideNarrow
  return (
    <>
      <div className="ph-toolbar">
        <SearchField placeholder="Пошук за номером, ім'ям, телефоном" value={orders.typed} onChange={orders.setTyped}>
          <RoundButton
            label={isOldestFirst ? 'Спочатку старі' : 'Спочатку нові'}
            isOn={isOldestFirst}
            onPress={() => change({ isOldestFirst: !isOldestFirst })}
          >
            <SortIcon size={18} aria-hidden />
          </RoundButton>
        </SearchField>
        <PeriodButton value={asked.period} onChange={(period) => change({ period })} />
        <RoundButton label="Фільтри" isOn={active > 0} onPress={() => sheets.open('filters', true)}>
          <SlidersHorizontal size={18} aria-hidden />
          {badge > 0 && (
            <span className="ph-filter-badge" data-tone={active > 0 ? 'accent' : 'amber'}>
              {countBadge(badge)}
            </span>
          )}
        </RoundButton>
      </div>
      {chips.length > 0 && (
        <div className="kx-hscroll">
          {chips.map(({ label, off }) => (
            <Chip
              key={Object.keys(off) + label}
              isOn
              aria-label={`Зняти фільтр «${label}»`}
              onPress={() => change(off)}
            >
              {label}
              <X size={14} aria-hidden />
            </Chip>
          ))}
        </div>
      )}
    </>
  )
}
