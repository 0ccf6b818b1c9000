/*
 * Serves the steps of building a listing: reading a product page, writing the texts, finding
 * pictures, composing a card prompt and drawing the card. The steps share no stored state; the
 * caller carries each answer on to the next request. The card prompt is the link between the last
 * two: one route writes it as labelled lines, and the other reads its task, title and facts back
 * from those labels. The last two routes hand out stored photos and drawn shapes by name.
 */
import { CARD_ASPECTS, CARD_RESOLUTIONS, taskOfKey } from '@/ai_cards/cardTasks'
import { askAi } from '../core/ai'
import { file, SpecialAnswer } from '../core/answers'
import { field } from '../core/fields'
import { fileAnswer } from '../core/files'
import { playedAnswer, playsIn } from '../core/played'
import { refuse, route } from '../core/route'
import { drawPicture } from '../demo/pictures'
import { drawCard } from './cardPicture'
import { heldPhoto, mediaId, storePhoto } from './media'
import { playedPage, shapeAddress, shapeAt, shapeOf } from './playedProducts'
import { writeListing } from './playedWriter'

const right = 'listing'
/** An address, or the picture itself as a data URL: only that may be long. */
const PICTURE = field
  .filled(24_000_000)
  .refine((source) => source.length <= 2_000 || source.startsWith('data:image/'), 'Некоректна адреса фото')
/**
 * Pixels of the longer side. The card route fits whole units of the aspect into it, so a side can
 * come out a little shorter.
 */
const LONGER_SIDES = { '1K': 1024, '2K': 1536, '4K': 2048 }
const FOUND_HUES = [215, 150, 25, 340]
const FORMAT = { aspect_ratio: field.oneOf(CARD_ASPECTS), resolution: field.oneOf(CARD_RESOLUTIONS) }

/**
 * Reads back what the card-prompt route wrote. The 2 stands for the colon and the space, and a
 * line whose label was altered is left out without an error.
 */
const linesOf = (prompt: string, label: string) =>
  prompt.split('\n').flatMap((line) => (line.startsWith(`${label}: `) ? [line.slice(label.length + 2)] : []))

export default [
  route('POST /api/listing/scrape', { right, body: { url: field.filled(2_000) } }, ({ body: { url } }) => {
    // Both tests are needed: the pattern limits the scheme, and canParse keeps new URL() below
    // from throwing on a malformed address.
    if (!/^https?:\/\//i.test(url) || !URL.canParse(url)) refuse(400, 'Посилання має починатися з http:// або https://')
    if (playsIn('refused', url)) refuse(400, 'Сайт не віддає сторінку товару. Введіть опис і фото вручну')
    return playedAnswer(playedPage(new URL(url)), url)
  }),

  route(
    'POST /api/listing/generate',
    {
      right,
      body: {
        scraped: field.object({
          source_url: field.cut(2_000),
          title: field.cut(300),
          description: field.cut(15_000),
          specs: field.record(field.text(1_000), 200).default({}),
        }),
        photos: field.list(PICTURE, 2).default([]),
      },
    },
    ({ store, at, body: { scraped, photos } }) => {
      const request = { feature: 'ai_listing_text', prompt: `${scraped.title}\n${scraped.description}` }
      const listing = askAi(store, request, at, () => writeListing(scraped, photos.length))
      return playedAnswer(listing, scraped.source_url, scraped.title)
    },
  ),

  route(
    'POST /api/listing/find-images',
    {
      right,
      body: {
        model_name: field.filled(300),
        brand: field.cut(200),
        title_hints: field.list(field.text(300), 2).default([]),
      },
    },
    ({ store, at, body }) => {
      const prompt = [body.brand, body.model_name, ...body.title_hints].join(' ')
      // One shape, chosen by the words of the request, in four hues.
      const find = () => ({ images: FOUND_HUES.map((hue) => shapeAddress(shapeOf(prompt), hue)) })
      return playedAnswer(askAi(store, { feature: 'ai_listing_image', prompt }, at, find), prompt)
    },
  ),

  route(
    'POST /api/listing/card-prompt',
    {
      right,
      body: { characteristics: field.cut(30_000), card_type: field.filled(1_000), extra: field.cut(2_000), ...FORMAT },
    },
    ({ store, at, body }) => {
      const [title, ...lines] = body.characteristics.split('\n')
      // Keeps lines with a short name and a value: "Колір: синій" passes, while "Колір:" or a
      // sentence without a colon does not.
      const facts = lines.filter((line) => /^[^:]{2,40}: \S/.test(line)).slice(0, 10)
      const prompt = [
        `Task: ${body.card_type}`,
        `Product: ${title}`,
        ...facts.map((line) => `Fact: ${line}`),
        `Wishes: ${body.extra}`,
      ].join('\n')
      return askAi(store, { feature: 'card_prompt', prompt }, at, () => ({ prompt }))
    },
  ),

  route(
    'POST /api/listing/card',
    { right, maxMb: 50, body: { prompt: field.filled(50_000), reference_urls: field.list(PICTURE, 3), ...FORMAT } },
    ({ store, at, body: { prompt, reference_urls, aspect_ratio, resolution } }) => {
      const reference = reference_urls[0] ?? refuse(400, 'Додайте фото товару')
      const row = taskOfKey(linesOf(prompt, 'Task')[0])
      const [title = ''] = linesOf(prompt, 'Product')
      const [across = 1, down = 1] = aspect_ratio.split(':').map(Number)
      // Rounded down to a whole unit so that the proportions stay exact: 4:5 at 1K gives a unit of
      // 204 and a card of 816 × 1020.
      const unit = Math.floor(LONGER_SIDES[resolution] / Math.max(across, down))
      // The order is plain data, and the drawing waits for the answer below. A prompt without a
      // known task gets 'main', which has no scene of its own and so ends up on plain white. A
      // reference that is one of our drawn pictures brings its own shape and hue; for others the
      // shape comes from the title.
      const order = askAi(store, { feature: 'card_image', prompt, images: 1 }, at, () => ({
        scene: row?.task ?? row?.ex ?? 'main',
        width: across * unit,
        height: down * unit,
        title,
        benefits: linesOf(prompt, 'Fact'),
        ...(shapeAt(reference) ?? { shape: shapeOf(title), hue: 215 }),
      }))
      const photo = heldPhoto(store, reference)
      // Drawing and encoding are asynchronous, so they sit in the callback that gets the reply,
      // and the handler itself stays synchronous.
      const drawn = new SpecialAnswer(async (reply) => {
        const png = await (await drawCard({ ...order, photo })).encode('png')
        return reply.send({ image_b64: png.toString('base64'), provider: 'local' })
      })
      return playedAnswer(drawn, prompt)
    },
  ),

  route('POST /api/listing/drafts/photo', { right, body: { source: PICTURE } }, ({ store, body, at }) => ({
    url: storePhoto(store, body.source, at),
  })),

  route('GET /api/media/:name', { right: 'public' }, ({ params, common }) => {
    // A file with other readers gets the same 404 as a missing one.
    const stored = common.file.get(mediaId(params.name ?? ''))
    return stored?.readers === 'public' ? fileAnswer(stored) : refuse(404, 'Файл не знайдено')
  }),

  route('GET /api/listing/pictures/:name', { right: 'public' }, ({ params: { name = '' } }) => {
    // Nothing is stored for these pictures: the name alone holds the shape, hue and view to draw.
    const { shape, hue, view } = shapeAt(name) ?? refuse(404, 'Немає такої картинки')
    return file({ name, type: 'image/svg+xml', bytes: drawPicture(shape, hue, view), isInline: true })
  }),
]
