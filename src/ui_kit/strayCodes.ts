/** Nobody types so many signs in a row as quickly as a scanner does. */
const QUICK_MS = 50
const LEAST_SIGNS = 4

type Key = Pick<KeyboardEvent, 'key' | 'timeStamp'> &
  Partial<Pick<KeyboardEvent, 'repeat' | 'ctrlKey' | 'metaKey' | 'altKey'>>

/** Not a shortcut, nor what a browser sends as it fills in a form: a key without a name. */
export const isSign = ({ key, ctrlKey, metaKey, altKey }: Key) => key?.length === 1 && !ctrlKey && !metaKey && !altKey

/** A quick hand may roll over the last letters of a word: small letters alone are no code. */
const isCode = (signs: string) => signs.length >= LEAST_SIGNS && !/^\p{Ll}+$/u.test(signs)

/**
 * Told of every key, and of the text before it in the field to which it goes. Once the Enter of a scanned code has come,
 * it gives the code, what stood there before, and for how long nothing had been typed.
 */
export function strayCodes() {
  let code = ''
  let before = ''
  let pause = 0
  let heardAt = Number.NEGATIVE_INFINITY
  return (pressed: Key, text: string) => {
    // A key that is held down repeats as quickly.
    if (pressed.repeat || pressed.timeStamp - heardAt > QUICK_MS) {
      code = ''
      pause = pressed.timeStamp - heardAt
    }
    heardAt = pressed.timeStamp
    if (pressed.key === 'Enter') {
      const found = isCode(code) ? { code, before, pause } : null
      code = ''
      return found
    }
    if (isSign(pressed)) {
      if (!code) before = text
      code += pressed.key
    }
    return null
  }
}
