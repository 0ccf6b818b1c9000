/*
 * Shows a client's tags and lets the operator add or remove them. Both changes build a new full
 * list and pass it to choose, which saves it with saveTags. The chips are drawn from the value
 * that useRecordChoice returns, not straight from the prop. A new tag is typed in a field that
 * replaces the add button until it loses focus.
 */
import { Plus } from 'lucide-react'
import { type KeyboardEvent, useState } from 'react'
import { useRecordChoice } from '@/core/api/useRecordChoice'
import { Button, focusOnce } from '../consoleParts'
import { LONGEST_TAG } from '../supportThread'
import { saveTags, taggedUser } from './inboxData'
import { SupportTagChip } from './supportParts'

interface Props {
  userId: number
  tags: string[]
  allTags: string[]
}
export function SupportTagEditor({ userId, tags: stored, allTags }: Props) {
  const [isTyping, setTyping] = useState(false)
  const { value, choose } = useRecordChoice(
    taggedUser(userId),
    { tags: stored },
    ({ tags }) => saveTags(userId, tags),
    { lists: ['tags'], notice: 'Мітки не збережено' },
  )
  const { tags } = value

  // Closes the field in any case, but saves only a tag that is new here. With the tag vip present,
  // typing ' vip ' is trimmed to vip and changes nothing, as does a blank field.
  function commit(typed: string) {
    const tag = typed.trim()
    setTyping(false)
    if (tag && !tags.includes(tag)) void choose({ tags: [...tags, tag] })
  }
  // Neither key commits by itself: both take the focus away, and the blur handler commits once.
  // Escape empties the field first, so that commit gets an empty text and adds nothing. This works
  // because the input is uncontrolled and its own value is what is read.
  function handleKey(event: KeyboardEvent<HTMLInputElement>) {
    if (event.key !== 'Enter' && event.key !== 'Escape') return
    event.preventDefault()
    if (event.key === 'Escape') event.currentTarget.value = ''
    event.currentTarget.blur()
  }

  // The suggestions leave out the tags this client already has.
  return (
    <div className="adm-row adm-wrap">
      {tags.map((tag) => (
        <SupportTagChip key={tag} tag={tag} onRemove={() => choose({ tags: tags.filter((one) => one !== tag) })} />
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
        <Button className="adm-xs adm-plain" icon={Plus} onClick={() => setTyping(true)}>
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
