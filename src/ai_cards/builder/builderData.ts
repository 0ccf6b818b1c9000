/*
 * Sends the card builder's requests to the server. Scraping, text writing and image search are
 * single calls whose failures pass through untouched. Drawing a picture takes two calls in a row,
 * because the prompt that the first returns is what the second draws from.
 */
import { errorText, isRefusal } from '@/core/api/failures'
import { sendJson } from '@/core/api/requests'
import '../ai_cardsContract'
import type { ScrapedProduct } from '../productCard'

export const scrapeProduct = (url: string) => sendJson('POST', '/api/listing/scrape', { url })

export const writeListing = (scraped: ScrapedProduct, photos: string[]) =>
  sendJson('POST', '/api/listing/generate', { scraped, photos })

export const searchImages = (search: { model_name: string; brand: string; title_hints: string[] }) =>
  sendJson('POST', '/api/listing/find-images', search)

async function answerOf<T>(step: string, asked: Promise<T>) {
  try {
    return await asked
  } catch (problem) {
    // A refusal that carries text is reported below with its status and the first 120 characters
    // of that text; other failures go through errorText.
    if (!isRefusal(problem) || !problem.text) throw new Error(errorText(problem, `${step} failed`))
    throw new Error(
      `${step}: сервер відповів не-JSON (${problem.status}). Імовірно таймаут Cloudflare — спробуй якість 1K замість 2K/4K. ${problem.text.slice(0, 120)}`,
    )
  }
}

interface CardRequest {
  characteristics: string
  references: string[]
  marketplace: string
  card_type: string
  aspect_ratio: string
  resolution: string
  extra: string | null
}

export async function drawCardImage({ references, ...wish }: CardRequest) {
  // This step gets only the first reference and the count of them; the drawing step gets the whole
  // list.
  const { prompt } = await answerOf(
    'Промт',
    sendJson('POST', '/api/listing/card-prompt', {
      ...wish,
      reference_url: references[0],
      ref_count: references.length,
      slot: 'extra',
    }),
  )
  const { image_b64, provider } = await answerOf(
    'Картка',
    sendJson('POST', '/api/listing/card', {
      prompt,
      reference_urls: references,
      aspect_ratio: wish.aspect_ratio,
      resolution: wish.resolution,
    }),
  )
  if (!image_b64) throw new Error('Картка: сервер не повернув фото — спробуйте ще раз')
  // The `data:` start matters later: storedPhotos in saveToDrafts picks out by it the pictures
  // still to be stored.
  return { picture: `data:image/png;base64,${image_b64}`, provider }
}
