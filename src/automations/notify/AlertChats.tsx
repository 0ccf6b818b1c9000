import { Unplug } from 'lucide-react'
import { useChoices } from '@/core/api/useChoices'
import { useWrite } from '@/core/api/useWrite'
import { storedUser } from '@/core/session'
import { useTeamMentions } from '@/crm/taskData'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import { connectChatAgain, disconnectChat, setChatPerson } from '../notifyData'
import type { TelegramChatRecord, TelegramStatus } from '../records'

const nameOf = ({ id, name }: TelegramChatRecord) => name || `${id.startsWith('-') ? 'Група' : 'Чат'} ${id}`

/** Whose each chat is, since it hears what they may see. Only the owner gives one to somebody else. */
export function AlertChats({ status: { connected, telegram_chat_id } }: { status: TelegramStatus }) {
  const team = useTeamMentions()
  const { shown, choose, error: choiceError } = useChoices()
  const { write, isBusy, error } = useWrite()
  const me = storedUser()
  const all = telegram_chat_id ?? ''
  // Also a single one: whoever knew the owner's password may have connected his own.
  if (connected.length === 0) return null
  return (
    <div className="auto-stack auto-chats">
      {connected.map((chat) => {
        const name = nameOf(chat)
        const key = `chat-person:${chat.id}`
        const person = shown(key, chat.user)
        return (
          <div key={chat.id} className="auto-head">
            <div className="auto-cut">{name}</div>
            {me?.is_sub ? (
              <span className="kx-hint">{team.find(({ id }) => id === person)?.label}</span>
            ) : (
              <select
                className="kx-input"
                aria-label={`Чий це чат: ${name}`}
                value={person ?? ''}
                onChange={({ target }) => choose(key, Number(target.value), (user) => setChatPerson(chat.id, user))}
              >
                {!person && <option value="">Чий це чат?</option>}
                {team.map(({ id, label }) => (
                  <option key={id} value={id}>
                    {id === me?.id ? 'Мій' : label}
                  </option>
                ))}
              </select>
            )}
            <IconButton
              icon={Unplug}
              title={`Відключити: ${name}`}
              disabled={isBusy}
              onClick={() =>
                write(() => disconnectChat(all, chat.id), {
                  undo: () => ({ done: `Чат «${name}» відключено`, back: () => connectChatAgain(all, chat) }),
                })
              }
            />
          </div>
        )
      })}
      <p className="kx-hint">
        У чат приходить те, що його людині видно в Kordyx. Коли її прибрати з команди, він відключиться.
        {connected.some(({ user }) => !user) && ' Поки не вказано, чий він, туди приходить усе.'}
      </p>
      <ErrorNote error={choiceError ?? error} />
    </div>
  )
}
