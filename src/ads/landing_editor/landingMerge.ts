import { asStored, isSameValue, mergedList } from '@/core/merged'
import { overKnown } from '@/ui_kit/saveForm'
import { textsOf, tidied } from '../adsFormat'
import { asContent, type LandingConfig, type LandingSection } from '../landingConfig'
import { reorderLandingPhotos } from './landingPhotos'
import { baseOf, type Written } from './writtenValues'

interface Drafts {
  /** The draft as it was last read. */
  known: LandingConfig
  typed: LandingConfig
  now: LandingConfig
}

export const isSameDraft = (one: LandingConfig | null | undefined, other: LandingConfig | null | undefined) =>
  isSameValue(one, other, (value) => asStored(typeof value === 'string' ? tidied(value) : value))

/** Each block is a field, so that two people may write in two of them. */
export const fieldsOf = ({ sections = [], photos: _, ...rest }: LandingConfig): Record<string, unknown> => ({
  ...rest,
  ...Object.fromEntries(sections.map((section) => [`block:${section.id}`, section])),
})

/** All that stands in either list, in the user's order if it is a new one; what only the other has keeps its neighbour. */
function inOrder(before: string[], own: string[], theirs: string[]) {
  const isMoved = !isSameValue(
    own.filter((one) => before.includes(one)),
    before.filter((one) => own.includes(one)),
  )
  const [first, other] = isMoved ? [own, theirs] : [theirs, own]
  const all = [...first]
  for (const [place, one] of other.entries())
    if (!all.includes(one)) all.splice(all.indexOf(other[place - 1] ?? '') + 1, 0, one)
  return all
}

const idsOf = ({ sections = [] }: LandingConfig) => sections.map(({ id }) => id)
const NAMES = { template: 'Шаблон', theme: 'Стиль', brand: 'Назва бренду' }

/**
 * The user's own work over the draft as it is now. A block or text is lost only if he chooses so. It is `typed` itself
 * where others have done nothing.
 */
export async function overLatestLanding({ known, typed, now }: Drafts, written: Written = new Map()) {
  if (isSameValue(known, now) || isSameDraft(typed, now)) return typed

  const drafts = [known, typed, now] as const
  const [before = [], own = [], theirs = []] = drafts.map(({ photos }) => photos ?? [])
  const kept = mergedList(before, own, theirs)
  const photos = inOrder(before, own, theirs).filter((one) => kept.includes(one))

  // Until they are merged, all blocks find their pictures by their places in one list.
  const everyPhoto = [...new Set([...before, ...own, ...theirs])]
  const inOneList = (draft: LandingConfig) => fieldsOf(reorderLandingPhotos(draft, everyPhoto))
  const latest = inOneList(now)
  const blocks = drafts.flatMap(({ sections = [] }) => sections)
  const form = {
    opened: asContent(baseOf(inOneList(known), latest, written)),
    typed: inOneList(typed),
    names: {
      ...NAMES,
      ...Object.fromEntries(
        blocks.map(({ id, type, content }) => [`block:${id}`, `Блок «${content?.title || content?.headline || type}»`]),
      ),
    },
    textOf(field: string, value: unknown, other: unknown) {
      if (!field.startsWith('block:')) return undefined
      if (!value) return 'Блок видалено'
      const news = textsOf(asContent(value).content).filter((text) => !textsOf(other).includes(text))
      return news.join(' · ') || 'Ті самі тексти, інший вигляд'
    },
  }
  const whole = await overKnown<Record<string, unknown>>(form, latest)
  const rest = Object.entries(whole).filter(([name]) => !name.startsWith('block:'))
  const order = inOrder(idsOf(known), idsOf(typed), idsOf(now))
  const sections = order.flatMap((id) => (whole[`block:${id}`] as LandingSection | undefined) ?? [])
  const config = { ...now, ...Object.fromEntries(rest), photos: everyPhoto, sections }
  return reorderLandingPhotos(config, photos)
}
