import { expect, test } from 'vitest'
import { hasColour, searchCategories } from './marketCategories'

test.each([
  ['парфуми', 'Парфумерія'],
  ['помада матова', 'Декоративна косметика'],
  ['косметика', 'Декоративна косметика'],
  ['лак для нігтів', 'Манікюр і педикюр'],
  ['лак для волосся', 'Догляд за волоссям'],
])('«%s» finds its category', (search, name) => {
  expect(searchCategories('prom', search).map((category) => category.name)).toContain(name)
})

test('a cream lacks no colour, a lipstick may', () => {
  expect(['Крем для рук', 'Шампунь', 'Помада', 'Футболка'].map((name) => hasColour(name))).toEqual([
    false,
    false,
    true,
    true,
  ])
})
