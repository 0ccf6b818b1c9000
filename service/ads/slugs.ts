const CYRILLIC = 'абвгґдеєжзиіїйклмнопрстуфхцчшщюяыэё'
const LATIN = 'a b v h g d e ie zh z y i i i k l m n o p r s t u f kh ts ch sh shch iu ia y e e'.split(' ')

/** The first words of a name in Latin letters, for an address or a file. No single letter is left at its end. */
export function slugOf(name: string): string {
  const latin = name.toLowerCase().replace(/[а-яґєіїёʼ']/g, (letter) => LATIN[CYRILLIC.indexOf(letter)] ?? '')
  const words = (latin.match(/[a-z\d]+/g) ?? ['tovar']).slice(0, 3).join('-')
  return words.slice(0, 48).replace(/(-[a-z])+$/, '')
}
