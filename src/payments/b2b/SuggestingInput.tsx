import { type ComponentProps, type ReactNode, useRef, useState } from 'react'
import { Popover } from '@/ui_kit/Popover'
import { useMarked } from '@/ui_kit/useMarked'

interface Props<T> extends Omit<ComponentProps<'input'>, 'onChange' | 'children'> {
  items: readonly T[]
  keyOf: (item: T) => string | number
  onChange: (text: string) => void
  onPick: (item: T) => void
  children: (item: T) => ReactNode
}

/** A field for any text that also offers known ones; the focus never leaves it. */
export function SuggestingInput<T extends object>({
  items,
  keyOf,
  onChange,
  onPick,
  children,
  onFocus,
  ...attributes
}: Props<T>) {
  const input = useRef<HTMLInputElement>(null)
  const [isOffering, setOffering] = useState(false)
  const offered = isOffering ? items : []
  const marked = useMarked(offered, pick)

  function pick(item: T) {
    onPick(item)
    setOffering(false)
  }
  return (
    <>
      <input
        {...attributes}
        ref={input}
        className="lg-input"
        role="combobox"
        autoComplete="off"
        aria-expanded={offered.length > 0}
        {...marked.field}
        onFocus={(event) => {
          setOffering(true)
          onFocus?.(event)
        }}
        onBlur={() => setOffering(false)}
        onKeyDown={marked.handleKey}
        onChange={({ target }) => {
          setOffering(true)
          onChange(target.value)
        }}
      />
      {offered.length > 0 && (
        <Popover
          anchor={input}
          id={marked.listId}
          role="listbox"
          className="b2b-offers"
          matchWidth
          maxHeight={260}
          takesFocus={false}
          onClose={() => setOffering(false)}
        >
          {offered.map((item, index) => (
            // biome-ignore lint/a11y/useKeyWithClickEvents: the field hears the keys
            <div
              key={keyOf(item)}
              {...marked.optionOf(index)}
              role="option"
              tabIndex={-1}
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => pick(item)}
            >
              {children(item)}
            </div>
          ))}
        </Popover>
      )}
    </>
  )
}
