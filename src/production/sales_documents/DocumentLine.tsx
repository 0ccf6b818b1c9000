import { useState } from 'react'
import { formatUah } from '@/core/format'
import { useDebounced } from '@/core/useDebounced'
import { SearchPicker } from '@/ui_kit/SearchPicker'
import type { DocumentItemSuggestion } from '../documents'
import { LineInput } from '../LineEditor'
import { useItemSearch } from '../productionData'
import { type BLANK_LINE, withGoods } from './documentDraft'

interface Props {
  line: typeof BLANK_LINE
  /** Who sells. */
  shopId: number | undefined
  onChange: (part: Partial<typeof BLANK_LINE>) => void
}
/** Any name may be typed; goods of the stock are offered while the field has the focus. */
export function DocumentLine({ line, shopId, onChange }: Props) {
  const [isSearching, setSearching] = useState(false)
  const wanted = isSearching ? line.name.trim() : ''
  const found = useItemSearch(useDebounced(wanted), shopId).data?.items

  function pick(goods: DocumentItemSuggestion) {
    onChange(withGoods(line, goods))
    setSearching(false)
  }
  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it hears the focus of the field and its list */}
      <div
        className="prod-line-main"
        onFocus={() => setSearching(true)}
        onBlur={({ currentTarget, relatedTarget }) => currentTarget.contains(relatedTarget) || setSearching(false)}
        // Safari gives a pressed button no focus: the list would close before the press ends.
        onMouseDown={(event) => event.target instanceof HTMLInputElement || event.preventDefault()}
      >
        <SearchPicker
          isBare
          label="Назва товару"
          placeholder="Назва товару"
          text={line.name}
          items={wanted ? found : undefined}
          isFree
          rowOf={({ name, sku, qty, price }) => ({
            text: name,
            after: `${sku} · ${qty} шт`,
            aside: price > 0 && formatUah(price, { digits: 'rate' }),
          })}
          onText={(name) => {
            onChange({ name })
            setSearching(true)
          }}
          onPick={pick}
        />
      </div>
      <LineInput label="Кількість" placeholder="к-сть" value={line.qty} onChange={(qty) => onChange({ qty })} />
      <LineInput
        label="Одиниця"
        placeholder="од"
        inputMode="text"
        className="prod-line-short"
        value={line.unit}
        data-replaced
        onChange={(unit) => onChange({ unit })}
      />
      <LineInput label="Ціна" placeholder="ціна" value={line.price} onChange={(price) => onChange({ price })} />
    </>
  )
}
