const CYRILLIC = 'абвгґдеєжзиіїйклмнопрстуфхцчшщюяыэё'
const LATIN = 'a b v h g d e ie zh z y i i i k l m n o p r s t u f kh ts ch sh shch iu ia y e e'.split(' ')

/** In small Latin letters, as a passport spells it within a word. */
export const latin = (text: string): string =>
  text.toLowerCase().replace(/[а-яґєіїёʼ']/g, (letter) => LATIN[CYRILLIC.indexOf(letter)] ?? '')
