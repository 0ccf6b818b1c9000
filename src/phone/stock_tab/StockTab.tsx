import { useState } from 'react'
import type { StockListResponse } from '@/stock/stock'
import { Chip, SearchField, StateNote, Waiting } from '../controls'
import { StockRow } from '../goods/StockRow'
import { LoadMoreButton } from '../main/LoadMoreButton'
import { usePhone } from '../main/phoneContext'
import { haptic } from '../native'
import { currentPermissions } from '../permissions'
import { useStockPages } from './stockData'

const FILTERS = [
  ['all', 'Усі', 'accent'],
  ['available', 'В наявності', 'accent'],
  ['out_of_stock', 'Немає', 'red'],
  ['low', 'Закінчується', 'amber'],
  ['dead', 'Мертвий стік', 'red'],
  ['no_cost', 'Без собівартості', 'amber'],
  ['no_discount', 'Prom без знижки', 'amber'],
] as const

export function StockTab() {
  const { stock, entry, sheets } = usePhone()
  const { answer, rows, total, error, reload, more } = useStockPages(entry.id, stock.asked)
  return (
    <>
      <SearchField placeholder="Пошук товару або артикулу" value={stock.typed} onChange={stock.setTyped} />
      <StockFilters answer={answer} />
      {!rows && <Waiting error={error} onRetry={reload} />}
      {rows?.length === 0 && <StateNote>{stock.asked.search ? 'Нічого не знайдено' : 'Товарів нема'}</StateNote>}
      {rows && rows.length > 0 && (
        <h2 className="ph-caption">
          Склад · {entry.name} · {total}
        </h2>
      )}
      {rows?.map((row) => (
        <StockRow key={row.sku} p={row} mayAdjust={currentPermissions.act('stock_edit')} open={sheets.open} />
      ))}
      <LoadMoreButton {...more} />
    </>
  )
}

function StockFilters({ answer }: { answer: StockListResponse | undefined }) {
  const { asked, setFilter, setCategory } = usePhone().stock
  // Of the last answer, while the next is on its way: else the chips and the list would jump at every tap.
  const [known, setKnown] = useState(answer)
  if (answer && answer !== known) setKnown(answer)
  const { categories = [], has_uncategorized } = known ?? {}
  const counts: Record<string, number | undefined> = { ...known?.counts }

  function handleCategory(category: string) {
    haptic()
    setCategory(category)
  }
  return (
    <>
      <div className="kx-hscroll">
        {FILTERS.map(([key, label, tone]) => (
          <Chip key={key} data-tone={tone} isOn={key === asked.filter} onPress={() => setFilter(key)}>
            {label} {known && (counts[key] ?? 0)}
          </Chip>
        ))}
      </div>
      {(categories.length > 0 || has_uncategorized || asked.category) && (
        <select
          className="ph-input"
          aria-label="Категорія"
          value={asked.category}
          onChange={(event) => handleCategory(event.target.value)}
        >
          <option value="">Усі категорії</option>
          {categories.map((name) => (
            <option key={name}>{name}</option>
          ))}
          {has_uncategorized && <option value="__none__">Без категорії</option>}
        </select>
      )}
    </>
  )
}
