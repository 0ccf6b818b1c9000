/** Nobody types so many signs in a row as quickly as a scanner does. */
const QUICK_MS = 50
const LEAST_SIGNS = 4

/**
 * Told of every key that goes into some other field than the scanner's, and of the field's text before it. Once the Enter
 * of a scanned code has come, it gives the code and what stood there before.
 */
export function strayCodes() {
  let code = ''
  let before = ''
  let heardAt = Number.NEGATIVE_INFINITY
  return ({ key, timeStamp }: Pick<KeyboardEvent, 'key' | 'timeStamp'>, text: string) => {
    if (timeStamp - heardAt > QUICK_MS) code = ''
    heardAt = timeStamp
    if (key === 'Enter') {
      const found = code.length < LEAST_SIGNS ? null : { code, before }
      code = ''
      return found
    }
    if (key.length === 1) {
      if (!code) before = text
      code += key
    }
    return null
  }
}
