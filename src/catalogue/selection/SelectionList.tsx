import { Check, PackageSearch } from 'lucide-react'
import { dotted, formatUah } from '@/core/format'
import { goodsPlace } from '@/core/vocab/goodsPlaces'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import { Loading } from '@/ui_kit/Loaded'
import { Thumb } from '@/ui_kit/Thumb'
import type { TrackedProductItem } from '../trackedProducts'
import type { SelectionPages } from './useSelectionPages'

interface Props {
  pages: SelectionPages
  isFiltered: boolean
  isOn: (row: TrackedProductItem) => boolean
  onToggle: (row: TrackedProductItem) => void
}

export function SelectionList({ pages, isFiltered, isOn, onToggle }: Props) {
  const { items, total, shops, isLoading, error, loadMore } = pages
  const placeOf = ({ marketplace, shop_name, sku }: TrackedProductItem) =>
    dotted(goodsPlace(marketplace), shops.length > 1 && shop_name, sku ? `арт. ${sku}` : 'без артикулу')

  return (
    // A press that reached the sheet would drag it closed instead of scrolling.
    <div className="sel-list" onPointerDown={(event) => event.stopPropagation()}>
      {items.map((row) => (
        <button
          key={`${row.shop_id} ${row.marketplace} ${row.id}`}
          type="button"
          className="sel-row"
          aria-pressed={isOn(row)}
          onClick={() => onToggle(row)}
        >
          <SelectionCheckMark isOn={isOn(row)} />
          <Thumb url={row.image} size={40} />
          <span className="sel-name">
            <b>{row.name || 'Без назви'}</b>
            <small>{placeOf(row)}</small>
          </span>
          <span className="kx-tnum">{formatUah(row.price)}</span>
        </button>
      ))}
      {isLoading && <Loading />}
      {!isLoading && (error || items.length < total) && (
        <Button onClick={loadMore}>{error ? 'Спробувати ще раз' : 'Показати ще'}</Button>
      )}
      {!isLoading && !error && items.length === 0 && (
        <EmptyState
          icon={PackageSearch}
          title={
            isFiltered ? 'Нічого не знайдено' : 'Товари ще не підтягнулись з маркетплейсів — зачекайте кілька хвилин'
          }
        />
      )}
    </div>
  )
}

const SelectionCheckMark = ({ isOn }: { isOn: boolean }) => (
  <span className="sel-mark">{isOn && <Check size={13} strokeWidth={3} />}</span>
)
