/*
 * Shows the assistant's conversations as a list beside one open conversation, which on mobile
 * becomes a layer over the list. Flat records are grouped into conversations, one of them is
 * picked as open, and its entries and composer are drawn. The choice and the draft are tied to the
 * user id, not to a position, so a re-read cannot move the operator's text to someone else.
 */
import { ArrowLeft } from 'lucide-react'
import { useLayoutEffect, useMemo, useRef, useState } from 'react'
import { leftAfterSending } from '@/core/draftText'
import { readKept } from '@/core/kept'
import { useIsMobile } from '@/core/useIsMobile'
import { useKept } from '@/core/useKept'
import { Button, IconButton, Layer } from '../consoleParts'
import { fmtDayMonthTime } from '../format'
import type { AssistantConversationRecord } from '../mascotRecords'
import { type Conversation, conversationsOf } from './conversations'
import { ConversationEntry } from './entries'
import { MascotComposer, type SayingMode } from './MascotComposer'

/**
 * Status of an entry, ink of the dot, and its title.
 */
const FLAGS = [
  ['escalate', 'negative', 'Покликав людину'],
  ['fallback', 'warning', 'Без відповіді'],
  ['followup', 'accent', 'Є непрочитане від Блимаша'],
] as const

function Summary({ title, lastAt, entries }: Conversation) {
  const last = entries.at(-1)
  // One dot for each kind of flag, however many entries have that status, in the order of FLAGS.
  const flags = FLAGS.filter(([flag]) => entries.some(({ status }) => status === flag))
  return (
    <span className="adm-stack adm-grow">
      <span className="adm-row">
        <b className="adm-cut adm-grow">{title}</b>
        {flags.map(([flag, ink, text]) => (
          <i key={flag} className="adm-dot" data-ink={ink} title={text} />
        ))}
      </span>
      <span className="adm-dim">
        {entries.length} · {fmtDayMonthTime(lastAt)}
      </span>
      <span className="adm-cut">{last?.question || last?.answer}</span>
    </span>
  )
}

function Entries({ entries }: Pick<Conversation, 'entries'>) {
  const list = useRef<HTMLDivElement>(null)
  const lastId = entries.at(-1)?.id
  // Scrolls to the end before the browser paints, so no jump is seen. It depends on the last id
  // and not on the array: a re-read that brings nothing new leaves the operator's scroll position
  // alone.
  useLayoutEffect(() => {
    if (lastId) list.current?.scrollTo(0, list.current.scrollHeight)
  }, [lastId])
  return (
    <div ref={list} className="adm-talk" role="log">
      {entries.map((entry) => (
        <ConversationEntry key={entry.id} entry={entry} />
      ))}
    </div>
  )
}

/**
 * Drafts are kept for each person separately: user 42 has "saying:42".
 */
const keyOf = ({ userId }: Conversation) => `saying:${userId}`

interface Props {
  items: AssistantConversationRecord[]
  onAccount: (id: number) => void
}

export function AssistantConversations({ items, onAccount }: Props) {
  const isMobile = useIsMobile()
  const conversations = useMemo(() => conversationsOf(items), [items])
  const [chosen, setChosen] = useState<Conversation | null>(null)
  // The chosen conversation is a copy from the moment of the click. Looking it up again by user id
  // gives the entries of the latest read.
  const listed = conversations.find(({ userId }) => userId === chosen?.userId)
  // What is typed stays with the person it was typed for, also when a re-read drops or moves their conversation.
  const isTyping = chosen !== null && readKept(keyOf(chosen)) !== undefined
  // With nothing chosen, a wide screen opens the first conversation and mobile shows just the
  // list. A chosen one that has left the list stays open on mobile or while it has a draft;
  // otherwise the first takes its place.
  const open = listed ?? (isTyping || isMobile ? chosen : conversations[0])
  // Called even when nothing is open, because hooks must run in the same order on each render.
  const [text, setText] = useKept(open ? keyOf(open) : '', '')
  // Lives outside the keyed pane, so the mode stays when the operator moves to another person.
  const [mode, setMode] = useState<SayingMode>('bubble')
  const close = () => setChosen(null)

  // After sending, the text is updated from its current value, not from the one that was sent, so
  // leftAfterSending can keep what was typed meanwhile.
  const pane = open && (
    // Who has begun to do something in a conversation stays in it when a newer one arrives. Neither the cursor nor a
    // failure passes to another person.
    <section key={open.userId} className="adm-pane" aria-label="Розмова" onFocus={() => setChosen(open)}>
      <header className="adm-row">
        {isMobile && <IconButton icon={ArrowLeft} title="Усі розмови" onClick={close} />}
        <div className="adm-stack adm-grow">
          <h2 className="adm-title adm-cut">{open.title}</h2>
          <p className="adm-dim adm-cut">{open.email}</p>
        </div>
        <Button onClick={() => onAccount(open.userId)}>{isMobile ? 'Картка' : 'Картка клієнта'}</Button>
      </header>
      <Entries entries={open.entries} />
      <MascotComposer
        userId={open.userId}
        text={text}
        mode={mode}
        onMode={setMode}
        onText={(typed) => {
          setChosen(open)
          setText(typed)
        }}
        onSaid={(sent) => setText((typed) => leftAfterSending(typed, sent))}
      />
    </section>
  )
  return (
    <div className="kx-card adm-panes adm-talks">
      <section className="adm-pane adm-pane-list" aria-label="Розмови">
        {conversations.map((one) => (
          <button
            key={one.userId}
            type="button"
            className="adm-bare adm-pane-row"
            aria-current={one.userId === open?.userId}
            onClick={() => setChosen(one)}
          >
            <Summary {...one} />
          </button>
        ))}
      </section>
      {isMobile
        ? pane && (
            <Layer label={open.title} className="adm-talk-layer" onClose={close}>
              {pane}
            </Layer>
          )
        : pane}
    </div>
  )
}
