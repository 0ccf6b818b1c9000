/*
 * Lists the droppers' balances with their totals and opens the dialog for the button pressed on a
 * card. Adjusting and the ledger open at once, and so does a payout without an open request;
 * otherwise the request is read first and handed to the payout dialog. What is open is kept as
 * `opened`, but its row is looked up again in the latest list at each render.
 */
import { RefreshCw } from 'lucide-react'
import { useRef, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { Button } from '@/ui_kit/Button'
import { KpiCard } from '@/ui_kit/KpiCard'
import { Loaded } from '@/ui_kit/Loaded'
import { formatUahText } from '../dropFormat'
import { type DropperBalanceRow, type DropperPayoutRecord, PLAIN_FAILURE } from '../dropper'
import { readOpenRequest, trackDropperParcels, useDropperBalances } from '../dropperData'
import { type BalanceAction, DropperBalanceCard } from './DropperBalanceCard'
import { DropperLedgerDialog } from './DropperLedgerDialog'
import { DropperPayoutDialog } from './DropperPayoutDialog'
import './balances.css'

/**
 * `row` is the one from the moment of the press; it serves as a fallback when the list no longer
 * holds that `link_id`.
 */
interface Opened {
  row: DropperBalanceRow
  action: BalanceAction
  /** The request that is to be paid. */
  payout?: DropperPayoutRecord
}

export function DropperBalances() {
  const read = useDropperBalances()
  const [opened, setOpened] = useState<Opened>()
  // Kept apart from `asking`, so that reading a payout request does not turn the button for parcel
  // statuses busy.
  const { write, isBusy } = useWrite({ otherwise: PLAIN_FAILURE, notice: 'Статуси не оновлено' })
  const asking = useWrite({ otherwise: PLAIN_FAILURE, notice: 'Запит на виплату не завантажено' })
  const close = () => setOpened(undefined)
  // A ref and not state: the callback of a late answer has to see the newest press, not the one of
  // the render that it was made in.
  const pressed = useRef<Opened>(undefined)
  function open(row: DropperBalanceRow, action: BalanceAction) {
    // A new object for each press, compared by identity below, so two presses on the same card
    // also count as different.
    const wanted = { row, action }
    // Noted before the branch: a ledger opened while a request is still being read makes the late
    // answer lose, so it can't replace the ledger.
    pressed.current = wanted
    if (action !== 'pay' || row.requested <= 0) return setOpened(wanted)
    // Paid beside a request, the money would leave it open, and be paid once more.
    void asking.write(() => readOpenRequest(row.link_id), {
      isChoice: true,
      // By a late answer another dropper would be paid than the one pressed last.
      onDone: (payout) => pressed.current === wanted && setOpened({ ...wanted, payout }),
    })
  }
  // A second payout from the ledger goes by the balance that the first one left.
  const row = read.data?.items.find(({ link_id }) => link_id === opened?.row.link_id) ?? opened?.row
  // With nothing opened, no `link_id` matches and `row` is undefined, so neither dialog is drawn.
  // The totals take in only droppers for whom the seller ships, as the cards of the others show no
  // balance.
  return (
    <Loaded read={read}>
      {({ items }) => (
        <>
          <Totals rows={items.filter(({ ship_mode }) => ship_mode === 'seller')} />
          <div className="drop-tracking">
            <p className="kx-hint">
              Маржа нараховується, коли посилку заберуть, і стає «до виплати» після холду. За відмову утримується
              доставка. Статуси Нової Пошти оновлюються кожні 30 хвилин.
            </p>
            <Button disabled={isBusy} onClick={() => write(trackDropperParcels)}>
              <RefreshCw size={14} className={isBusy ? 'kx-spin' : undefined} />
              {isBusy ? 'Оновлюю…' : 'Оновити статуси'}
            </Button>
          </div>
          {items.length === 0 && <p className="kx-waiting">Дроперів ще немає.</p>}
          {items.map((row) => (
            <DropperBalanceCard key={row.link_id} row={row} onAction={(action) => open(row, action)} />
          ))}
          {row && opened?.action === 'ledger' && <DropperLedgerDialog row={row} onClose={close} />}
          {row && opened && opened.action !== 'ledger' && (
            <DropperPayoutDialog row={row} mode={opened.action} payout={opened.payout} onClose={close} />
          )}
        </>
      )}
    </Loaded>
  )
}

/**
 * The first word of each entry is the field of the row that is summed, so it has to stay a numeric
 * field of `DropperBalanceRow`.
 */
const TOTALS = [
  ['pending', 'В дорозі', undefined],
  ['we_owe', 'Ми винні дроперам', 'var(--positive)'],
  ['dropper_owes', 'Дропери винні нам', 'var(--negative)'],
] as const

const Totals = ({ rows }: { rows: readonly DropperBalanceRow[] }) => (
  <div className="drop-totals">
    {TOTALS.map(([figure, label, color]) => {
      // The two sides are not set off against each other: `we_owe` of 200 on one row and
      // `dropper_owes` of 50 on another show as 200 and 50, not 150. No rows give 0, which stays
      // uncoloured.
      const sum = rows.reduce((all, row) => all + row[figure], 0)
      return (
        <KpiCard
          key={figure}
          size="sm"
          label={label}
          value={formatUahText(sum)}
          valueColor={sum > 0 ? color : undefined}
        />
      )
    })}
  </div>
)
