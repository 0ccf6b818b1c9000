import { expect, test } from 'vitest'
import { buildNbuQrLink, NBU_QR_BASE } from './nbuQr'
import { linkAmount, typedReceiver } from './paymentLink'

const linesOf = (link: string) => Buffer.from(link.slice(NBU_QR_BASE.length), 'base64url').toString().split('\n')

test('a bank link has its 17 lines, whatever is missing or broken into two', () => {
  const empty = Array(7).fill('')
  expect(linesOf(buildNbuQrLink({}))).toEqual(['BCD', '003', '1', 'XCT', '', '', '', '', '', 'SUPP/SUPP', ...empty])
  const link = buildNbuQrLink({ receiverName: 'ФОП Їжак\nUA00', receiverIban: 'UA21', amount: '1520.5' })
  expect(link.slice(NBU_QR_BASE.length)).toMatch(/^[\w-]+$/)
  expect(linesOf(link).slice(5, 8)).toEqual(['ФОП Їжак UA00', 'UA21', 'UAH1520.5'])
})

test.each([
  ['', ''],
  ['1520', '1520'],
  ['1 520,50', '1520.50'],
  ['1,200.5', '1200.5'],
  ['12 грн', '12'],
  ['0', '0'],
  ['1520.505', null],
  ['1.500', null], // a thousand and a half to some: no guess is made
  ['-5', null],
  ['1234567890', null],
  ['сто', null],
])('the typed sum "%s" goes into a link as %s', (typed, amount) => {
  expect(linkAmount(typed)).toBe(amount)
})

const IBAN = 'UA213223130000026007233566001'
test.each([
  [' ua21 3223 1300 0002 6007 2335 6600 1', IBAN],
  [`IBAN: ${IBAN}, ПриватБанк`, IBAN],
  [`${IBAN}7`, `${IBAN}7`],
])('the account pasted as "%s" is %s', (iban, account) => {
  expect(typedReceiver({ name: '', code: '', iban }).receiver_iban).toBe(account)
})
