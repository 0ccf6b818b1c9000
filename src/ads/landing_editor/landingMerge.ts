import { isSameValue, mergedList } from '@/core/merged'
import { overLatest } from '@/ui_kit/ownChanges'
import { textsOf, tidied } from '../adsFormat'
import { asContent, type LandingConfig, type LandingSection, type SectionContent } from '../landingConfig'
import { reorderLandingPhotos } from './landingPhotos'

interface Drafts {
  /** The draft as it was last read. */
  known: LandingConfig
  typed: LandingConfig
  now: LandingConfig
}

/** Each block is a field, so that two people may write in two of them. */
const fieldsOf = ({ sections = [], photos: _, ...rest }: LandingConfig): Record<string, unknown> => ({
  ...rest,
  ...Object.fromEntries(sections.map((section) => [`block:${section.id}`, section])),
})

/** The last value that the user has sent for each place in a draft, as "/block:hero/content/title". */
export type Written = Map<string, string>
const plain = (value: unknown) => tidied(String(value))

/** Numbers are left out: a photo's changes with the others. */
function valuesOf(part: unknown, place = ''): [place: string, value: string][] {
  if (typeof part === 'number') return []
  if (typeof part !== 'object' || part === null) return [[place, plain(part)]]
  return Object.entries(part).flatMap(([name, inner]) => valuesOf(inner, `${place}/${name}`))
}
export function noteWritten(written: Written, sent: LandingConfig, known: LandingConfig | null) {
  const before = new Map(known && valuesOf(fieldsOf(known)))
  for (const [place, value] of valuesOf(fieldsOf(sent))) if (before.get(place) !== value) written.set(place, value)
}

/**
 * What the user's work and that of others began from. What he has written is no news when it is there, whether or not
 * its answer has come. When it is there no longer, a save begun earlier may have undone it: he is asked.
 */
function baseOf(known: unknown, now: unknown, written: Written, place = ''): unknown {
  const [before, latest] = [known, now].map((value) => (typeof value === 'object' ? value : null)) as SectionContent[]
  if (!before && !latest) {
    const own = written.get(place)
    if (own === plain(now)) return now
    return own === plain(known) ? undefined : known
  }
  const parts = Object.keys({ ...before, ...latest })
    .map((name) => [name, baseOf(before?.[name], latest?.[name], written, `${place}/${name}`)] as const)
    .filter(([, part]) => part !== undefined)
  if (!before && parts.length === 0) return known
  return Array.isArray(latest ?? before) ? parts.map(([, part]) => part) : Object.fromEntries(parts)
}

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

/** The user's own work over the draft as it is now. A block or text is lost only if he chooses so. */
export async function overLatestLanding({ known, typed, now }: Drafts, written: Written) {
  if (isSameValue(known, now)) return { config: typed, isAsked: false }

  const drafts = [known, typed, now] as const
  const [before = [], own = [], theirs = []] = drafts.map(({ photos }) => photos ?? [])
  const kept = mergedList(before, own, theirs)
  const photos = inOrder(before, own, theirs).filter((one) => kept.includes(one))

  // Until they are merged, all blocks find their pictures by their places in one list.
  const everyPhoto = [...new Set([...before, ...own, ...theirs])]
  const inOneList = (draft: LandingConfig) => fieldsOf(reorderLandingPhotos(draft, everyPhoto))
  const latest = inOneList(now)
  const blocks = drafts.flatMap(({ sections = [] }) => sections)
  const { whole, isAsked } = await overLatest({
    opened: asContent(baseOf(inOneList(known), latest, written)),
    typed: inOneList(typed),
    read: async () => latest,
    names: {
      ...NAMES,
      ...Object.fromEntries(
        blocks.map(({ id, type, content }) => [`block:${id}`, `Блок «${content?.title || content?.headline || type}»`]),
      ),
    },
    textOf(field, value, other) {
      if (!field.startsWith('block:')) return undefined
      if (!value) return 'Блок видалено'
      const news = textsOf(asContent(value).content).filter((text) => !textsOf(other).includes(text))
      return news.join(' · ') || 'Ті самі тексти, інший вигляд'
    },
  })
  const rest = Object.entries(whole).filter(([name]) => !name.startsWith('block:'))
  const order = inOrder(idsOf(known), idsOf(typed), idsOf(now))
  const sections = order.flatMap((id) => (whole[`block:${id}`] as LandingSection | undefined) ?? [])
  const config = { ...Object.fromEntries(rest), photos: everyPhoto, sections } as unknown as LandingConfig
  return { config: reorderLandingPhotos(config, photos), isAsked }
}
