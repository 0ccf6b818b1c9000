/*
 * Draws one sign-up lead: who it is, what they wanted and from where, a note field and an action
 * button. The kind of list the lead came from decides which time is shown, which chips appear and
 * how the button is worded. Once a lead has converted, its button opens the account and no longer
 * toggles the call mark. Notes and call marks are both saved with changeLead, which addresses a
 * lead by kind and id together.
 */
import { Check, Phone, UserCheck } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { TextConflict } from '@/ui_kit/TextConflict'
import { Button } from '../consoleParts'
import { fmtDayMonth, fmtDayMonthTime } from '../format'
import { isConverted, type LeadKind, type SignupLeadRecord } from '../panelRecords'
import { NOTE_NOT_SAVED, useNoteField } from '../useNoteField'
import { isOverdue, leadSourceChips, phoneLink } from './leads'
import { changeLead, readLeadNote } from './panelData'

/**
 * The kind is passed beside the lead because the components below take it from here and never read
 * it from the record.
 */
interface Props {
  lead: SignupLeadRecord
  kind: LeadKind
  onUserClick: (id: number) => void
}

const BY_PHONE = 'Зареєструвався в Kordyx (збіг за телефоном) — відкрити акаунт'
/**
 * Keyed by LeadKind to give the converted button its tooltip. The contact and callback lists share
 * the text about a match by phone.
 */
const CONVERTED_TITLES = {
  stuck: 'Вже підключив магазин або знову заходив — відкрити акаунт',
  signup: 'Завершив реєстрацію — відкрити акаунт',
  contact: BY_PHONE,
  callback: BY_PHONE,
}

/**
 * The name is a button only if account_id is set. A callback lead shows the time it asked to be
 * called at, with the request time moved to the tooltip; the other kinds show when they were
 * created.
 */
function Who({ lead, kind, onUserClick }: Props) {
  const { name, phone, account_id, created_at } = lead
  return (
    <div className="c-who adm-stack">
      {account_id ? (
        <button
          type="button"
          className="adm-bare"
          data-ink="accent"
          title={name ? `${name} — відкрити акаунт` : 'Відкрити акаунт'}
          onClick={() => onUserClick(account_id)}
        >
          <b>{name || '—'}</b>
        </button>
      ) : (
        <b>{name || '—'}</b>
      )}
      {phone ? <a href={phoneLink(phone)}>{phone}</a> : <span className="adm-dim">без телефону</span>}
      {kind === 'callback' ? (
        <span
          className="adm-dim"
          data-ink={isOverdue(lead) && 'negative'}
          title={`Заявка ${fmtDayMonthTime(created_at)}`}
        >
          набрати {fmtDayMonthTime(lead.call_at)}
        </span>
      ) : (
        <span className="adm-dim">{fmtDayMonthTime(created_at)}</span>
      )}
    </div>
  )
}

/**
 * Has two faces. A converted lead gets a link to its account, any other lead a toggle for the call
 * mark.
 */
function LeadAction({ lead, kind, onUserClick }: Props) {
  const { write, isBusy } = useWrite({ notice: 'Позначку не збережено' })
  const { id, called_at } = lead
  // Either id will do, with user_id first. If a converted lead has neither, the button is still
  // shown but a click does nothing.
  const account = lead.user_id || lead.account_id
  // Checked after the hook above, which has to run on each render whatever the lead's state.
  if (isConverted(lead))
    return (
      <Button
        className="c-btn"
        icon={UserCheck}
        data-ink="positive"
        title={CONVERTED_TITLES[kind]}
        onClick={() => account && onUserClick(account)}
      >
        {kind === 'stuck' ? 'ожив' : 'зареєструвався'}
      </Button>
    )
  // The click sends the opposite of the mark on display: with no called_at it sends called true,
  // with one it sends false and so takes the mark off. Disabling it while busy stops a second
  // click from sending the same value again.
  return (
    <Button
      className="c-btn"
      icon={called_at ? Check : Phone}
      disabled={isBusy}
      title={called_at ? `Дзвонили ${fmtDayMonthTime(called_at)} — клікни, щоб зняти` : 'Позначити, що подзвонив'}
      onClick={() => write(() => changeLead(kind, id, { called: !called_at }))}
    >
      {called_at ? `подзвонив ${fmtDayMonth(called_at)}` : 'подзвонити'}
    </Button>
  )
}

/**
 * Passes its props on whole to Who and LeadAction and keeps only the note for itself.
 */
export function SignupLeadRow(props: Props) {
  const { lead, kind } = props
  // The key includes the kind, so leads of two lists that happen to share an id keep separate
  // notes. The read callback fetches the note afresh from the server, and a missing note starts as
  // empty text.
  const note = useNoteField(`${kind}:${lead.id}`, lead.admin_note ?? '', {
    read: () => readLeadNote(kind, lead.id),
    save: (admin_note) => changeLead(kind, lead.id, { admin_note }),
  })
  // Converted wins over called: a lead that is both gets the done class, not dim.
  return (
    <li className={`adm-lead ${isConverted(lead) ? 'done' : lead.called_at ? 'dim' : ''}`}>
      <Who {...props} />
      <div className="c-what adm-stack">
        {lead.message && (
          <p className="kx-two-lines" title={lead.message}>
            {lead.message}
          </p>
        )}
        <span className="adm-row adm-wrap">
          {leadSourceChips(lead, kind).map(({ text, title }) => (
            <span key={title} className="adm-chip" title={title}>
              {text}
            </span>
          ))}
          {lead.email && (
            <span className="adm-chip" data-outlined>
              {lead.email}
            </span>
          )}
        </span>
      </div>
      <div className="c-note">
        <input
          className="lg-input adm-in"
          placeholder="Замітка після дзвінка…"
          aria-label="Замітка після дзвінка"
          title={lead.admin_note || undefined}
          {...note.field}
        />
        {note.conflict && <TextConflict {...note.conflict} />}
        {note.hasFailed && (
          <p className="adm-dim" data-ink="negative" role="alert">
            {NOTE_NOT_SAVED}
          </p>
        )}
      </div>
      <LeadAction {...props} />
    </li>
  )
}
