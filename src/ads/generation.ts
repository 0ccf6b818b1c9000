/**
 * Sets out what the generators offer, what they are sent and what comes back. A job is ordered
 * with the fields that JobOrders gives for its kind, and is then followed as a CreativeJobRecord
 * in a CreativeJobList. A motion video can take a longer way: a MotionBrief leads to proposed
 * angles, and the brief and an angle may go into the order. BriefState holds that work in between,
 * inside the MotionOptions of the product.
 */
export const QUICK_STYLES = [
  { key: 'clean', label: 'Чистий', hint: 'світлий, товар на білому', swatch: ['#F3F2EE', '#141414', '#FFFFFF'] },
  { key: 'tovarka', label: 'Товарка', hint: 'яскравий, велика ціна', swatch: ['#FFE03A', '#111111', '#FFFFFF'] },
  { key: 'techno', label: 'Техно', hint: 'темний, характеристики', swatch: ['#0A0C10', '#C6F432', '#FFFFFF'] },
  { key: 'premium', label: 'Преміум', hint: 'чорний і кремовий', swatch: ['#0F0E0C', '#F1EADB', '#F1EADB'] },
] as const
export const QUICK_SIZES = [
  { key: '4x5', label: '4:5', hint: 'стрічка' },
  { key: '1x1', label: '1:1', hint: 'стрічка' },
  { key: '9x16', label: '9:16', hint: 'Reels, Stories' },
] as const

export interface Choice {
  key: string
  label: string
}
export interface StyleSample extends Choice {
  example: string
}

/**
 * Apart from mode everything may be absent, so whoever shows this has to allow for missing lists.
 */
export interface MotionResearch {
  mode: string
  sources?: { url?: string; title?: string; tier?: string }[]
  used?: { feature_uk: string; benefit_uk?: string; tier: string; ref?: string; url?: string }[]
  rejected?: { feature_uk: string; reason: string }[]
  avoid?: string[]
  questions?: string[]
}

/**
 * All fields are optional because CreativeJobRecord takes them over for every kind of job,
 * including those that are still waiting or make no video.
 */
export interface MotionResult {
  video_url?: string
  thumb_url?: string
  /** The editing service was down: a plain video without a voice was made. */
  fallback?: boolean
  voice_error?: string
  concept?: { id: string; big_idea?: string; hook_screen?: string; emotional_core?: string }
  concepts?: { id: string; big_idea: string; rejected?: boolean; scores?: { total?: number } }[]
  script?: { lines: string[] }
  brief?: MotionResearch
}

export interface CreativeJobRecord extends MotionResult {
  id: number
  /**
   * These names are not the keys of JobOrders, which has posters where this has poster, so the one
   * cannot be used to look up the other.
   */
  kind: 'motion' | 'poster' | 'video' | 'images'
  status: 'queued' | 'running' | 'done' | 'failed'
  status_label: string
  queue_pos: number
  progress: number
  project_id: number
  created_at: string
  error?: string
  template_label?: string
  voice_label?: string
  styles_label?: string
  sizes_label?: string
  count: number
  angle?: { title: string }
  /**
   * Ids alone; the creatives themselves are read from the library.
   */
  result_creative_ids: number[]
}
export interface CreativeJobList {
  items: CreativeJobRecord[]
  /**
   * While this is true, useCreativeJobs goes on asking for the list.
   */
  active: boolean
  day_used: number
  day_limit: number
  motion_day_used: number
  motion_day_limit: number
}

/**
 * Has an entry for each status of a job; a status added to the record needs one here too.
 */
export const JOB_STATUS_TONES = { queued: 'wait', running: 'wait', done: 'ok', failed: 'no' } as const
/**
 * Waiting in the queue counts as active, as does running.
 */
export const isJobActive = ({ status }: CreativeJobRecord) => status === 'queued' || status === 'running'

/**
 * Any of the four wishes may be left out.
 */
export type MotionWishes = Partial<Record<'show' | 'pain' | 'offer' | 'audience', string>>

/** What is asked of each generator, beside the product. */
export interface JobOrders {
  /**
   * The keys of this interface also end the addresses that startJob calls, so renaming one changes
   * the request.
   */
  generate: { styles: string[]; sizes: string[]; video: boolean }
  posters: { styles: string[]; sizes: string[] }
  /**
   * A voice is the one thing a motion order must have.
   */
  motion: {
    voice: string
    template?: string
    styles?: string[]
    wishes?: MotionWishes
    client_brief?: MotionBrief
    angle?: MotionAngle
  }
}

/**
 * The text fields are required, so one without an answer has to hold an empty string and cannot
 * simply be missing.
 */
export interface MotionBrief {
  buyer: string
  address: string
  situation: string
  pain: string
  benefit: string
  proof: string
  offer: string
  mood: string
  format: string
  must_say: string
  must_avoid: string
  brand_ok: boolean
  /** The fields that the AI has filled and the seller has not touched since. */
  ai_suggested: string[]
}
/**
 * Suggestions for the brief's fields of the same names. The address has no list of its own, as it
 * comes with a buyer.
 */
export interface MotionBriefOptions {
  buyer: { label: string; address: string }[]
  situation: string[]
  pain: string[]
  benefit: { text: string; proof?: string }[]
  proof: { text: string }[]
  offer: (Choice & { detail?: string; available: boolean; why?: string })[]
  mood: Choice[]
  format: (Choice & { available: boolean })[]
}
export interface MotionAngle {
  id: string
  kind: 'pain' | 'desire' | 'objection'
  kind_label: string
  title: string
  hook_screen: string
  beats: { t: string; text: string }[]
  template_label: string
}
/**
 * Serves both as the whole state and as a change to it. In keepWritten an absent field leaves the
 * known value alone, whereas null overwrites it.
 */
export interface BriefState {
  brief?: MotionBrief | null
  options?: MotionBriefOptions | null
  format_recommended?: { label: string; reason?: string } | null
  angles?: MotionAngle[]
  /**
   * Null after a new prefill or new angles, since an earlier choice would point into a list that
   * has been replaced.
   */
  angle_id?: string | null
}

export interface MotionOptions {
  templates: (Choice & { available: boolean })[]
  voices: (Choice & { gender: string })[]
  price?: number | null
  old_price?: number | null
  brief?: MotionResearch
  /**
   * The place where keepWritten puts the brief and its angles, and where a reopened form can find
   * them.
   */
  client_brief?: BriefState | null
}
