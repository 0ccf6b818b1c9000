import { SlidersHorizontal } from 'lucide-react'
import { useId } from 'react'
import { Dialog } from '@/ui_kit/Dialog'
import { Field } from '@/ui_kit/Field'
import { LGToggle } from '@/ui_kit/LGToggle'
import { SegField } from '@/ui_kit/SegField'
import { NO_CATEGORY } from '../stock'
import { FilterChips, type FiltersProps } from './FilterChips'

const LANGUAGES = [
  ['uk', 'UA'],
  ['ru', 'RU'],
] as const

export default function FiltersSheet({ onClose, ...props }: FiltersProps & { onClose: () => void }) {
  const { query, change, hide, language, chooseLanguage } = props.view
  const { categories = [], has_uncategorized } = props.list ?? {}
  return (
    <Dialog icon={SlidersHorizontal} title="Фільтри" subtitle="Склад" maxWidth={460} onClose={onClose}>
      <div className="lg-body stk-body">
        <div className="kx-field">
          <span className="lg-label lg-label--soft">Стан</span>
          <FilterChips {...props} />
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
    </Dialog>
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
