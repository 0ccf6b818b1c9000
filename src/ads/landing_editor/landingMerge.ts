import { isSameValue, mergedList } from '@/core/merged'
import { overLatest } from '@/ui_kit/ownChanges'
import type { LandingConfig, LandingSection } from '../landingConfig'

/** Each block is a field of its own, so that two people may write in two of them. */
function fieldsOf({ sections = [], ...config }: LandingConfig) {
  const blocks = Object.fromEntries(sections.map((section) => [`block:${section.id}`, section]))
  return { ...config, order: sections.map(({ id }) => id), ...blocks } as Record<string, unknown> & { order: string[] }
}
const NAMES = { template: 'Шаблон', theme: 'Стиль', brand: 'Назва бренду', photos: 'Фото', order: 'Порядок блоків' }

/** The landing that may be saved: `opened` as it was last read here, `typed` as it stands in the editor. */
export async function overLatestLanding(opened: LandingConfig, typed: LandingConfig, now: LandingConfig) {
  if (isSameValue(opened, now)) return typed
  const [before, own, theirs] = [fieldsOf(opened), fieldsOf(typed), fieldsOf(now)]
  if (!isSameValue(before.order, own.order)) {
    // Blocks that somebody has added stay, beside the user's own order.
    own.order = isSameValue(before.order, theirs.order) ? own.order : mergedList(before.order, theirs.order, own.order)
    before.order = theirs.order
  }
  const blocks = [...(opened.sections ?? []), ...(typed.sections ?? [])].map(({ id, type }) => [`block:${id}`, type])
  const names = { ...Object.fromEntries(blocks), ...NAMES }
  const { whole } = await overLatest({ opened: before, typed: own, read: async () => theirs, names })
  const { order, ...fields } = whole
  const config = Object.fromEntries(Object.entries(fields).filter(([name]) => !name.startsWith('block:')))
  const sections = order.flatMap((id) => (fields[`block:${id}`] as LandingSection | undefined) ?? [])
  return { ...config, sections } as LandingConfig
}
