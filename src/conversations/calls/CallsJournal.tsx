/*
 * Shows one page of the call journal, as a table on a wide screen and as cards on a narrow one.
 * The page, the filter and the recordings all belong to the parent: this code reads them and sends
 * changes back through onChange. Both layouts get the same recordings and dialog openers and share
 * Contact and Actions, so a call offers the same steps in either. An empty page is explained by
 * NoCalls, which tells a search without results from telephony that is not connected.
 */
import { PhoneOff, Plus, SearchX, UserRound } from 'lucide-react'
import { sendEvent } from '@/core/events'
import { dotted } from '@/core/format'
import { canDo } from '@/core/rights'
import { useIsMobile } from '@/core/useIsMobile'
import { formatCallDuration } from '@/core/vocab/calls'
import { Button } from '@/ui_kit/Button'
import { type Column, DataTable } from '@/ui_kit/DataTable'
import { EmptyState } from '@/ui_kit/EmptyState'
import { Loaded } from '@/ui_kit/Loaded'
import { Paging } from '@/ui_kit/Paging'
import { CallAiSummary } from '../CallAiSummary'
import ClickToCallButton from '../ClickToCallButton'
import { type CallRecord, dialledPhone, formatCallTime, managerLabel, NO_TELEPHONY_TEXT, phoneLabel } from '../call'
import { CALLS_PAGE_SIZE, type CallFilter, type useCallsPage } from '../callsData'
import { RecordingButton, RecordingPlayer, type Recordings } from '../recordings'
import type { CallDialogs } from './callDialogs'
import { CallAiAnalyzeButton, callDirectionStyle } from './callParts'

/**
 * What both layouts pass down to their cells untouched; the dialogs themselves are not rendered
 * here.
 */
interface Shared {
  recordings: Recordings
  opening: CallDialogs
}
/**
 * The patch carries just the fields that change, such as the page or the sort, so the owner of the
 * filter has to merge it into the rest.
 */
interface Props extends Shared {
  journal: ReturnType<typeof useCallsPage>
  filter: CallFilter
  onChange: (patch: Partial<CallFilter>) => void
}

/**
 * The rest of the props is exactly Shared, handed on whole to the cards and to the columns.
 * Sorting is by time alone, so a click on the heading merely flips the direction in the filter.
 * Paging stays below an empty page as well, which leaves a way back from a page beyond the last.
 */
export function CallsJournal({ journal, filter, onChange, ...shared }: Props) {
  // On a tablet the table would end before its buttons, and calling back is what one comes for.
  const isNarrow = useIsMobile(1180)
  // The limit is far wider than a phone. Cards become inert while their page is stale, so nobody
  // calls back from a row about to be replaced.
  return (
    <Loaded read={journal} failedText="Не вдалося завантажити дзвінки">
      {({ items, connected, total }) => (
        <>
          {items.length === 0 ? (
            <NoCalls isConnected={connected} filter={filter} onChange={onChange} />
          ) : isNarrow ? (
            <div className="call-rows" inert={journal.isStale}>
              {items.map((call) => (
                <CallRowCard key={call.id} call={call} {...shared} />
              ))}
            </div>
          ) : (
            <DataTable
              label="Дзвінки"
              className="calls-table"
              columns={columnsOf(shared)}
              rows={items}
              rowKey={({ id }) => id}
              rowDetail={({ ai }) => ai && <CallAiSummary ai={ai} />}
              sort={{ key: 'time', direction: filter.sort }}
              onSort={() => onChange({ sort: filter.sort === 'desc' ? 'asc' : 'desc' })}
              isStale={journal.isStale}
            />
          )}
          <Paging page={filter.page} total={total} pageSize={CALLS_PAGE_SIZE} onPage={(page) => onChange({ page })} />
        </>
      )}
    </Loaded>
  )
}

function NoCalls({ isConnected, filter, onChange }: { isConnected: boolean } & Pick<Props, 'filter' | 'onChange'>) {
  // The wider search is offered when there is a search text and the period or the kind holds it
  // back. Without a text, or with "30" and "all" already set, the button would change nothing
  // useful. The text itself is kept by the patch.
  const isNarrowed = filter.q && (filter.period !== '30' || filter.kind !== 'all')
  // The connection is checked first, since without telephony a wider search could not find
  // anything.
  if (isConnected)
    return (
      <EmptyState icon={SearchX} title="Дзвінків не знайдено">
        {isNarrowed && (
          <Button onClick={() => onChange({ period: '30', kind: 'all' })}>Шукати серед усіх за 30 днів</Button>
        )}
      </EmptyState>
    )
  // A person without the right to settings sees the explanation but no button, as it would open a
  // section that is not theirs.
  return (
    <EmptyState icon={PhoneOff} title={`${NO_TELEPHONY_TEXT}.`}>
      {canDo('settings') && (
        <Button kind="primary" onClick={() => sendEvent('open-settings', { section: 'shops' })}>
          Підключити
        </Button>
      )}
    </EmptyState>
  )
}

/**
 * A function and not a constant, because the cells need the current recordings and openers; it
 * therefore builds new columns on each render.
 */
const columnsOf = ({ recordings, opening }: Shared): Column<CallRecord>[] => [
  { key: 'kind', title: 'Тип', cell: (call) => <Kind call={call} /> },
  {
    key: 'time',
    title: 'Час дзвінка',
    isSortable: true,
    cell: (call) => <time>{formatCallTime(call.started_at)}</time>,
  },
  { key: 'contact', title: 'Контакт', cell: (call) => <Contact call={call} opening={opening} /> },
  // The line's number stays beside the surname: the row takes two lines and not three.
  { key: 'manager', title: 'Менеджер', cell: (call) => managerLabel(call).replace(' (', '\u00a0(') || '—' },
  { key: 'line', title: 'Телефонія', cell: (call) => <small>{call.pbx_number || '—'}</small> },
  {
    key: 'length',
    title: 'Тривалість',
    align: 'right',
    // Zero seconds means that there was no talk, so a dash is shown and not a zero duration.
    cell: ({ billsec }) => (billsec ? formatCallDuration(billsec) : '—'),
  },
  {
    key: 'recording',
    title: 'Запис',
    // The cell has three states. Once a recording has a URL or an error, the player takes the
    // place of the button; before that a call with talk offers the button, and one without talk
    // shows a dash.
    cell(call) {
      const { url, error } = recordings.of(call.id)
      if (url || error) return <RecordingPlayer call={call} recordings={recordings} />
      return call.billsec ? <RecordingButton call={call} recordings={recordings} /> : '—'
    },
  },
  { key: 'actions', title: 'Дії', cell: (call) => <Actions call={call} opening={opening} /> },
]

/**
 * The icon, the words and the colour come from one place, so the table and the cards cannot
 * disagree about a call.
 */
function Kind({ call }: { call: CallRecord }) {
  const { Icon, label, kind } = callDirectionStyle(call)
  return (
    <span className="call-kind" data-kind={kind}>
      <Icon size={14} />
      {label}
    </span>
  )
}

type PartProps = { call: CallRecord; opening: CallDialogs }

/**
 * An unknown caller is just a number. A known one has a name, or a general word when the name is
 * empty, with the number below. The name is a button only where openCustomer is given; otherwise
 * it is plain bold text.
 */
function Contact({ call, opening: { openCustomer } }: PartProps) {
  const { customer } = call
  if (!customer) return <div className="call-contact">{phoneLabel(call)}</div>
  const name = customer.name || 'Покупець'
  return (
    <div className="call-contact">
      {openCustomer ? (
        <button type="button" onClick={() => openCustomer(customer.id)}>
          {name}
        </button>
      ) : (
        <b>{name}</b>
      )}
      <small>{phoneLabel(call)}</small>
    </div>
  )
}

/**
 * A missed call gets its own label and class, which makes calling back stand out. Orders and the
 * customer's card depend on the openers, and the card needs a known customer too.
 */
function Actions({ call, opening: { openCustomer, openOrder } }: PartProps) {
  const { customer, missed } = call
  return (
    <div className="call-actions">
      <ClickToCallButton
        phone={dialledPhone(call)}
        shopId={call.shop_id}
        label={missed ? 'Передзвонити' : undefined}
        className={missed ? 'call-button call-back' : 'call-button'}
      />
      {openOrder && (
        <Button className="call-button" title="Створити замовлення з цього дзвінка" onClick={() => openOrder(call)}>
          <Plus size={12} />
          Замовлення
        </Button>
      )}
      {customer && openCustomer && (
        <Button className="call-button" title="Відкрити картку покупця" onClick={() => openCustomer(customer.id)}>
          <UserRound size={12} />
          Картка
        </Button>
      )}
      <CallAiAnalyzeButton call={call} compact />
    </div>
  )
}

/**
 * Holds all that a table row and its detail hold. The player and the button have separate places
 * here and are both rendered without the table cell's checks.
 */
function CallRowCard({ call, recordings, opening }: Shared & { call: CallRecord }) {
  const { Icon, label, kind } = callDirectionStyle(call)
  // The duration is false and not "0" for a call without talk, and the line is left out when its
  // number is missing. The manager's label may be an empty string.
  const facts = [
    call.billsec > 0 && formatCallDuration(call.billsec),
    managerLabel(call),
    call.pbx_number && `лінія ${call.pbx_number}`,
  ]
  return (
    <article className="kx-card call-row">
      <header>
        <span className="call-kind" data-kind={kind}>
          <Icon size={16} />
        </span>
        <Contact call={call} opening={opening} />
        <div>
          <time>{formatCallTime(call.started_at)}</time>
          <span className="call-kind" data-kind={kind}>
            {label}
          </span>
        </div>
      </header>
      <small>{dotted(...facts)}</small>
      <RecordingPlayer call={call} recordings={recordings} />
      <CallAiSummary ai={call.ai} />
      <footer>
        <RecordingButton call={call} recordings={recordings} />
        <Actions call={call} opening={opening} />
      </footer>
    </article>
  )
}
