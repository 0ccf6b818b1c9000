import { createHash } from 'node:crypto'
import { createReadStream, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { hasRight, type Right } from '@/core/access'
import { contentDisposition, SpecialAnswer } from './answers'
import { accountOf, type Common, commonBeside, type Store } from './facts'
import { type FileKind, kindOfType, typeOfBytes } from './fileTypes'
import { refuse } from './refusal'
import { RIGHTS } from './rights'
import { route } from './route'
import { randomCode } from './secrets'

/** Whoever has the address; those who are signed in to the account; or those of them with a right. */
type Readers = 'public' | 'member' | Right

interface StoredFile {
  /** Nobody can guess it. */
  id: string
  url: string
  account: number
  readers: Readers
  name: string
  type: string
  kind: FileKind
  size: number
  /** Of the bytes: their name on the disk. */
  hash: string
  created_at: string
}
declare module './facts' {
  interface CommonFacts {
    file: StoredFile
  }
}

const ADDRESS = '/api/files/'
let folder: string | undefined

/**
 * Bytes are written at once and never changed, so a transaction only has to keep or drop their record. Those that
 * have lost it are cleared away here, at the start.
 */
export function openFiles(dataFolder: string, common: Common) {
  folder = path.join(dataFolder, 'files')
  mkdirSync(folder, { recursive: true })
  for (const name of readdirSync(folder)) if (!common.file.find('hash', name)) rmSync(pathOf(name))
}
function pathOf(hash: string) {
  if (!folder) throw new Error('openFiles comes first')
  return path.join(folder, hash)
}

interface NewFile {
  name: string
  bytes: Uint8Array
}
interface FileRules {
  accept: readonly (FileKind | 'any')[]
  maxMb: number
  readers: Readers
}

const KIND_NAMES = { image: 'зображення', video: 'відео', audio: 'аудіо', pdf: 'PDF', other: 'документ', any: 'файл' }

/** Keeps a file that somebody has sent, or refuses it. */
export function saveFile(store: Store, { name, bytes }: NewFile, rules: FileRules, at: string): StoredFile {
  const { accept, maxMb, readers } = rules
  if (bytes.length === 0) refuse(422, 'Файл порожній')
  if (bytes.length > maxMb * 1024 * 1024) refuse(413, `Файл завеликий: до ${maxMb} МБ`)
  const type = typeOfBytes(bytes)
  if (!accept.includes('any') && !accept.includes(kindOfType(type)))
    refuse(415, `Цей файл не підходить: тут має бути ${accept.map((kind) => KIND_NAMES[kind]).join(' або ')}`)
  return saveMadeFile(store, { name, type, bytes }, readers, at)
}

/** Keeps a file that the service has made itself, and whose type it knows. */
export function saveMadeFile(
  store: Store,
  { name, type, bytes }: NewFile & { type: string },
  readers: Readers,
  at: string,
): StoredFile {
  const hash = createHash('sha256').update(bytes).digest('hex')
  // Somebody may be reading the same bytes under this name just now.
  writeFileSync(pathOf(`${hash}.new`), bytes)
  renameSync(pathOf(`${hash}.new`), pathOf(hash))
  const id = randomCode()
  return commonBeside(store).file.put({
    id,
    url: `${ADDRESS}${id}`,
    account: accountOf(store),
    readers,
    name: Array.from(name).slice(-200).join('') || 'file',
    type,
    kind: kindOfType(type),
    size: bytes.length,
    hash,
    created_at: at,
  })
}

/** By its id or its address; only a file of this account. */
export function storedFile(store: Store, idOrUrl: string): StoredFile | undefined {
  const file = commonBeside(store).file.get(idOrUrl.split(ADDRESS).at(-1) ?? '')
  return file?.account === accountOf(store) ? file : undefined
}

export function removeFile(store: Store, idOrUrl: string) {
  const file = storedFile(store, idOrUrl)
  if (file) commonBeside(store).file.remove(file.id)
}

export const bytesOf = ({ hash }: StoredFile): Buffer => readFileSync(pathOf(hash))

/** The first and the last byte that a `Range` header asks for; nothing where it asks for no single stretch. */
function rangeOf(header: string | undefined, size: number) {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? []
  if (first) return { start: Number(first), end: Math.min(last ? Number(last) : size, size - 1) }
  return last ? { start: Math.max(0, size - Number(last)), end: size - 1 } : undefined
}

/** The file as an answer, whole or in the stretch that a player asks for. */
export const fileAnswer = ({ hash, name, type, kind, size, readers }: StoredFile) =>
  new SpecialAnswer((reply) => {
    const range = rangeOf(reply.request.headers.range, size)
    if (range && range.start > range.end) return reply.code(416).header('content-range', `bytes */${size}`).send()
    if (range) reply.code(206).header('content-range', `bytes ${range.start}-${range.end}/${size}`)
    // An SVG that is opened by itself must run no script.
    if (kind === 'image') reply.header('content-security-policy', 'sandbox')
    return reply
      .type(type)
      .header('accept-ranges', 'bytes')
      .header('content-length', range ? range.end - range.start + 1 : size)
      .header('content-disposition', contentDisposition(name, kind !== 'other'))
      .header('cache-control', readers === 'public' ? 'public, max-age=31536000, immutable' : 'no-store')
      .send(createReadStream(pathOf(hash), range))
  })

export const fileRoutes = [
  route('GET /api/files/:id', { right: 'public' }, ({ params, common, session, user }) => {
    const file = common.file.get(params.id ?? '') ?? refuse(404, 'Файл не знайдено')
    if (file.readers === 'public') return fileAnswer(file)
    if (!session || !user) return refuse(401, 'Сесія завершилась — увійдіть знову')
    if (session.account !== file.account && !hasRight(user, 'operator')) refuse(404, 'Файл не знайдено')
    if (file.readers !== 'member' && !hasRight(user, file.readers)) refuse(403, `Немає права: ${RIGHTS[file.readers]}`)
    return fileAnswer(file)
  }),
]
