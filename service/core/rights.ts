import type { MemberSection, Right } from '@/core/access'
import { SECTION_LABELS } from '@/core/roles'
import { WORK } from '@/core/whoseWork'

const SECTIONS = Object.fromEntries(
  Object.entries(SECTION_LABELS).map(([key, label]) => [key, `відкривати розділ «${label}»`]),
) as Record<MemberSection, string>

/** How a missing right is told: the text completes "Немає права: …". */
export const RIGHTS: Record<Right, string> = {
  ...SECTIONS,
  ...WORK,
  owner: 'робити те, що може лише власник акаунта',
  operator: 'робити те, що може лише оператор',
}
