/*
 * Shows one conversation: the client's header with its actions, the messages under day labels, and
 * the reply composer. The page read for the thread feeds useThreadHistory, and the messages drawn
 * come from that history, which also loads older ones and takes in corrections. Client, draft and
 * loading state come from the page itself. When the newest message changes, the parent is told, so
 * that its list can be brought up to date.
 */
import { ArrowLeft } from 'lucide-react'
import { Fragment, useEffect } from 'react'
import { Loaded } from '@/ui_kit/Loaded'
import { Button, IconButton } from '../consoleParts'
import { userDisplayName } from '../format'
import { subtitleOf, supportDayLabel } from './inbox'
import { useThreadPage } from './inboxData'
import { type Correcting, MessageBubble } from './MessageBubble'
import { ReplyComposer } from './ReplyComposer'
import { EnterAccountButton, SupportOwnerPicker } from './SupportOwnerPicker'
import { SupportTagEditor } from './SupportTagEditor'
import { SupportAvatar } from './supportParts'
import { useThreadHistory } from './useThreadHistory'

interface Props {
  userId: number
  allTags: string[]
  /**
   * Held by the parent, because this view is mounted anew for another thread.
   */
  correcting: Correcting
  /**
   * Left out where the list is in sight; the back arrow is then not drawn.
   */
  onBack?: () => void
  /** Reading a thread changes its count of unread messages. */
  onChanged: () => unknown
}

/** Mount it with the thread as its key: then no late answer can reach another thread. */
export function SupportThreadView({ userId, allTags, correcting, onBack, onChanged }: Props) {
  const read = useThreadPage(userId)
  const history = useThreadHistory(userId, read.data)
  const { messages } = history
  const client = read.data?.user
  // Undefined while there are no messages, and the effect below then reports nothing.
  const lastId = messages.at(-1)?.id
  // Runs when messages first appear and again when the last id changes. Loading older messages
  // adds to the other end and leaves that id alone, so it causes no report. The callback must keep
  // its identity between renders, or the effect would run again after each of them.
  useEffect(() => {
    if (lastId) onChanged()
  }, [lastId, onChanged])

  // A guest gets the owner picker. A client with an account gets the tag editor, and the button to
  // enter the account unless they are a superadmin. The composer stands outside Loaded, so a reply
  // can be typed before the messages have arrived.
  return (
    <section className="adm-pane" aria-label="Розмова">
      <header className="adm-row adm-wrap">
        {onBack && <IconButton icon={ArrowLeft} title="Назад" onClick={onBack} />}
        {client && <SupportAvatar person={client} />}
        <div className="adm-stack adm-grow">
          <h2 className="adm-title adm-cut">{client ? userDisplayName(client) : '…'}</h2>
          {client && <p className="adm-dim">{subtitleOf(client)}</p>}
        </div>
        {client?.anon && <SupportOwnerPicker threadId={userId} user={client} />}
        {client && !client.anon && <SupportTagEditor userId={userId} tags={client.tags} allTags={allTags} />}
        {client && !client.anon && !client.is_superadmin && <EnterAccountButton id={userId} email={client.email} />}
      </header>
      <div className="adm-talk" role="log" {...history.listProps}>
        {history.hasOlder && (
          <Button className="adm-day" disabled={history.isLoadingOlder} onClick={history.loadOlder}>
            {history.isLoadingOlder ? 'Завантажую…' : 'Раніші повідомлення'}
          </Button>
        )}
        <Loaded
          read={read}
          failedText="Не вдалося завантажити розмову"
          isEmpty={() => messages.length === 0}
          empty={
            <p className="adm-centre">
              Клієнт ще не писав. Напишіть першим — повідомлення зʼявиться в його чаті підтримки в застосунку.
            </p>
          }
        >
          {({ user }) =>
            messages.map((message, position) => {
              // A label is drawn where the day differs from that of the message before: in a run
              // of days A, A, B the second A gets none and B gets one. The first message has no
              // predecessor and is compared with the label for undefined. An empty label is not
              // drawn.
              const day = supportDayLabel(message.created_at)
              return (
                <Fragment key={message.id}>
                  {day && day !== supportDayLabel(messages[position - 1]?.created_at) && (
                    <span className="adm-chip adm-day">{day}</span>
                  )}
                  <MessageBubble message={message} client={user} {...correcting} onCorrected={history.correct} />
                </Fragment>
              )
            })
          }
        </Loaded>
      </div>
      <ReplyComposer threadId={userId} client={client} draft={read.data?.draft} />
    </section>
  )
}
