/** What is known of a product before the AI writes about it. */
export interface ScrapedProduct {
  source_url: string
  source_site: string
  title: string
  description: string
  images: string[]
  price: number | null
  currency: string | null
  specs?: Record<string, string>
}

export interface GeneratedListing {
  title_variants: string[]
  description: string
  specs: Record<string, string>
  keywords: string[]
  warnings?: string[]
  image_search_query_en?: string
}

export interface BuilderPhoto {
  /** An address, or a data URL until the picture is stored. */
  source: string
  kind: 'original' | 'web' | 'generated'
  uploaded?: boolean
  idx?: number
  mode?: 'card' | 'template'
  provider?: string
  task?: string
  style?: string
  quality?: string
  /** No save has seen it yet, so a draft that lacks it is no reason to drop it. */
  isUnsaved?: boolean
}

export const MOST_DRAFT_PHOTOS = 10

export const isInMemory = ({ source }: BuilderPhoto) => source.startsWith('data:')

export const photoOfAddress = (source: string, idx: number): BuilderPhoto => ({
  source,
  idx,
  kind: /^[^?#]*\/api\/media\/[^?#]*\.png(?:[?#]|$)/.test(source) ? 'generated' : 'original',
})

export function insertCardPhoto(photos: BuilderPhoto[], photo: BuilderPhoto): BuilderPhoto[] {
  if (photos.some(({ source }) => source === photo.source)) return photos
  if (!photo.task || photo.task === 'main' || photo.task === 'model') return [photo, ...photos]
  if (photo.task === 'use') return [...photos, photo]
  return [...photos.slice(0, 1), photo, ...photos.slice(1)]
}

export const specLines = (specs: Record<string, string>, bullet = '') =>
  Object.entries(specs)
    .map(([name, value]) => `${bullet}${name}: ${value}`)
    .join('\n')
