import { useState } from 'react'
import { ChosenItem, SearchPicker } from '@/ui_kit/SearchPicker'
import { useSuggestions } from '@/ui_kit/useSuggestions'
import { type CategoryChoice, type Market, pastedChoice, promSearchUrl } from '../marketRun'
import { categorySearchUrl } from './marketData'

const NOTHING_FOUND = {
  prom: 'Категорій з таким словом немає — спробуйте інше слово або аналізуйте пошук за словом вище',
  rozetka:
    'Категорій з таким словом немає — спробуйте інше слово (як назвала б Розетка: «мобільні батареї», «каструлі») або вставте посилання нижче',
}
const isSearchable = (words: string) => words.length >= 2 && !/^https?:\/\//i.test(words)

interface Props {
  market: Market
  value: CategoryChoice | null
  onPick: (choice: CategoryChoice | null) => void
}
export function MarketCategoryPicker({ market, value, onPick }: Props) {
  if (!value) return <CategorySearch market={market} onPick={onPick} />
  return (
    <div>
      <ChosenItem isBare label="Категорія" name={value.name} onChange={() => onPick(null)} />
      <small className="prd-clip prd-path">{value.path}</small>
    </div>
  )
}

function CategorySearch({ market, onPick }: Omit<Props, 'value'>) {
  const [text, setText] = useState('')
  const words = text.trim()
  const found = useSuggestions(words, (asked) => (isSearchable(asked) ? categorySearchUrl(market, asked) : null))
  const categories = found.isCurrent ? found.items : undefined
  const byWord = {
    name: `«${words}» — усі товари`,
    path: 'Пошук Prom за словом',
    url: promSearchUrl(words),
    search: true,
  }
  const rows: CategoryChoice[] = [...(market === 'prom' ? [byWord] : []), ...(categories ?? [])]

  function handleText(typed: string) {
    setText(typed)
    const link = pastedChoice(market, typed.trim())
    if (link) onPick(link)
  }
  return (
    <>
      <SearchPicker
        {...found}
        isBare
        label="Категорія"
        placeholder="Почніть вводити товар, напр. «казан» або «павербанк»"
        text={text}
        onText={handleText}
        items={isSearchable(words) ? rows : undefined}
        rowOf={({ name, path, search }) =>
          search
            ? {
                text: `Усі товари за словом «${words}»`,
                after: 'Пошук Prom — найширше, якщо категорії нижче не підходять',
              }
            : { text: name, after: path.split(' > ').slice(0, -1).join(' › ') }
        }
        onPick={onPick}
      />
      {isSearchable(words) && categories?.length === 0 && <small>{NOTHING_FOUND[market]}</small>}
    </>
  )
}
