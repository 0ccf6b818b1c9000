/*
 * Changes the photo list of a card: puts an uploaded file first, appends pictures found on the web
 * and moves photos about. An upload goes from file to data URL to a downscaled JPEG before it
 * reaches the list. Both slow actions read the list again after waiting, so photos that arrived
 * meanwhile are kept. A move rewrites the list, the selection and the reference in one call,
 * because the last two are numbers that point into the list.
 */
import type { Builder, HeldCard } from '../builder/Builder'
import { searchImages } from '../builder/builderData'
import { referencePhoto } from '../builder/builderState'
import type { BuilderPhoto } from '../productCard'

/**
 * In bytes. A file of exactly this size still passes, as the check is for larger ones.
 */
const LARGEST_FILE = 12 * 1024 * 1024

/** A picture that cannot be read comes back as it is. */
export async function downscaleToJpeg(picture: string, longestSide: number, quality: number): Promise<string> {
  const image = new Image()
  // Load and error both resolve, so a broken picture becomes a false flag and not an exception.
  // The handlers are set before `src` so that neither event can be missed.
  const isLoaded = await new Promise((done) => {
    image.onload = () => done(true)
    image.onerror = () => done(false)
    image.src = picture
  })
  // Capped at 1, so a small picture is never enlarged. With a longest side of 2048, 4000×3000 gets
  // 0.512 and becomes 2048×1536.
  const scale = Math.min(1, longestSide / Math.max(image.width, image.height))
  const canvas = document.createElement('canvas')
  const pen = canvas.getContext('2d')
  // A JPEG that already fits is returned untouched, which spares it a second lossy encoding. A PNG
  // that fits is still converted.
  if (!isLoaded || !pen || (scale === 1 && picture.startsWith('data:image/jpeg'))) return picture
  canvas.width = Math.round(image.width * scale)
  canvas.height = Math.round(image.height * scale)
  // JPEG has no transparency, and clear areas would turn black without a white ground. The fill
  // must follow the resizing, which wipes the canvas and resets the pen.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.drawImage(image, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/jpeg', quality)
}

/**
 * A failed read resolves to null, so the caller needs a plain check and no try block.
 */
const readAsDataUrl = (file: File) =>
  new Promise<string | null>((done) => {
    const reader = new FileReader()
    reader.onload = () => done(String(reader.result))
    reader.onerror = () => done(null)
    reader.readAsDataURL(file)
  })

/**
 * The card is held before the first wait, and every outcome is written through it. Each failed
 * check leaves its message in `error` and stops; a file that passes the first two clears an older
 * message.
 */
export async function addPhotoFile(builder: Builder, file: File) {
  const card = builder.hold()
  if (!file.type.startsWith('image/')) return card.set({ error: 'Файл не схожий на зображення' })
  if (file.size > LARGEST_FILE) return card.set({ error: 'Файл більше 12MB' })
  card.set({ error: '' })
  const picture = await readAsDataUrl(file)
  if (!picture) return card.set({ error: 'Не вдалося прочитати файл' })
  const source = await downscaleToJpeg(picture, 2048, 0.9)
  // Read only now, after the slow steps: a list taken at the start would drop photos added in
  // between.
  const { images, generated } = builder.state
  const photo: BuilderPhoto = { source, kind: 'original', uploaded: true, idx: images.length, isUnsaved: true }
  // A rewrite is offered only if a text has already been generated.
  card.set({ images: [photo, ...images], isRewriteOffered: generated !== null })
}

export function findWebImages(builder: Builder) {
  const { generated, scraped } = builder.state
  const { specs = {}, title_variants: titles = [] } = generated ?? {}
  const english = generated?.image_search_query_en?.trim()
  // The first non-empty value wins: English query, model from the specs, first title, scraped
  // title. `||` is used so that an empty string also gives way to the next.
  const model_name = english || specs.Модель || specs.Model || titles[0] || scraped?.title
  // The missing name is thrown inside the search, so it reaches builder.call and not the click
  // handler.
  const search = async (card: HeldCard) => {
    if (!model_name) throw new Error('Спочатку завантажте товар за посиланням або згенеруйте опис')
    const brand = specs.Бренд || specs.Brand || ''
    // Titles go along as hints only when there is no English query, and then two at most.
    const { images = [] } = await searchImages({ model_name, brand, title_hints: english ? [] : titles.slice(0, 2) })
    const found = images.map((source): BuilderPhoto => ({ source, kind: 'web', isUnsaved: true }))
    card.set({ images: [...builder.state.images, ...found] })
  }
  void builder.call('web', search, 'Не вдалося знайти фото. Спробуйте ще раз.')
}

/** The selection and the reference follow their pictures. */
export function movePhoto(builder: Builder, from: number, to: number, makesMain = false) {
  const { images: before, selected, refImageIdx } = builder.state
  // Places outside the list are ignored. Moving a photo onto itself does nothing unless it becomes
  // the main one: the first photo may still need its tick.
  if (!before[from] || !before[to] || (from === to && !makesMain)) return
  // `order` lists old places in their new sequence. Moving 3 to 1 among four photos gives [0, 3,
  // 1, 2], so a selection of [1, 2] becomes [2, 3].
  const order = [...before.keys()].filter((place) => place !== from)
  order.splice(to, 0, from)
  const images = order.flatMap((place) => before[place] ?? [])
  // The reference is found as an object before the move and looked up again after it. Its index
  // counts only photos that aren't generated, so it can differ from the place in the full list.
  const reference = referencePhoto(builder.state)
  builder.set({
    images,
    selected: order.flatMap((old, place) => (selected.includes(old) || (makesMain && old === from) ? [place] : [])),
    refImageIdx: reference ? images.filter(({ kind }) => kind !== 'generated').indexOf(reference) : refImageIdx,
  })
}
