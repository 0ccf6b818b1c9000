import { useId, useRef, useState } from 'react'
import { normKey } from '@/core/format'
import { useDebounced } from '@/core/useDebounced'
import { resolveCode } from './scanData'
import { sellableText, useSellable } from './sellableData'
import { isNoSkuKey, type SellableItem } from './stock'

interface Props {
  value: string
  onChange: (text: string) => void
  /** Heard after `onChange`, when the text names goods: by a suggestion, or once it is whole, also by a barcode. */
  onPick?: (goods: Pick<SellableItem, 'name' | 'cost_price'>) => void
  placeholder?: string
  /** Name for screen readers. */
  label?: string
  autoFocus?: boolean
}
const isEnough = (text: string) => text.trim().length >= 2

/** A field for an article, with the rows of the stock that fit what is typed. */
export function SellableSkuPicker({ value, onChange, onPick, placeholder, label = 'Артикул', autoFocus }: Props) {
  const listId = useId()
  // A form of many filled lines asks for none of them.
  const [isTyped, setTyped] = useState(false)
  const asked = useDebounced(value.trim())
  const { data, isLoading } = useSellable(isTyped && isEnough(asked) ? asked : null, 15)
  const isPicked = useRef(false)
  const latest = useRef({ value, onChange, onPick })
  latest.current = { value, onChange, onPick }
  const answered = isLoading || asked !== value.trim() ? '' : value
  const suggestions = ((isEnough(value) && data?.items) || []).filter(({ sku }) => !isNoSkuKey(sku))

  function handleChange(text: string) {
    setTyped(true)
    onChange(text)
    const picked = suggestions.find(({ sku }) => normKey(sku) === normKey(text))
    isPicked.current = Boolean(picked)
    if (picked) onPick?.(picked)
  }
  /** A scanner types a barcode, and a quick hand leaves before the suggestions have come. */
  async function handleLeave() {
    const text = value.trim()
    if (!isTyped || isPicked.current || !text) return
    setTyped(false)
    const goods = await resolveCode(text).catch(() => null)
    const now = latest.current
    if (!goods?.found || now.value.trim() !== text) return
    if (goods.sku !== text) now.onChange(goods.sku)
    now.onPick?.({ name: goods.name ?? '', cost_price: goods.cost })
  }
  return (
    <>
      <input
        className="lg-input lg-input--mono"
        list={listId}
        aria-label={label}
        placeholder={placeholder}
        // biome-ignore lint/a11y/noAutofocus: asked for by a form that has just added this line
        autoFocus={autoFocus}
        autoComplete="off"
        spellCheck={false}
        value={value}
        onChange={({ target }) => handleChange(target.value)}
        onBlur={handleLeave}
      />
      <datalist id={listId}>
        {suggestions.map((goods) => (
          <option key={goods.sku} value={goods.sku}>
            {sellableText(goods, answered)}
          </option>
        ))}
      </datalist>
    </>
  )
}
