/*
 * Keeps the links between blocks and photos right. Blocks point at photos by place in one list, so
 * a change of that list must rewrite the places inside the content. One recursive walk,
 * `remapped`, serves two ends: `reorderLandingPhotos` gives it a map from old places to new ones,
 * and the usage functions give it a callback that just notes the places it meets.
 */
import {
  asContent,
  galleryPhotos,
  HERO_PHOTOS,
  isContent,
  type LandingConfig,
  type LandingSection,
  type LandingTemplateSchema,
} from '../landingConfig'
import { sectionName } from './landingBlocks'

/**
 * `undefined` means that the photo is gone and the reference must go too.
 */
type PlaceMap = (place: number) => number | undefined

/**
 * Only whole numbers under `image` and numbers in an `images` list are taken for places. Other
 * numbers, such as a `count`, and pictures given as a string pass through unchanged.
 */
function remapped(value: unknown, map: PlaceMap): unknown {
  if (Array.isArray(value)) return value.map((item) => remapped(item, map))
  if (!isContent(value)) return value
  const moved = (place: unknown) => (typeof place === 'number' ? map(place) : place)
  const entries = Object.entries(value).map(([key, part]) => {
    if (key === 'image' && Number.isInteger(part)) return [key, moved(part)]
    if (key === 'images' && Array.isArray(part)) return [key, part.map(moved).filter((place) => place !== undefined)]
    return [key, remapped(part, map)]
  })
  // An `image` whose photo is gone loses its key here, and the item around it stays.
  return Object.fromEntries(entries.filter(([, part]) => part !== undefined))
}

const remapSectionPhotos = (sections: readonly LandingSection[], map: PlaceMap): LandingSection[] =>
  sections.map((section) => ({ ...section, content: asContent(remapped(section.content, map)) }))

/** Every change of the photo list goes through here, so that a block keeps showing the same picture. */
export function reorderLandingPhotos(config: LandingConfig, photos: string[]): LandingConfig {
  // Going from a, b, c to a, c makes the map a→0, c→1. A block with image 2 showed c, so it gets
  // 1; images 2, 1, 0 become 1, 0, as b has no place.
  const places = new Map<string | undefined, number>(photos.map((address, place) => [address, place]))
  // A place beyond the old list has no address, finds nothing in the map and is dropped as well.
  const sections = remapSectionPhotos(config.sections ?? [], (place) => places.get(config.photos?.[place]))
  return { ...config, photos, sections }
}

/** The names of the visible blocks that show a photo, by its place. */
function photoUsageMap({ sections = [], photos = [] }: LandingConfig, schema?: LandingTemplateSchema) {
  // A set for each place, so two blocks with the same name are told once.
  const usage = new Map<unknown, Set<string>>()
  for (const section of sections.filter(({ enabled }) => enabled)) {
    const note = (place: unknown) => {
      usage.set(place, (usage.get(place) ?? new Set<string>()).add(sectionName(section.type, schema)))
      return undefined
    }
    // Called just for its visits to `note`; the rewritten content is thrown away.
    remapped(section.content, note)
    // A gallery can show photos that its content doesn't list, so its places are asked for
    // separately.
    if (section.type === 'gallery') galleryPhotos(section, photos.length).forEach(note)
  }
  return usage
}

/** For each photo, where it is shown; empty for one that is not. */
export function photoUsageTexts(config: LandingConfig, schema?: LandingTemplateSchema): string[] {
  const usage = photoUsageMap(config, schema)
  const hasHero = config.sections?.some(({ type, enabled }) => enabled && type === 'hero')
  return (config.photos ?? []).map((_address, place) => {
    const onTop = hasHero && place < HERO_PHOTOS ? [place === 0 ? 'головне фото' : 'галерея вгорі'] : []
    return [...onTop, ...(usage.get(place) ?? [])].join(', ')
  })
}
