/*
 * Small pure helpers for the landing's block list and for the texts about it: moving and adding
 * blocks, and telling how grave an issue is and where it belongs. The lists passed in are left
 * untouched, and a changed copy is returned.
 */
import { formatUah } from '@/core/format'
import type { ModerationIssue } from '../adProject'
import type { LandingSection, LandingState, LandingTemplateSchema } from '../landingConfig'

export const sectionName = (type: string, schema?: LandingTemplateSchema) => schema?.section_types[type]?.name ?? type

export function moveItem<T>(items: readonly T[], from: number, to: number): T[] {
  // `to` counts in the list after the item is taken out: moving 0 to 2 in a, b, c leaves b, c and
  // then gives b, c, a.
  return items.toSpliced(from, 1).toSpliced(to, 0, ...items.slice(from, from + 1))
}

/** The order form stays the page's last word. */
export function withSection(sections: readonly LandingSection[], added: LandingSection): LandingSection[] {
  // -1 means the end of the list, both for an added order form and for a page that has none.
  const lastForm = added.type === 'order_form' ? -1 : sections.findLastIndex(({ type }) => type === 'order_form')
  return sections.toSpliced(lastForm < 0 ? sections.length : lastForm, 0, added)
}

export function issueFlag(issues: readonly ModerationIssue[]) {
  if (issues.length === 0) return undefined
  // One blocking issue outweighs any number of warnings.
  return issues.some(({ severity }) => severity === 'block') ? 'block' : 'warn'
}

export function issuePlace(
  { section_id, section_type }: ModerationIssue,
  sections: readonly LandingSection[] = [],
  schema?: LandingTemplateSchema,
) {
  if (!section_id) return section_type === 'brand' ? 'Стиль' : undefined
  // The block's present type comes first; the issue's own type serves when the block is no longer
  // in the list.
  const type = sections.find(({ id }) => id === section_id)?.type ?? section_type
  return type && sectionName(type, schema)
}

export function heroHint({ price, old_price }: LandingState['product']): string {
  // An old price equal to or below the present one counts as none.
  const before =
    old_price && old_price > (price ?? 0)
      ? `Стара ціна ${formatUah(old_price, { digits: 'exact' })} — реальна, з маркетплейсу, тому показується закресленою.`
      : 'Реальної старої ціни немає — закреслена ціна не показується.'
  return `Ціна береться з товару: ${formatUah(price ?? 0, { digits: 'exact' })}. ${before} Таймери, «залишилось N шт» і вигадані знижки не додаємо — це заборонено правилами реклами.`
}
