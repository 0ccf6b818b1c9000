import { CARD_ASPECTS, CARD_RESOLUTIONS, CARD_TASKS, taskOfKey } from '../cardTasks'
import type { UnconfirmedDraft } from '../draftsData'
import { type ListingDraftRecord, specsOf } from '../listingDraft'
import {
  type BuilderPhoto,
  type GeneratedListing,
  insertCardPhoto,
  isInMemory,
  MOST_DRAFT_PHOTOS,
  photoOfAddress,
  type ScrapedProduct,
  specLines,
} from '../productCard'

/** The current card, as the browser keeps it. */
export interface CardBuilderState {
  url: string
  scraped: ScrapedProduct | null
  generated: GeneratedListing | null
  images: BuilderPhoto[]
  /** Those of earlier cards: their drafts tell only the addresses, not what a picture was made for. */
  earlierPhotos: BuilderPhoto[]
  imageQuality: string
  imageStyle: string
  customPrompt: string
  useReference: boolean
  refImageIdx: number
  selectedTitle: number
  draftId: number | null
  cardExtra: string
  cardType: string
  cardAspect: string
  cardRes: string
  /** The text has changed since the draft was last saved. */
  isTextUnsaved: boolean
  /** Somebody has changed the text since it was written or opened here. */
  isTextOwn: boolean
  /** The draft's text as it was last read or saved here: what differs from it now is a colleague's. */
  savedText: CardText | null
  /** Set while it is not known whether the card's first save has made a draft. */
  unconfirmed: UnconfirmedDraft | null
}
interface CardText extends Pick<GeneratedListing, 'description' | 'specs' | 'keywords'> {
  title: string
}

export interface BuilderState extends CardBuilderState {
  /** Counts up with every other card: an answer for an earlier one is not applied. */
  cardNumber: number
  /** The link that the card is of; the field may hold the next product's. */
  cardUrl: string
  busy: Partial<Record<'scrape' | 'gen' | 'web' | 'card' | 'table' | 'save', boolean>>
  error: string
  saveMessage: string
  hasSaveFailed: boolean
  isStorageFull: boolean
  isRewriteOffered: boolean
  setProgress: string
  /** By task, the text of the last table that was made a picture: it stays in its field. */
  madeTables: Record<string, string>
  /** Positions in `images`. */
  selected: number[]
  referencePicks: string[]
  /** What the draft was last known to hold. */
  savedPhotos: string[] | null
  /** The choice of photos whose save failed: it is not tried again by itself. */
  refusedPhotos: string | null
}

/** By task, what is typed for a card's tables and is in no picture yet. */
export type TypedTables = Record<string, string | undefined>
/** Where these texts wait. Only the card on the screen can be without a draft. */
export const tablesKey = (draftId: number | null) => `card-tables:${draftId ?? 'new'}`

export const storedPart = (state: CardBuilderState): CardBuilderState => ({
  url: state.url,
  scraped: state.scraped,
  generated: state.generated,
  images: state.images.filter((photo) => !isInMemory(photo)),
  earlierPhotos: state.earlierPhotos,
  imageQuality: state.imageQuality,
  imageStyle: state.imageStyle,
  customPrompt: state.customPrompt,
  useReference: state.useReference,
  refImageIdx: state.refImageIdx,
  selectedTitle: state.selectedTitle,
  draftId: state.draftId,
  cardExtra: state.cardExtra,
  cardType: state.cardType,
  cardAspect: state.cardAspect,
  cardRes: state.cardRes,
  isTextUnsaved: state.isTextUnsaved,
  isTextOwn: state.isTextOwn,
  savedText: state.savedText,
  unconfirmed: state.unconfirmed,
})

/** What the server has left out of a text counts as empty. */
export const wholeListing = (listing: Partial<GeneratedListing>): GeneratedListing => ({
  ...listing,
  title_variants: listing.title_variants ?? [],
  description: listing.description ?? '',
  specs: listing.specs ?? {},
  keywords: listing.keywords ?? [],
  warnings: listing.warnings ?? [],
})

export function firstState(stored: Partial<CardBuilderState>): BuilderState {
  const images = Array.isArray(stored.images) ? stored.images.filter((photo) => typeof photo?.source === 'string') : []
  const isTypeGone = stored.cardType && !taskOfKey(stored.cardType)
  return {
    url: String(stored.url ?? ''),
    scraped: stored.scraped ?? null,
    generated: stored.generated ? wholeListing(stored.generated) : null,
    images,
    earlierPhotos: stored.earlierPhotos ?? [],
    imageQuality: stored.imageQuality ?? 'low',
    imageStyle: stored.imageStyle ?? 'white',
    customPrompt: stored.customPrompt ?? '',
    useReference: stored.useReference !== false,
    refImageIdx: stored.refImageIdx ?? 0,
    selectedTitle: stored.selectedTitle ?? 0,
    draftId: stored.draftId ?? null,
    cardExtra: stored.cardExtra ?? '',
    cardType: (taskOfKey(stored.cardType) ?? CARD_TASKS[0]).key,
    cardAspect: CARD_ASPECTS.find((aspect) => !isTypeGone && aspect === stored.cardAspect) ?? '1:1',
    cardRes: CARD_RESOLUTIONS.find((resolution) => resolution === stored.cardRes) ?? '2K',
    isTextUnsaved: stored.isTextUnsaved === true,
    isTextOwn: stored.isTextOwn === true,
    savedText: stored.savedText ?? null,
    unconfirmed: stored.unconfirmed ?? null,
    cardNumber: 0,
    cardUrl: String(stored.url ?? ''),
    busy: {},
    error: '',
    saveMessage: '',
    hasSaveFailed: false,
    isStorageFull: false,
    isRewriteOffered: false,
    setProgress: '',
    madeTables: {},
    selected: [...images.keys()],
    referencePicks: [],
    savedPhotos: sourcesOf(images.filter(({ isUnsaved }) => !isUnsaved)),
    refusedPhotos: null,
  }
}

export const draftText = (draft: ListingDraftRecord): CardText => ({
  title: draft.title ?? '',
  description: draft.description ?? '',
  specs: specsOf(draft),
  keywords: draft.keywords ?? [],
})

/** `known` are photos of the draft of which the page knows more. */
export function draftToBuilderState(draft: ListingDraftRecord, known: BuilderPhoto[] = []) {
  const { title, photos, price, currency } = draft
  const titles = draft.titles?.length ? draft.titles : [title ?? '']
  const [url, description, specs] = [draft.source_url ?? '', draft.description ?? '', specsOf(draft)]
  return {
    url,
    scraped: { source_url: url, source_site: 'Чернетка', title, description, images: photos, price, currency, specs },
    generated: { title_variants: titles, description, specs, keywords: draft.keywords ?? [] },
    selectedTitle: Math.max(0, titles.indexOf(title)),
    images: withDraftPhotos(known, photos, () => false),
    draftId: draft.id,
    // A draft doesn't tell who has written it.
    isTextOwn: true,
    savedText: draftText(draft),
  } satisfies Partial<CardBuilderState>
}

/** The draft's photos, each with what is known of it here, and those that it cannot have seen yet. */
export function withDraftPhotos(known: BuilderPhoto[], addresses: string[], isKept: (photo: BuilderPhoto) => unknown) {
  const photos = addresses.map(
    (address, place) => known.find(({ source }) => source === address) ?? photoOfAddress(address, place),
  )
  const kept = known.filter((photo) => isKept(photo) && !addresses.includes(photo.source))
  const found = kept.filter(({ kind }) => kind === 'web')
  return kept.filter(({ kind }) => kind !== 'web').reduce(insertCardPhoto, [...photos, ...found])
}

const sourcesOf = (photos: BuilderPhoto[]) => photos.slice(0, MOST_DRAFT_PHOTOS).map(({ source }) => source)

/** No selection counts as all. */
const chosenPhotos = ({ images, selected }: BuilderState) =>
  selected.length > 0 ? images.filter((_, place) => selected.includes(place)) : images
export const photosToSave = (state: BuilderState) => sourcesOf(chosenPhotos(state))
export const photoSignature = (sources: string[]) => sources.join('|')
export const hasNewPhotos = (state: BuilderState) =>
  photoSignature(photosToSave(state)) !== photoSignature(state.savedPhotos ?? [])

export const chosenTitle = ({ generated, selectedTitle }: CardBuilderState) =>
  generated?.title_variants[selectedTitle] ?? generated?.title_variants[0] ?? ''

export const cardText = (state: CardBuilderState): CardText => {
  const { description = '', specs = {}, keywords = [] } = state.generated ?? {}
  return { title: chosenTitle(state), description, specs, keywords }
}
/** The card with another text. A title that is none of its variants takes the place of the chosen one. */
export function withText({ generated, selectedTitle }: CardBuilderState, { title, ...text }: CardText) {
  if (!generated) return { generated, selectedTitle }
  const known = generated.title_variants.indexOf(title)
  if (known >= 0) return { generated: { ...generated, ...text }, selectedTitle: known }
  const title_variants = generated.title_variants.map((one, place) => (place === selectedTitle ? title : one))
  return { generated: { ...generated, ...text, title_variants }, selectedTitle }
}

export function cardCharacteristicsText(state: CardBuilderState): string {
  if (!state.generated) return ''
  return [chosenTitle(state), state.generated.description, specLines(state.generated.specs)]
    .filter(Boolean)
    .join('\n\n')
}

export const MOST_REFERENCES = 3

export function cardReferencePhotos(state: BuilderState): string[] {
  const picks = state.referencePicks.filter((pick) => state.images.some(({ source }) => source === pick))
  if (picks.length > 0) return picks
  const originals = state.images.filter(({ kind }) => kind === 'original')
  const first = originals[state.refImageIdx] ?? originals[0]
  if (!first) return []
  const others = chosenPhotos(state).filter((photo) => photo.kind === 'original' && photo !== first)
  return sourcesOf([first, ...others]).slice(0, MOST_REFERENCES)
}

export const referencePhoto = ({ images, refImageIdx }: BuilderState) =>
  images.filter(({ kind }) => kind !== 'generated')[refImageIdx]
