import { isSameValue, mergedList } from '@/core/merged'
import { overLatest } from '@/ui_kit/ownChanges'
import { haveSameTexts, textsOf } from '../adsFormat'
import { asContent, type LandingConfig, type LandingSection } from '../landingConfig'
import { reorderLandingPhotos } from './landingPhotos'

export interface LandingDrafts {
  /** The draft as it was last read: what differs from it in the editor is the user's own work. */
  known: LandingConfig
  /** What was sent since then. Only a later read tells whether it has arrived, and is still there. */
  sent?: LandingConfig
  typed: LandingConfig
  now: LandingConfig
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
export async function overLatestLanding({ known, sent = known, typed, now }: LandingDrafts) {
  if (isSameValue(known, now)) return { config: typed, isAsked: false }

  const drafts = [known, typed, now] as const
  const [before = [], own = [], theirs = []] = drafts.map(({ photos }) => photos ?? [])
  const kept = mergedList(before, own, theirs)
  const photos = inOrder(before, own, theirs).filter((one) => kept.includes(one))

  /** Each block is a field, so that two people may write in two of them; its pictures are places in the same list. */
  const everyPhoto = [...new Set([...before, ...own, ...theirs, ...(sent.photos ?? [])])]
  function fieldsOf(config: LandingConfig): Record<string, unknown> {
    const { sections = [], photos: _, ...rest } = reorderLandingPhotos(config, everyPhoto)
    return { ...rest, ...Object.fromEntries(sections.map((section) => [`block:${section.id}`, section])) }
  }
  const [opened, ours, latest] = [fieldsOf(known), fieldsOf(sent), fieldsOf(now)]
  // What was sent and is there is nobody else's work.
  for (const [name, value] of Object.entries(latest))
    if (!isSameValue(opened[name], ours[name]) && haveSameTexts(ours[name], value)) opened[name] = value
  const blocks = drafts.flatMap(({ sections = [] }) => sections)
  const { whole, isAsked } = await overLatest({
    opened,
    typed: fieldsOf(typed),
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
