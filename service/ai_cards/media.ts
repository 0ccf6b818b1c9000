/*
 * Stores pictures sent as data URLs under a public media address, and gives back the bytes of a
 * picture that was sent or stored. Both ways judge the type by the bytes, not by the label.
 */
import type { Store } from '../core/facts'
import { bytesOf, saveFile, storedFile } from '../core/files'
import { typeOfBytes } from '../core/fileTypes'
import { refuse } from '../core/route'

const ADDRESS = '/api/media/'
const LARGEST_MB = 16
/** The client knows an AI picture by its ending. */
const ENDINGS: Record<string, string> = { 'image/png': 'png', 'image/jpeg': 'jpg', 'image/webp': 'webp' }

/**
 * Undoes the address that `storePhoto` builds: `/api/media/12.png` becomes `12`.
 */
export const mediaId = (name: string) => name.replace(ADDRESS, '').replace(/\.\w+$/, '')

function pictureIn(dataUrl: string) {
  // Anything but a base64 data URL becomes an empty buffer and so no picture.
  const bytes = Buffer.from(
    /^data:[^,]*;base64,/.test(dataUrl) ? dataUrl.slice(dataUrl.indexOf(',') + 1) : '',
    'base64',
  )
  const ending = bytes.length > 0 && ENDINGS[typeOfBytes(bytes)]
  return ending ? { bytes, ending } : undefined
}

export function storePhoto(store: Store, dataUrl: string, at: string): string {
  const { bytes, ending } = pictureIn(dataUrl) ?? refuse(415, 'Фото має бути у форматі PNG, JPEG або WebP')
  const rules = { accept: ['image'], maxMb: LARGEST_MB, readers: 'public' } as const
  return `${ADDRESS}${saveFile(store, { name: `photo.${ending}`, bytes }, rules, at).id}.${ending}`
}

/** A photo's bytes, where they came with the request or are this account's. No address is fetched. */
export function heldPhoto(store: Store, source: string): Buffer | undefined {
  // A web address finds no stored file and no data, so the result is undefined.
  const file = source.startsWith(ADDRESS) ? storedFile(store, mediaId(source)) : undefined
  return file && ENDINGS[file.type] ? bytesOf(file) : pictureIn(source)?.bytes
}
