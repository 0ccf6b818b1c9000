/*
 * Pins down the wizard's rules without rendering anything: which choice is suggested, what
 * survives a change of way, and which fields are refused with which words. The functions under
 * test take a draft and return a value, so each case is built from `EMPTY_DRAFT` plus the fields
 * that matter.
 */
import { expect, test } from 'vitest'
import {
  EMPTY_DRAFT,
  hostOf,
  isComplete,
  isTokenReady,
  likelyChoice,
  mistakeIn,
  type Path,
  pathOf,
  type WizardDraft,
  withChoice,
  withEngine,
} from './wizard'

// The `want` row shows that an answer outranks the kind of seller; the `null` row falls back on
// the seller, and an unknown answer without a seller suggests nothing.
test.each([
  ['both', 'no', 'prom'],
  ['want', 'mp', 'none'],
  ['other', undefined, 'other'],
  [undefined, 'mp', 'prom'],
  [null, 'own', 'none'],
  ['unheard of', undefined, undefined],
] as const)('who answered %s and signed up as %s is likely to choose %s', (answer, seller, choice) => {
  expect(likelyChoice(answer, seller)).toBe(choice)
})

test('another choice takes the token away, and leaves what any way can use', () => {
  const filled = { name: 'ФОП Коваль', login: 'me@shop.ua', password: 'x', address: 'https://shop.ua', token: 'rz_1' }
  const pasted: WizardDraft = { ...EMPTY_DRAFT, ...filled, choice: 'rozetka' }
  expect(withChoice(pasted, 'rozetka')).toEqual(pasted)
  // The token is lost on the way to Prom, so coming back does not restore it.
  const back = withChoice(withChoice(pasted, 'prom'), 'rozetka')
  expect(back).toMatchObject({ ...filled, token: '', isCabinetOpen: false })
  // `back` still holds the engine `woo`, so this is a real change of path and clears both keys.
  const site = withEngine({ ...back, choice: 'site', firstKey: 'ck_1', secondKey: 'cs_1' }, 'magento')
  expect(site).toMatchObject({ address: 'https://shop.ua', firstKey: '', secondKey: '' })
  expect(pathOf(site)).toBe('magento')
})

/**
 * Exactly 20 characters, the least that the Prom form accepts and that Rozetka's needs after its
 * prefix.
 */
const TOKEN = '7c4a1e90b2d85f3660ae'
test.each<[Path, Partial<WizardDraft>, string | null]>([
  ['prom', { token: '  ' }, 'Вставте токен'],
  ['prom', { token: ` ${TOKEN} ` }, null],
  ['prom', { token: `rz_${TOKEN}` }, 'Схоже, це ключ Розетки — сюди потрібен інший'],
  ['rozetka', { token: TOKEN }, 'Токен Розетки починається з rz_ — скопіюйте його повністю значком копіювання'],
  ['rozetka', { token: ` rz_${TOKEN}\n` }, null],
  ['rozetka', { token: `rz_${TOKEN}`, login: ' ', password: '' }, null],
  [
    'rozetka',
    { token: `rz_${TOKEN}`, login: 'me@shop.ua' },
    'Для ТТН потрібні і логін, і пароль — або залиште обидва поля порожніми',
  ],
  ['kasta', { token: 'hub-2f71c0' }, null],
  ['epicentr', { token: 'epc_1234567' }, 'Ключ Епіцентру починається з epc_ — скопіюйте його повністю'],
  ['epicentr', { token: 'epc_12345678' }, null],
  [
    'woo',
    { address: 'myshop.com.ua', firstKey: 'ck_1', secondKey: 'cs_1' },
    'Заповніть адресу сайту (з https://) і обидва ключі',
  ],
  ['magento', { address: ' https://myshop.com.ua ', firstKey: 'kordyx', secondKey: 'key' }, null],
  ['opencart', {}, null],
])('%s with %o', (path, fields, mistake) => {
  expect(mistakeIn(path, { ...EMPTY_DRAFT, ...fields })).toBe(mistake)
})

// The token has 10 characters where the form wants 16.
test('a short Kasta token can be sent, though it does not count as done', () => {
  expect(isComplete('kasta', { ...EMPTY_DRAFT, token: 'hub-2f71c0' })).toBe(true)
  expect(isTokenReady('kasta', 'hub-2f71c0')).toBe(false)
})

test('a shop is named after its site', () => {
  expect(hostOf(' https://Shop.com.ua/ua/?x=1 ')).toBe('Shop.com.ua')
})
