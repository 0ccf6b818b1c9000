import { expect, test } from 'vitest'
import { bankLinkOf } from '../paymentLink'
import { paymentOf } from './payment'

const receiver = { receiver_name: 'ФОП', receiver_iban: 'UA21', receiver_code: '1' }
const open = { ...receiver, amount: '', purpose: '', paid: null, bank_link: null }

test.each(['', '0', '0.00', '1520.555', '1234567890'])('nothing can be paid with the sum "%s"', (amount) => {
  expect(paymentOf(open, { amount, purpose: '' }).bankLink).toBeNull()
})

test('a stored bank link is followed only to a secure page', () => {
  const full = { ...open, amount: '10', purpose: 'За товар' }
  const linkFor = (bank_link: string) => paymentOf({ ...full, bank_link }, { amount: '', purpose: '' }).bankLink
  expect(linkFor('https://bank.gov.ua/qr/x')).toBe('https://bank.gov.ua/qr/x')
  expect(linkFor('javascript:alert(1)')).toBe(bankLinkOf(full))
})
