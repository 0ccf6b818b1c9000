import { createContext, useContext, useSyncExternalStore } from 'react'
import { makeHearers } from '@/core/hearers'
import type { ShopCredentials, ShopRecord } from '@/core/shop'
import type { MarketKey } from '@/core/vocab/channels'
import { saveForm } from '@/ui_kit/saveForm'
import type { ShopFields } from '../shopsContract'
import { saveShopFields, shopPart } from '../shopsData'

export type CredentialField = keyof ShopCredentials
type DraftField = 'name' | CredentialField

/** The editor's own cards and what each of them sends. */
export const CARD_FIELDS = {
  prom: ['prom_api_token', 'prom_login', 'prom_password'],
  rozetka: ['rozetka_api_token', 'rozetka_login', 'rozetka_password'],
  epicentr: ['epicentr_api_token'],
  kasta: ['kasta_api_token'],
  rz_delivery: ['rz_delivery_api_token'],
  np: ['np_api_key'],
  ukrposhta: ['ukrposhta_bearer', 'ukrposhta_bearer_status', 'ukrposhta_counterparty'],
  mono_acquire: ['mono_acquire_token'],
} as const satisfies Record<MarketKey | (string & {}), readonly CredentialField[]>
export type OwnCard = keyof typeof CARD_FIELDS
export const OWN_CARDS = Object.keys(CARD_FIELDS) as OwnCard[]

const CREDENTIALS: readonly CredentialField[] = Object.values(CARD_FIELDS).flat()
const DRAFT_FIELDS: readonly DraftField[] = ['name', ...CREDENTIALS]
const isPassword = (field: DraftField) => field.endsWith('_password')

/** What the server gives back, and so a colleague may change: by the names that a question about it uses. */
const READABLE = { name: 'Назва ФОПа', prom_login: 'Email кабінету Prom', rozetka_login: 'Email кабінету Розетки' }
const isReadable = (field: DraftField): field is keyof typeof READABLE => field in READABLE
const storedText = (shop: ShopRecord | null, field: DraftField): string =>
  isReadable(field) ? (shop?.[field] ?? '') : ''

/** As it is sent: blanks around a pasted key are no part of it, those of a password are. Nothing typed is null. */
function sentText(field: DraftField, text: string): string | null {
  return (isPassword(field) ? text : text.trim()) || null
}

/**
 * What is typed in an open editor. It lies outside React's state, so that a key press re-renders the one field's card,
 * while the footer can still send everything.
 */
export class ShopDraft {
  readonly #texts = new Map<DraftField, string>()
  /** The texts that the server has. */
  readonly #saved = new Map<DraftField, string>()
  /** Cards with fields of their own tell it here. */
  readonly #unsavedCards = new Set<string>()
  readonly #hearers = makeHearers()
  /** The card, or the footer, whose write began last: the editor has one error text, and that is its place. */
  lastWriter = ''

  constructor(shop: ShopRecord | null) {
    for (const field of DRAFT_FIELDS) this.#texts.set(field, storedText(shop, field))
    this.#markSaved()
  }

  readonly subscribe = this.#hearers.listen

  text = (field: DraftField) => this.#texts.get(field) ?? ''
  set(field: DraftField, text: string) {
    this.#texts.set(field, text)
    this.#hearers.tell()
  }
  /** The one card that waits for a second press to be unlinked. */
  unlinking = ''
  askToUnlink(card: string) {
    this.unlinking = card
    this.#hearers.tell()
  }
  beginWrite(writer: string) {
    this.lastWriter = writer
    this.#hearers.tell()
  }

  /** What a card sends; every credential without a card. */
  fields(card?: OwnCard): ShopCredentials {
    const fields: readonly CredentialField[] = card ? CARD_FIELDS[card] : CREDENTIALS
    return Object.fromEntries(
      fields.map((field) => [field, sentText(field, this.text(field))]),
    ) as unknown as ShopCredentials
  }
  hasText = (card: OwnCard) => Object.values(this.fields(card)).some((text) => text !== null)

  /** Whether the footer's button asks to be pressed. */
  isChanged = (shop: ShopRecord | null) =>
    !shop ||
    this.text('name').trim() !== shop.name.trim() ||
    CREDENTIALS.some((field) => this.text(field).trim() !== '')

  /** An emptied field holds nothing that could be lost: sent as null it keeps what is stored. */
  #isUnsaved(field: DraftField): boolean {
    const text = sentText(field, this.text(field))
    return text !== null && text !== sentText(field, this.#saved.get(field) ?? '')
  }

  /** Text in cards that save it by themselves. */
  hasUnsavedCards = () => this.#unsavedCards.size > 0
  /** Text that closing the editor would lose. */
  hasUnsaved = () => this.hasUnsavedCards() || DRAFT_FIELDS.some((field) => this.#isUnsaved(field))
  noteUnsaved(card: string, isUnsaved: boolean) {
    if (isUnsaved) this.#unsavedCards.add(card)
    else this.#unsavedCards.delete(card)
  }

  /**
   * Sends these fields over what a colleague has changed meanwhile, and gives what was sent. An emptied one changes
   * nothing.
   */
  async save(shopId: number, fields: readonly DraftField[] = DRAFT_FIELDS): Promise<ShopFields> {
    const sent = this.snapshot()
    const textsOf = (read: (field: DraftField) => string | null) =>
      Object.fromEntries(fields.map((field) => [field, read(field) ?? '']))
    const opened = textsOf((field) => (isReadable(field) ? (this.#saved.get(field) ?? '') : ''))
    const typed = textsOf((field) => sentText(field, sent.get(field) ?? '') ?? opened[field] ?? '')
    const bodyOf = (texts: typeof typed): ShopFields =>
      Object.fromEntries(fields.map((field) => [field, texts[field] || null]))
    const record = shopPart('editor', shopId, (shop) => textsOf((field) => storedText(shop, field)))
    const { whole } = await saveForm(record, { opened, typed, names: READABLE }, (now) =>
      saveShopFields(shopId, bodyOf(now)),
    )
    for (const field of fields) {
      const text = (isReadable(field) ? whole[field] : sent.get(field)) ?? ''
      this.#saved.set(field, text)
      // What was typed since then is still unsaved.
      if (this.text(field) === sent.get(field)) this.#texts.set(field, text)
    }
    this.#hearers.tell()
    return bodyOf(whole)
  }

  #markSaved() {
    for (const [field, text] of this.#texts) this.#saved.set(field, text)
  }
  /** All texts as they were when a save of the whole shop began; what was typed since then is still unsaved. */
  snapshot = () => new Map(this.#texts)
  markSaved(sent: ReadonlyMap<DraftField, string>) {
    for (const [field, text] of sent) this.#saved.set(field, text)
  }
  /** The card's secrets have arrived: they leave the screen, unless they were typed anew meanwhile. */
  clearSaved(card: OwnCard, sent: ShopFields) {
    for (const field of CARD_FIELDS[card]) {
      if (isReadable(field)) this.#saved.set(field, sent[field] ?? this.#saved.get(field) ?? '')
      else if (sentText(field, this.text(field)) === sent[field]) this.#texts.set(field, '')
    }
    this.#hearers.tell()
  }
  clear(card: OwnCard) {
    for (const field of CARD_FIELDS[card]) {
      this.#texts.set(field, '')
      this.#saved.set(field, '')
    }
    this.#hearers.tell()
  }
}

export const DraftContext = createContext<ShopDraft | null>(null)
export function useShopDraft(): ShopDraft {
  const draft = useContext(DraftContext)
  if (!draft) throw new Error('This belongs into the shop editor')
  return draft
}

/** A text of the draft, and the function that changes it. */
export function useDraftText(field: DraftField): [string, (text: string) => void] {
  const draft = useShopDraft()
  const text = useSyncExternalStore(draft.subscribe, () => draft.text(field))
  return [text, (next) => draft.set(field, next)]
}

/** Re-renders only when the answer changes. */
export function useDraftFact<T extends string | boolean>(read: (draft: ShopDraft) => T): T {
  const draft = useShopDraft()
  return useSyncExternalStore(draft.subscribe, () => read(draft))
}
