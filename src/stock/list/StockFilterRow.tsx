import { SlidersHorizontal } from 'lucide-react'
import { type ReactNode, useId, useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { Dialog } from '@/ui_kit/Dialog'
import { Field } from '@/ui_kit/Field'
import { LGToggle } from '@/ui_kit/LGToggle'
import { SearchBox } from '@/ui_kit/SearchBox'
import { SegField } from '@/ui_kit/SegField'
import { NO_CATEGORY, type StockListResponse } from '../stock'
import { placeFilters, type StockFilter } from '../stockList'
import { CountBadge } from './StockHeader'
import type { StockView } from './useStockQuery'

interface Props {
  view: StockView
  list: StockListResponse | undefined
}
const LANGUAGES = [
  ['uk', 'UA'],
  ['ru', 'RU'],
] as const

/** `children` stand on a line of their own, under the chips. */
export function StockFilterRow({ view, list, children }: Props & { children: ReactNode }) {
  const [isSheetOpen, setSheetOpen] = useState(false)
  const { main, sheet, badge } = placeFilters(list?.counts ?? {}, view.query)
  return (
    <div className="stock-filters">
      <SearchBox
        placeholder="Пошук: артикул або назва"
        value={view.query.search}
        onChange={(search) => view.change({ search })}
      />
      <Chips filters={main} view={view} list={list} />
      <Button icon={SlidersHorizontal} onClick={() => setSheetOpen(true)}>
        Фільтри <CountBadge count={badge} />
      </Button>
      {children}
      {isSheetOpen && (
        <Dialog
          icon={SlidersHorizontal}
          title="Фільтри"
          subtitle="Склад"
          maxWidth={460}
          onClose={() => setSheetOpen(false)}
        >
          <FiltersSheet filters={sheet} view={view} list={list} />
        </Dialog>
      )}
    </div>
  )
}

const Chips = ({ filters, view, list }: Props & { filters: StockFilter[] }) => (
  <div className="stock-chips">
    {filters.map(({ key, label, tone }) => (
      <ChoiceChip
        key={key}
        isOn={key === view.query.filter}
        data-tone={tone}
        onClick={() => view.change({ filter: key })}
      >
        {label} {list && <b>{list.counts[key] ?? 0}</b>}
      </ChoiceChip>
    ))}
  </div>
)

function FiltersSheet(props: Props & { filters: StockFilter[] }) {
  const { query, change, hide, language, chooseLanguage } = props.view
  const { categories = [], has_uncategorized } = props.list ?? {}
  return (
    <div className="lg-body stk-body">
      <div className="kx-field">
        <span className="lg-label lg-label--soft">Стан</span>
        <Chips {...props} />
      </div>
      {(categories.length > 0 || has_uncategorized) && (
        <Field label="Категорія">
          {(control) => (
            <select
              {...control}
              className="lg-input"
              title="Категорія товару (з Prom)"
              value={query.category}
              onChange={({ target }) => change({ category: target.value })}
            >
              <option value="">Усі категорії</option>
              {categories.map((name) => (
                <option key={name}>{name}</option>
              ))}
              {has_uncategorized && <option value={NO_CATEGORY}>Без категорії</option>}
            </select>
          )}
        </Field>
      )}
      <div className="kx-field">
        <span className="lg-label lg-label--soft">Показ</span>
        <SwitchLine label="Приховати пусті залишки" on={query.hideZero} onChange={(on) => hide('hideZero', on)} />
        <SwitchLine
          label="Приховати заблоковані/архівні"
          on={query.hideBlocked}
          onChange={(on) => hide('hideBlocked', on)}
        />
      </div>
      <div className="stock-language" title="Мова назв товарів">
        <SegField label="Мова назв" options={LANGUAGES} value={language} onChange={chooseLanguage} />
      </div>
    </div>
  )
}

function SwitchLine({ label, ...toggle }: { label: string; on: boolean; onChange: (on: boolean) => void }) {
  const id = useId()
  return (
    <div className="stk-line">
      <label className="stk-text" htmlFor={id}>
        {label}
      </label>
      <LGToggle id={id} {...toggle} />
    </div>
  )
}
