/*
 * Shows the figures of one dropper and reports which button was pressed; it opens and changes
 * nothing by itself. Whether the seller ships decides how much is shown: only then are there a
 * pending sum, a balance and the buttons, since otherwise no balance is kept on the card.
 */
import type { ReactNode } from 'react'
import { canDo } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { Pill } from '@/ui_kit/Pill'
import { formatUahText, signTone } from '../dropFormat'
import type { DropperBalanceRow } from '../dropper'

export type BalanceAction = 'pay' | 'adjust' | 'ledger'

/**
 * Without a tone both the class and the attribute are left out, so the figure keeps its plain
 * look.
 */
const Figure = ({ label, tone, children }: { label: string; tone?: string; children: ReactNode }) => (
  <div>
    <dt>{label}</dt>
    <dd className={tone && 'drop-toned'} data-tone={tone}>
      {children}
    </dd>
  </div>
)

/**
 * The sign of the balance is told by the label, not by a minus: -120 reads as the dropper owing
 * 120, and 0 as the seller owing 0, without a tone. Paying needs a balance above 0 as well as the
 * finance right, while the ledger is open to whoever sees the card. The buyout counts only
 * finished parcels: 8 delivered and 2 refused read 8/10.
 */
export function DropperBalanceCard({
  row,
  onAction,
}: {
  row: DropperBalanceRow
  onAction: (action: BalanceAction) => void
}) {
  const isSeller = row.ship_mode === 'seller'
  // `data-off` is undefined for an active link because React would write `false` out as text, and
  // a selector for the bare attribute would match it.
  return (
    <article className="kx-card drop-balance" aria-label={row.name} data-off={!row.is_active || undefined}>
      <header>
        <h3>{row.name}</h3>
        <Pill>{isSeller ? 'відправляємо ми' : 'ТТН дропера'}</Pill>
        {row.blocked && <Pill tone="negative">борг понад ліміт — нові замовлення зупинено</Pill>}
        {row.requested > 0 && <Pill tone="warning">просить виплату {formatUahText(row.requested)}</Pill>}
      </header>
      <dl>
        {isSeller && (
          <>
            <Figure label="В дорозі">{formatUahText(row.pending)}</Figure>
            <Figure label={row.balance < 0 ? 'Дропер винен' : 'Ми винні'} tone={signTone(row.balance)}>
              {formatUahText(Math.abs(row.balance))}
            </Figure>
          </>
        )}
        <Figure label="Викуп">
          {row.buyout_pct === null ? '—' : `${row.buyout_pct}%`}
          <small>{` · ${row.delivered}/${row.delivered + row.refused}`}</small>
        </Figure>
        <Figure label="В дорозі посилок">{row.in_transit}</Figure>
        <Figure label="Обіг">{formatUahText(row.turnover)}</Figure>
      </dl>
      {isSeller && (
        <footer>
          {canDo('finance') && (
            <>
              <Button kind="primary" disabled={row.balance <= 0} onClick={() => onAction('pay')}>
                Виплатити
              </Button>
              <Button onClick={() => onAction('adjust')}>Коригування</Button>
            </>
          )}
          <Button onClick={() => onAction('ledger')}>Операції</Button>
        </footer>
      )}
    </article>
  )
}
