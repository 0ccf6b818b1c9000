import { expect, test } from 'vitest'
import type { z } from 'zod'
import { field, readInput } from './fields'
import { attempt } from './refusal'

const read = (one: z.ZodType, value: unknown) =>
  readInput(field.object({ one }), value === undefined ? {} : { one: value }, 'body')

test.each<[string, z.ZodType, unknown, unknown]>([
  ['an emptied text', field.text(), null, ''],
  ['a number as text', field.text(), 7, '7'],
  ['a text with blanks around it', field.text(3), ' abc ', 'abc'],
  ['a password', field.exact(), ' abc ', ' abc '],
  ['a text that is cut', field.cut(2), 'abc', 'ab'],
  ['a sum as it is typed', field.amount(), '1 200,5', 1200.5],
  ['an emptied number', field.maybe(field.amount()), '', null],
  ['"false" in a query', field.flag(), 'false', false],
  ['a time without a zone', field.time(), '2026-03-05T09:30', '2026-03-05T09:30:00.000Z'],
  ['a time in Kyiv', field.time(), '2026-03-05T09:30:00+02:00', '2026-03-05T07:30:00.000Z'],
])('takes %s', (_name, one, sent, got) => {
  expect(read(one, sent)).toEqual({ one: got })
})

test.each([field.text().optional(), field.filled().optional(), field.flag().nullish(), field.maybe(field.id())])(
  'what a PATCH leaves out is not in its body, so it overwrites nothing (%#)',
  (one) => {
    expect(read(one, undefined)).toStrictEqual({})
  },
)

test.each<[z.ZodType, unknown, string]>([
  [field.text(), undefined, 'Не заповнено обовʼязкове поле'],
  [field.filled(20, 'Назвіть вид'), undefined, 'Назвіть вид'],
  [field.filled(20, 'Назвіть вид'), '  ', 'Назвіть вид'],
  [field.text(3), 'abcd', 'Задовгий текст: до 3 символів'],
  [field.text(), { toString: 1 }, 'Тут має бути текст'],
  [field.amount(), '', 'Тут має бути число'],
  [field.amount(), 1e308, 'Число має бути не більшим за 1000000000'],
  [field.id(), 1.5, 'Тут має бути ціле число'],
  [field.day(), '2026-02-30', 'Некоректна дата'],
  [field.period(), 'r:2026-99-99:2026-01-01', 'Некоректний період'],
  [field.json(10), { long: 'enough to be too much' }, 'Забагато даних'],
])('refuses in our own words (%#)', (one, sent, msg) => {
  const { refusal = '[]' } = attempt(() => read(one, sent))
  expect(JSON.parse(refusal)).toEqual([{ loc: ['body', 'one'], msg }])
})
