import { X } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { useKept } from '@/core/useKept'
import { Popover } from './Popover'
import { type PopularTag, suggestedTags, withTag } from './tags'
import { useMarked } from './useMarked'
import './TagField.css'

interface Props {
  tags: readonly string[]
  suggestions?: readonly PopularTag[]
  /** Outside of a form: it has no frame, and takes a tag only by Enter or a comma. */
  isBare?: boolean
  /** A tag that is being typed waits under this key while the field is away. */
  keptAs?: string
  /** Answering false, at once or after a failed save, leaves the typed text in the field. */
  onChange: (tags: string[]) => unknown
}

export function TagField({ tags, suggestions: popular = [], isBare, keptAs, onChange }: Props) {
  const own = useState('')
  const kept = useKept(keptAs ?? '', '')
  const [text, setText] = keptAs ? kept : own
  const [isSuggesting, setSuggesting] = useState(false)
  const input = useRef<HTMLInputElement>(null)
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined)
  const suggestions = isSuggesting ? suggestedTags(popular, tags, text) : []
  const marked = useMarked(suggestions, ({ tag }) => void add(tag))

  async function add(...typed: string[]) {
    const next = typed.reduce(withTag, tags)
    const saving = next === tags || onChange([...next])
    if (saving === false) return
    setText('')
    if ((await saving) === false) setText((now) => now || typed.join(' '))
  }
  function handleText(typed: string) {
    // Read from the text, not from the key: a phone's keyboard doesn't name its keys, and a list may be pasted.
    if (typed.includes(',')) return void add(...typed.split(','))
    setText(typed)
    setSuggesting(true)
  }
  function handleKey(event: KeyboardEvent<HTMLInputElement>) {
    if (event.nativeEvent.isComposing || marked.handleKey(event)) return
    if (event.key === 'Enter') {
      event.preventDefault()
      void add(text)
      // Held down, it clears what is typed, and must not go on with the tags.
    } else if (event.key === 'Backspace' && !event.repeat && !text && tags.length > 0) onChange(tags.slice(0, -1))
  }

  return (
    <div className="kx-tags" data-bare={isBare || undefined}>
      {tags.map((tag, index) => (
        <span key={tag} className="kx-chip">
          {tag}
          <button
            type="button"
            aria-label="Видалити тег"
            onClick={() => onChange(tags.filter((_, position) => position !== index))}
          >
            <X size={12} aria-hidden="true" />
          </button>
        </span>
      ))}
      <input
        ref={input}
        aria-label="Новий тег"
        {...marked.field}
        data-kept={keptAs !== undefined}
        placeholder={tags.length > 0 ? '+ тег' : '+ Додати тег'}
        value={text}
        onChange={({ target }) => handleText(target.value)}
        onKeyDown={handleKey}
        onFocus={() => {
          clearTimeout(closing.current)
          setSuggesting(true)
        }}
        onBlur={() => {
          // In a form, what is typed but not yet entered would be left out of the saving.
          if (!isBare) void add(text)
          closing.current = setTimeout(() => setSuggesting(false), 150)
        }}
      />
      {suggestions.length > 0 && (
        <Popover
          anchor={input}
          id={marked.listId}
          role="listbox"
          label="Популярні теги"
          className="kx-tags-list"
          takesFocus={false}
          onClose={() => setSuggesting(false)}
        >
          {suggestions.map(({ tag, count }, index) => (
            <button
              key={tag}
              type="button"
              role="option"
              {...marked.optionOf(index)}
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
