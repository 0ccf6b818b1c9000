import { useEffect, useEffectEvent } from 'react'
import { showToast } from '../events'
import { neverCarried, readKept, writeKept } from '../kept'
import { storedUser } from '../session'
import { readJson, removeKey, storedKeys, writeJson } from '../storage'
import { useBriefState } from '../useBriefState'
import { useKept } from '../useKept'
import { getToken } from './browserSession'
import { errorText, isCutOff, isRefusal } from './failures'
import { isConflict, mergedForm } from './mergedForm'
import type { SharedRecord } from './sharedRecord'
import { writeRecord } from './writeRecord'

const PAUSE_MS = 1_000
export const NOTE_PROBLEMS = {
  lost: 'Не збережено. Пробуємо ще раз…',
  refused: 'Не збережено: сервер не прийняв цей текст',
}
const RETRY_MS = 5_000
const SAVED_MARK_MS = 1_800

interface Text {
  text: string
}
/** A text that saves itself. It waits under the record's key until it is stored, with its field or without. */
export interface Note extends SharedRecord<Text> {
  /** `isLast`: the page closes, and the request has to outlive it. */
  send: (text: string, isLast: boolean) => Promise<unknown>
  /** Tells its writer that it could not be saved, and where it waits. */
  title: string
  where: string
}
export interface Draft extends Text {
  /** The note that it was typed over: it is saved over no other one. */
  begunFrom: string
  /** What somebody else has written instead of that one. */
  theirs?: string
  /** `lost`: nobody has refused it, so it is sent again by itself. */
  state?: 'saving' | 'lost' | 'refused'
  /** Nobody else has written there since. A page that closes can only send, and has to know it by then. */
  isFree?: boolean
  /** The writer's number. By the time the page closes, the session may have ended or be another's. */
  user?: number
}
type NoteState = NonNullable<Draft['state']> | 'waiting' | 'saved'
type Left = Draft & Pick<Note, 'title' | 'where'>

/** Whose drafts this page has. */
const notes = new Map<string, Note>()
const draftOf = ({ key }: Pick<Note, 'key'>) => readKept<Draft>(neverCarried(key))
/** It takes the place of what an earlier page has left on the device. */
function put({ key }: Note, draft: Draft | undefined) {
  writeKept(neverCarried(key), draft)
  removeKey(`kx_left:${key}`)
}
function patch(note: Note, part: Partial<Draft>) {
  const draft = draftOf(note)
  if (draft) put(note, { ...draft, ...part })
}
function begin(note: Note, draft: Draft) {
  notes.set(note.key, note)
  put(note, draft)
  window.addEventListener('pagehide', leavePage)
}

const over = (key: string, { begunFrom, text }: Draft, now: Text) =>
  mergedForm(key, { opened: { text: begunFrom }, typed: { text } }, now)

/** For a note with a button. It fails with a conflict over another's text. */
export const saveNote = (note: Note, typed: Draft) =>
  writeRecord(note, { make: (now) => over(note.key, typed, now), send: ({ text }) => note.send(text, false) })

/** Looks what stands there now, and saves the draft over it. */
async function settle(note: Note, isSending: boolean) {
  let sent: string | undefined
  if (isSending) patch(note, { state: 'saving' })
  try {
    await writeRecord(note, {
      make(now) {
        const draft = draftOf(note)
        if (!draft) return now
        const wanted = over(note.key, draft, now)
        patch(note, { isFree: true })
        if (!isSending) return now
        sent = draft.text
        return wanted
      },
      send: ({ text }) => note.send(text, false),
    })
    if (sent === undefined) return
    if (draftOf(note)?.text === sent) put(note, undefined)
    else patch(note, { begunFrom: sent, state: undefined })
  } catch (problem) {
    if (isConflict<Text>(problem)) patch(note, { theirs: problem.found.now.text, state: undefined })
    // What was typed on since has its own turn.
    else if (isSending && [undefined, draftOf(note)?.text].includes(sent)) {
      // Without a session nobody has refused the text: it is saved once its writer has signed in again.
      const isRefused = isRefusal(problem) && problem.status < 500 && problem.status !== 401
      patch(note, { state: isRefused ? 'refused' : 'lost' })
    }
    throw problem
  }
}

/** For a draft whose field has gone: nothing else would send it once the connection is back. */
export const finishNote = async (note: Note) => void (draftOf(note) && (await sendLeft(note)))
async function sendLeft(note: Note, isTold = false) {
  try {
    await settle(note, true)
  } catch (problem) {
    const isLost = draftOf(note)?.state === 'lost'
    if (!isTold || !isLost) showToast({ ok: false, title: note.title, text: `${errorText(problem)} ${note.where}` })
    if (isLost) setTimeout(() => isStillLost(note) && sendLeft(note, true), RETRY_MS)
  }
}
/** The notes whose fields are there: these save them, and say so. */
const shown = new Set<string>()
/** Its field may be there again, or somebody else be signed in. */
function isStillLost(note: Note) {
  const draft = draftOf(note)
  return !shown.has(note.key) && draft?.state === 'lost' && draft.user === storedUser()?.id
}

/** What can't be sent any more is left for its writer's next start. */
function leavePage() {
  for (const note of notes.values()) {
    const draft = draftOf(note)
    if (!draft || draft.state === 'refused' || (draft.text === draft.begunFrom && !draft.state)) continue
    const { isFree, theirs, user } = draft
    if (isFree && theirs === undefined && getToken() && !isCutOff()) void note.send(draft.text, true).catch(() => {})
    else if (user)
      writeJson(`kx_left:${note.key}`, { ...draft, state: undefined, title: note.title, where: note.where })
  }
}
const leftAt = (key: string) => {
  const left = readJson(`kx_left:${key}`) as Left | null
  return left && left.user === storedUser()?.id ? left : undefined
}
/** What this user's last page has left is saved now. */
export function finishLeft(noteOf: (key: string) => Note | undefined) {
  for (const key of storedKeys('kx_left:').map((stored) => stored.slice('kx_left:'.length))) {
    const [left, record] = [leftAt(key), noteOf(key)]
    if (!left || !record) continue
    const { title, where, ...draft } = left
    const note = { ...record, title, where }
    begin(note, draft)
    void finishNote(note)
  }
}

interface Rules {
  /** Not while somebody types: only when the field is left. */
  isSavedWhenLeft?: boolean
}
/** `stored`: the note as the record has it. */
export function useSavedNote(note: Note, stored: string, { isSavedWhenLeft = false }: Rules = {}) {
  const { key } = note
  const [draft] = useKept<Draft | null>(neverCarried(key), null)
  const [isSaved, setSaved] = useBriefState(false, SAVED_MARK_MS)
  const isTyped = draft !== null
  const { text, state, theirs } = draft ?? { text: stored }

  function save() {
    if (draftOf(note)?.theirs !== undefined || !draftOf(note)) return
    // Else the mark of the last time would count on, and this one's be gone at once.
    setSaved(false)
    settle(note, true).then(
      () => setSaved(!draftOf(note)),
      () => {},
    )
  }
  const saveLater = useEffectEvent(save)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each key press starts the wait anew
  useEffect(() => {
    if (isSavedWhenLeft || !isTyped || theirs !== undefined || state === 'saving' || state === 'refused') return
    const timer = setTimeout(() => saveLater(), state === 'lost' ? RETRY_MS : PAUSE_MS)
    return () => clearTimeout(timer)
  }, [isTyped, text, state, theirs])

  const look = useEffectEvent(() => void settle(note, false).catch(() => {}))
  // biome-ignore lint/correctness/useExhaustiveDependencies: somebody else may have written what comes
  useEffect(() => {
    if (isTyped) look()
  }, [isTyped, stored])

  const takeUp = useEffectEvent(() => {
    const left = leftAt(key)
    if (left && !draftOf(note)) begin(note, left)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: a note is left with its field, or for the next one
  useEffect(() => {
    takeUp()
    shown.add(key)
    return () => {
      shown.delete(key)
      void finishNote(note)
    }
  }, [key])

  const type = (next: string) =>
    begin(note, { begunFrom: stored, user: storedUser()?.id, ...draftOf(note), text: next, state: undefined })
  return {
    text,
    type,
    save,
    theirs,
    state: (isTyped ? (state ?? 'waiting') : isSaved ? 'saved' : undefined) as NoteState | undefined,
    /** Once the user has seen what somebody else wrote. */
    settle: (chosen: string) => begin(note, { user: storedUser()?.id, begunFrom: theirs ?? stored, text: chosen }),
  }
}
