import { ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { SearchPicker } from '@/ui_kit/SearchPicker'
import type { CategoryRecord } from './marketCategories'
import { type CategorySearch, promCategorySearch, useCategorySearch } from './marketCategoriesData'
import './CategoryPicker.css'

interface Props {
  value: CategoryRecord | null | undefined
  onChange: (category: CategoryRecord) => void
  search?: CategorySearch
  /** The marketplace's name. */
  label?: string
}

/** Chooses a category of a marketplace's catalogue. */
export function CategoryPicker({ value, onChange, search = promCategorySearch, label = 'Prom' }: Props) {
  const [isOpen, setOpen] = useState(false)
  const [text, setText] = useState('')
  const { data, error, mutate } = useCategorySearch(search, isOpen ? text.trim() : '')

  function handlePick(category: CategoryRecord) {
    onChange(category)
    setOpen(false)
    setText('')
  }

  return (
    <div className="category-picker">
      <Button
        title={value?.path}
        aria-expanded={isOpen}
        data-missing={!value || undefined}
        onClick={() => setOpen(!isOpen)}
      >
        <span>{value?.name ?? `Оберіть категорію ${label}`}</span>
        <ChevronDown size={14} />
      </Button>
      {isOpen && (
        <SearchPicker
          isBare
          takesFocus
          isAwaited
          label={`Пошук категорії ${label}`}
          placeholder={`Пошук категорії ${label}`}
          text={text}
          onText={setText}
          items={data?.items}
          error={error}
          retry={mutate}
          most={8}
          empty="Нічого не знайдено"
          rowOf={({ name, path }) => ({ text: path || name })}
          onPick={handlePick}
        />
      )}
    </div>
  )
}
