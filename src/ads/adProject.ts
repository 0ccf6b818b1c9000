export const MODERATION_VERDICTS = {
  allowed: { label: 'Дозволено', tone: 'ok' },
  restricted: { label: 'Обмежено', tone: 'lim' },
  prohibited: { label: 'Заборонено', tone: 'no' },
} as const
type ModerationVerdict = keyof typeof MODERATION_VERDICTS

/** Whether a product may be advertised under Meta's rules. */
export interface AdModerationRecord {
  verdict: ModerationVerdict
  category?: string
  reason?: string
  reasons?: string[]
  /** What the texts of a restricted category must keep to. */
  text_rules?: string
}

/** A phrase that Meta would object to. */
export interface ModerationIssue {
  phrase?: string
  reason: string
  /** "items.2.text" in a landing's block, "primary.0" in a campaign's texts. */
  field?: string
  severity: 'block' | 'warn'
  section_id?: string
  section_type?: string
}

/** One product with its landing page. */
export interface AdProjectRecord {
  id: number
  /** The name is empty once the product is deleted. */
  product: { name: string; sku: string; price: number | null; image: string }
  orders: number
  landing: {
    slug: string
    template: string
    preview_url: string
    published_at: string | null
    disabled_by_admin: boolean
  } | null
  moderation?: AdModerationRecord
}

/** An empty field hides its line on the landings. */
export interface AdSettingsRecord {
  meta_pixel_id: string
  landing_phone: string
  ship_cutoff: string
  warranty_text: string
}
export const EMPTY_AD_SETTINGS: AdSettingsRecord = {
  meta_pixel_id: '',
  landing_phone: '',
  ship_cutoff: '',
  warranty_text: '',
}
export const WARRANTY_LIMIT = 160
export const SHIP_CUTOFF_OPTIONS = ['', '12:00', '13:00', '14:00', '15:00', '16:00', '17:00', '18:00']

/** Of the goods that can be advertised. */
export const MOST_CANDIDATES = 60
/** A product that a project can be made of. */
export interface AdCandidateRecord {
  marketplace: string
  id: number
  name: string
  sku: string
  qty?: number | null
  price: number
  image: string
  moderation?: AdModerationRecord
}

export const moderationReason = ({ reason, reasons }: AdModerationRecord) => reason || reasons?.[0] || ''
export const projectName = ({ id, product }: AdProjectRecord) => product.name || product.sku || `Товар #${id}`

export function landingStatus({ landing, moderation }: AdProjectRecord) {
  if (landing?.disabled_by_admin || moderation?.verdict === 'prohibited')
    return { key: 'off', label: 'Вимкнено', tone: 'lim' } as const
  if (landing?.published_at) return { key: 'pub', label: 'Опубліковано', tone: 'ok' } as const
  return { key: 'draft', label: 'Чернетка', tone: undefined } as const
}
