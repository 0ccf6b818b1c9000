import { optionsOf } from '@/core/collections'
import { dotted } from '@/core/format'
import type { MarketKey } from '@/core/vocab/channels'
import type { FopRoutingRule } from '../order'

type Options<K extends string = string> = readonly (readonly [value: K | '', label: string])[]

/** What a rule can ask of an order. The first value of each fits every order. */
export const RULE_CONDITIONS = {
  marketplace: optionsOf({
    '': 'Будь-який майданчик',
    prom: 'Prom',
    rozetka: 'Розетка',
    epicentr: 'Епіцентр',
    kasta: 'Kasta',
    manual: 'Мій магазин',
  } satisfies Record<'' | MarketKey | 'manual', string>),
  delivery: optionsOf({
    '': 'Будь-яка доставка',
    nova_poshta: 'Нова Пошта',
    ukrposhta: 'Укрпошта',
    rozetka_delivery: 'Магазини Rozetka',
    other: 'Інша',
  } satisfies Record<FopRoutingRule['delivery'], string>),
  payment: [
    ['', 'Будь-яка оплата'],
    ['cod', 'Післяплата'],
    ['online', 'Онлайн-оплата'],
    ['invoice', 'На рахунок'],
  ],
} as const satisfies Record<string, Options>
export type RuleCondition = keyof typeof RULE_CONDITIONS

const labelOf = (options: Options, value: string) =>
  (options.find(([key]) => key === value) ?? options[0])?.[1] ?? value

/** The rule's conditions in words; empty when it fits every order. */
export function ruleText(rule: FopRoutingRule): string {
  const chosen = (['marketplace', 'delivery', 'payment'] as const).map(
    (name) => rule[name] && labelOf(RULE_CONDITIONS[name], rule[name]),
  )
  return dotted(...chosen, rule.category && `«${rule.category}»`)
}
export const shopName = (shopId: number, shops: readonly { id: number; name: string }[]): string =>
  shops.find(({ id }) => id === shopId)?.name ?? `ФОП #${shopId}`
