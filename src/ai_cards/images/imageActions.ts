/*
 * Turns what a builder's card holds into new pictures and puts them among its photos. Pictures
 * come either from a server call per card type, fed with the card's reference photos, or from a
 * typed table that is drawn in the browser. Both ways run inside builder.call and end in
 * addPicture, which tries to store the picture before it is inserted.
 */
import { toggled } from '@/core/collections'
import { whileBusy } from '@/core/events'
import type { Builder, HeldCard } from '../builder/Builder'
import { drawCardImage } from '../builder/builderData'
import { cardCharacteristicsText, cardReferencePhotos, MOST_REFERENCES } from '../builder/builderState'
import type { CardTask } from '../cardTasks'
import { storeDraftPhoto } from '../draftsData'
import { type BuilderPhoto, insertCardPhoto } from '../productCard'
import { tableRows } from './tableTexts'

/**
 * Starts from the references in effect, not from the raw picks. Past MOST_REFERENCES, entries fall
 * off the front of the list.
 */
export function toggleCardReference(builder: Builder, source: string) {
  builder.set({ referencePicks: toggled(cardReferencePhotos(builder.state), source).slice(-MOST_REFERENCES) })
}

/** A picture that could not be stored stays in the page as it is. */
async function addPicture(builder: Builder, card: HeldCard, picture: string, about: Partial<BuilderPhoto>) {
  const source = (builder.isSignedIn && (await storeDraftPhoto(picture).catch(() => null))) || picture
  // The images are read after the upload, so photos added during that wait are kept.
  card.set({ images: insertCardPhoto(builder.state.images, { source, kind: 'generated', isUnsaved: true, ...about }) })
}

/** One after another until the first failure, all from the references and wishes of the start. */
async function makePictures(builder: Builder, marketplace: string, rows: CardTask[], isSet: boolean) {
  const { state } = builder
  const references = cardReferencePhotos(state)
  const wish = {
    references,
    marketplace,
    characteristics: cardCharacteristicsText(state),
    aspect_ratio: isSet ? '1:1' : state.cardAspect,
    resolution: state.cardRes,
    extra: state.cardExtra.trim() || null,
  }
  const make = async (card: HeldCard) => {
    // Thrown inside the task, so it reaches the card the way a failed drawing does.
    if (references.length === 0) throw new Error('Спочатку завантажте фото товару або знайдіть з інтернету')
    for (const [place, { key, label, task }] of rows.entries()) {
      // Checked before each picture: leaving the card stops the rest of a set, while a request
      // already under way still finishes.
      if (!card.isCurrent() || !builder.isSignedIn) return
      // The second of three rows shows "2 з 3"; a single picture clears the progress text.
      card.set({ setProgress: isSet ? `Генерую ${place + 1} з ${rows.length}: ${label}` : '' })
      const { picture, provider } = await drawCardImage({ ...wish, card_type: key })
      await addPicture(builder, card, picture, { mode: 'card', provider, task, style: label })
    }
  }
  await whileBusy(builder.call('card', make))
}

export const requestCardImage = (builder: Builder, marketplace: string, row: CardTask) =>
  makePictures(builder, marketplace, [row], false)
export const runPhotoSet = (builder: Builder, marketplace: string, rows: CardTask[]) =>
  makePictures(builder, marketplace, rows, true)

export function makeTableImage(builder: Builder, { key, label, template }: CardTask, text: string) {
  return builder.call('table', async (card) => {
    const rows = tableRows(text)
    if (rows.length === 0) throw new Error('Заповніть таблицю')
    const { drawTableImage } = await import('./tableImage')
    await addPicture(builder, card, drawTableImage(label, rows), { mode: 'template', task: template, style: label })
    // Passes on the text that was drawn, so later typing can be told apart from it.
    if (card.isCurrent()) builder.endTable(key, text)
  })
}
