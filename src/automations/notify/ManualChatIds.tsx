/*
 * Lets a person type the Telegram chat IDs by hand and saves them when the field loses focus.
 * Until something is typed the field shows the stored list; from the first keystroke the typed
 * text is kept along with the list it was begun from. Both go to changeChatIds, which merges them
 * with the chats known by then. A successful save drops the typed text, so the field follows the
 * stored list again.
 */
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { CHAT_ID_BOT_USERNAME, NOTIFY_BOT_USERNAME, TELEGRAM_LINK_BASE } from '@/core/outside'
import { useKept } from '@/core/useKept'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { Pill } from '@/ui_kit/Pill'
import { changeChatIds, useTelegramStatus } from '../notifyData'

const Bot = ({ name = NOTIFY_BOT_USERNAME }: { name?: string }) => (
  <a href={TELEGRAM_LINK_BASE + name} target="_blank" rel="noopener noreferrer">
    @{name}
  </a>
)

export function ManualChatIds() {
  const status = useTelegramStatus().data
  const stored = status?.telegram_chat_id ?? ''
  // With the list that the typing began with: whoever has joined since stays.
  const [typed, setTyped] = useKept<{ ids: string; opened: string } | null>('chat-ids', null)
  // Every keystroke passes this opened on, so the stored list is frozen at the first one. A later
  // refresh of the status changes stored, but neither the text nor its starting point.
  const { ids, opened } = typed ?? { ids: stored, opened: stored }
  const [isSaved, setSaved] = useState(false)
  const { write, isBusy, error } = useWrite()
  async function save() {
    // Leaving the field untouched sends nothing.
    if (!typed) return
    // ids and opened are those of the render whose blur began the save; setTyped below looks at
    // the latest text instead.
    const send = async () => {
      await changeChatIds(opened, ids)
      // Text typed during the save is kept, with the list just sent as its new start. If "111,
      // 222" was sent and the field now holds "111, 222, 333", opened becomes "111, 222"; were it
      // still "111", 222 would count as newly added.
      setTyped((now) => (now && now.ids !== ids ? { ...now, opened: ids } : null))
    }
    if (await write(send, { key: ids })) setSaved(true)
  }
  return (
    <details className="auto-details">
      <summary>Ввести chat_id вручну</summary>
      <div className="auto-stack">
        <Note tone="warning">
          <b>Важливо:</b> кожен менеджер з цього списку має спочатку натиснути <b>/start</b> у боті <Bot /> — інакше бот
          не зможе йому писати, і сповіщення провалюються.
        </Note>
        <input
          className="lg-input kx-mono"
          aria-label="chat_id"
          data-kept
          placeholder="123456789, 987654321…"
          disabled={!status}
          value={ids}
          onChange={({ target }) => setTyped({ ids: target.value, opened })}
          onBlur={save}
        />
        <div className="auto-head">
          <div className="kx-hint">Кілька ID через кому</div>
          {isBusy ? <Pill>зберігаю</Pill> : isSaved && !typed && <Pill tone="positive">збережено</Pill>}
        </div>
        <ErrorNote error={error} />
        <details className="auto-details">
          <summary>Як отримати свій chat_id?</summary>
          <ol className="kx-hint">
            <li>
              Відкрий у Telegram наш бот <Bot /> і натисни <b>/start</b> — це обов'язково, інакше бот не зможе тобі
              писати
            </li>
            <li>
              Відкрий <Bot name={CHAT_ID_BOT_USERNAME} /> і натисни <b>/start</b> — він покаже твій ID, наприклад
              1234567891
            </li>
            <li>Скопіюй число і встав сюди ↑ Кілька менеджерів — через кому</li>
            <li>
              Тисни <b>«Тестове повідомлення»</b> нижче — переконайся що дзвонить
            </li>
          </ol>
        </details>
      </div>
    </details>
  )
}
