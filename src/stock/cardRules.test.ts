import { expect, test } from 'vitest'
import { changedContent } from './cardRules'

test.each([
  [{ uk: 'Чашка', ru: 'Чашка' }, { uk: '', ru: '' }, [['uk', 'Чашка', null]]],
  [
    { uk: 'Чашка', ru: 'Кружка' },
    { uk: '', ru: 'Новая' },
    [
      ['uk', 'Чашка', null],
      ['ru', 'Кружка', 'Новая'],
    ],
  ],
])('of the titles %o and descriptions %o only what was typed goes to Prom, and all of it', (titles, texts, sent) => {
  const changes = changedContent({ uk: 'Кухоль', ru: 'Чашка' }, titles, texts)
  expect(changes.map(({ language, name, description }) => [language, name, description])).toEqual(sent)
})
