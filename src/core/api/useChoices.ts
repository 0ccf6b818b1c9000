import { useState, useSyncExternalStore } from 'react'
import { showToast, whileBusy } from '../events'
import { makeHearers } from '../hearers'
import { useIsGone } from '../useIsGone'
import { errorText, isUnanswered, type Otherwise } from './failures'

type Save<T> = (value: T) => Promise<unknown>
/** Reads the records again that show the choice: until then the old value would come back for a moment. */
type Show = () => Promise<unknown>
interface Choice<T = unknown> {
  value: T
  save: Save<T>
  show?: Show
  /** True once the last one is stored. */
  ended: Promise<boolean>
}

/** By what is chosen: "routine:auto_ttn:3". Kept here, since a card may close and open again while it is saved. */
const running = new Map<string, Choice>()
let version = 0
const hearers = makeHearers()
function tell() {
  version++
  hearers.tell()
}

/** Sends one choice at a time: what was chosen meanwhile goes next, and only the last of it. */
async function sendAll(choice: Choice): Promise<void> {
  let isUnseen = false
  for (;;) {
    const { value, save } = choice
    let failure: { problem: unknown } | undefined
    try {
      await save(value)
      isUnseen = true
    } catch (problem) {
      failure = { problem }
      isUnseen ||= isUnanswered(problem)
    }
    // Also after a refusal: an earlier choice may be stored by now.
    if (isUnseen && choice.value === value) await choice.show?.().catch(() => {})
    // A later choice takes the place of one that failed.
    if (choice.value !== value) continue
    if (failure) throw failure.problem
    return
  }
}

/** Gives what becomes of it; `report` hears a failure once, however many choices have joined. */
export function chooseLast<T>(
  key: string,
  value: T,
  save: Save<T>,
  report: (problem: unknown) => void,
  show?: Show,
): Promise<boolean> {
  const known = running.get(key) as Choice<T> | undefined
  if (known) {
    Object.assign(known, { value, save, show })
    tell()
    return known.ended
  }
  const choice = { value, save, show } as Choice<T>
  running.set(key, choice as Choice)
  choice.ended = whileBusy(sendAll(choice as Choice))
    .then(
      () => true,
      (problem) => {
        report(problem)
        return false
      },
    )
    .finally(() => {
      running.delete(key)
      tell()
    })
  tell()
  return choice.ended
}

export const chosenNow = <T>(key: string, stored: T): T => {
  const choice = running.get(key)
  return choice ? (choice.value as T) : stored
}

interface Rules {
  otherwise?: Otherwise
  /** The title of the notice that tells a failure where there is no room for it. */
  notice?: string
}

/**
 * For switches, steps and choices that are saved as they are made. They are never locked: the screen shows the last
 * choice all along, and the last choice is the last one sent. `save` ends once the screen's records are read again. A
 * refusal brings back what is stored; a lost answer counts as one unless `save` looks, by `turnedIn` or `unlessStored`.
 */
export function useChoices({ otherwise, notice }: Rules = {}) {
  useSyncExternalStore(hearers.listen, () => version)
  const [error, setError] = useState<string | null>(null)
  const isGone = useIsGone()
  return {
    shown: chosenNow,
    choose<T>(key: string, value: T, save: Save<T>): Promise<boolean> {
      setError(null)
      const report = (problem: unknown) => {
        const text = errorText(problem, otherwise)
        if (notice || isGone.current) showToast({ ok: false, title: notice ?? 'Не збережено', text })
        else setError(text)
      }
      return chooseLast(key, value, save, report)
    },
    isSaving: (key: string) => running.has(key),
    error,
  }
}

/** For rows that only show it: none is drawn anew by another's choice. */
export function useChosen<T>(key: string, stored: T): T {
  const read = () => running.get(key)?.value
  useSyncExternalStore(hearers.listen, read, read)
  return chosenNow(key, stored)
}

/** One such choice. */
export function useChoice<T>(key: string, stored: T, save: Save<T>, rules?: Rules) {
  const { shown, choose, isSaving, error } = useChoices(rules)
  return {
    value: shown(key, stored),
    choose: (value: T) => choose(key, value, save),
    isSaving: isSaving(key),
    error,
  }
}
