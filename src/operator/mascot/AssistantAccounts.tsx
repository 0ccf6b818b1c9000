/*
 * Lists the accounts the assistant worked with in a period, as a table on wide screens and as
 * cards on mobile. One read feeds both forms, and the row component is chosen once, as both take
 * the same props. Opening an account only passes its id up; the parent decides what to show.
 */
import { entryOf } from '@/core/collections'
import { useIsMobile } from '@/core/useIsMobile'
import { Loaded } from '@/ui_kit/Loaded'
import { fmtDayMonthTime } from '../format'
import { labelOf } from '../labels'
import type { AssistantAccountRecord } from '../mascotRecords'
import { useAssistantAccounts } from './mascotData'
import { ASSISTANT_STEP_LABELS } from './mascotLabels'

interface Props {
  account: AssistantAccountRecord
  onOpen: () => void
}

/**
 * Must keep the order and number of the cells in AccountRow, which has no other link to these
 * headings.
 */
const COLUMNS = ['Клієнт', 'Крок', 'Зроблено / пропуск', 'Екскурсія', 'Питань', 'Дій', 'Востаннє']

/**
 * A current step comes first. Without one, the text tells a newcomer who has finished from an
 * account that was never to be led through the steps.
 */
const Step = ({ current, eligible }: AssistantAccountRecord) =>
  current ? (
    <span data-ink="warning">{labelOf(ASSISTANT_STEP_LABELS, current)}</span>
  ) : (
    <span data-ink="positive">{eligible ? 'усе пройдено' : 'не новачок'}</span>
  )

/**
 * Each mark brings its own separator, so an absent one leaves no stray dot behind.
 */
const Marks = ({ callback, hidden }: AssistantAccountRecord) => (
  <>
    {callback && <span data-ink="warning"> · дзвінок</span>}
    {hidden && <span data-ink="negative"> · сховав</span>}
  </>
)

/**
 * The button has no handler: its click, also one made from the keyboard, bubbles to the row. A
 * handler on the button as well would open the account twice.
 */
const AccountRow = ({ account, onOpen }: Props) => (
  <tr className="adm-mascot-account" onClick={onOpen}>
    <td>
      <button type="button" className="adm-bare">
        <b>{account.name || account.email}</b>
      </button>
      {account.name && <span className="adm-dim"> · {account.email}</span>}
      <Marks {...account} />
    </td>
    <td>
      <Step {...account} />
    </td>
    <td>
      {account.done} / {account.skipped}
    </td>
    <td>{entryOf({ done: 'пройдена', later: 'відклав' }, account.tour) ?? '—'}</td>
    <td>{account.questions}</td>
    <td>{account.events}</td>
    <td>{fmtDayMonthTime(account.last_at)}</td>
  </tr>
)

/**
 * The whole card is a button, so it holds spans and no block elements, which HTML does not allow
 * there.
 */
const AccountCard = ({ account, onOpen }: Props) => (
  <button type="button" className="kx-card adm-metric" onClick={onOpen}>
    <span className="adm-row">
      <b className="adm-cut adm-grow">{account.name || account.email}</b>
      <span className="adm-dim">{fmtDayMonthTime(account.last_at)}</span>
    </span>
    <span className="adm-dim">
      <Step {...account} /> · {account.done}/{account.skipped} кроків · {account.questions} пит.
      <Marks {...account} />
    </span>
  </button>
)

export function AssistantAccounts({ days, onAccount }: { days: number; onAccount: (id: number) => void }) {
  const read = useAssistantAccounts(days)
  const isMobile = useIsMobile()
  const Row = isMobile ? AccountCard : AccountRow
  // Undefined until there is data. The function given to Loaded takes these ready rows and not its
  // argument.
  const rows = read.data?.items.map((account) => (
    <Row key={account.user_id} account={account} onOpen={() => onAccount(account.user_id)} />
  ))
  return (
    <Loaded read={read} isEmpty={({ items }) => items.length === 0} empty="За цей період помічник ні з ким не працював">
      {() =>
        isMobile ? (
          rows
        ) : (
          <div className="kx-card adm-card adm-scroll">
            <table className="adm-table">
              <thead>
                <tr>
                  {COLUMNS.map((column) => (
                    <th key={column}>{column}</th>
                  ))}
                </tr>
              </thead>
              <tbody>{rows}</tbody>
            </table>
          </div>
        )
      }
    </Loaded>
  )
}
