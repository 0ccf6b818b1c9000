import { expect, test, vi } from 'vitest'
import { tellWhoseSettings } from '../whoseSettings'
import { ApiError, byStatus, detailText, errorText, NO_ANSWER_TEXT } from './failures'
import { fieldsOrStatus, namedFields } from './fieldRefusals'
import { spokenText } from './pageWords'

const refusal = (status: number, body: unknown) => new ApiError(status, detailText(body) ?? `HTTP ${status}`, body)

test.each([
  [refusal(409, { detail: 'Спершу закрийте місяць' }), 'Спершу закрийте місяць'],
  [refusal(422, { detail: [{ msg: 'Забагато' }, { loc: ['sum'] }, { msg: 'Замало' }] }), 'Забагато; Замало'],
  [refusal(400, { detail: { code: 7, message: 'Немає ТТН' } }), 'Немає ТТН'],
  [refusal(503, null), 'Помилка 503'],
  [refusal(400, { detail: '' }), 'Помилка 400'],
  // Nobody refused anything: the status would say nothing.
  [new ApiError(0, 'Сервер не відповідає'), 'Сервер не відповідає'],
  [new Error('Немає QR'), 'Немає QR'],
  // The first press of a button whose code was still to be fetched.
  [new TypeError('Failed to fetch dynamically imported module: /assets/x.js'), NO_ANSWER_TEXT],
  ['так не можна', 'так не можна'],
])('%o is told as "%s"', (problem, text) => expect(errorText(problem, byStatus)).toBe(text))

const wrongFields = refusal(422, {
  detail: [{ loc: ['body', 'url'], msg: 'Field required' }, { loc: ['body', 'markup'] }],
})
test.each([
  [wrongFields, 'Перевірте поля: url, markup', 'Перевірте поля'],
  [refusal(409, { detail: 'Вже є' }), 'Вже є', 'Вже є'],
  [refusal(500, null), 'Помилка', 'Помилка 500'],
])('%o names its fields: "%s", or only that there are some: "%s"', (problem, named, counted) => {
  expect(errorText(problem, namedFields)).toBe(named)
  expect(errorText(problem, fieldsOrStatus)).toBe(counted)
})

test.each([
  [new ApiError(500, 'HTTP 500', undefined, 'Черга переповнена'), 'Черга переповнена'],
  [new ApiError(502, 'HTTP 502', undefined, '<title>502</title><h1>Bad <b>gateway</b></h1>'), 'Bad gateway'],
  [refusal(409, { detail: 'Вже є' }), 'Вже є'],
  [refusal(500, null), 'HTTP 500'],
])('%o is told in the server’s words: "%s"', (problem, text) => expect(spokenText(problem)).toBe(text))

test('whoever can’t open the settings reads whose work they are', () => {
  tellWhoseSettings()
  const dead = refusal(400, { detail: 'Prom більше не приймає ключ: оновіть його в «Налаштування → ФОПи»' })
  const readBy = (user: object) => {
    vi.stubGlobal('localStorage', { getItem: () => JSON.stringify(user) })
    return errorText(dead)
  }
  expect(readBy({ is_sub: true, permissions: { sections: ['orders'], actions: ['settings'] } })).toBe(dead.detail)
  expect(readBy({ is_sub: true, permissions: { sections: ['orders'], actions: ['ttn'] } })).toBe(
    `${dead.detail}. Змінювати налаштування може власник або той, кому він дозволив.`,
  )
  vi.unstubAllGlobals()
})
