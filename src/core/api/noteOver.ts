import { showToast } from '../events'
import { storedUser } from '../session'
import { readJson, storedKeys, writeJson } from '../storage'
import { keep, keptAt } from '../unsaved'
import { getToken } from './browserSession'
import { errorText, isCutOff, isRefusal } from './failures'

/** Somebody else has written over the note that the user's own text began from. */
export class OtherNote extends Error {
  readonly theirs: string
  constructor(theirs: string) {
    super('Цей текст щойно змінив хтось інший.')
    this.theirs = theirs
  }
}

export interface TypedNote {
  text: string
  /** The note that it was typed over: it is saved over no other one. */
  begunFrom: string
}

/** By key, the last text that this page has sent: whether or not it was answered, it is nobody else's. */
const sent = new Map<string, string>()
const isOneOf = (text: string, own: (string | undefined)[]) => own.some((one) => one?.trim() === text.trim())

/** The keys of notes that have been read since the typing in them began, and in which nobody else had written. */
const untouched = new Set<string>()
/** Who was here as the typing began. By the time the page closes, the session may have ended or be another's. */
let writer: number | undefined

interface Note {
  /** Names it, also where its text waits: "buyer-notes:7". */
  key: string
  begunFrom: string
  /** The note as it is now. */
  read: () => Promise<string | null | undefined>
}
/**
 * As the typing begins: a page that closes can only send, and has to know by then what it writes over. Gives what
 * somebody else has written.
 */
export async function lookAtNote({ key, begunFrom, read }: Note): Promise<string | undefined> {
  untouched.delete(key)
  if (getToken()) writer = storedUser()?.id
  const now = (await read()) ?? ''
  if (!isOneOf(now, [begunFrom, sent.get(key)])) return now
  untouched.add(key)
}

interface Saving<T> extends Note, TypedNote {
  save: () => Promise<T>
}
/** For a note that is saved by itself: only over the one that its writer has seen. */
export async function saveNoteOver<T>({ key, text, begunFrom, read, save }: Saving<T>): Promise<T> {
  const now = (await read()) ?? ''
  if (!isOneOf(now, [begunFrom, text, sent.get(key)])) {
    untouched.delete(key)
    throw new OtherNote(now)
  }
  untouched.add(key)
  sent.set(key, text)
  return save()
}

/** A text whose field has gone, or goes with the page. */
interface LeftNote extends TypedNote {
  /** Tells its writer that it could not be saved, and where it waits. */
  title: string
  where: string
}

/** For its writer's next start. */
function leaveNote(key: string, note: LeftNote) {
  const user = getToken() ? storedUser()?.id : writer
  if (getToken() || user) writeJson(`kx_left:${key}`, { ...note, user })
}
function leftNote(key: string): LeftNote | undefined {
  const left = readJson(`kx_left:${key}`) as (LeftNote & { user?: number }) | null
  return left && left.user === storedUser()?.id ? left : undefined
}
/** What this user's last page has left, by key. */
export const notesLeft = () =>
  storedKeys('kx_left:').flatMap((stored) => {
    const key = stored.slice('kx_left:'.length)
    const note = leftNote(key)
    return note ? [{ key, note }] : []
  })
/** What its field takes up as it opens. */
export const waitingNote = <T extends TypedNote>(key: string) => keptAt<T>(key) ?? (leftNote(key) as T | undefined)

/**
 * The text waits where its field will find it until `sending`, which carries it, has ended well; if need be, until the
 * next start.
 */
export async function finishNote(key: string, note: LeftNote, sending: Promise<unknown>) {
  keep(key, note)
  const isWaiting = () => keptAt(key) === note
  const leave = () => isWaiting() && leaveNote(key, note)
  const stopLeaving = () => window.removeEventListener('pagehide', leave)
  window.addEventListener('pagehide', leave)
  try {
    await sending
    if (isWaiting()) keep(key, undefined)
    stopLeaving()
  } catch (problem) {
    // Each start would be refused anew.
    if (isRefusal(problem) && problem.status < 500) stopLeaving()
    showToast({ ok: false, title: note.title, text: `${errorText(problem)} ${note.where}` })
  }
}

/**
 * A page that closes hears no answer. Where it doesn't know yet what it would write over, knows of somebody else's text,
 * or has no network or session, the next start saves this one or tells that it waits.
 */
export function closeNote(key: string, note: LeftNote, send: false | (() => void)) {
  if (send && getToken() && untouched.has(key) && !isCutOff()) send()
  else leaveNote(key, note)
}
