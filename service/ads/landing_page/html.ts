import { escapeHtml } from '@/core/format'

/** Text that is markup already. */
export class Markup {
  readonly text: string
  constructor(text: string) {
    this.text = text
  }
}

function written(part: unknown): string {
  if (part instanceof Markup) return part.text
  if (Array.isArray(part)) return part.map(written).join('')
  return typeof part === 'string' || typeof part === 'number' ? escapeHtml(part) : ''
}

/** A landing shares its origin with the seller's session: whatever is put into this template is escaped. */
export const html = (pieces: TemplateStringsArray, ...parts: unknown[]) =>
  new Markup(pieces.map((piece, place) => piece + written(parts[place])).join(''))

export const isColor = (text: string) => /^#[\da-f]{6}$/i.test(text)
export const isPhotoAddress = (text: string) => /^(https?:\/\/|\/(?![/\\])|data:image\/)/i.test(text)
