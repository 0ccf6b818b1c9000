const CYRILLIC = 'абвгґдеєжзиіїйклмнопрстуфхцчшщюяыэё'
const LATIN = 'a b v h g d e ie zh z y i i i k l m n o p r s t u f kh ts ch sh shch iu ia y e e'.split(' ')

/** In small Latin letters, as a passport spells it within a word. */
export const latin = (text: string): string =>
  text.toLowerCase().replace(/[а-яґєіїёʼ'’`]/g, (letter) => LATIN[CYRILLIC.indexOf(letter)] ?? '')

/** The same for "Юлія", "Юлия", "Yuliia" and "Julia": people spell their names and towns in many ways. */
export const soundOf = (text: string): string =>
  latin(text)
    .replace(/[jy]/g, 'i')
    .replace(/kh|g/g, 'h')
    .replace(/c(?!h)/g, 'k')
    .replace(/w/g, 'v')
    .replace(/x/g, 'ks')
    .replace(/([a-z])\1+/g, '$1')
