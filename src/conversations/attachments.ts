/*
 * Holds what files each chat channel takes, and the wording for files and attachments. A file is
 * judged by its channel's entry in `CHAT_FILE_RULES`: `kindRefusal` looks at its type and
 * `sizeRefusal` at its size, and each returns a text to show, or null where it has no objection.
 * Two tables of English labels serve the interface when it is in English.
 */
import { IS_ENGLISH, pickLang } from '@/core/lang'

export interface ChatAttachmentRecord {
  /** The channel that delivered it. */
  source: string
  /** "image", "video", "audio", "story", "link"; anything else is a file. */
  kind: string
  /** Instagram's own word for it. */
  type?: string
  url?: string
  name?: string
  size?: number
  label?: string
}

const KB = 1024
const MB = 1024 * KB

/**
 * Nothing is said of a size that is unknown or 0. Small files are rounded up to 1 КБ, so 300 bytes
 * do not read as 0, and 1,536,000 bytes give 1.5 МБ. Exactly 1 MB still reads as 1024 КБ.
 */
export function formatFileSize(bytes: number | null | undefined): string {
  if (!bytes) return ''
  return bytes > MB ? `${(bytes / MB).toFixed(1)} МБ` : `${Math.max(1, Math.round(bytes / KB))} КБ`
}

export interface ChatFileRules {
  /** How a refusal calls the channel. */
  name: string
  /** For the file picker; empty: any file. */
  accept: string
  /**
   * Both limits are in bytes. This one holds for what `isPhoto` accepts, `fileLimit` for
   * everything else.
   */
  photoLimit: number
  fileLimit: number
  /** What is no photo must be a PDF. */
  isPdfOnly: boolean
  isPhotosOnly: boolean
  hint: string
}
const PHOTO_TYPES = ['image/jpeg', 'image/png', 'image/webp']
/**
 * Spread first in each entry, so the fields after it win. The hint is plain text and does not
 * follow the limits: an entry that changes a limit needs a hint of its own.
 */
const PHOTO_OR_PDF = {
  accept: [...PHOTO_TYPES, 'application/pdf'].join(','),
  photoLimit: 10 * MB,
  fileLimit: 10 * MB,
  isPdfOnly: true,
  isPhotosOnly: false,
  hint: pickLang('Фото JPEG/PNG або PDF до 10 МБ', 'JPEG/PNG photo or PDF up to 10 MB'),
}
/** A channel that is not here takes no files. */
export const CHAT_FILE_RULES: Record<string, ChatFileRules> = {
  instagram: {
    ...PHOTO_OR_PDF,
    name: 'Instagram',
    photoLimit: 8 * MB,
    fileLimit: 25 * MB,
    hint: pickLang('Фото JPEG/PNG до 8 МБ або PDF до 25 МБ', 'JPEG/PNG photo up to 8 MB or PDF up to 25 MB'),
  },
  prom: { ...PHOTO_OR_PDF, name: 'Prom' },
  olx: {
    ...PHOTO_OR_PDF,
    name: 'OLX',
    accept: PHOTO_TYPES.join(','),
    fileLimit: 0,
    isPhotosOnly: true,
    hint: pickLang('лише фото JPEG/PNG до 10 МБ', 'JPEG/PNG photo only, up to 10 MB'),
  },
  telegram: {
    ...PHOTO_OR_PDF,
    name: 'Telegram',
    accept: '',
    fileLimit: 50 * MB,
    isPdfOnly: false,
    hint: pickLang('Фото до 10 МБ або будь-який файл до 50 МБ', 'Photo up to 10 MB or any file up to 50 MB'),
  },
  viber_number: { ...PHOTO_OR_PDF, name: 'Viber' },
  whatsapp: { ...PHOTO_OR_PDF, name: 'WhatsApp' },
}
/**
 * Looks at `fileLimit` alone, which is enough as long as no photo limit is above the largest of
 * them, now Telegram's 50 MB.
 */
export const LARGEST_CHAT_FILE = Math.max(...Object.values(CHAT_FILE_RULES).map(({ fileLimit }) => fileLimit))

const NO_FILE_CHANNEL_NAMES: Record<string, string> = { rozetka: pickLang('Розетка', 'Rozetka'), viber: 'Viber' }
/**
 * A channel without an entry in the table is called by its key.
 */
export function noFilesText(channel: string): string {
  const name = NO_FILE_CHANNEL_NAMES[channel] ?? channel
  return pickLang(
    `${name} не дозволяє надсилати файли через свій API — надішліть посилання текстом`,
    `${name} API does not allow sending files`,
  )
}

interface NamedFile {
  name: string
  type: string
  size: number
}
/**
 * The name is tried as well because browsers often leave the type of such files empty:
 * "IMG_1.HEIC" without a type still counts.
 */
export const isHeic = ({ name, type }: NamedFile) => /^image\/hei[cf]$/i.test(type) || /\.hei[cf]$/i.test(name)
/**
 * HEIC counts as a photo and so falls under `photoLimit`. A GIF does not: channels that take only
 * photos or PDF refuse it, and Telegram takes it as a file.
 */
export const isPhoto = (file: NamedFile) => isHeic(file) || PHOTO_TYPES.includes(file.type)
const isPdf = ({ name, type }: NamedFile) => type === 'application/pdf' || /\.pdf$/i.test(name)

export const sizeLimit = (rules: ChatFileRules, file: NamedFile) => (isPhoto(file) ? rules.photoLimit : rules.fileLimit)

/** Why the channel takes no file of this kind. */
export function kindRefusal(rules: ChatFileRules, file: NamedFile): string | null {
  if (isPhoto(file)) return null
  // The text names OLX, the one channel with `isPhotosOnly`. A second such channel would need the
  // name from its rules.
  if (rules.isPhotosOnly) return pickLang('OLX приймає лише фото JPEG або PNG', 'OLX accepts only JPEG or PNG photos')
  if (!rules.isPdfOnly || isPdf(file)) return null
  return pickLang('Можна надіслати лише фото JPEG/PNG або PDF', 'Only JPEG/PNG photos or PDF can be sent')
}
/**
 * A file of exactly the limit passes. `kindRefusal` should be asked first: OLX has a `fileLimit`
 * of 0, so a PDF would be told here that it is larger than 0 MB.
 */
export function sizeRefusal(rules: ChatFileRules, file: NamedFile): string | null {
  const limit = sizeLimit(rules, file)
  if (file.size <= limit) return null
  const most = Math.round(limit / MB)
  return pickLang(`Файл більше ${most} МБ — ${rules.name} такого не приймає`, `File is larger than ${most} MB`)
}

/**
 * Looked up by `type`, and an unknown one becomes "Attachment". In Ukrainian the table is not
 * used: the attachment's own `label` is shown, which may be undefined.
 */
const ATTACHMENT_TYPE_LABELS_EN: Record<string, string> = {
  image: 'Photo',
  media: 'Media',
  video: 'Video',
  ig_reel: 'Reels',
  reel: 'Reels',
  audio: 'Voice message',
  file: 'File',
  share: 'Share',
  ig_post: 'Post',
  story_mention: 'Story mention',
  story: 'Story',
  ig_story: 'Story',
  story_reply: 'Story reply',
}
/** The caption of an Instagram attachment, in the interface's language. */
export const attachmentLabel = ({ type = '', label }: ChatAttachmentRecord) =>
  IS_ENGLISH ? (ATTACHMENT_TYPE_LABELS_EN[type] ?? 'Attachment') : label

/**
 * The whole text has to match: "[Фото]" is translated, "[Фото] і ще" stays as it is. The check for
 * "[" also keeps a message such as "constructor" from finding a property that every object
 * inherits.
 */
const ATTACHMENT_LABELS_EN: Record<string, string> = {
  '[Фото]': '[Photo]',
  '[Медіа]': '[Media]',
  '[Відео]': '[Video]',
  '[Голосове]': '[Voice message]',
  '[Файл]': '[File]',
  '[Поширення]': '[Share]',
  '[Допис]': '[Post]',
  '[Згадка у сторіс]': '[Story mention]',
  '[Сторіс]': '[Story]',
  '[Відповідь на сторіс]': '[Story reply]',
  '[Вкладення]': '[Attachment]',
}
/** For the preview of a message that is an attachment and nothing else. */
export const translateAttachmentLabel = (text: string): string =>
  (IS_ENGLISH && text.startsWith('[') && ATTACHMENT_LABELS_EN[text]) || text
