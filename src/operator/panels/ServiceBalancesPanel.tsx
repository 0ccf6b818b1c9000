/*
 * Shows how much money is left at each paid service: cards on a wide screen, rows that unfold on
 * mobile. Both layouts take their texts and colours from factsOf, so they agree on what counts as
 * known or alarming. The top-up button of either one hands its record up to the panel, which then
 * opens a single BalanceTopUpDialog for it.
 */
import { ExternalLink, Wallet } from 'lucide-react'
import { useState } from 'react'
import { entryOf } from '@/core/collections'
import { dotted } from '@/core/format'
import { safeHref } from '@/core/safeLink'
import { useIsMobile } from '@/core/useIsMobile'
import { ButtonLink } from '@/ui_kit/Button'
import { AdminLabel, Button, UnreadBlock } from '../consoleParts'
import { fmtDaysLeft, fmtShortDate, fmtSignedUsd } from '../format'
import { BALANCE_STATUS } from '../labels'
import type { ServiceBalanceRecord } from '../panelRecords'
import { BalanceTopUpDialog } from './BalanceTopUpDialog'
import { useBalances } from './panelData'
import './panels.css'

/**
 * Shared by the card, the row and their buttons; onTopUp gets the whole record because the dialog
 * needs its title and threshold as well as its provider.
 */
interface Props {
  bal: ServiceBalanceRecord
  onTopUp: (bal: ServiceBalanceRecord) => void
}

/**
 * Turns a record into display pieces. A piece that does not apply comes out falsy, so callers can
 * test it with && or ||, or pass it to dotted. The sum is coloured only for low and empty, while
 * color follows the status in each case.
 */
function factsOf({ status, remaining_usd, days_left, burn_7d_usd, mode, topup_usd, topup_at }: ServiceBalanceRecord) {
  // A status missing from the table takes the look of unknown, and the last fallback keeps the
  // destructuring from throwing if that entry is absent too.
  const { color } = entryOf(BALANCE_STATUS, status) ?? BALANCE_STATUS.unknown ?? {}
  // Tests the type and not truthiness, so a balance of exactly 0 is still shown as a sum. Without
  // a number the sum is a dash and pace is false, which makes the card and the row fall back to
  // past spending.
  const isKnown = typeof remaining_usd === 'number'
  return {
    color,
    remaining: isKnown ? fmtSignedUsd(remaining_usd) : '—',
    sumColor: status === 'low' || status === 'empty' ? color : undefined,
    days: typeof days_left === 'number' && fmtDaysLeft(days_left),
    pace: isKnown && `витрата ${fmtSignedUsd(burn_7d_usd)}/день`,
    topUp: mode === 'manual' && topup_at && `поповнено ${fmtSignedUsd(topup_usd)} ${fmtShortDate(topup_at)}`,
  }
}

/**
 * The first button leads to the service's own top-up page and the second opens the dialog. Paying
 * there records nothing here, so the operator needs both.
 */
const TopUpButtons = ({ bal, onTopUp }: Props) => (
  <div className="adm-row adm-top-up">
    <ButtonLink
      size="lg"
      className="adm-sm"
      icon={ExternalLink}
      href={safeHref(bal.topup_url)}
      target="_blank"
      rel="noopener noreferrer"
    >
      Поповнити
    </ButtonLink>
    <Button onClick={() => onTopUp(bal)}>Я поповнив</Button>
  </div>
)

/**
 * Wide-screen form with everything in view. With a known balance it tells the daily pace, preceded
 * by the days left when there is a number for them; otherwise it shows the spending of 7 and 30
 * days.
 */
function BalanceCard({ bal, onTopUp }: Props) {
  const { color, remaining, sumColor, days, pace, topUp } = factsOf(bal)
  // Covers just the border: ok and unknown keep the default one, while the dot and the label are
  // still painted in the status colour.
  const isCalm = bal.status === 'ok' || bal.status === 'unknown'
  const spent = `витрати: ${fmtSignedUsd(bal.spent_7d_usd)} за 7 дн. · ${fmtSignedUsd(bal.spent_30d_usd)} за 30 дн.`
  return (
    <li className="kx-card adm-metric" style={{ borderColor: isCalm ? undefined : color }}>
      <div className="adm-row">
        <i className="adm-dot" style={{ color }} />
        <b className="adm-grow">{bal.title}</b>
        <span style={{ color }}>{entryOf(BALANCE_STATUS, bal.status)?.label}</span>
      </div>
      <span className="adm-kpi" style={{ color: sumColor }}>
        {remaining}
      </span>
      <p>{pace ? dotted(days && `вистачить ~${days} дн.`, pace) : spent}</p>
      {bal.message && (
        <b className="adm-dim" style={{ color: bal.status === 'empty' ? color : undefined }}>
          {bal.message}
        </b>
      )}
      <p className="adm-dim">
        {dotted(
          bal.mode === 'live' ? 'живий баланс' : 'оцінка: поповнення − витрати з нашого журналу',
          topUp,
          bal.note,
        )}
      </p>
      <TopUpButtons bal={bal} onTopUp={onTopUp} />
    </li>
  )
}

/**
 * Mobile form: the button line carries the dot, title, sum and days left, and the rest is rendered
 * only while open. The open state belongs to the panel, so the row merely reports a tap through
 * onToggle.
 */
function BalanceRow({ bal, onTopUp, isOpen, onToggle }: Props & { isOpen: boolean; onToggle: () => void }) {
  const { color, remaining, sumColor, days, pace, topUp } = factsOf(bal)
  return (
    <li className="adm-stack">
      <button type="button" className="adm-bare adm-row" aria-expanded={isOpen} onClick={onToggle}>
        <i className="adm-dot" style={{ color }} />
        <span className="adm-grow">{bal.title}</span>
        <b style={{ color: sumColor }}>{remaining}</b>
        {days && (
          <span className="adm-dim" style={{ color: bal.status === 'ok' ? undefined : color }}>
            ~{days} дн
          </span>
        )}
      </button>
      {isOpen && (
        <>
          <p className="adm-dim">
            {dotted(pace || `витрати ${fmtSignedUsd(bal.spent_7d_usd)} за 7 дн.`, topUp, bal.note)}
          </p>
          {bal.message && <b style={{ color }}>{bal.message}</b>}
          <TopUpButtons bal={bal} onTopUp={onTopUp} />
        </>
      )}
    </li>
  )
}

export function ServiceBalancesPanel() {
  const read = useBalances()
  const isMobile = useIsMobile()
  // Holds the record as it was when the button was clicked. A later read of the list does not
  // replace it, so the dialog keeps its starting point.
  const [toppedUp, setToppedUp] = useState<ServiceBalanceRecord | null>(null)
  // A single provider is stored and not a set, so opening one row closes the one that was open
  // before.
  const [openProvider, setOpenProvider] = useState('')
  // Data of another shape than an array is treated as unread, since map below would throw on it.
  // An empty array passes and leaves just the heading.
  if (!Array.isArray(read.data)) return <UnreadBlock read={read} what="баланси сервісів" />
  return (
    <section aria-label="Баланси сервісів">
      <AdminLabel>
        <Wallet size={13} aria-hidden /> Баланси сервісів
      </AdminLabel>
      <ul className={isMobile ? 'kx-card adm-card' : 'adm-balances'}>
        {read.data.map((bal) => {
          // Provider serves as the identity of a balance here and as the React key, so it has to
          // be unique within the list.
          const isOpen = openProvider === bal.provider
          if (!isMobile) return <BalanceCard key={bal.provider} bal={bal} onTopUp={setToppedUp} />
          return (
            <BalanceRow
              key={bal.provider}
              bal={bal}
              onTopUp={setToppedUp}
              isOpen={isOpen}
              onToggle={() => setOpenProvider(isOpen ? '' : bal.provider)}
            />
          )
        })}
      </ul>
      {toppedUp && <BalanceTopUpDialog bal={toppedUp} onClose={() => setToppedUp(null)} />}
    </section>
  )
}
