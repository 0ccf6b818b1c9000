/*
 * Renders one assistant exchange in two forms: as chat bubbles for a conversation, and as a list
 * card whose answer unfolds on a click. Both show the result and its chips through `Outcome`,
 * where `isInCard` changes how an unknown status and JSON in `tools` are read.
 */
import { useState } from 'react'
import { entryOf } from '@/core/collections'
import { dotted } from '@/core/format'
import { fmtDayMonthTime } from '../format'
import type { AssistantConversationRecord } from '../mascotRecords'
import { pageText, REPLY_OUTCOMES, toolChips } from './mascotLabels'

type Props = { entry: AssistantConversationRecord }

function Outcome({ entry: { status, tools }, isInCard }: Props & { isInCard?: boolean }) {
  // A status missing from the table looks like `ok` in a card. In a conversation it shows as its
  // raw text, with no colour.
  const outcome = entryOf(REPLY_OUTCOMES, status) ?? (isInCard ? REPLY_OUTCOMES.ok : undefined)
  return (
    <>
      <span style={{ color: outcome?.color }}>● {outcome?.label ?? status}</span>
      {toolChips(tools, isInCard).map((chip) => (
        <span key={chip} className="adm-chip">
          {chip}
        </span>
      ))}
    </>
  )
}

/** A question and its answer, as bubbles. */
export function ConversationEntry({ entry }: Props) {
  const { status, question, answer, page } = entry
  // Stands over the question, or over the answer when there is no question, so a pair shows its
  // time once.
  const time = fmtDayMonthTime(entry.created_at)
  // Returns before the bubbles are built, because an idea is a note for the team: its answer must
  // not look like something the client was told.
  if (status === 'idea')
    return <p className="adm-said adm-dim">Лише для команди, клієнт не бачить · передано: {answer}</p>
  return (
    <>
      {question && (
        <div className="adm-said" data-from="client">
          <span className="adm-dim">{dotted(time, pageText(page))}</span>
          <div className="adm-bubble">{question}</div>
        </div>
      )}
      {answer && (
        <div className="adm-said" data-from="bot">
          <span className="adm-row adm-wrap adm-dim">
            {!question && time} <Outcome entry={entry} />
          </span>
          <div className="adm-bubble">{answer}</div>
        </div>
      )}
    </>
  )
}

export function AssistantEntryCard({ entry }: Props) {
  // Kept by each card for itself, so unfolding one leaves the others as they are. Only the class
  // changes; the whole answer is rendered either way.
  const [isWhole, setWhole] = useState(false)
  return (
    <li className="adm-stack">
      <span className="adm-row adm-wrap adm-dim">
        {dotted(fmtDayMonthTime(entry.created_at), pageText(entry.page))} <Outcome entry={entry} isInCard />
      </span>
      <b className="adm-lines">{entry.question}</b>
      {entry.answer && (
        <button
          type="button"
          className="adm-bare"
          title={isWhole ? 'Згорнути' : 'Показати всю відповідь'}
          onClick={() => setWhole(!isWhole)}
        >
          <span className={isWhole ? 'adm-lines' : 'kx-two-lines'}>{entry.answer}</span>
        </button>
      )}
    </li>
  )
}
