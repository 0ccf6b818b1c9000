/*
 * Shows one dropper's ledger, with the open payout requests above it and the download of a monthly
 * statement on top. Requests and entries come from the same read, so until it arrives there are no
 * requests to act on. A request is either rejected from here, after a question, or handed to the
 * payout dialog, which opens inside this one. The download keeps its own state and does not touch
 * the ledger.
 */
import { Download, ScrollText } from 'lucide-react'
import { useState } from 'react'
import { errorText, isRefusal } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { formatDay, kyivToday } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { Dialog } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { formatUahText, signTone } from '../dropFormat'
import {
  type DropperBalanceRow,
  type DropperLedgerEntry,
  type DropperPayoutRecord,
  isRequested,
  PLAIN_FAILURE,
} from '../dropper'
import { downloadStatement, rejectDropperPayout, useDropperLedger } from '../dropperData'
import { actMonths } from './actMonths'
import { DropperPayoutDialog } from './DropperPayoutDialog'

export function DropperLedgerDialog({ row, onClose }: { row: DropperBalanceRow; onClose: () => void }) {
  const ledger = useDropperLedger(row.link_id)
  // The request being paid. Closing the payout dialog clears only this, which leads back to the
  // ledger instead of closing both.
  const [paying, setPaying] = useState<DropperPayoutRecord>()
  // One write serves the rejections of all requests, so while one runs, the buttons of every
  // request are disabled, and a request can't be opened for payment while it is being rejected.
  const { write, isBusy, error } = useWrite({ otherwise: PLAIN_FAILURE })
  // Paid and rejected payouts are left out here; while the ledger is loading the list is empty.
  const requests = ledger.data?.payouts.filter(isRequested) ?? []
  return (
    <Dialog icon={ScrollText} title="Операції дропера" subtitle={row.name} maxWidth={560} onClose={onClose}>
      <div className="lg-body">
        <ActDownload row={row} />
        {requests.map((payout) => (
          <div key={payout.id} className="drop-request">
            <span>
              Запит на виплату <b>{formatUahText(payout.amount)}</b>{' '}
              {payout.card && <span className="drop-toned">· {payout.card}</span>}
            </span>
            {canDo('finance') && (
              <>
                <Button kind="primary" disabled={isBusy} onClick={() => setPaying(payout)}>
                  Виплатити
                </Button>
                <Button
                  className="drop-toned"
                  data-tone="negative"
                  disabled={isBusy}
                  onClick={() =>
                    write(() => rejectDropperPayout(row.link_id, payout.id), { asks: refusal(row, payout) })
                  }
                >
                  Відхилити
                </Button>
              </>
            )}
          </div>
        ))}
        <ErrorNote error={error} />
        <Loaded read={ledger} isEmpty={({ entries }) => entries.length === 0} empty="Операцій ще немає.">
          {({ entries }) => (
            <ul className="drop-entries">
              {entries.map((entry) => (
                <EntryLine key={entry.id} entry={entry} />
              ))}
            </ul>
          )}
        </Loaded>
      </div>
      {paying && <DropperPayoutDialog row={row} mode="pay" payout={paying} onClose={() => setPaying(undefined)} />}
    </Dialog>
  )
}

/**
 * The question put before a rejection. It names the sum and the dropper, since several requests
 * may stand in the list.
 */
const refusal = ({ name }: DropperBalanceRow, { amount }: DropperPayoutRecord) => ({
  title: `Відмовити у виплаті ${formatUahText(amount)}?`,
  text: `${name} побачить, що запит відхилено.`,
  verb: 'Відхилити',
  isDanger: true,
})

/**
 * A component of its own, so that a running download disables only its own button and a change of
 * month redraws only this part.
 */
function ActDownload({ row }: { row: DropperBalanceRow }) {
  // Cut to year and month, as '2026-03-14' to '2026-03': the same form as the option values, so
  // the current month is the one selected at first.
  const [month, setMonth] = useState(() => kyivToday().slice(0, 7))
  const { write, isBusy } = useWrite()
  // The failure is caught here and told by an alert, so `write` sees the promise fulfilled and
  // serves only for the busy state. A refusal gets a fixed sentence, anything else the text of its
  // error.
  const download = () =>
    downloadStatement(row, month).catch((problem) =>
      alert(isRefusal(problem) ? 'Не вдалося сформувати акт' : errorText(problem)),
    )
  // The months are counted from the day in Kyiv, as the preselected one is, so both agree near
  // midnight wherever the browser is.
  return (
    <div className="drop-act">
      <select className="lg-input" aria-label="Місяць" value={month} onChange={({ target }) => setMonth(target.value)}>
        {actMonths(kyivToday()).map((one) => (
          <option key={one.month} value={one.month}>
            {one.label}
          </option>
        ))}
      </select>
      <Button icon={Download} size="lg" isBusy={isBusy} busyLabel="Формую…" onClick={() => write(download)}>
        Акт звірки
      </Button>
    </div>
  )
}

/**
 * A voided entry stays in the list, marked in words and by `data-void`, and the day of release is
 * shown only while the entry is pending. An amount of 250 gets a plus and the positive tone; 0
 * gets neither.
 */
const EntryLine = ({ entry }: { entry: DropperLedgerEntry }) => (
  <li data-void={entry.void || undefined}>
    <time className="drop-toned">{formatDay(entry.created_at)}</time>
    <span>
      {entry.label}
      <span className="drop-toned">
        {entry.void && ' · сторно'}
        {entry.pending && ` · до виплати з ${formatDay(entry.available_at)}`}
      </span>
      {entry.note && <small className="drop-toned">{entry.note}</small>}
    </span>
    <b className="drop-toned" data-tone={signTone(entry.amount)}>
      {entry.amount > 0 && '+'}
      {formatUahText(entry.amount)}
    </b>
  </li>
)
