export type FileKind = 'image' | 'video' | 'audio' | 'pdf' | 'other'

/** How the files of each type begin, read as Latin-1. The first that fits counts. */
const SIGNATURES: readonly (readonly [type: string, start: RegExp])[] = [
  ['image/png', /^\x89PNG\r\n/],
  ['image/jpeg', /^\xff\xd8\xff/],
  ['image/gif', /^GIF8[79]a/],
  ['image/webp', /^RIFF.{4}WEBP/s],
  ['image/avif', /^.{4}ftypavif/s],
  ['image/heic', /^.{4}ftyp(hei[cx]|mif1)/s],
  ['audio/mp4', /^.{4}ftypM4A/s],
  ['video/quicktime', /^.{4}ftypqt/s],
  ['video/mp4', /^.{4}ftyp/s],
  ['video/webm', /^.E\xdf\xa3/s],
  ['audio/mpeg', /^(ID3|\xff[\xe2\xe3\xf2\xf3\xfa\xfb])/],
  ['audio/ogg', /^OggS/],
  ['audio/wav', /^RIFF.{4}WAVE/s],
  ['application/pdf', /^%PDF-/],
]

/** By the bytes alone: a name and a declared type are the sender's word. Markup (SVG, HTML) is never recognised. */
export function typeOfBytes(bytes: Uint8Array): string {
  const start = String.fromCharCode(...bytes.subarray(0, 16))
  return SIGNATURES.find(([, signature]) => signature.test(start))?.[0] ?? 'application/octet-stream'
}

export function kindOfType(type: string): FileKind {
  if (type === 'application/pdf') return 'pdf'
  return (['image', 'video', 'audio'] as const).find((kind) => type.startsWith(`${kind}/`)) ?? 'other'
}
