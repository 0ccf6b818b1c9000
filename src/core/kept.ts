import { makeHearers } from './hearers'
import { reloading } from './reloading'
import { storedUser } from './session'
import { readSession, removeKey, removeSession, storedKeys } from './storage'
import { addUnsaved, hasUnsaved, TAB, unsavedIn } from './unsaved'

/**
 * What is kept when its component goes: a half-written reply, a note, a cart. Each has a key, such as "note:7", and is
 * there again when its field is (`useKept`). So no way out needs a question, but for a reload and closing the tab. A form
 * that ends with a button is no case for this: see `unsaved.ts`.
 */
const kept = new Map<string, unknown>()
const hearers = makeHearers()
let isCarried = false
const allKept = { place: TAB, isUnsaved: () => kept.size > 0 && !isCarried }

export const listenToKept = hearers.listen
export const readKept = <T>(key: string) => kept.get(key) as T | undefined
/** `undefined` drops it. */
export function writeKept(key: string, value: unknown) {
  if (value === undefined) kept.delete(key)
  else kept.set(key, value)
  addUnsaved(allKept)
  hearers.tell()
}
export const dropKept = (key: string) => writeKept(key, undefined)
export const keptKeys = () => [...kept.keys()]

// A page that loads itself anew --------------------------------------------------------------------------------------

/** The key of what no other page may get: it holds a password or a key, or is on its way. */
export const neverCarried = (key = '') => `here:${key}`

/** Takes all that is kept along to the next page, so that nobody has to be asked. False when something typed would be lost. */
export function carryKept(): boolean {
  if (unsavedIn().every((one) => one === allKept)) isCarried ||= kept.size > 0 && reloading.carry?.(kept) === true
  return !hasUnsaved()
}
/** On the next page, once its user is known, who may have had to sign in again. */
export function restoreKept() {
  const carried = readSession('kx_carried')
  const user = storedUser()?.id
  reloading.writer = user
  if (!carried || !user) return
  removeSession('kx_carried')
  const [writer, ...texts] = JSON.parse(carried)
  if (writer === user) for (const [key, value] of texts) writeKept(key, value)
}

// A session that ends without a reload -------------------------------------------------------------------------------

/** Hears of it, to forget what else is known of its user. */
export const forgetting = makeHearers()
/** The next person finds nothing of the last. */
export function forgetKept() {
  forgetting.tell()
  kept.clear()
  for (const key of storedKeys('kx_left:')) removeKey(key)
  hearers.tell()
}
