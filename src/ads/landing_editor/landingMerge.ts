import { isSameValue, mergedList } from '@/core/merged'
import { overLatest } from '@/ui_kit/ownChanges'
import { asList, isContent, type LandingConfig, type LandingSection } from '../landingConfig'

/** Each block is a field of its own, so that two people may write in two of them. */
function fieldsOf({ sections = [], ...config }: LandingConfig) {
  const blocks = Object.fromEntries(sections.map((section) => [`block:${section.id}`, section]))
  return { ...config, order: sections.map(({ id }) => id), ...blocks } as Record<string, unknown> & { order: string[] }
}
const NAMES = { template: 'Шаблон', theme: 'Стиль', brand: 'Назва бренду', photos: 'Фото', order: 'Порядок блоків' }

const textsIn = (value: unknown): string[] =>
  typeof value === 'string'
    ? [value]
    : isContent(value) || Array.isArray(value)
      ? Object.values(value).flatMap(textsIn)
      : []
const textsOf = (section: unknown) => textsIn((section as LandingSection | undefined)?.content)

/** The landing that may be saved: `opened` as it was last read here, `typed` as it stands in the editor. */
export async function overLatestLanding(opened: LandingConfig, typed: LandingConfig, now: LandingConfig) {
  if (isSameValue(opened, now)) return typed
  const [before, own, theirs] = [fieldsOf(opened), fieldsOf(typed), fieldsOf(now)]
  if (!isSameValue(before.order, own.order)) {
    // Blocks that somebody has added stay, beside the user's own order.
    own.order = isSameValue(before.order, theirs.order) ? own.order : mergedList(before.order, theirs.order, own.order)
    before.order = theirs.order
  }
  const blocks = [...(opened.sections ?? []), ...(typed.sections ?? [])].map(({ id, type, content }) => [
    `block:${id}`,
    `Блок «${content?.title || content?.headline || type}»`,
  ])
  const names = { ...Object.fromEntries(blocks), ...NAMES }
  /** Of a block, the texts that the other side has not. */
  function textOf(field: string, value: unknown) {
    if (field === 'photos') return `${asList(value).length} фото`
    if (!field.startsWith('block:') || !value) return undefined
    const others = textsOf(value === theirs[field] ? own[field] : theirs[field])
    return (
      textsOf(value)
        .filter((text) => !others.includes(text))
        .join(' · ') || 'Ті самі тексти, інший вигляд'
    )
  }
  const { whole } = await overLatest({ opened: before, typed: own, read: async () => theirs, names, textOf })
  const { order, ...fields } = whole
  const config = Object.fromEntries(Object.entries(fields).filter(([name]) => !name.startsWith('block:')))
  const sections = order.flatMap((id) => (fields[`block:${id}`] as LandingSection | undefined) ?? [])
  return { ...config, sections } as LandingConfig
}
