/*
 * Tags of a chat thread: chips that show them and a menu that sets them. toggleChatTag and
 * useChatTags meet at the key that taggedThread gives: the first saves a choice under it, the
 * second lays that choice over the thread's record, so the menu shows a click without waiting for
 * the next poll. Both the offered tags and the typed one go through toggleChatTag, which flips a
 * single tag in the list.
 */
import { Check, Tag, X } from 'lucide-react'
import { type CSSProperties, type KeyboardEvent, useRef, useState } from 'react'
import { useOwnEdits } from '@/core/api/ownEdits'
import { saveChoice } from '@/core/api/saveChoice'
import { toggled } from '@/core/collections'
import { useKept } from '@/core/useKept'
import { Popover } from '@/ui_kit/Popover'
import type { ChatThreadRecord } from './chat'
import { saveChatTags, taggedThread, usePopularChatTags } from './chatsData'
import { chatTagColor, LONGEST_CHAT_TAG, offeredTags } from './tags'
import './ChatTags.css'

type Tagged = Pick<ChatThreadRecord, 'id' | 'tags'>

/** The last choice holds over the record, so that no poll in between undoes a click. */
export const useChatTags = (thread: Tagged) => useOwnEdits(taggedThread(thread).key, thread).tags

/** A refusal shows by the tags that come back. */
export const toggleChatTag = (thread: Tagged, tag: string) =>
  saveChoice(
    taggedThread(thread),
    { tags: thread.tags },
    ({ tags }) => ({ tags: toggled(tags, tag) }),
    ({ tags }) => saveChatTags(thread.id, tags),
    ['tags'],
  ).catch(() => {})

/**
 * Hands the colour to the stylesheet as a custom property; the cast is there because CSSProperties
 * does not know such names.
 */
const inColorOf = (tag: string) => ({ '--tag': chatTagColor(tag) }) as CSSProperties

/**
 * The chip only reports a press on its cross, and without onRemove it has none. A false small
 * becomes undefined, which leaves the attribute out; data-small="false" would still match a
 * [data-small] selector.
 */
export const ChatTagChip = ({ tag, small, onRemove }: { tag: string; small?: boolean; onRemove?: () => void }) => (
  <span className="chat-tag" data-small={small || undefined} style={inColorOf(tag)}>
    <span>{tag}</span>
    {onRemove && (
      <button type="button" aria-label={`Прибрати позначку ${tag}`} title="Прибрати" onClick={onRemove}>
        <X size={11} strokeWidth={2.5} />
      </button>
    )}
  </span>
)

export function ChatTagPicker({ thread }: { thread: Tagged }) {
  const button = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  // TagMenu is mounted only while the menu is open, so its hooks, the one for popular tags
  // included, first run when somebody opens it.
  return (
    <>
      <button
        ref={button}
        type="button"
        className="kx-chip chat-tag-opener"
        aria-label="Позначка"
        title="Позначка: відправити товар, передзвонити…"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <Tag size={13} />
        <span>Позначка</span>
      </button>
      {isOpen && (
        <Popover
          anchor={button}
          align="end"
          label="Позначки"
          className="kx-menu chat-tag-menu"
          onClose={() => setOpen(false)}
        >
          <TagMenu thread={thread} />
        </Popover>
      )}
    </>
  )
}

function TagMenu({ thread }: { thread: Tagged }) {
  // Read through the hook and not from thread.tags, so that the ticks follow the person's last
  // clicks.
  const tags = useChatTags(thread)
  const offered = offeredTags(usePopularChatTags())
  // The key holds the thread's id, so a half-typed tag of one conversation does not turn up in
  // another.
  const [own, setOwn, dropOwn] = useKept(`chat-tag:${thread.id}`, '')

  // Spaces around the tag are cut off, so " call " is saved as "call", and Enter on an empty or
  // blank field does nothing.
  function handleKey({ key }: KeyboardEvent) {
    const tag = own.trim()
    if (key !== 'Enter' || !tag) return
    void toggleChatTag(thread, tag)
    // The field empties without waiting for the save. toggleChatTag catches its own rejection, so
    // nothing is left unhandled by the void above.
    dropOwn()
  }
  // Only offered tags are listed. One that the thread has but that is not offered does not appear
  // here.
  return (
    <>
      {offered.map((tag) => (
        <button
          key={tag}
          type="button"
          className="kx-menu-item"
          aria-pressed={tags.includes(tag)}
          onClick={() => toggleChatTag(thread, tag)}
        >
          <i style={inColorOf(tag)} />
          <span>{tag}</span>
          {tags.includes(tag) && <Check size={14} />}
        </button>
      ))}
      <input
        className="kx-input"
        aria-label="Своя позначка"
        placeholder="Своя позначка + Enter"
        maxLength={LONGEST_CHAT_TAG}
        value={own}
        onChange={({ target }) => setOwn(target.value)}
        onKeyDown={handleKey}
      />
    </>
  )
}
