export interface SupportMessageRecord {
  id: number
  /** `in`: from the client; `out`: from support or its AI. */
  direction: 'in' | 'out'
  text: string
  /** Any kind but "photo" is a document. */
  attachment: { kind: string; name?: string | null } | null
  created_at: string
  /** When the client read a message of support. */
  read_at?: string | null
  /** The member of the client's team who wrote it. */
  actor?: { name: string } | null
}

export interface SupportUnread {
  unread?: number
  last_out_id?: number | null
}

/** What has been written here, until the server lists it. */
export interface LocalSupportMessage extends Omit<SupportMessageRecord, 'id'> {
  id: `tmp${number}`
  state: 'sending' | 'sent' | 'failed'
  file?: File
  /** The newest message known when it was written: its copy on the server has a larger id. `BEFORE_LIST`: none is. */
  after: number
}
/** Written before the first list has come: an older message in the same words must not pass for it. */
export const BEFORE_LIST = Number.POSITIVE_INFINITY

export type ShownSupportMessage = SupportMessageRecord | LocalSupportMessage

export const isLocal = (message: ShownSupportMessage): message is LocalSupportMessage => typeof message.id === 'string'

export const SUPPORT_FILE_TYPES = 'image/*,.pdf,.doc,.docx,.xls,.xlsx,.csv,.txt,.zip'
export const SUPPORT_FILE_MB = 20

const BOT_MARK = /^\s*🤖\s*/u
export const isBotReply = (text: string | null | undefined) => BOT_MARK.test(text ?? '')
export const withoutBotMark = (text: string) => text.replace(BOT_MARK, '')

export const lastIdOf = (messages: readonly SupportMessageRecord[]) =>
  messages.reduce((last, { id }) => Math.max(last, id), 0)

export const newLocalMessage = (
  text: string,
  file: File | undefined,
  listed: readonly SupportMessageRecord[] | undefined,
): LocalSupportMessage => ({
  id: `tmp${Date.now()}`,
  direction: 'in',
  text,
  attachment: file ? { kind: file.type.startsWith('image/') ? 'photo' : 'document', name: file.name } : null,
  created_at: new Date().toISOString(),
  state: 'sending',
  file,
  after: listed ? lastIdOf(listed) : BEFORE_LIST,
})

/** A server may keep a file without its name. */
const isSameFile = (own: SupportMessageRecord['attachment'], listed: SupportMessageRecord['attachment']) =>
  own && listed ? !listed.name || listed.name === own.name : !own === !listed
const isCopy = (local: LocalSupportMessage, { id, direction, text, attachment }: SupportMessageRecord) =>
  id > local.after && direction === 'in' && text === local.text && isSameFile(local.attachment, attachment)

const SUREST_FIRST = { sent: 0, sending: 1, failed: 2 }

/** Those that the server doesn't list yet. A listed message stands for one of them at most: pictures often share a name. */
export function unlistedOf(locals: readonly LocalSupportMessage[], listed: readonly SupportMessageRecord[]) {
  const copies = new Set(listed)
  const unlisted = new Set(locals)
  for (const local of locals.toSorted((one, other) => SUREST_FIRST[one.state] - SUREST_FIRST[other.state])) {
    const copy = [...copies].find((one) => isCopy(local, one))
    if (copy && copies.delete(copy)) unlisted.delete(local)
  }
  return [...unlisted]
}

/** What is left once a list has come: what it doesn't have can only get a larger id. */
export function settled(locals: LocalSupportMessage[], listed: readonly SupportMessageRecord[]) {
  // The copy of one that is on its way could be taken for another's.
  if (locals.some(({ state }) => state === 'sending')) return locals
  const last = lastIdOf(listed)
  return unlistedOf(locals, listed).map((local) => ({ ...local, after: Math.max(local.after, last) }))
}
