/*
 * Draws the controls above the product table. It keeps no state: the controls show values from the
 * filters and report just the fields that change, leaving the merge to the parent. Search text
 * travels through its own pair of props, so the input follows each keystroke while the parent
 * delays the filter. The last select sets the same sort and dir as the table headers do.
 */
import { MODERATION_VERDICTS } from '../adProject'
import { Switch } from '../hub/parts'
import { ADS_HUB_PRODUCT_COLUMNS } from '../hubRecords'
import { MODERATION_SORT_HINT } from './productColumns'
import { MARGINS, type ProductFilters, sortingOf } from './productFilters'
import './products.css'

const PRESENCE = [
  [true, 'Тільки в наявності'],
  [false, 'Усі'],
] as const
/**
 * The empty string means any verdict and matches the default of the mod filter. The other options
 * follow the order of keys in MODERATION_VERDICTS.
 */
const VERDICTS = [
  ['', 'Усі'] as const,
  ...Object.entries(MODERATION_VERDICTS).map(([key, { label }]) => [key, label] as const),
]

interface Props {
  filters: ProductFilters
  onChange: (change: Partial<ProductFilters>) => void
  search: string
  onSearch: (text: string) => void
}
export function ProductFilterBar({ filters, onChange, search, onSearch }: Props) {
  // Option values join column and direction: 'price:asc' splits into 'price' and 'asc'. The
  // default option is an empty string, which splits into one empty part and leaves dir undefined;
  // sortingOf turns that into no sorting. For the same reason the select's value is empty, not
  // ':desc', when nothing is sorted.
  function handleSorting(chosen: string) {
    const [sort, dir] = chosen.split(':')
    onChange(sortingOf(sort, dir))
  }
  return (
    <div className="ah-row ah-product-filters">
      <input
        type="search"
        className="ah-input"
        placeholder="Назва або артикул…"
        aria-label="Пошук товару"
        value={search}
        onChange={({ target }) => onSearch(target.value)}
      />
      <Switch<boolean>
        label="Наявність"
        options={PRESENCE}
        value={filters.isInStock}
        onChange={(isInStock) => onChange({ isInStock })}
      />
      <label className="ah-inline">
        Маржа ≥
        <select
          className="ah-input"
          value={filters.margin}
          onChange={({ target }) => onChange({ margin: target.value })}
        >
          {MARGINS.map((margin) => (
            <option key={margin} value={margin}>
              {margin === '0' ? 'будь-яка' : `${margin}%`}
            </option>
          ))}
        </select>
      </label>
      <Switch label="Модерація" options={VERDICTS} value={filters.mod} onChange={(mod) => onChange({ mod })} />
      <label
        className="ah-inline ah-phone-sort"
        title={filters.sort === 'moderation' ? MODERATION_SORT_HINT : undefined}
      >
        Сортувати
        <select
          className="ah-input"
          value={filters.sort && `${filters.sort}:${filters.dir}`}
          onChange={({ target }) => handleSorting(target.value)}
        >
          <option value="">за замовчуванням</option>
          {Object.entries(ADS_HUB_PRODUCT_COLUMNS).flatMap(([key, label]) => [
            <option key={`${key}:desc`} value={`${key}:desc`}>
              {label} ↓
            </option>,
            <option key={`${key}:asc`} value={`${key}:asc`}>
              {label} ↑
            </option>,
          ])}
        </select>
      </label>
    </div>
  )
}
