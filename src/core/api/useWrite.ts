import { useState } from 'react'
import { askFirst, Declined, type Question } from '../askFirst'
import { showToast } from '../events'
import { wait } from '../time'
import { useBriefState } from '../useBriefState'
import { useIsGone } from '../useIsGone'
import { errorText, isCutOff, isUnanswered, isUnclear, type Otherwise } from './failures'
import type { WayBack } from './offerBack'

const MAY_HAVE_COUNTED = 'Відповідь сервера не дійшла, але дія могла виконатися.'
export const REREADING_TEXT = `${MAY_HAVE_COUNTED} Оновлюємо дані…`
const REREAD_TEXT = `${MAY_HAVE_COUNTED} Дані оновлено: перевірте їх, перш ніж повторювати.`
export const UNKNOWN_TEXT =
  'Невідомо, чи дію виконано: відповідь не дійшла, і оновити дані не вдалося. Перевірте інтернет.'
export const ASK_AGAIN = 'Невідомо, чи попередня спроба спрацювала. Якщо так, дія виконається вдруге. Надіслати ще раз?'
const NOT_DONE = 'Дію не виконано'
const MAY_BE_DONE = 'Перевірте, чи дію виконано'

/** A gateway may give up before the server does: what was made can show a little later. */
export const SECOND_LOOK_MS = 2_000

interface WriteRules {
  otherwise?: Otherwise
  /** For a button without room for its error: a failure is told by a notice with this title. */
  notice?: string | ((problem: unknown) => string)
  /**
   * For what must not happen twice (money, goods, a message to a buyer): reads anew the records that would show the
   * write, and fails when it cannot, as `rereadKeys` does. After a lost answer the action rests until that is done, now
   * and once more a little later.
   */
  reread?: () => Promise<unknown>
}

/** For a message: nothing that can be read tells whether it has arrived, so after a lost answer a repeat is asked about. */
export const ONLY_ONCE = {
  reread: () => Promise.reject(new Error('Whether it has arrived cannot be read from here')),
}

/** What guards against doing something twice. Beside its component, it also guards whoever leaves and comes back. */
export const writeGuard = () => ({ started: new Set<Key>(), ofUnknownOutcome: new Set<Key>() })

interface WriteOptions extends WriteRules {
  /** For a form whose text waits for its writer; its keys name the record. */
  guard?: ReturnType<typeof writeGuard>
  /** What succeeded takes its button away. Until then a second press must not do it again. */
  staysBusy?: boolean
  /** How long `done` names what has succeeded; without it, it never does. */
  doneMs?: number
}

export interface WriteCall extends WriteRules {
  /** Names the action, with its row where there are rows: "delete:7". Actions of different keys run side by side. */
  key?: string | number
  /** For a choice that is put in order by what writes it: no press is ignored. */
  isChoice?: boolean
  /** For what can't be taken back: nothing is sent before the answer. */
  asks?: Question | false | null
}

interface Hearer<T> {
  /** Takes the answer while whoever asked is still there. */
  onDone?: (answer: T) => unknown
  /** For what is taken back elsewhere than by the same control: a notice says what was done, and has "Скасувати". */
  undo?: (answer: T) => WayBack | null | undefined
}

/** Called before something is sent; tells of its failure whether the server may have done it all the same. */
export function watchSending() {
  const wasCutOff = isCutOff()
  // Without a network nothing has left the device, so nothing can have come of it.
  return (problem: unknown) => !(wasCutOff && isCutOff()) && (isUnanswered(problem) || isUnclear(problem))
}

type Key = NonNullable<WriteCall['key']>

let open = 0
/**
 * Whether an action is under way, or has once ended without an answer. Its text may have arrived, and after a reload
 * nothing would tell so to whoever sends it again.
 */
export const isAnyOpen = () => open > 0

interface Failed {
  text: string
  failure: Error
}

/** What buttons and forms write: what is on its way, and how the last attempt ended. */
export function useWrite({ staysBusy = false, doneMs, guard, ...rules }: WriteOptions = {}) {
  const [running, setRunning] = useState<readonly Key[]>([])
  const [failed, setFailed] = useState<Failed | null>(null)
  const [done, setDone] = useBriefState<Key | null>(null, doneMs)
  // State comes too late for a second press before the next drawing.
  const [ownGuard] = useState(writeGuard)
  const { started, ofUnknownOutcome } = guard ?? ownGuard
  const isGone = useIsGone()

  function mark(key: Key, isRunning: boolean) {
    if (isRunning) started.add(key)
    else started.delete(key)
    setRunning((own) => (isRunning ? [...own, key] : own.filter((one) => one !== key)))
  }

  /** Shows what was found wrong before anything was sent; null takes the text away. */
  const setError = (text: string | null) => setFailed(text ? { text, failure: new Error(text) } : null)

  /** Gives what to tell of it. */
  async function lookAfterLostAnswer(key: Key, reread: () => Promise<unknown>): Promise<string> {
    setError(REREADING_TEXT)
    try {
      await reread()
      await wait(SECOND_LOOK_MS)
      if (!isGone.current) await reread()
      return REREAD_TEXT
    } catch {
      ofUnknownOutcome.add(key)
      return UNKNOWN_TEXT
    }
  }

  /**
   * True when it succeeded and the form or button that asked is still there: what follows would else close or change
   * what was opened meanwhile. What must follow all the same belongs into `work`. False also when the same action runs
   * already. It never throws.
   */
  async function write<T>(work: () => T | Promise<T>, call: WriteCall & Hearer<T> = {}): Promise<boolean> {
    const { key = 'write', isChoice, otherwise = rules.otherwise, notice = rules.notice, reread = rules.reread } = call
    if (started.has(key) && !isChoice) return false
    if (ofUnknownOutcome.has(key) && !confirm(ASK_AGAIN)) return false
    if (call.asks && !(await askFirst(call.asks))) return false
    mark(key, true)
    open++
    setFailed(null)
    setDone(null)
    const mayHaveCounted = watchSending()
    let answer: T
    try {
      answer = await work()
    } catch (problem) {
      const mayBeDone = mayHaveCounted(problem)
      if (!mayBeDone) open--
      if (problem instanceof Declined) {
        mark(key, false)
        return false
      }
      const isLost = reread && mayBeDone
      const text = isLost ? await lookAfterLostAnswer(key, reread) : errorText(problem, otherwise)
      setFailed({ text, failure: problem instanceof Error && !isLost ? problem : new Error(text) })
      const title = notice instanceof Function ? notice(problem) : notice
      if (title || isGone.current) showToast({ ok: false, title: title ?? (isLost ? MAY_BE_DONE : NOT_DONE), text })
      mark(key, false)
      return false
    }
    open--
    ofUnknownOutcome.delete(key)
    if (doneMs) setDone(key)
    if (!staysBusy) mark(key, false)
    const way = call.undo?.(answer)
    if (way) void import('./offerBack').then(({ offerBack }) => offerBack(way))
    if (isGone.current) return false
    call.onDone?.(answer)
    return true
  }

  return {
    write,
    isBusy: running.length > 0,
    isRunning: (key: Key) => running.includes(key),
    /** The key of the action that has just succeeded. */
    done,
    /** The text of the last failure. */
    error: failed?.text ?? null,
    /** The failure itself, for a caller that looks at its status or body. */
    failure: failed?.failure,
    setError,
    forgetFailure: () => setFailed(null),
  }
}
export type Write = ReturnType<typeof useWrite>
