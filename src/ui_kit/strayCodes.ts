/** Nobody types so many signs in a row as quickly as a scanner does. */
const QUICK_MS = 50
/** A scanner may falter in the middle of a code. After a figure typed sign by sign, what comes as soon is another one. */
const FALTER_MS = 400
const LEAST_SIGNS = 4
/** On a busy machine the signs of a scanner come as slowly as this, one with another. A hand needs longer for a code. */
const SLOW_MS = 80

type Key = Pick<KeyboardEvent, 'key' | 'timeStamp'> &
  Partial<Pick<KeyboardEvent, 'repeat' | 'ctrlKey' | 'metaKey' | 'altKey'>>

/** Not a shortcut, nor what a browser sends as it fills in a form: a key without a name. */
export const isSign = ({ key, ctrlKey, metaKey, altKey }: Key) => key?.length === 1 && !ctrlKey && !metaKey && !altKey

/** A quick hand may roll over the last letters of a word: small letters alone are no code. */
const isCode = (signs: string) => signs.length >= LEAST_SIGNS && !/^\p{Ll}+$/u.test(signs)

/**
 * Told of every key, and of the text before it in the field to which it goes. Once the Enter of a scanned code has come,
 * it gives the code and what stood there before. Nobody scans right after typing into a search: there the signs of a slow
 * scanner stay together.
 */
export function strayCodes() {
  let code = ''
  /** Its signs that came as quickly as only a scanner sends them. */
  let quick = ''
  let before = ''
  let heardAt = Number.NEGATIVE_INFINITY
  let beganAt = heardAt
  return (pressed: Key, text: string, isSearch = false) => {
    const pause = pressed.timeStamp - heardAt
    // A key that is held down repeats as quickly.
    if (pressed.repeat || pause > QUICK_MS) {
      if (pressed.repeat || pause > FALTER_MS || (quick.length < 2 && !isSearch)) code = ''
      quick = ''
    }
    heardAt = pressed.timeStamp
    if (pressed.key === 'Enter') {
      const isSlowCode = isSearch && isCode(code) && heardAt - beganAt < code.length * SLOW_MS
      const found = isCode(quick) || isSlowCode ? { code, before } : null
      code = quick = ''
      return found
    }
    if (isSign(pressed)) {
      if (!code) [before, beganAt] = [text, heardAt]
      code += pressed.key
      quick += pressed.key
    }
    return null
  }
}
