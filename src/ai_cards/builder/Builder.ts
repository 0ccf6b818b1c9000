import { getToken } from '@/core/api/browserSession'
import { errorText } from '@/core/api/failures'
import { makeHearers } from '@/core/hearers'
import { dropKept, readKept, writeKept } from '@/core/kept'
import { isSameValue } from '@/core/merged'
import { type SessionUser, storedUser } from '@/core/session'
import { keepText, readJson } from '@/core/storage'
import { addUnsaved, TAB } from '@/core/unsaved'
import { isInMemory } from '../productCard'
import { type BuilderState, firstState, storedPart, type TypedTables, tablesKey } from './builderState'

type Change = Partial<BuilderState>
/** The browser has little room. */
const MOST_EARLIER = 200

/**
 * One user's current card. It outlives the page, and so do the calls that work on it: a result that was paid for
 * arrives and is stored wherever the user has gone meanwhile.
 */
export class Builder {
  state: BuilderState
  readonly isDemo: boolean
  /** The last save: the next one waits for it, so a card never becomes two drafts. */
  lastSave: Promise<void> = Promise.resolve()
  readonly #userId: number
  readonly #key: `kordyx_ailisting_state__${number}`
  readonly #token = getToken()
  readonly #hearers = makeHearers()
  #written: string

  constructor({ id, is_demo }: SessionUser) {
    this.#userId = id
    this.#key = `kordyx_ailisting_state__${id}`
    this.isDemo = is_demo
    const stored = () => firstState(readJson(this.#key) ?? {})
    this.state = stored()
    this.#written = JSON.stringify(storedPart(this.state))
    // The browser keeps one card for all tabs: another one's may have taken the place of this text.
    const isTextKept = () => isSameValue(stored().generated, firstState(this.state).generated)
    addUnsaved({ place: TAB, isUnsaved: () => this.state.isTextUnsaved && !isTextKept() })
  }

  /**
   * False once somebody else has signed in: a request would then act for them. Whoever stays on the page when a session
   * ends signs in anew in another tab, and goes on here.
   */
  get isSignedIn() {
    const token = getToken()
    return token === this.#token || (token !== null && storedUser()?.id === this.#userId)
  }

  get knownPhotos() {
    const { images, earlierPhotos } = this.state
    return [...images, ...earlierPhotos.filter(({ source }) => !images.some((photo) => photo.source === source))]
  }

  readonly subscribe = this.#hearers.listen

  set(change: Change) {
    const { images } = change
    const isRecounted = images && images.length !== this.state.images.length
    const state = { ...this.state, ...(isRecounted && { selected: [...images.keys()] }), ...change }
    if (state.cardNumber === this.state.cardNumber) this.#moveTables(state.draftId)
    this.state = { ...state, isStorageFull: !this.#persist(state) }
    this.#hearers.tell()
  }

  /** The card's draft may be made only after its tables were typed. */
  #moveTables(draftId: number | null) {
    const before = tablesKey(this.state.draftId)
    const texts = readKept(before)
    if (draftId === this.state.draftId || !texts) return
    dropKept(before)
    writeKept(tablesKey(draftId), texts)
  }

  /**
   * From now on no way out asks about this text. What was typed since then is asked about, and what nobody has typed
   * goes on following the card's own text.
   */
  endTable(task: string, text: string) {
    const key = tablesKey(this.state.draftId)
    const typed = readKept<TypedTables>(key)
    if (typed?.[task] !== text) return
    this.set({ madeTables: { ...this.state.madeTables, [task]: text } })
    const others = { ...typed, [task]: undefined }
    writeKept(key, Object.values(others).some((one) => one !== undefined) ? others : undefined)
  }

  #persist(state: BuilderState): boolean {
    const text = JSON.stringify(storedPart(state))
    try {
      if (text !== this.#written) keepText(this.#key, text)
      this.#written = text
      return true
    } catch {
      return false
    }
  }

  /** The draft learns of it with the next save. */
  editText(change: Partial<Pick<BuilderState, 'generated' | 'selectedTitle'>>) {
    const isTextOwn = this.state.isTextOwn || change.generated !== undefined
    this.set({ ...change, isTextOwn, isTextUnsaved: true, hasSaveFailed: false, saveMessage: '' })
  }

  /** Leaves the current card for another; the settings of the pictures stay. */
  beginCard(card: Change) {
    dropKept(tablesKey(null))
    this.set({
      earlierPhotos: this.knownPhotos.filter((photo) => !isInMemory(photo)).slice(0, MOST_EARLIER),
      scraped: null,
      generated: null,
      images: [],
      refImageIdx: 0,
      draftId: null,
      selectedTitle: 0,
      isTextUnsaved: false,
      isTextOwn: false,
      savedText: null,
      selected: [...(card.images ?? []).keys()],
      referencePicks: [],
      savedPhotos: null,
      refusedPhotos: null,
      unconfirmed: null,
      error: '',
      saveMessage: '',
      hasSaveFailed: false,
      isRewriteOffered: false,
      setProgress: '',
      madeTables: {},
      busy: {},
      cardNumber: this.state.cardNumber + 1,
      cardUrl: card.url ?? this.state.url,
      ...card,
    })
  }

  /** A hold on the card as it is now: its `set` does nothing once another card has begun. */
  hold() {
    const { cardNumber } = this.state
    const isCurrent = () => cardNumber === this.state.cardNumber
    const set = (change: Change) => void (isCurrent() && this.set(change))
    const setBusy = (kind: keyof BuilderState['busy'], isBusy: boolean) =>
      set({ busy: { ...this.state.busy, [kind]: isBusy } })
    return { isCurrent, set, setBusy }
  }

  /** One call of a kind at a time; its failure goes to the page's error note. */
  async call(kind: keyof BuilderState['busy'], work: (card: HeldCard) => Promise<void>, otherwise?: string) {
    if (this.state.busy[kind]) return
    const card = this.hold()
    card.set({ error: '' })
    card.setBusy(kind, true)
    try {
      await work(card)
    } catch (problem) {
      card.set({ error: errorText(problem, otherwise) })
    } finally {
      card.setBusy(kind, false)
    }
  }
}
export type HeldCard = ReturnType<Builder['hold']>

export interface BuilderProps {
  builder: Builder
  state: BuilderState
}

const builders = new Map<number, Builder>()

export function builderOf(user: SessionUser): Builder {
  const known = builders.get(user.id)
  const builder = known?.isSignedIn ? known : new Builder(user)
  builders.set(user.id, builder)
  return builder
}
