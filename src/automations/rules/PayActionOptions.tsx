/*
 * Edits the two settings of a payment action: how much to ask for and how the buyer pays. The
 * action comes in whole and changes go out as partial fields, which RuleActionBlock merges over
 * it. When the rule's event does not allow a payment, a warning takes the place of the hint, but
 * the controls stay usable.
 */
import { optionsOf } from '@/core/collections'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Note } from '@/ui_kit/Note'
import { NumberInput, OptionRow } from '../parts/pieces'
import { PAY_AMOUNTS, PAY_METHODS, type RuleActionRecord } from '../rule'

/**
 * The number put in when the kind of sum changes; the remainder needs none, so its old number is
 * cleared. Without the reset, 500 hryvnias would become 500 percent. Choosing the kind already
 * selected is ignored, or a typed 45 percent would jump back to 30.
 */
const FIRST_VALUES = { rest: undefined, percent: 30, fixed: 500 }
const METHOD_NOTES = {
  card: 'Monobank чи LiqPay — що підключено у ФОПа. Оплата сама позначиться в замовленні.',
  iban: 'Посилання відкриває застосунок банку з уже заповненими реквізитами ФОПа (IBAN, ЄДРПОУ, сума, призначення). Оплату підтверджуєте самі.',
}
/**
 * Starts with a space because it is glued straight onto the method's note.
 */
const SUM_NOTE =
  ' Залишок = сума мінус уже оплачене. Оплачене повністю чи рахунок уже виставлено — не шлемо. У чат замовлення, без SMS.'

interface Props {
  action: RuleActionRecord
  allowed: boolean
  onChange: (fields: Partial<RuleActionRecord>) => void
}
/**
 * A missing amount or method is shown as the remainder paid by card; these defaults reach the rule
 * only once the user picks something.
 */
export const PayActionOptions = ({ action: { amount = 'rest', value, method = 'card' }, allowed, onChange }: Props) => (
  <>
    <OptionRow caption="Сума">
      <GlassSeg
        size="sm"
        options={optionsOf(PAY_AMOUNTS)}
        value={amount}
        onChange={(key) => key !== amount && onChange({ amount: key, value: FIRST_VALUES[key] })}
      />
      {amount !== 'rest' && (
        <NumberInput
          label={amount === 'percent' ? 'Відсоток' : 'Сума, грн'}
          unit={amount === 'percent' ? '%' : 'грн'}
          value={value}
          onChange={(digits) => onChange({ value: digits })}
        />
      )}
    </OptionRow>
    <OptionRow caption="Як платити">
      <GlassSeg
        size="sm"
        options={optionsOf(PAY_METHODS)}
        value={method}
        onChange={(key) => onChange({ method: key })}
      />
    </OptionRow>
    {allowed ? (
      <p className="kx-hint">{METHOD_NOTES[method] + SUM_NOTE}</p>
    ) : (
      <Note tone="warning">Рахунок — лише на «нове замовлення» або «прийнято».</Note>
    )}
  </>
)
