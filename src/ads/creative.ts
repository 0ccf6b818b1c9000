export interface CreativeRecord {
  id: number
  kind: 'video' | 'image'
  url: string
  thumb_url?: string
  title: string
  project_id: number | null
  /** The number that orders are counted by. */
  code_str: string
  size_bytes?: number
  in_campaign: boolean
  archived: boolean
}

/** An ad set may have lost its creative. */
export const creativeNumber = (creative: CreativeRecord | null | undefined) => `№${creative?.code_str || '—'}`

export const VIDEO_LIMIT_MB = 95
export const PHOTO_LIMIT_MB = 8
