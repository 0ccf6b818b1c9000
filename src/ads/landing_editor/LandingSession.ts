import { isUnanswered } from '@/core/api/failures'
import { makeHearers } from '@/core/hearers'
import type { AdModerationRecord, ModerationIssue } from '../adProject'
import { adsErrorText, refusalOf } from '../adsRequests'
import {
  DEFAULT_TEMPLATE,
  type LandingCheck,
  type LandingConfig,
  type LandingState,
  type SavedDraft,
} from '../landingConfig'
import { generateDraft, publishDraft, putDraft, readDraft, readLanding } from './landingData'
import { fieldsOf, isSameDraft, overLatestLanding } from './landingMerge'
import { reorderLandingPhotos } from './landingPhotos'
import { noteWritten, type Written } from './writtenValues'

export type UpdateConfig = (change: (config: LandingConfig) => LandingConfig) => void

export interface SessionState {
  meta?: Pick<LandingState, 'product' | 'settings' | 'published_at'>
  config?: LandingConfig
  saveState: 'saved' | 'dirty' | 'saving' | 'error'
  busy?: 'init' | 'generate' | 'publish'
  isUnpublished: boolean
  moderation?: AdModerationRecord | null
  issues: ModerationIssue[]
  error?: string
  warning?: string
  loadError?: string
  /** Another one after every save, so that the frame loads anew. */
  previewAddress?: string
}

const SAVE_DELAY = 800
const RETRY_DELAY = 5_000
const NO_AI = 'ШІ недоступний — підставлено тексти з опису товару. Відредагуйте їх або спробуйте пізніше.'
const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** One landing while it is being edited: its draft, and the saves that follow the edits one at a time. */
export class LandingSession {
  #state: SessionState = { saveState: 'saved', isUnpublished: false, issues: [] }
  #version = 0
  #savedVersion = 0
  #timer: ReturnType<typeof setTimeout> | undefined
  #saving: Promise<boolean> | undefined
  #opening: Promise<void> | undefined
  #previewUrl: string | undefined
  /** The draft as it was last read: what differs in the editor is the user's own work. */
  #known: LandingConfig | null = null
  /** The draft that was sent, until it is read again: what differs from it in the editor has been done since. */
  #sent: LandingConfig | undefined
  readonly #written: Written = new Map()
  readonly #watchers = makeHearers()
  readonly #project: number

  constructor(project: number) {
    this.#project = project
  }

  getState = () => this.#state
  watch = (tell: () => void) => {
    const stop = this.#watchers.listen(tell)
    return () => {
      stop()
      clearTimeout(this.#timer)
    }
  }
  set = (change: Partial<SessionState>) => {
    this.#state = { ...this.#state, ...change }
    this.#watchers.tell()
  }
  get isSaved() {
    return this.#version === this.#savedVersion
  }

  open = () => {
    this.#opening ??= this.#load().finally(() => {
      this.#opening = undefined
    })
  }

  async #load() {
    this.set({ loadError: undefined })
    try {
      const landing = await readLanding(this.#project)
      const { draft_config: draft, config: published, draft_saved } = landing
      this.#takeCheck(landing)
      this.#known = draft
      this.set({ meta: landing, config: draft ?? undefined, isUnpublished: !published || !isSame(published, draft) })
      if (draft?.sections?.length && (draft_saved || published)) return this.showPreview(landing.preview_url)
      await this.#generate('init', draft?.template || DEFAULT_TEMPLATE)
      if (!this.#state.config) this.set({ loadError: this.#state.error })
    } catch (problem) {
      this.set({ loadError: adsErrorText(problem) })
    }
  }

  showPreview(url = this.#previewUrl) {
    this.#previewUrl = url
    if (url) this.set({ previewAddress: `${url}${url.includes('?') ? '&' : '?'}_r=${Date.now()}` })
  }

  #takeCheck({ moderation, moderation_warnings }: LandingCheck) {
    if (moderation !== undefined) this.set({ moderation })
    if (Array.isArray(moderation_warnings)) this.set({ issues: moderation_warnings })
  }

  update: UpdateConfig = (change) => {
    const { config } = this.#state
    const changed = config && change(config)
    if (changed === config) return
    this.#version++
    this.set({ config: changed, saveState: 'dirty', isUnpublished: true })
    this.#saveSoon()
  }

  #saveSoon(delay = SAVE_DELAY) {
    clearTimeout(this.#timer)
    // An upload may end after the editor was left: its draft must not replace that of a later visit.
    if (this.#watchers.isAnyone()) this.#timer = setTimeout(() => this.#saveOnce(), delay)
  }

  async #saveOnce(): Promise<boolean> {
    clearTimeout(this.#timer)
    while (this.#saving) await this.#saving
    if (this.isSaved) return true
    this.#saving = this.#send().finally(() => {
      this.#saving = undefined
    })
    return this.#saving
  }

  /** Takes what others have saved into the editor, around the user's own work. */
  async #takeIn(now: LandingConfig | null): Promise<void> {
    const typed = this.#sent ?? this.#state.config
    const isMerged = this.#known && typed && now && (await this.#layOver(this.#known, typed, now, this.#written))
    this.#known = now
    this.#sent = undefined
    // While a question was open, somebody may have saved again.
    if (isMerged) await this.#takeIn(await readDraft(this.#project))
  }
  async #layOver(known: LandingConfig, typed: LandingConfig, now: LandingConfig, written?: Written): Promise<boolean> {
    const config = await overLatestLanding({ known, typed, now }, written)
    const latest = this.#state.config
    // He may have gone on since, and an upload may have ended.
    if (latest && latest !== typed) return (await this.#layOver(typed, latest, config)) || config !== typed
    this.set({ config })
    return config !== typed
  }

  async #put(): Promise<SavedDraft> {
    const { config } = this.#state
    if (!config) return {}
    noteWritten(this.#written, fieldsOf(config), this.#known ? fieldsOf(this.#known) : {})
    this.#sent = config
    const saved = await putDraft(this.#project, config)
    await this.#takeIn(await readDraft(this.#project).catch(() => config))
    return saved
  }

  async #send(): Promise<boolean> {
    this.set({ saveState: 'saving' })
    try {
      await this.#takeIn(await readDraft(this.#project))
      const version = this.#version
      let saved = await this.#put()
      // A colleague's save that had begun before this one has replaced it.
      if (version === this.#version && !isSameDraft(this.#state.config, this.#known)) saved = await this.#put()
      this.#savedVersion = version
      this.#takeCheck(saved)
      this.set({ error: undefined, saveState: this.isSaved ? 'saved' : 'dirty' })
      this.showPreview(saved.preview_url)
      if (!this.isSaved) this.#saveSoon()
      return true
    } catch (problem) {
      this.set({ error: adsErrorText(problem), saveState: 'error' })
      // Nothing is wrong with the text itself: it is saved once the server is there again.
      if (isUnanswered(problem)) this.#saveSoon(RETRY_DELAY)
      return false
    }
  }

  /** True only when the server holds everything, also what was typed during the save. */
  async saveDraft(): Promise<boolean> {
    while (!this.isSaved) if (!(await this.#saveOnce())) return false
    return true
  }

  /** Answers whether there is a new draft. */
  generateLanding = async (template?: string) => !this.#state.busy && this.#generate('generate', template)

  async #generate(busy: 'init' | 'generate', template: string | undefined): Promise<boolean> {
    this.set({ busy })
    try {
      if (!(await this.saveDraft())) return false
      // The photos outlive the new texts: those that a colleague has added, too.
      if (busy === 'generate') await this.#takeIn(await readDraft(this.#project))
      this.set({ error: undefined, warning: undefined })
      const made = await generateDraft(this.#project, template)
      const photos = this.#state.config?.photos ?? []
      this.#savedVersion = ++this.#version
      this.#takeCheck(made)
      this.#known = made.draft_config
      const warning = made.ai?.used_ai ? undefined : NO_AI
      this.set({ config: made.draft_config, saveState: 'saved', isUnpublished: true, warning })
      if (photos.length && !isSame(photos, made.draft_config.photos)) {
        this.update((config) => reorderLandingPhotos(config, photos))
        // Nothing else saves them once the editor was left.
        if (!this.#watchers.isAnyone()) await this.saveDraft()
      } else this.showPreview(made.preview_url)
      return true
    } catch (problem) {
      this.set({ error: adsErrorText(problem) })
      return false
    } finally {
      this.set({ busy: undefined })
    }
  }

  async publishLanding(): Promise<{ address?: string; hasIssues?: boolean }> {
    if (this.#state.busy) return {}
    this.set({ busy: 'publish' })
    try {
      if (!(await this.saveDraft())) return {}
      const version = this.#version
      this.set({ error: undefined })
      const { published_at, public_url, moderation } = await publishDraft(this.#project)
      const { meta } = this.#state
      this.#takeCheck({ moderation })
      this.set({ meta: meta && { ...meta, published_at }, isUnpublished: version !== this.#version })
      return { address: public_url ?? undefined }
    } catch (problem) {
      const { moderation, issues } = refusalOf(problem)
      const hasIssues = Boolean(issues?.length)
      this.#takeCheck({ moderation, moderation_warnings: hasIssues ? issues : undefined })
      this.set({ error: adsErrorText(problem) })
      return { hasIssues }
    } finally {
      this.set({ busy: undefined })
    }
  }
}
