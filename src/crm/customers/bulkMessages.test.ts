import { expect, test } from 'vitest'
import { clipboardText, csvText, lengthLine, mailingTo, recipientsOf } from './bulkMessages'

const buyer = (name: string, phone = '+380671112233') => ({
  id: 1,
  name,
  phone,
  phone_normalized: '',
  tags: [] as string[],
})

test.each([
  ['Ірина Бондар', 'Ірина, Ірина!'],
  ['Бондар Ірина', 'Ірина, Ірина!'],
  ['Бондар', '!'],
  [' Ірина', 'друже, друже!'],
  ['', 'друже, друже!'],
  ['Kate $&', 'Kate, Kate!'],
  ['kate.vovk_', '!'],
])('"%s" is greeted with "%s"', (name, text) => {
  expect(recipientsOf([buyer(name), buyer('Без телефону', '')], '{name}, {імя}!').map((one) => one.text)).toEqual([
    text,
  ])
})

test('what is a formula runs in no field of the file', () => {
  expect(csvText(recipientsOf([buyer('=CMD("x")')], '=2+5 за все'))).toBe(
    `"phone","name","message"\n"+380671112233","","'=2+5 за все"`,
  )
})

test('a text of several lines takes one in the clipboard', () => {
  expect(clipboardText(recipientsOf([buyer('Ірина'), buyer('Олег')], 'Вітаємо, {name}!\n\nЗнижка 10%\n'))).toBe(
    '+380671112233\tВітаємо, Ірина! Знижка 10%\n+380671112233\tВітаємо, Олег! Знижка 10%',
  )
})

test('the 71st letter begins a second SMS', () => {
  expect(lengthLine('я'.repeat(70))).toContain('~1 SMS')
  expect(lengthLine('я'.repeat(71))).toContain('~2 SMS')
})

test('the black list gets nothing, and nobody the same text twice', () => {
  const buyers = [1, 2, 3].map((id) => ({ ...buyer('Ірина'), id, tags: id === 3 ? ['VIP', 'Чорний'] : [] }))
  const last = { template: 'Знижка', channel: 'sms' as const, served: [2] }
  const idsFor = (template: string) => mailingTo(buyers, template, last).recipients.map(({ id }) => id)
  expect([idsFor('Знижка'), idsFor('Новинки')]).toEqual([[1], [1, 2]])
  expect(mailingTo(buyers, 'Знижка', last)).toMatchObject({ blocked: 1, served: 1 })
  // A colleague has sent it, with the name of each.
  const texted = buyers.map((one) => ({ ...one, texted_today: [`${one.name}, знижка`] }))
  expect(mailingTo(texted, '{name}, знижка\n')).toMatchObject({ recipients: [], served: 2 })
})
