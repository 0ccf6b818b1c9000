import type { AdModerationRecord, AdSettingsRecord, ModerationIssue } from './adProject'

/** A block's texts. At any depth, `image` is a place in the landing's photos and `images` a list of such places. */
export type SectionContent = Record<string, unknown>

export interface LandingSection {
  id: string
  type: string
  variant: string
  enabled: boolean
  /** Null: the template's. */
  tone: string | null
  content?: SectionContent
}

/** Whatever is null or missing is the template's own choice. */
export interface LandingTheme {
  accent?: string | null
  font_pair?: string | null
  radius?: number | null
  button?: 'fill' | 'outline' | null
}

export interface LandingConfig {
  template: string
  theme?: LandingTheme
  brand?: string
  /** The first is the main one. */
  photos?: string[]
  sections?: LandingSection[]
}

export interface FieldSpec {
  type: 'text' | 'photo_index' | 'list' | 'object'
  /** Letters of a text, items of a list. */
  max?: number
  item?: FieldSpec
  fields?: Record<string, FieldSpec>
}

export interface SectionTypeSpec {
  name?: string
  variants: string[]
  repeatable: boolean
  fields: Record<string, FieldSpec>
}

export interface LandingTemplateSchema {
  section_types: Record<string, SectionTypeSpec>
  font_pairs?: { key: string; name: string }[]
  radii?: number[]
  tones?: string[]
  icons?: string[]
  max_photos?: number
  max_sections?: number
}

export interface LandingTemplate {
  key: string
  name: string
  description: string
  niches: string[]
  theme: { scheme: 'dark' | 'light'; accent?: string; radius?: number }
}

export interface LandingCheck {
  moderation?: AdModerationRecord | null
  moderation_warnings?: ModerationIssue[]
}

export type SavedDraft = LandingCheck & { preview_url?: string }
export type GeneratedDraft = SavedDraft & { draft_config: LandingConfig; ai?: { used_ai?: boolean } }
export type Publication = LandingCheck & { published_at: string; public_url: string }

export interface LandingState extends LandingCheck {
  product: { name: string; price: number | null; old_price: number | null }
  settings: AdSettingsRecord
  public_url: string | null
  published_at: string | null
  draft_config: LandingConfig | null
  /** What is published. */
  config: LandingConfig | null
  draft_saved: boolean
  preview_url: string
}

export const DEFAULT_TEMPLATE = 'clean'
export const DEFAULT_RADII = [0, 8, 20]
export const BRAND_LIMIT = 40
export const MOST_PHOTOS = 15
export const MOST_SECTIONS = 25
/** The first screen shows so many photos. */
export const HERO_PHOTOS = 10

export const isContent = (value: unknown): value is SectionContent =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
export const asContent = (value: unknown): SectionContent => (isContent(value) ? value : {})
export const asList = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

export function newSectionId(type: string): string {
  const digits = Math.floor(Math.random() * 0x1000000).toString(16)
  return `${type.slice(0, 12)}-${digits.padStart(6, '0')}`
}

/** A gallery without a choice of its own shows the second to the seventh photo. */
export function galleryPhotos({ content }: LandingSection, photoCount: number): unknown[] {
  const chosen = asList(content?.images)
  return chosen.length ? chosen : [1, 2, 3, 4, 5, 6].filter((place) => place < photoCount)
}
