import { type ComponentProps, type KeyboardEvent, type ReactNode, useId, useRef, useState } from 'react'
import { Popover } from '@/ui_kit/Popover'

interface Props<T> extends Omit<ComponentProps<'input'>, 'onChange' | 'children'> {
  items: readonly T[]
  keyOf: (item: T) => string | number
  onChange: (text: string) => void
  onPick: (item: T) => void
  children: (item: T) => ReactNode
}

/** A field for any text that also offers known ones; the focus never leaves it. */
export function SuggestingInput<T>({ items, keyOf, onChange, onPick, children, onFocus, ...attributes }: Props<T>) {
  const input = useRef<HTMLInputElement>(null)
  const id = useId()
  const [isWanted, setWanted] = useState(false)
  const [active, setActive] = useState(-1)
  const isOpen = isWanted && items.length > 0

  function offer(isOffered: boolean) {
    setWanted(isOffered)
    setActive(-1)
  }
  function pick(item: T) {
    onPick(item)
    offer(false)
  }
  function handleKey(event: KeyboardEvent) {
    if (!isOpen) return
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    const item = items[active]
    if (step) {
      const next = Math.min(Math.max(active + step, 0), items.length - 1)
      setActive(next)
      document.getElementById(`${id}-${next}`)?.scrollIntoView({ block: 'nearest' })
    } else if (event.key === 'Enter' && item) pick(item)
    else return
    event.preventDefault()
  }
  return (
    <>
      <input
        {...attributes}
        ref={input}
        className="lg-input"
        role="combobox"
        autoComplete="off"
        aria-expanded={isOpen}
        aria-controls={id}
        aria-activedescendant={isOpen && active >= 0 ? `${id}-${active}` : undefined}
        onFocus={(event) => {
          offer(true)
          onFocus?.(event)
        }}
        onBlur={() => offer(false)}
        onKeyDown={handleKey}
        onChange={({ target }) => {
          offer(true)
          onChange(target.value)
        }}
      />
      {isOpen && (
        <Popover
          anchor={input}
          id={id}
          role="listbox"
          className="b2b-offers"
          matchWidth
          maxHeight={260}
          takesFocus={false}
          onClose={() => offer(false)}
        >
          {items.map((item, index) => (
            // biome-ignore lint/a11y/useKeyWithClickEvents: the field hears the keys
            <div
              key={keyOf(item)}
              id={`${id}-${index}`}
              role="option"
              tabIndex={-1}
              aria-selected={index === active}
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
