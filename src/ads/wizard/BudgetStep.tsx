/*
 * Draws the budget step of the campaign wizard: the product's figures, the highest price worth
 * paying for an order, the daily budget and the campaign name. Nothing is stored here. Edits go
 * out through wizard.update, and the answer of the calculation comes back in the wizard and fills
 * the placeholders, the source notes and the two result panels. Until that answer arrives the
 * fields work, but the maximum price shows an ellipsis.
 */
import { decimalComma } from '@/core/format'
import { canSeeCosts } from '@/core/rights'
import { ErrorNote, Note } from '../AdsControls'
import { adsFormatMoney, adsFormatSigned, adsFormatUah, adsFormatUsd } from '../adsFormat'
import type { AdCalcResult, CalcField } from '../campaign'
import { Field, Panel } from '../hub/parts'
import type { Wizard } from './useCampaignWizard'

const COST_SOURCES: Record<string, string> = { fifo: 'з партії', master: 'зі складу', manual: 'вручну' }

/**
 * Says where the buyout rate came from. The table is built on each call because the sku line
 * carries a count from calc. A missing calc or an unlisted source falls through to the word for an
 * estimate.
 */
function buyoutSource(calc: AdCalcResult | undefined) {
  const sources: Record<string, string> = {
    sku: `по артикулу, ${calc?.buyout_finished} доставок`,
    shop: 'по магазину',
    manual: 'вручну',
  }
  return sources[calc?.buyout_source ?? ''] ?? 'оцінка'
}

/**
 * Writes the formula out with the numbers of this product. The result is taken from calc, not
 * worked out here, so the text must follow the same rule as the calculation. With price 1000, cost
 * 400, delivery 100, refund 80 and buyout 80 it shows (1000 − 400 − 100) × 80% − 80 × 20% = 384.
 */
function workedRule(calc: AdCalcResult) {
  // Without a maximum there is no result to put after the equals sign, so the bare formula is
  // shown.
  if (calc.max_cpa_uah === null) return calc.formula
  const margin = [calc.price_uah, calc.cost_uah, calc.delivery_uah].map(adsFormatSigned).join(' − ')
  // The refused share is what the buyout leaves of 100, so 80 gives 20.
  const refusals = `${adsFormatSigned(calc.refund_cost_uah)} × ${adsFormatSigned(100 - calc.buyout_pct)}%`
  return `${calc.formula}: (${margin}) × ${adsFormatSigned(calc.buyout_pct)}% − ${refusals} = ${adsFormatUah(calc.max_cpa_uah)}`
}

/**
 * Covers four cases in order: no answer yet, no maximum, a maximum of zero or less, and a usable
 * one.
 */
function MaxPrice({ calc, isUah }: { calc: AdCalcResult | undefined; isUah: boolean }) {
  if (!calc) return <p className="ah-sum">…</p>
  // Must stay ahead of the comparison below: in JavaScript null <= 0 is true, so an unknown
  // maximum would be shown as a loss.
  if (calc.max_cpa_uah === null)
    return (
      <>
        <p className="ah-sum">—</p>
        {canSeeCosts() && <p>Впишіть собівартість, щоб порахувати.</p>}
      </>
    )
  // Zero counts as a loss too, since nothing would be left to pay for the ad.
  if (calc.max_cpa_uah <= 0)
    return (
      <>
        <p className="ah-sum" data-ink="bad">
          в мінус
        </p>
        <p>Ціна не покриває собівартість і доставку — рекламувати не варто.</p>
      </>
    )
  // Both currencies are shown. The one of the ad account is large and the other small.
  const [uah, usd] = [adsFormatUah(calc.max_cpa_uah), adsFormatUsd(calc.max_cpa_usd)]
  return (
    <>
      <p className="ah-sum">
        {isUah ? uah : usd} <small>{isUah ? usd : uah}</small>
      </p>
      <p>Це ціль для кожного креативу. Замовлення дорожче — реклама працює в мінус.</p>
    </>
  )
}

export function BudgetStep({
  wizard: {
    state,
    update,
    calc: { answer: calc, error },
    budget,
    count,
  },
}: {
  wizard: Wizard
}) {
  // Changing the currency also clears state.per, because a sum typed in dollars would otherwise be
  // read as hryvnias, or the reverse.
  const { calcIn, currency } = state
  const isUah = currency === 'UAH'
  // Formats sums in the ad account's currency. With budget.daily 5 and count 3, the panel shows 15
  // a day, 3 × 5 under it, and 105 for seven days.
  const money = (sum: number) => adsFormatMoney(sum, currency)
  // Zero stands for no answer or no maximum and hides the advice on when to switch a creative off.
  // A target of 8 sets that point at 16, twice the target.
  const target = (isUah ? calc?.max_cpa_uah : calc?.max_cpa_usd) ?? 0
  // The value is only what the user typed, and the figure in use shows as the placeholder, so an
  // empty field still tells which number counts. The spread keeps the other typed figures when one
  // changes.
  const input = (name: CalcField, otherwise = '') => (
    <input
      className="ah-input"
      inputMode="decimal"
      placeholder={decimalComma(calc?.[name] ?? otherwise)}
      value={calcIn[name] ?? ''}
      onChange={({ target }) => update({ calcIn: { ...calcIn, [name]: target.value } })}
    />
  )

  return (
    <>
      <ErrorNote error={error} />
      {calc?.warning && (
        <Note label="[ УВАГА ]" tone="warn">
          {calc.warning}
        </Note>
      )}
      <div className="ah-columns ah-calc">
        <Field label="Ціна, ₴">{input('price_uah')}</Field>
        {canSeeCosts() && (
          <Field label="Собівартість, ₴" note={COST_SOURCES[calc?.cost_source ?? ''] ?? 'немає'}>
            {input('cost_uah', 'впишіть')}
          </Field>
        )}
        <Field label="Доставка + комісія, ₴" note="якщо платите ви">
          {input('delivery_uah')}
        </Field>
        <Field label="Повернення, ₴" note="за відмову">
          {input('refund_cost_uah')}
        </Field>
        <Field label="Викуп, %" note={buyoutSource(calc)}>
          {input('buyout_pct')}
        </Field>
        <Field label="Курс, ₴ / $" note="НБУ">
          {input('usd_rate')}
        </Field>
        <Field label="Валюта рекламного кабінету">
          <select
            className="ah-input"
            value={currency}
            onChange={({ target }) => update({ currency: target.value === 'UAH' ? 'UAH' : 'USD', per: '' })}
          >
            <option value="USD">Долар, $</option>
            <option value="UAH">Гривня, ₴</option>
          </select>
        </Field>
        <Field label={`Бюджет на креатив / день, ${isUah ? '₴' : '$'}`}>
          <input
            className="ah-input"
            inputMode="decimal"
            placeholder={decimalComma(budget.advised ?? '')}
            value={state.per}
            onChange={({ target }) => update({ per: target.value })}
          />
        </Field>
      </div>
      <div className="ah-columns">
        <Panel label="[ МАКС. ЦІНА ЗАМОВЛЕННЯ ]">
          <MaxPrice calc={calc} isUah={isUah} />
          {calc && <p className="ah-hint">{workedRule(calc)}</p>}
        </Panel>
        <Panel label="[ БЮДЖЕТ НА ДЕНЬ ]">
          <p className="ah-sum">
            {budget.daily > 0 ? (
              <>
                {money(budget.daily * count)}{' '}
                <small>
                  {count} × {money(budget.daily)}
                </small>
              </>
            ) : (
              '—'
            )}
          </p>
          {budget.daily > 0 && (
            <p>
              По {money(budget.daily)} на день на кожен креатив, тест 5–7 днів ≈ {money(budget.daily * count * 7)} за
              тиждень.
              {target > 0 && ` Креатив без замовлень після ${money(2 * target)} витрат ми порадимо вимкнути.`}
            </p>
          )}
          <p className="ah-hint">
            Рекомендуємо половину макс. ціни замовлення на креатив, але не менше $4 і не більше $20 на день — інакше
            Meta не встигне навчитись або спалить бюджет.
          </p>
        </Panel>
      </div>
      <Field label="Назва кампанії" note="для Ads Manager">
        <input
          className="ah-input"
          maxLength={120}
          placeholder="Придумаємо самі, напр. «Автогодівниця 001»"
          value={state.name}
          onChange={({ target }) => update({ name: target.value })}
        />
      </Field>
    </>
  )
}
