import { useEffect } from 'react'
import { errorText, isRefusal, isUnanswered, isUnclear } from '@/core/api/failures'
import { whileBusy } from '@/core/events'
import { readKept } from '@/core/kept'
import { asStored, isSameValue, merged } from '@/core/merged'
import { findUnconfirmedDraft, postDraft, readDraft, storeDraftPhoto } from '../draftsData'
import type { ListingDraftRecord } from '../listingDraft'
import { type BuilderPhoto, isInMemory, MOST_DRAFT_PHOTOS, specLines } from '../productCard'
import type { Builder, HeldCard } from './Builder'
import {
  type BuilderState,
  cardText,
  chosenTitle,
  draftText,
  hasNewPhotos,
  photoSignature,
  photosToSave,
  tablesKey,
  withDraftPhotos,
  withText,
} from './builderState'

const AUTO_SAVE_MS = 1_500

interface SaveKind {
  auto?: boolean
  photosOnly?: boolean
}

async function storedPhotos(builder: Builder, card: HeldCard, sources: string[]): Promise<string[]> {
  const addresses = new Map<string, string>()
  for (const source of new Set(sources.filter((one) => one.startsWith('data:')))) {
    const address = await storeDraftPhoto(source).catch((problem) => {
      throw new Error(errorText(problem, 'Не вдалося зберегти фото'))
    })
    addresses.set(source, address)
    const { images, referencePicks } = builder.state
    card.set({
      images: images.map((photo) => (photo.source === source ? { ...photo, source: address } : photo)),
      referencePicks: referencePicks.map((pick) => (pick === source ? address : pick)),
    })
  }
  return sources.map((source) => addresses.get(source) ?? source).filter(Boolean)
}

const TEXT_NAMES = { title: 'Назва', description: 'Опис', specs: 'Характеристики', keywords: 'Ключові слова' }
const shownSpecs = (field: string, value: unknown) =>
  field === 'specs' ? specLines(value as Record<string, string>) : undefined

/** The card's text as it may be saved: what a colleague has changed in the draft comes into it. */
async function overDraft(builder: Builder, card: HeldCard, state: BuilderState, draft: ListingDraftRecord) {
  const { savedText } = state
  if (!savedText || isSameValue(draftText(draft), savedText, asStored)) return state
  const { overKnown } = await import('@/ui_kit/saveForm')
  const typed = cardText(state)
  const form = { opened: savedText, typed, names: TEXT_NAMES, textOf: shownSpecs }
  const whole = await overKnown(form, draftText(draft))
  if (!card.isCurrent()) return { ...state, ...withText(state, whole) }
  // Typing goes on while a save runs.
  const { value } = merged(typed, cardText(builder.state), whole)
  const text = withText(builder.state, value)
  builder.set(text)
  return { ...state, ...text }
}

/** The same for its photos. */
function photosOverDraft(builder: Builder, card: HeldCard, photos: string[], draft: ListingDraftRecord): string[] {
  const { savedPhotos, images: known } = builder.state
  const now = draft.photos.slice(0, MOST_DRAFT_PHOTOS)
  if (!card.isCurrent() || !savedPhotos || isSameValue(now, savedPhotos)) return photos
  const isNew = (source: string) => !savedPhotos.includes(source)
  const isHere = (source: string) => known.some((photo) => photo.source === source)
  const addresses = now.filter((source) => isNew(source) || isHere(source))
  const images = withDraftPhotos(known, addresses, ({ source }) => isNew(source))
  const chosen = photosToSave(builder.state)
  const isChosen = (photo: BuilderPhoto) => chosen.includes(photo.source) || !known.includes(photo)
  builder.set({ images, selected: images.flatMap((photo, place) => (isChosen(photo) ? [place] : [])) })
  // What was added since the save began may not be stored yet.
  return photosToSave(builder.state).filter((source) => photos.includes(source) || now.includes(source))
}

async function sendCard(card: HeldCard, state: BuilderState, photos: string[], photosOnly: boolean) {
  const { generated, draftId, unconfirmed } = state
  const record = {
    // The field may hold the next product's link by now.
    source_url: state.scraped?.source_url || state.url.trim() || null,
    title: chosenTitle(state),
    titles: generated?.title_variants,
    description: generated?.description,
    characteristics: generated?.specs,
    keywords: generated?.keywords,
    photos,
  }
  async function create() {
    const { source_url, title, description = '' } = record
    const wording = { source_url, title, description }
    // Known before the answer comes: the page may be reloaded meanwhile.
    card.set({ unconfirmed: wording })
    try {
      const answer = await postDraft({ ...record, id: null })
      // Saved without a number, it would be saved a second time with the next change.
      return { ...answer, id: answer.id ?? (await findUnconfirmedDraft(wording))?.id ?? null }
    } catch (problem) {
      card.set(isUnanswered(problem) || isUnclear(problem) ? { draftId: null } : { unconfirmed })
      throw problem
    }
  }

  const id = draftId ?? (unconfirmed && (await findUnconfirmedDraft(unconfirmed))?.id)
  if (!id) return create()
  const guard = photosOnly && { photos_only: true, base_photos: state.savedPhotos }
  try {
    return { ...(await postDraft({ ...record, id, ...guard })), id }
  } catch (problem) {
    const isDeleted = isRefusal(problem) && problem.status === 404
    if (!isDeleted) throw problem
    return create()
  }
}

/** The draft's own photos, where a save was refused because another window had changed them. */
function photosOfConflict(problem: unknown): string[] | undefined {
  if (!isRefusal(problem) || problem.status !== 409) return
  const photos: unknown = Object(Object(problem.body).detail).photos
  return Array.isArray(photos) ? photos.slice(0, MOST_DRAFT_PHOTOS).map(String) : undefined
}

/** Sends the card as it was when the save began, over what its draft holds by now. */
async function send(builder: Builder, card: HeldCard, { auto, photosOnly = false }: SaveKind) {
  let { state } = builder
  let photos = await storedPhotos(builder, card, photosToSave(state))
  const draft = !photosOnly && state.draftId !== null && (await readDraft(state.draftId))
  if (draft) {
    state = await overDraft(builder, card, state, draft)
    photos = photosOverDraft(builder, card, photos, draft)
  }
  // Nobody has asked to save the field's link: it may be the next product's.
  if (auto) state = { ...state, url: draft ? (draft.source_url ?? '') : state.cardUrl }
  const { id, warnings } = await sendCard(card, state, photos, photosOnly)
  return { id, warnings, state, photos, isTextSent: !photosOnly || id !== state.draftId }
}

/** Work goes on while a save runs: only what was sent counts as saved. */
function noteSaved(builder: Builder, card: HeldCard, sent: Awaited<ReturnType<typeof send>>, message: string) {
  const { id, warnings, state, photos, isTextSent } = sent
  const { generated, selectedTitle, images } = builder.state
  const isTextSame = generated === state.generated && selectedTitle === state.selectedTitle
  const isTextUnsaved = builder.state.isTextUnsaved && !(isTextSent && isTextSame)
  const seen = new Set([...photos, ...state.images.map(({ source }) => source)])
  card.set({
    draftId: id,
    unconfirmed: null,
    ...(isTextSent && { savedText: cardText(state) }),
    isTextUnsaved,
    savedPhotos: photos,
    refusedPhotos: null,
    images: images.map((photo) => (seen.has(photo.source) ? { ...photo, isUnsaved: undefined } : photo)),
    saveMessage: warnings?.join(' · ') || (isTextUnsaved ? '' : message),
  })
}

function noteFailure({ state }: Builder, card: HeldCard, problem: unknown) {
  const savedPhotos = photosOfConflict(problem)
  if (!savedPhotos) {
    const refusedPhotos = photoSignature(photosToSave(state))
    const saveMessage = errorText(problem, 'Не вдалося зберегти чернетку')
    return card.set({ refusedPhotos, hasSaveFailed: true, saveMessage })
  }
  const images = withDraftPhotos(state.images, savedPhotos, (photo) => photo.isUnsaved)
  const saveMessage = errorText(problem, 'Фото в чернетці змінились в іншому вікні — підтягнули актуальні')
  card.set({ savedPhotos, images, selected: [...images.keys()], saveMessage })
}

async function save(builder: Builder, card: HeldCard, kind: SaveKind) {
  if (!builder.state.generated || !card.isCurrent() || !builder.isSignedIn) return
  card.setBusy('save', true)
  card.set({ saveMessage: '', hasSaveFailed: false })
  try {
    const message = kind.auto ? 'Збережено в чернетки автоматично' : 'Збережено в чернетки'
    noteSaved(builder, card, await send(builder, card, kind), message)
  } catch (problem) {
    noteFailure(builder, card, problem)
  } finally {
    card.setBusy('save', false)
  }
}

export function saveToDrafts(builder: Builder, kind: SaveKind = {}): Promise<void> {
  const card = builder.hold()
  if (!builder.isDemo) builder.lastSave = whileBusy(builder.lastSave.then(() => save(builder, card, kind)))
  return builder.lastSave
}

/** The photos of a card without a draft wait for its first text. */
const isUnsaved = (state: BuilderState) => state.isTextUnsaved || (state.draftId !== null && hasNewPhotos(state))
const isAiAtWork = ({ busy }: BuilderState) => busy.gen || busy.card
/** Its draft may know less than the page does. */
export const isInWork = (state: BuilderState) => isUnsaved(state) || isAiAtWork(state)

const saveChanges = (builder: Builder) =>
  saveToDrafts(builder, { auto: true, photosOnly: !builder.state.isTextUnsaved })

/** Before the draft goes out: it must be the card that is on the screen. Fails with the text for the seller. */
export async function saveOpenCard(builder: Builder) {
  if (!isUnsaved(builder.state)) return
  await saveChanges(builder)
  if (builder.state.hasSaveFailed) throw new Error(builder.state.saveMessage)
}

/** Pictures that were made or brought in before there was a text: no draft has them. */
const hasLoosePictures = ({ draftId, images }: BuilderState) =>
  draftId === null && images.some(({ isUnsaved, kind }) => isUnsaved && kind !== 'web')

/** What was entered by hand stands in no draft until there is a text about it. */
const hasLooseEntry = ({ scraped, generated, busy }: BuilderState) =>
  scraped?.source_site === 'manual' && !generated && !busy.gen

/** Before another card takes its place: what was changed in this one goes to its draft. */
export async function mayLeaveCard(builder: Builder): Promise<boolean> {
  if (isAiAtWork(builder.state) && !confirm('ШІ ще працює над цією карткою, і його робота пропаде. Покинути її?'))
    return false
  const isUnsavedCard = () => !builder.isDemo && (isUnsaved(builder.state) || hasLoosePictures(builder.state))
  const { draftId } = builder.state
  // Saved now, a draft that somebody has deleted would come back, without its price and article.
  const isDeleted = async () => draftId !== null && !(await readDraft(draftId).catch(() => true))
  if (isUnsavedCard() && !(await isDeleted())) await saveChanges(builder)
  // Without a draft, what is typed for its tables has nowhere to wait.
  const isLosing = isUnsavedCard() || hasLooseEntry(builder.state) || readKept(tablesKey(null)) !== undefined
  return !isLosing || confirm('Зміни в цій картці не збережено. Продовжити без них?')
}

/** The draft may have been changed elsewhere since this card was last shown. */
export async function restoreBuilderState(builder: Builder) {
  const { draftId, images: known, savedPhotos, busy } = builder.state
  if (draftId === null || busy.save) return
  const draft = await readDraft(draftId).catch(() => null)
  const { state } = builder
  if (!draft || state.images !== known || state.savedPhotos !== savedPhotos || state.busy.save) return
  const now = draft.photos.slice(0, MOST_DRAFT_PHOTOS)
  // The page may hold more than a draft does, or have been left before its save began.
  if (isSameValue(now, savedPhotos)) return
  const images = withDraftPhotos(known, draft.photos, (photo) => photo.isUnsaved || isInMemory(photo))
  builder.set({ images, selected: [...images.keys()], savedPhotos: now })
}

/** Keeps the card's photos and its draft's the same while the page is shown. */
export function useDraftPhotos(builder: Builder, state: BuilderState) {
  useEffect(() => void restoreBuilderState(builder), [builder])

  const signature = photoSignature(photosToSave(state))
  const isChanged = hasNewPhotos(state) && signature !== state.refusedPhotos
  const waiting = isChanged && state.draftId !== null && state.generated && !state.busy.save ? signature : null
  useEffect(() => {
    if (waiting === null) return
    const timer = setTimeout(() => saveToDrafts(builder, { auto: true, photosOnly: true }), AUTO_SAVE_MS)
    return () => clearTimeout(timer)
  }, [builder, waiting])
}
