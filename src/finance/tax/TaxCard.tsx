/*
 * Renders one shop's single-tax card for a year: income against the limit of the chosen group, an
 * optional warning, the group buttons and two actions. The parent owns the unfolded state and
 * passes in one shared write handle. Group saving and the ledger download both go through that
 * handle under different keys, and each key disables only its own control. Figures come ready-made
 * on the shop record, so the card mainly picks wording and formatting.
 */
import { ChevronDown, Download, Info } from 'lucide-react'
import type { Write } from '@/core/api/useWrite'
import { MONTHS_SHORT_CAP } from '@/core/dayTexts'
import { formatUah } from '@/core/format'
import { shortFop } from '@/core/shopNames'
import { kyivToday } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { downloadLedger, saveTaxGroup } from '../financeData'
import { monthsElapsed, riskyAverage, type SingleTaxShop, TAX_GROUPS } from '../singleTax'
import { formatShare } from '../uah'

/**
 * Percent of the limit at which a card that is not yet over it turns to the "near" state.
 */
const NEAR_LIMIT_PCT = 80

interface Props {
  shop: SingleTaxShop
  year: number
  writing: Write
  isUnfolded: boolean
  onToggle: () => void
}

/**
 * The over flag wins whatever the percentage says. Otherwise a null pct counts as 0 and gives
 * "within"; 80 already gives "near", while 79.9 is still "within".
 */
function stateOf({ over, pct }: SingleTaxShop) {
  if (over) return 'over'
  return (pct ?? 0) >= NEAR_LIMIT_PCT ? 'near' : 'within'
}

export function TaxCard({ shop, year, writing, isUnfolded, onToggle }: Props) {
  const average = riskyAverage(shop, year, kyivToday())
  // Prefixed so that it differs from the bare shop id, the key GroupChoice uses. With one key for
  // both, a running download would also lock the group buttons.
  const ledger = `ledger:${shop.id}`
  return (
    <article className="kx-card fin-tax" aria-label={shop.name} data-state={stateOf(shop)}>
      <header>
        <h3 className="fin-cut">{shortFop(shop.name)}</h3>
        <GroupChoice shop={shop} year={year} writing={writing} />
      </header>
      <Income shop={shop} />
      {average !== null && (
        <p className="fin-remark" data-tone="warning">
          <Info size={14} aria-hidden="true" />
          Якщо продавати так само (≈{formatUah(average)} на місяць), ліміт буде перевищено до кінця року.
        </p>
      )}
      <div className="fin-tax-actions">
        <Button aria-expanded={isUnfolded} onClick={onToggle}>
          <ChevronDown size={14} className="fin-chevron" aria-hidden="true" />
          По місяцях
        </Button>
        <Button
          icon={Download}
          disabled={writing.isRunning(ledger)}
          onClick={() => writing.write(() => downloadLedger(shop.id, year), { key: ledger })}
        >
          {writing.isRunning(ledger) ? 'Готую…' : 'Облік доходів (Excel)'}
        </Button>
      </div>
      {isUnfolded && <Months incomes={shop.months} elapsed={monthsElapsed(year, kyivToday())} />}
    </article>
  )
}

/**
 * Pressing the group already chosen sends null, which clears the choice; any other button sends
 * its own group. The fieldset disables its buttons while a write under this shop's id is running.
 */
const GroupChoice = ({ shop: { id, group: chosen }, year, writing }: Pick<Props, 'shop' | 'year' | 'writing'>) => (
  <fieldset className="fin-tax-groups" aria-label="Група єдиного податку" disabled={writing.isRunning(id)}>
    <span className="fin-note">Група</span>
    {TAX_GROUPS.map((group) => (
      <button
        key={group}
        type="button"
        aria-pressed={group === chosen}
        onClick={() => writing.write(() => saveTaxGroup(id, group === chosen ? null : group, year), { key: id })}
      >
        {group}
      </button>
    ))}
  </fieldset>
)

/**
 * A null limit means there is nothing to measure against, so a prompt to choose a group replaces
 * the limit and the bar is left out. The bar's width stops at 100, so a pct of 130 still fills it
 * exactly.
 */
function Income({ shop: { income, limit, pct, left, over } }: Pick<Props, 'shop'>) {
  // Once over, left is expected to be negative and is negated for display: -5000 reads as exceeded
  // by 5000.
  const standing = over
    ? `перевищено на ${formatUah(-(left ?? 0))}`
    : `${formatShare(pct ?? 0)}, лишилось ${formatUah(left)}`
  return (
    <>
      <p className="fin-tax-income">
        <b>{formatUah(income)}</b>
        {limit === null ? (
          <span className="fin-note">оберіть групу, щоб бачити ліміт</span>
        ) : (
          <span className="fin-note">
            з {formatUah(limit)} · <em>{standing}</em>
          </span>
        )}
      </p>
      {limit !== null && (
        <div className="fin-tax-bar">
          <i style={{ width: `${Math.min(100, pct ?? 0)}%` }} />
        </div>
      )}
    </>
  )
}

/**
 * Months count from 0, so with elapsed at 3 the first three stay plain and index 3 onwards is
 * marked as ahead. Falling back to undefined drops the attribute, where false would be written out
 * as the text "false".
 */
const Months = ({ incomes, elapsed }: { incomes: readonly number[]; elapsed: number }) => (
  <dl className="fin-tax-months">
    {MONTHS_SHORT_CAP.map((name, month) => (
      <div key={name} data-ahead={month >= elapsed || undefined}>
        <dt className="fin-note">{name}</dt>
        <dd>{formatUah(incomes[month])}</dd>
      </div>
    ))}
  </dl>
)
