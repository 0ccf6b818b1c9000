import { Plus } from 'lucide-react'
import { type KeyboardEvent, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { Button, focusOnce } from '../consoleParts'
import { LONGEST_TAG } from '../supportThread'
import { saveTags } from './inboxData'
import { SupportTagChip } from './supportParts'

export function SupportTagEditor({ userId, tags, allTags }: { userId: number; tags: string[]; allTags: string[] }) {
  const [isTyping, setTyping] = useState(false)
  // One request at a time: each sends the whole list, built from the last answer.
  const { write, isBusy } = useWrite({ notice: 'Мітки не збережено' })
  const save = (next: string[]) => write(() => saveTags(userId, next))

  function commit(typed: string) {
    const tag = typed.trim()
    setTyping(false)
    if (tag && !tags.includes(tag)) save([...tags, tag])
  }
  function handleKey(event: KeyboardEvent<HTMLInputElement>) {
    if (event.key !== 'Enter' && event.key !== 'Escape') return
    event.preventDefault()
    if (event.key === 'Escape') event.currentTarget.value = ''
    event.currentTarget.blur()
  }

  return (
    <div className="adm-row adm-wrap" data-busy={isBusy || undefined}>
      {tags.map((tag) => (
        <SupportTagChip key={tag} tag={tag} onRemove={() => save(tags.filter((one) => one !== tag))} />
      ))}
      {isTyping ? (
        <input
          ref={focusOnce}
          className="lg-input adm-in adm-tag-input"
          placeholder="мітка…"
          aria-label="Мітка"
          data-kept
          list="support-tag-suggest"
          maxLength={LONGEST_TAG}
          onKeyDown={handleKey}
          onBlur={({ target }) => commit(target.value)}
        />
      ) : (
        <Button className="adm-xs adm-plain" icon={Plus} disabled={isBusy} onClick={() => setTyping(true)}>
          мітка
        </Button>
      )}
      <datalist id="support-tag-suggest">
        {allTags
          .filter((tag) => !tags.includes(tag))
          .map((tag) => (
            <option key={tag} value={tag} />
          ))}
      </datalist>
    </div>
  )
}
