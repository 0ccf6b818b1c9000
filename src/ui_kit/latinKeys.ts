const UKRAINIAN = 'йцукенгшщзфівапролдячсмитьюы'
const LATIN = 'qwertyuiopasdfghjklzxcvbnm.s'

/**
 * A scanner presses keys, and with the Ukrainian keyboard on they write Cyrillic letters, which no barcode holds: the
 * label "il0147" arrives as "шд0147".
 */
export const latinKeys = (code: string) =>
  code.replace(/\p{Script=Cyrillic}/gu, (letter) => {
    const small = letter.toLowerCase()
    const latin = LATIN[UKRAINIAN.indexOf(small)] ?? letter
    return letter === small ? latin : latin.toUpperCase()
  })
