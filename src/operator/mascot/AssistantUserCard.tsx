/*
 * Shows everything the assistant knows of one user in a dialog: setup steps and answers, tips,
 * callback requests, conversations and a log of actions. One read by uid supplies it all, and the
 * loaded record is spread into Setup and History. The title and subtitle use the same read but
 * stand outside Loaded, so they must cope with missing data. Two buttons lead on, into the account
 * itself or to the user's card in the admin.
 */
import { Bot, LogIn } from 'lucide-react'
import type { ReactNode } from 'react'
import { entryOf } from '@/core/collections'
import { dotted } from '@/core/format'
import { Dialog } from '@/ui_kit/Dialog'
import { Loaded } from '@/ui_kit/Loaded'
import { impersonateUser } from '../consoleData'
import { AdminLabel, Button } from '../consoleParts'
import { fmtDayMonthTime } from '../format'
import { labelOf } from '../labels'
import type { AssistantUserRecord } from '../mascotRecords'
import { AssistantEntryCard } from './entries'
import { useAssistantUser } from './mascotData'
import { ASSISTANT_STEP_LABELS, assistantActionLabel, assistantStepLabel } from './mascotLabels'

/**
 * Bounds the lines of the action log, not the count in its heading: 300 events give the heading
 * 300 and 120 lines.
 */
const MOST_EVENTS = 120
/**
 * Read through labelOf, so an answer that is not listed here appears as its raw key.
 */
const WHERE_SELLS = {
  prom: 'Prom',
  rozetka: 'Розетка',
  both: 'Prom і Розетка',
  none: 'без маркетплейсу',
  want: 'ще не продає',
}

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="adm-box adm-stack">
    <AdminLabel>{title}</AdminLabel>
    {children}
  </section>
)

function Setup({ state }: AssistantUserRecord) {
  // The answers, the tour and the quiet mode are optional in the text below: each clause brings
  // its own separator and drops out when its value is empty.
  const { steps, current, eligible, answers, tour, hidden, context } = state
  const { has_shop, mode } = answers
  // Gives the mark and the ink of a step. The order of the checks matters: done wins over skipped,
  // and both win over current, so a finished step that is still the current one gets the tick.
  function markOf({ id, done, skipped }: (typeof steps)[number]) {
    if (done) return ['✓ ', 'positive']
    if (skipped) return ['↷ ', 'neutral']
    // The empty array leaves mark and ink undefined, which draws a plain chip for a step not yet
    // reached.
    return id === current ? ['● ', 'warning'] : []
  }
  return (
    <Section title="Налаштування">
      <p className="adm-row adm-wrap">
        {steps.map((step) => {
          const [mark, ink] = markOf(step)
          return (
            <span key={step.id} className="adm-chip" data-ink={ink}>
              {mark}
              {labelOf(ASSISTANT_STEP_LABELS, step.id)}
            </span>
          )
        })}
      </p>
      <p>
        {eligible ? 'Новачок — веде кроками' : 'Не новачок — лише чат і поради'}
        {has_shop && (
          <>
            {' '}
            · де продає: <b>{labelOf(WHERE_SELLS, has_shop)}</b>
          </>
        )}
        {mode && (
          <>
            {' '}
            · обрав: <b>{mode === 'tour' ? 'екскурсію' : 'налаштування'}</b>
          </>
        )}
        {tour && (
          <>
            {' '}
            · екскурсія: <b>{tour === 'done' ? 'пройдена' : 'відкладена'}</b>
          </>
        )}
        {hidden && (
          <>
            {' '}
            · <b data-ink="warning">тихий режим</b>
          </>
        )}
      </p>
      <p className="adm-dim">
        Замовлень {context.orders}, товарів {context.products}
      </p>
    </Section>
  )
}

function History({ tips, tips_off, callbacks, chats, events }: AssistantUserRecord) {
  // Takes the first events in the order they came, without sorting, and makes one line of each.
  // The device is named only when it is mobile.
  const deeds = events
    .slice(0, MOST_EVENTS)
    .map(({ at, step, action, device }) =>
      dotted(
        fmtDayMonthTime(at),
        assistantStepLabel(step),
        assistantActionLabel(action),
        device === 'mobile' && 'телефон',
      ),
    )
  // Tips and callbacks vanish when there are none, while conversations and actions keep their
  // headings with a zero. A tip's end date is shown only if tips_off has an entry for its id. The
  // deeds are joined by line breaks into one paragraph, so its class has to preserve them.
  return (
    <>
      {tips.items.length > 0 && (
        <Section title={`Поради за ${tips.date}`}>
          {tips.items.map(({ id, title }) => (
            <p key={id}>
              <b>{title}</b>
              {entryOf(tips_off, id) && <span className="adm-dim"> · «не зараз» до {tips_off[id]}</span>}
            </p>
          ))}
        </Section>
      )}
      {callbacks.length > 0 && (
        <Section title="Заявки «Зробіть за мене»">
          {callbacks.map(({ label, phone, call_at, done_at }) => (
            <p key={call_at + label}>
              {label} · {phone} · набрати {fmtDayMonthTime(call_at)} ·{' '}
              <span data-ink={done_at ? 'positive' : 'warning'}>{done_at ? 'подзвонили' : 'чекає'}</span>
            </p>
          ))}
        </Section>
      )}
      <Section title={`Розмови (${chats.length})`}>
        {chats.length === 0 ? (
          <p className="adm-dim">Нічого не питав</p>
        ) : (
          <ul className="adm-list">
            {chats.map((entry) => (
              <AssistantEntryCard key={entry.id} entry={entry} />
            ))}
          </ul>
        )}
      </Section>
      <Section title={`Дії з помічником (${events.length})`}>
        <p className="adm-lines">{deeds.join('\n')}</p>
      </Section>
    </>
  )
}

interface Props {
  uid: number
  onClose: () => void
  onOpenUser: (id: number) => void
}

export function AssistantUserCard({ uid, onClose, onOpenUser }: Props) {
  const read = useAssistantUser(uid)
  // Undefined until the first data, hence the optional chaining in the title and subtitle.
  const user = read.data?.user
  // Used only while there is no user. After a failure the title turns neutral, so it does not go
  // on saying that the card is loading.
  const waiting = read.error ? 'Картка клієнта' : 'Завантаження…'
  // The id for both buttons comes from the props, but the email for impersonation comes from the
  // loaded card, which is why the buttons stand inside Loaded.
  return (
    <Dialog
      icon={Bot}
      title={user ? user.name || user.email : waiting}
      subtitle={dotted(user?.email, user?.phone, user?.status)}
      maxWidth={760}
      zIndex={2100}
      onClose={onClose}
    >
      <div className="lg-body adm-user-card">
        <Loaded read={read}>
          {(card) => (
            <>
              <div className="adm-row adm-wrap">
                <Button
                  className="primary"
                  icon={LogIn}
                  onClick={() => impersonateUser({ id: uid, email: card.user.email })}
                >
                  Увійти в акаунт
                </Button>
                <Button onClick={() => onOpenUser(uid)}>Картка в адмінці</Button>
              </div>
              <Setup {...card} />
              <History {...card} />
            </>
          )}
        </Loaded>
      </div>
    </Dialog>
  )
}
