/*
 * Titles the inbox with its channels and the number of unread chats, and offers two actions:
 * letting AI sort out the urgent chats and fetching news from the channels. Each action has its
 * own busy state, which disables its button while it runs. They report differently: triage writes
 * a note beside its button, a failed refresh raises an alert.
 */
import { RefreshCw, Sparkles } from 'lucide-react'
import { useState } from 'react'
import { errorText, isOffline } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { pluralUk } from '@/core/format'
import { pickLang } from '@/core/lang'
import { useShops } from '@/core/shop'
import { Button } from '@/ui_kit/Button'
import { ScreenHeader } from '@/ui_kit/Screen'
import { refreshFromChannels, triageChats } from '../chatsData'

export function InboxHeader({ unread, isMobile }: { unread: number | '—'; isMobile: boolean }) {
  // The dash for an unknown number turns into NaN and then 0, so the word takes the form that goes
  // with zero.
  const inWords = `${unread} ${pluralUk(Number(unread) || 0, 'непрочитане', 'непрочитані', 'непрочитаних')}`
  const { shops } = useShops()
  // Comparing with false lets an unloaded list pass: while `shops` is undefined, both marketplaces
  // are named. Once it is loaded, a name stays only if some shop has that marketplace, so Prom
  // alone gives "Prom + Telegram + Instagram". An empty list drops both.
  const places = (rozetka: string) =>
    [
      shops?.some(({ has_prom }) => has_prom) !== false && 'Prom',
      shops?.some(({ has_rozetka }) => has_rozetka) !== false && rozetka,
      'Telegram',
      'Instagram',
    ]
      .filter(Boolean)
      .join(' + ')
  const wide = pickLang(
    `Повідомлення ${places('Розетка')} в одному вікні · ${inWords}`,
    `${places('Rozetka')} messages in one inbox · ${unread} unread`,
  )
  return (
    <ScreenHeader
      title={pickLang('Чати', 'Chats')}
      subtitle={isMobile ? `Усі майданчики в одному місці · ${inWords}` : wide}
    >
      {!isMobile && <InboxActions />}
    </ScreenHeader>
  )
}

/**
 * On a phone the filters show these beside the search box, otherwise the header does, so they
 * appear once in either layout.
 */
export const InboxActions = ({ compact = false }) => (
  <>
    <ChatTriageButton compact={compact} />
    <ChatRefreshButton compact={compact} />
  </>
)

const NOTE_MS = 3000
const triagedText = (count: number) =>
  count > 0
    ? pickLang(`Проаналізовано ${count}`, `Analyzed ${count}`)
    : pickLang('Все вже проаналізовано', 'Everything is already analyzed')

function ChatTriageButton({ compact }: { compact: boolean }) {
  const { write, isBusy, error, done } = useWrite({ doneMs: NOTE_MS, otherwise: pickLang('Помилка', 'Error') })
  // Kept apart from `done`, because zero is a result too and has its own text.
  const [count, setCount] = useState(0)
  // An error goes before a result, and without either there is no note.
  const note = error ?? (done === null ? null : triagedText(count))
  return (
    <div className="chats-triage">
      <Button
        aria-label={compact ? 'AI-пріоритети' : undefined}
        title={pickLang(
          'AI визначить термінові звернення серед непрочитаних',
          'AI flags urgent conversations among unread ones',
        )}
        disabled={isBusy}
        onClick={() => write(async () => setCount(await triageChats()))}
      >
        <Sparkles size={14} className={isBusy && compact ? 'kx-spin' : undefined} />
        {!compact && (isBusy ? pickLang('Аналізую…', 'Analyzing…') : pickLang('AI-пріоритети', 'AI priorities'))}
      </Button>
      {note && <output data-failed={error ? true : undefined}>{note}</output>}
    </div>
  )
}

function tellFailure(problem: unknown) {
  const text = errorText(problem, String)
  alert(isOffline(problem) ? pickLang(`Помилка: ${text}`, `Error: ${text}`) : `Sync failed: ${text}`)
}

/**
 * The failure is caught within the write, so `useWrite` sees a completed action and the alert is
 * the only report. As `alert` blocks, the button stays busy until it is dismissed.
 */
function ChatRefreshButton({ compact }: { compact: boolean }) {
  const { write, isBusy } = useWrite()
  return (
    <Button
      aria-label={compact ? 'Оновити чати' : undefined}
      title="Оновити чати"
      disabled={isBusy}
      onClick={() => write(() => refreshFromChannels().catch(tellFailure))}
    >
      <RefreshCw size={14} className={isBusy ? 'kx-spin' : undefined} />
      {!compact && (isBusy ? 'Оновлюю…' : pickLang('Оновити чати', 'Refresh chats'))}
    </Button>
  )
}
