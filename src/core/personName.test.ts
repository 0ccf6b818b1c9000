/*
 * Checks how a name typed as one text is divided into first name and surname, and by what a buyer
 * is then addressed. Both prefer an empty first name to a wrong greeting: where no clue decides,
 * the whole text goes to the surname.
 */
import { expect, test } from 'vitest'
import { calledName, isHandle, splitName } from './personName'

/**
 * The empty surname must match no word. The known first name then outweighs `asksSurnameFirst`,
 * which alone would make "Соломія" the surname.
 */
const SOLOMIA = { first_name: 'Соломія', last_name: '' }
/**
 * Misspelt on purpose: one name lacks a letter and the other has one too many, which matching by
 * sound still accepts.
 */
const HANNA = { first_name: 'Гнна', last_name: 'Морозз' }
// Stronger clues come first. In "Тарас Григорович Шевченко" the patronymic is the second word, so
// the first name begins at the first, whatever the form asks. "Роман Юлія" holds two first names,
// and the woman's decides; "Роман Марко" has no such clue and stays undivided.
test.each<[string, string, string, Parameters<typeof splitName>[1]?]>([
  // What was typed, the first name, the surname, and what else is known.
  ['Олена', 'Олена', ''],
  ['  Олена   Шевченко ', 'Олена', 'Шевченко'],
  ['Олена Шевченко Коваль', 'Олена', 'Шевченко Коваль'],
  ['Шевченко Тарас Григорович', 'Тарас Григорович', 'Шевченко'],
  ['Гончар Степан Ілліч', 'Степан Ілліч', 'Гончар'],
  ['Тарас Григорович Шевченко', 'Тарас Григорович', 'Шевченко', { asksSurnameFirst: true }],
  ['Мельник Юлія', 'Юлія', 'Мельник'],
  ['СОРОКА Марʼяна', 'Марʼяна', 'СОРОКА'],
  ['Франко Марко', 'Марко', 'Франко'],
  ['Роман Юлія', 'Юлія', 'Роман'],
  ['Оксана Назар', 'Оксана', 'Назар', { asksSurnameFirst: true }],
  ['Роман Марко', '', 'Роман Марко'],
  ['Мельник Сергей', 'Сергей', 'Мельник'],
  ['ФОП Мельник Сергій', '', 'ФОП Мельник Сергій'],
  ['Шевченко Квітка', 'Квітка', 'Шевченко'],
  ['Квітка Шевченко', 'Квітка', 'Шевченко', { asksSurnameFirst: true }],
  ['ФОП Олена Мельник', '', 'ФОП Олена Мельник'],
  ['Шевченко', '', 'Шевченко'],
  ['Коваль', '', 'Коваль'],
  ['ТОВ «Ромашка»', '', 'ТОВ «Ромашка»'],
  ['Сорока Квітка', '', 'Сорока Квітка'],
  ['Сорока Квітка', 'Квітка', 'Сорока', { asksSurnameFirst: true }],
  ['Іванчук Петренко Марія', 'Марія', 'Іванчук Петренко'],
  ['Анна Марія Коваль', 'Анна Марія', 'Коваль'],
  ['пані Олена Шевченко', 'Олена', 'пані Шевченко'],
  ['Шевченко, Олена', 'Олена', 'Шевченко'],
  ['🌸Олена❤️', 'Олена', ''],
  ['🌸', '', '🌸'],
  ['Студія краси «Лілія»', '', 'Студія краси «Лілія»'],
  ['Kate Smith', 'Kate', 'Smith'],
  ['Shevchenko Yuliia', 'Yuliia', 'Shevchenko'],
  ['Olena Shevchenko', 'Olena', 'Shevchenko', { asksSurnameFirst: true }],
  ['Соломія Дзюба', 'Соломія', 'Дзюба', { known: SOLOMIA, asksSurnameFirst: true }],
  ['Мороз Ганна', 'Ганна', 'Мороз', { known: HANNA }],
  ['Ганна Мороз', 'Ганна', 'Мороз', { known: HANNA }],
])('«%s» is called %s, of the family «%s»', (typed, first_name, last_name, clues) => {
  // Rows without a fourth cell pass undefined, so the default of no clues applies.
  expect(splitName(typed, clues)).toEqual({ first_name, last_name })
})

// The fields may be swapped, so both are searched. Words without two letters at their start drop
// out: "А. В." leaves nothing, and "Олена 0501234567" leaves "Олена".
test.each([
  ['Юлія', 'Мельник', 'Юлія'],
  ['Мельник', 'Юлія', 'Юлія'],
  ['Квітка', 'Сорока', 'Квітка'],
  ['Тарас Григорович', 'Шевченко', 'Тарас Григорович'],
  ['Мельник', '', ''],
  ['ольга', '', 'Ольга'],
  ['АННА-МАРІЯ', 'КОВАЛЬ', 'Анна-Марія'],
  ['🌸Олена🌸', '', 'Олена'],
  ['Олена 0501234567', 'Мороз', 'Олена'],
  ['Роман', 'Оксана', 'Оксана'],
  ['olena.shevchenko', '', ''],
  ['А. В.', 'Сидоренко', ''],
  ['ТОВ', '«Ромашка»', ''],
  ['', 'Сорока Квітка', ''],
  ['', 'Роман Марко', ''],
  ['kate.vovk_', '', ''],
])('whose first name is «%s», and surname «%s», is addressed as «%s»', (client_first_name, client_last_name, name) => {
  expect(calledName({ client_first_name, client_last_name })).toBe(name)
})

// A handle needs Latin characters throughout and a digit, dot, underscore or @ as well: "Kate" has
// no such mark, and the space rules out "J. Smith".
test.each([
  ['kate.vovk_', true],
  ['@olena', true],
  ['ivan1985', true],
  ['Kate', false],
  ['Олена', false],
  ['J. Smith', false],
])('%s is a handle: %s', (name, is) => expect(isHandle(name)).toBe(is))
