import { X } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { Popover } from '@/ui_kit/Popover'
import type { PopularTag } from '../order'
import { suggestedTags, withTag } from './tags'
import './labels.css'

interface Props {
  tags: readonly string[]
  popular: readonly PopularTag[]
  /** Gets a proposed list: not taken, or taken with the news whether it was saved. */
  onPropose: (tags: readonly string[]) => false | Promise<boolean>
}

export function TagEditor({ tags, popular, onPropose }: Props) {
  const [text, setText] = useState('')
  const [isSuggesting, setSuggesting] = useState(false)
  const input = useRef<HTMLInputElement>(null)
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined)
  const suggestions = isSuggesting ? suggestedTags(popular, tags, text) : []

  async function add(...typed: string[]) {
    const next = typed.reduce(withTag, tags)
    const saving = next === tags || onPropose(next)
    if (!saving) return
    setText('')
    if (!(await saving)) setText((now) => now || typed.join(' '))
  }
  function handleText(typed: string) {
    // Read from the text, not from the key: a phone's keyboard doesn't name its keys, and a list may be pasted.
    if (typed.includes(',')) return void add(...typed.split(','))
    setText(typed)
    setSuggesting(true)
  }
  function handleKey(event: KeyboardEvent<HTMLInputElement>) {
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter') {
      event.preventDefault()
      void add(text)
    } else if (event.key === 'Backspace' && !text && tags.length > 0) onPropose(tags.slice(0, -1))
  }

  return (
    <div className="otags">
      {tags.map((tag, index) => (
        <span key={tag} className="kx-chip">
          {tag}
          <button
            type="button"
            aria-label="Видалити тег"
            onClick={() => onPropose(tags.filter((_, position) => position !== index))}
          >
            <X size={12} aria-hidden="true" />
          </button>
        </span>
      ))}
      <input
        ref={input}
        aria-label="Новий тег"
        placeholder={tags.length > 0 ? '+ тег' : '+ Додати тег'}
        value={text}
        onChange={({ target }) => handleText(target.value)}
        onKeyDown={handleKey}
        onFocus={() => {
          clearTimeout(closing.current)
          setSuggesting(true)
        }}
        onBlur={() => {
          closing.current = setTimeout(() => setSuggesting(false), 150)
        }}
      />
      {suggestions.length > 0 && (
        <Popover
          anchor={input}
          role="listbox"
          label="Популярні теги"
          className="otags-list"
          takesFocus={false}
          onClose={() => setSuggesting(false)}
        >
          {suggestions.map(({ tag, count }) => (
            <button
              key={tag}
              type="button"
              role="option"
              aria-selected={false}
              tabIndex={-1}
              // The field keeps the focus, to go on with the next tag.
              onPointerDown={(event) => event.preventDefault()}
              onClick={() => add(tag)}
            >
              {tag}
              <small>{count}</small>
            </button>
          ))}
        </Popover>
      )}
    </div>
  )
}
