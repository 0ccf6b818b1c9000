import { useState } from 'react'
import { decimalComma, formatUah, parseAmount } from '@/core/format'
import { FieldRow } from '@/ui_kit/Field'
import { LGToggle } from '@/ui_kit/LGToggle'
import { AmountField } from '@/ui_kit/NumberFields'
import { SegField } from '@/ui_kit/SegField'
import { markedUpPrice, type PricingRules } from '../pricingRules'

const PRICE_MODES = [
  ['markup', 'Ціна постачальника + націнка'],
  ['rrp', 'РРЦ постачальника'],
] as const
const ROUNDINGS = [
  ['none', 'Без'],
  ['1', 'До гривні'],
  ['10', 'До 10'],
  ['9', 'На …9'],
] as const

export const RULE_NAMES = {
  price_mode: 'Ваша ціна на маркетплейсах',
  markup_pct: 'Націнка, %',
  markup_fixed: 'Плюс, ₴',
  round_to: 'Округлення',
  min_price: 'Мінімальна ціна, ₴',
  available_qty: '«Є» без кількості = шт.',
  qty_reserve: 'Резерв, шт.',
  sync_qty: 'Оновлювати залишок на маркетплейсах',
  sync_price: 'Оновлювати ціну на маркетплейсах',
} as const satisfies Record<keyof PricingRules, string>
export const ruleText = (_: string, value: unknown) =>
  [...PRICE_MODES, ...ROUNDINGS].find(([key]) => key === value)?.[1]

const exampleLine = (rules: PricingRules) =>
  rules.price_mode === 'rrp'
    ? 'Ціна = рекомендована роздрібна ціна постачальника (РРЦ).'
    : `Приклад: постачальник 1 000 ₴ → у вас ${formatUah(markedUpPrice(1000, rules), { digits: 'exact' })}`

interface Props<Rules> {
  rules: Rules
  onChange: (rules: Rules) => void
}
export function PricingRulesFields<Rules extends PricingRules>({ rules, onChange }: Props<Rules>) {
  const rule = <Name extends keyof PricingRules>(name: Name) => ({
    value: rules[name] as PricingRules[Name],
    onChange: (value: PricingRules[Name]) => onChange({ ...rules, [name]: value }),
  })
  return (
    <>
      <SegField label={RULE_NAMES.price_mode} options={PRICE_MODES} {...rule('price_mode')} />
      {rules.price_mode === 'markup' && (
        <FieldRow>
          <RuleNumber label={RULE_NAMES.markup_pct} {...rule('markup_pct')} />
          <RuleNumber label={RULE_NAMES.markup_fixed} {...rule('markup_fixed')} />
        </FieldRow>
      )}
      <SegField label={RULE_NAMES.round_to} options={ROUNDINGS} {...rule('round_to')}>
        <span className="kx-hint">{exampleLine(rules)}</span>
      </SegField>
      <FieldRow>
        <RuleNumber label={RULE_NAMES.min_price} placeholder="—" {...rule('min_price')} />
        <RuleNumber label={RULE_NAMES.available_qty} {...rule('available_qty')} />
      </FieldRow>
      <RuleNumber
        label={RULE_NAMES.qty_reserve}
        hint="Віднімаємо від залишку постачальника, щоб не продати те, що він уже продав іншим."
        {...rule('qty_reserve')}
      />
      <SwitchRow label={RULE_NAMES.sync_qty} {...rule('sync_qty')} />
      <SwitchRow label={RULE_NAMES.sync_price} {...rule('sync_price')} />
    </>
  )
}

interface RuleNumberProps {
  label: string
  placeholder?: string
  hint?: string
  value: number | null
  onChange: (value: number | null) => void
}
/** Keeps its own text: "12," is a number already, but must stay as it is typed. */
function RuleNumber({ value, onChange, ...field }: RuleNumberProps) {
  const [text, setText] = useState(decimalComma(value ?? ''))
  function handleChange(typed: string) {
    setText(typed)
    onChange(parseAmount(typed))
  }
  return <AmountField {...field} value={text} onChange={handleChange} />
}

interface SwitchRowProps {
  label: string
  value: boolean
  onChange: (isOn: boolean) => void
}
export const SwitchRow = ({ label, value, onChange }: SwitchRowProps) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the switch inside is its control
  <label className="feed-switch">
    <LGToggle on={value} onChange={onChange} />
    {label}
  </label>
)
