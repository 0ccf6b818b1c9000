import { readFileSync, statSync } from 'node:fs'
import { mediaId } from '../ai_cards/media'
import { shapeAt } from '../ai_cards/playedProducts'
import type { Store } from '../core/facts'
import { bytesOf, storedFile } from '../core/files'
import { GOODS, isPictureOf } from '../demo/goods'
import { drawPicture } from '../demo/pictures'
import type { CreativeFacts } from './creativeFacts'
import { drawAdPicture } from './pictures'

/** The types that Meta takes, with their endings. */
export const CREATIVE_TYPES: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/webp': 'webp',
  'video/mp4': 'mp4',
  'video/quicktime': 'mov',
  'video/webm': 'webm',
}

const publicFile = (url: string) => new URL(`../../public${url}`, import.meta.url)

/** One of the films that stand in for generated ones. */
export function clip(key: string) {
  const url = `/ad-clips/${key}.mp4`
  return { url, thumb_url: `/ad-clips/${key}.jpg`, size_bytes: statSync(publicFile(url)).size }
}

/** Only what lies here: a photo at a foreign address is never fetched. */
function photoBytes(store: Store, address: string): Buffer | null {
  const drawn = GOODS.find(({ sku }) => isPictureOf(sku, address)) ?? shapeAt(address)
  if (drawn) return Buffer.from(drawPicture(drawn.shape, drawn.hue).replace('<svg', '<svg width="920" height="920"'))
  const stored = storedFile(store, mediaId(address))
  return stored && stored.type in CREATIVE_TYPES ? bytesOf(stored) : null
}

/** `read` may be called once the request is over. */
export function creativeFile(store: Store, { recipe, url }: CreativeFacts, scale = 1) {
  if (recipe) {
    const photo = photoBytes(store, recipe.image)
    return { extension: 'jpg', read: () => drawAdPicture(recipe, photo, scale) }
  }
  const stored = storedFile(store, url)
  if (stored) return { extension: CREATIVE_TYPES[stored.type], read: async () => bytesOf(stored) }
  return { extension: 'mp4', read: async () => readFileSync(publicFile(url)) }
}
