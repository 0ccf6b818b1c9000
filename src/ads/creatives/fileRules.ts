/*
 * Tells before an upload whether a file's kind and size will do, and words sizes for the seller in
 * units of 1024.
 */
import { adsFormatNumber } from '../adsFormat'
import { PHOTO_LIMIT_MB, VIDEO_LIMIT_MB } from '../creative'

const MIB = 1024 * 1024
export const ACCEPTED_TYPES =
  'video/mp4,video/quicktime,video/webm,image/jpeg,image/png,image/webp,.mp4,.mov,.webm,.jpg,.jpeg,.png,.webp'

/**
 * Small files show at least 1: 200 bytes would be 0.2 of a kilobyte.
 */
export const formatFileSize = (bytes: number) =>
  bytes >= MIB ? `${adsFormatNumber(bytes / MIB, 1)} МБ` : `${adsFormatNumber(Math.max(1, bytes / 1024))} КБ`

/** Why a file is not worth sending; null when it is. */
export function fileProblem({ name, type, size }: Pick<File, 'name' | 'type' | 'size'>): string | null {
  // Type or extension is enough, since browsers leave the type empty for files they do not
  // recognise. A size exactly at the limit passes: 95 × 1024 × 1024 is 99,614,720 bytes.
  if (type.startsWith('video/') || /\.(mp4|mov|m4v|webm)$/i.test(name))
    return size > VIDEO_LIMIT_MB * MIB
      ? `Відео ${formatFileSize(size)} — більше 95 МБ. Стисніть або вкоротіть його`
      : null
  if (type.startsWith('image/') || /\.(jpe?g|png|webp)$/i.test(name))
    return size > PHOTO_LIMIT_MB * MIB ? `Фото ${formatFileSize(size)} — більше 8 МБ. Зменште розмір` : null
  return 'Лише відео MP4/MOV/WEBM або фото JPEG/PNG/WEBP'
}
