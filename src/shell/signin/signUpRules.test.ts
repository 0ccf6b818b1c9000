import { expect, test } from 'vitest'
import { validationDetailText } from '@/core/api/signIn'
import { signupPhone, validateFullName, validateSignupPhone } from './signUpRules'

const LETTERS = 'Імʼя — лише літери, без цифр і символів'
const REAL_NAME = 'Вкажіть справжнє імʼя'
const OWN_NAME = 'Вкажіть своє справжнє імʼя та прізвище'
test.each([
  ['Олена', null],
  ['  Анна-Марія   Ковальчук ', null],
  ['Дар’я Лукʼянова', null],
  [' ', 'Вкажіть імʼя'],
  ['Олена 2', LETTERS],
  ['Олена К.', LETTERS],
  ['Олена 🙂', LETTERS],
  ['О Ковальчук', REAL_NAME],
  ["Олена К-'", REAL_NAME],
  ['Test Testenko', OWN_NAME],
  ['Ім’я Прізвище', OWN_NAME],
  ['ааа ААА', OWN_NAME],
])('the name "%s"', (name, text) => expect(validateFullName(name)).toBe(text))

const MOBILE = 'Вкажіть коректний мобільний номер: +380 XX XXX XX XX'
const OWN_PHONE = 'Вкажіть свій справжній номер телефону'
const ANY_PHONE = 'Вкажіть коректний номер телефону'
test.each([
  ['+380 67 123 45 68', null],
  ['067 123-45-68', null],
  ['+380 44 123 45 68', MOBILE],
  ['+380 67 123 45 6', MOBILE],
  ['+380 67 123 45 678', MOBILE],
  ['+380 ', MOBILE],
  ['+380 67 777 77 77', OWN_PHONE],
  ['+380 67 121 21 21', OWN_PHONE],
  ['+380 67 123 45 67', OWN_PHONE],
  ['+380 67 432 10 98', null],
  ['+380 67 876 54 32', OWN_PHONE],
  ['+48 512 345 678', null],
  ['12345', ANY_PHONE],
  ['1234567890123456', ANY_PHONE],
])('the phone "%s"', (phone, text) => expect(validateSignupPhone(phone)).toBe(text))

test.each([
  ['0671234567', '+380 671234567'],
  ['067 123 45 68', '+380 67 123 45 68'],
  ['380671234567', '+380 671234567'],
  ['80671234567', '+380 671234567'],
  ['+38 (067) 123-45-68', '+380 (67) 123-45-68'],
  ['+380671234567', '+380671234567'],
  ['671234567', '+380671234567'],
  ['+48 512 345 678', '+48 512 345 678'],
  ['0', '+380 '],
  ['+38', '+380 '],
  ['', '+380 '],
])('the phone field makes of "%s" "%s"', (typed, shown) => expect(signupPhone(typed)).toBe(shown))

test.each([
  ['Акаунт уже є', 'Акаунт уже є'],
  [undefined, ''],
  [[{ loc: ['body', 'password'], msg: 'too short' }], 'Пароль має бути щонайменше 8 символів'],
  [{ loc: ['phone'] }, 'Перевірте номер телефону'],
  [[{ loc: ['body', 'name'] }], 'Перевірте введені дані'],
  [[], 'Перевірте введені дані'],
  [{ loc: ['constructor'] }, 'Перевірте введені дані'],
])('a refusal with %j', (detail, text) => expect(validationDetailText(detail)).toBe(text))
