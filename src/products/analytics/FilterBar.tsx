/*
 * Draws the filter chips, the chip for the view by shop and the search box. It keeps no state:
 * each choice goes up as a whole new View, and the parent hands it back as a prop. Choosing a
 * filter or typing leaves the view by shop, while opening that view keeps the filter and the text
 * as they were.
 */
import { X } from 'lucide-react'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { IconButton } from '@/ui_kit/IconButton'
import { Toolbar } from '@/ui_kit/Screen'
import { SearchBox } from '@/ui_kit/SearchBox'
import type { ProductDecisionRecord } from '../decision'

export interface View {
  filter: string
  search: string
  isByShop: boolean
}

interface Props {
  items: readonly ProductDecisionRecord[]
  view: View
  onChange: (view: View) => void
}
export function FilterBar({ items, view, onChange }: Props) {
  // Each entry is a key, a label and a tone. The made-to-order chip appears only if at least one
  // item is so marked.
  const filters = [
    ['all', `Всі (${items.length})`, 'info'],
    ['A', 'A зона', 'positive'],
    ['rising', 'Зростають', 'info'],
    ['declining', 'Затухають', 'negative'],
    ['action', 'Потребує дії', 'warning'],
    ...(items.some(({ on_order }) => on_order) ? [['on_order', 'Під замовлення', 'info'] as const] : []),
    // Another screen leads here.
    ...(view.filter === 'discount_ending' ? [['discount_ending', 'Знижка закінчується', 'warning'] as const] : []),
  ] as const
  // `isByShop` is written last, so it wins over the old view. With filter 'A' in the view by shop,
  // typing "x" gives filter 'A', search "x" and the list.
  const inTable = (change: Partial<View>) => onChange({ ...view, ...change, isByShop: false })
  return (
    <Toolbar className="prd-filters">
      <div>
        {filters.map(([filter, label, tone]) => (
          <ChoiceChip
            key={filter}
            isOn={!view.isByShop && view.filter === filter}
            data-tone={tone}
            onClick={() => inTable({ filter })}
          >
            {label}
          </ChoiceChip>
        ))}
        <ChoiceChip isOn={view.isByShop} onClick={() => onChange({ ...view, isByShop: true })}>
          По ФОПах
        </ChoiceChip>
      </div>
      <SearchBox
        placeholder="Пошук товару: назва або артикул"
        value={view.search}
        onChange={(search) => inTable({ search })}
      />
      {view.search && <IconButton icon={X} title="Очистити" onClick={() => inTable({ search: '' })} />}
    </Toolbar>
  )
}
